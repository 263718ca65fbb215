// What the lists of commercial and of warehouse corrections have in common.
#pragma once
#include "platform/kadris/browse.hpp"

// The document that begins the chain, above the list.
class CorrectedDocument final : public Component {
public:
    CorrectedDocument(Window& window, Field number, Field day, Field contractor)
        : Component(window), Number(window, "Numer", number, {.bold = true, .readOnly = true, .skipped = true, .width = 18}),
          Day(window, "Data", day, {.readOnly = true, .skipped = true}),
          Contractor(window, "Kontrahent", contractor, {.readOnly = true, .skipped = true, .width = 34})
    {}
    Node place() override { return group("Dokument korygowany", row(Number, Day, Contractor)); }
private:
    Entry Number, Day, Contractor;
};

// For a row handler: colours a correction that somebody holds, and answers the text of its column "Stan".
inline text showHolding(Row& row, bool held)
{
    if (held) row.colour = rgb(255, 0, 0);
    return held ? "w edycji" : "";
}

inline constexpr auto notLastCorrection = "Zmienić lub usunąć można tylko ostatnią korektę dokumentu!";
