// Sets the ticked Intrastat data on all positions of a document or a declaration, or on the marked ones.
#include "dokument/analyses.hpp"
#include "kontrahent/dictionaries.hpp"
#include "platform/common/dialogs/groupchange.hpp"
#include "platform/common/dictionaries/pickers.hpp"
#include "platform/kadris/picking.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/intra_poz.hpp"
#include "platform/tables/kraje.hpp"

namespace {

struct Positions {
    std::string table, key, parent, prefix;
};

Positions positionsOf(IntrastatOf kind)
{
    if (kind == IntrastatOf::declaration) return {"INTRA_POZ", "ID_POZ", "ID_INTRASTATU", ""};
    return {"POZYCJA_DOKUMENTU_MAGAZYNOWEGO", "ID_POZ_DOK_MAG", kind == IntrastatOf::invoice ? "ID_DOK_HANDLOWEGO" : "ID_DOK_MAGAZYNOWEGO",
            "I_"};
}

std::string pickCountry(text)
{
    KRAJ_BRW();
    return KRA.SYMBOL;
}

class IntrastatChange final : public WINDOWMANAGER {
public:
    IntrastatChange(ref document, int32 marks, bool markedOnly, IntrastatOf kind)
        : WINDOWMANAGER("GrupowaZmianaIntrastat", "Grupowa zmiana danych intrastat"), document(document), marks(marks),
          markedOnly(markedOnly), positions(positionsOf(kind))
    {
        if (!markedOnly) Heading.style.colour = rgb(255, 0, 0);
        auto& subject = line("&Podlega deklaracji intrastat", row(Yes, No, stretch()), values.PODLEGA_DEKLARACJI);
        if (kind == IntrastatOf::declaration) subject.hide();
        code("Kod &kraju przez/wys (11)", values.KOD_KRAJU_PRZEZ_WYS, pickCountry);
        code("Kod &dostawy (12)", values.KOD_DOSTAWY, INTRA_K_DOSTAWY_BRW);
        code("Kod &transakcji (13)", values.KOD_TRANSAKCJI, INTRA_K_TRANSAKCJI_BRW);
        code("Kod &CN (14)", values.KOD_CN, INTRA_K_CN_BRW);
        code("Kod t&ransportu (15)", values.KOD_TRANSPORTU, INTRA_K_TRANSPORTU_BRW);
        code("Kod kraju poc&hodzenia (16)", values.KOD_KRAJU_POCH, pickCountry);
        line("&Masa netto w kg (17)", row(Mass, stretch()), values.MASA_NETTO);
        Buttons.Cancel.caption = "Rezygnuj";
        layout(column(Heading, Fields.page(), Buttons));
    }
private:
    GroupChange::Line& line(text caption, Node controls, Field value)
    {
        GroupChange::Line& added = Fields.line(caption, controls, {value});
        added.assignment = [this, own = added.assignment] { return positions.prefix + own(); };
        return added;
    }

    void code(text caption, Field value, std::string (*dictionary)(text))
    {
        const auto pick = [this, value, dictionary, place = Codes.size()] {
            Update();
            std::string chosen;
            if (!picked([&] { chosen = dictionary(CLIP(value.asText())); })) return;
            value.set(toValue(CLIP(chosen)));
            select(Codes[place].Pick);
            selectNext();
        };
        line(caption, row(Codes.emplace_back(*this, "", value, pick, Setup{.width = 12}), stretch()), value);
    }

    byte change()
    {
        const std::string assignments = Fields.assignments();
        if (assignments.empty()) return refuse(GroupChange::nothingTicked);
        std::string wanted = sqlText(positions.parent + " = {}", document);
        if (markedOnly) wanted += " and " + positions.key + " in (" + markedSelect(marks) + ")";
        return succeededOrWarned("update " + positions.table + " set " + assignments + " where " + wanted) ? goOn : notifyLevel;
    }

    const ref document;
    const int32 marks;
    const bool markedOnly;
    const Positions positions;
    IntraPoz values;
    Label Heading{*this, markedOnly ? "Zmiana zaznaczonych pozycji" : "Zmiana wszystkich pozycji", {.bold = true}};
    GroupChange Fields{*this, values};
    Radio Yes{*this, "Tak", values.PODLEGA_DEKLARACJI, 1}, No{*this, "Nie", values.PODLEGA_DEKLARACJI, 0};
    std::deque<PickEntry> Codes;
    Entry Mass{*this, "", values.MASA_NETTO, {.picture = "@n14_`3"}};
    FormButtons Buttons{*this, &IntrastatChange::change, "&Zatwierdź"};
};

}

void GRUPOWAZMIANAINTRASTAT(ref document, int32 marks, byte markedOnly, IntrastatOf kind)
{
    GLOBALREQUEST = changeRecord;
    IntrastatChange{document, marks, markedOnly != 0, kind}.Run();
}
