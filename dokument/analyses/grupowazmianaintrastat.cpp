// Sets the ticked Intrastat data on all positions of a document or a declaration, or on the marked ones.
#include "dokument/analyses.hpp"
#include "kontrahent/dictionaries.hpp"
#include "platform/kadris/picking.hpp"
#include "platform/services/vestran/marks.hpp"
#include "platform/services/vestran/sql.hpp"
#include "platform/siblings/mirsalo/pickers.hpp"
#include "platform/tables/kraje.hpp"

namespace {

enum class Of : byte { invoice = 0, warehouseDocument = 1, declaration = 15 };

struct Positions {
    std::string table, key, parent, prefix;
};

Positions positionsOf(Of kind)
{
    if (kind == Of::declaration) return {"INTRA_POZ", "ID_POZ", "ID_INTRASTATU", ""};
    return {"POZYCJA_DOKUMENTU_MAGAZYNOWEGO", "ID_POZ_DOK_MAG", kind == Of::invoice ? "ID_DOK_HANDLOWEGO" : "ID_DOK_MAGAZYNOWEGO", "I_"};
}

std::string pickCountry(text)
{
    KRAJ_BRW();
    return KRA.SYMBOL;
}

// Says that a column is to take the value beside it.
struct Tick {
    Tick(Window& window, text caption, text column, Field value)
        : column(column), value(value), Box(window, caption, on, {.tip = "Zaznacz opcję w celu aktualizacji pola."})
    {}
    std::string column;
    Field value;
    byte on = 0;
    Check Box;
};

template <int Length> class Code : public Component {
public:
    Code(Window& window, text caption, text column, std::string (*dictionary)(text))
        : Component(window), tick(window, caption, column, code), Value(window, "", code, [this] { pick(); }, {.width = 12}),
          dictionary(dictionary)
    {}
    Node place() override { return row(Value, stretch()); }
    void prepare() override { Value.Value.disabled = Value.Pick.disabled = !tick.on; }
    Text<Length> code;
    Tick tick;
private:
    void pick()
    {
        Value.Value.update();
        std::string chosen;
        if (picked([&] { chosen = dictionary(CLIP(code)); })) code = CLIP(chosen);
    }
    PickEntry Value;
    std::string (*dictionary)(text);
};

class IntrastatChange final : public WINDOWMANAGER {
public:
    IntrastatChange(ref document, int32 marks, bool markedOnly, Of kind)
        : WINDOWMANAGER("GrupowaZmianaIntrastat", "Grupowa zmiana danych intrastat"), document(document), marks(marks),
          markedOnly(markedOnly), positions(positionsOf(kind))
    {
        if (!markedOnly) Heading.style.colour = rgb(255, 0, 0);
        Subject.Box.hidden = Yes.hidden = No.hidden = kind == Of::declaration;
        Buttons.Cancel.caption = "Rezygnuj";
        layout(column(Heading,
                      grid(2, Subject.Box, row(Yes, No, stretch()), Country.tick.Box, Country, Terms.tick.Box, Terms, Transaction.tick.Box,
                           Transaction, Cn.tick.Box, Cn, Transport.tick.Box, Transport, Origin.tick.Box, Origin, Weighed.Box,
                           row(Mass, stretch())),
                      Buttons));
    }
private:
    void Reset() override
    {
        Yes.disabled = No.disabled = !Subject.on;
        Mass.disabled = !Weighed.on;
    }

    byte change()
    {
        std::string assignments;
        for (const Tick* tick :
             {&Subject, &Country.tick, &Terms.tick, &Transaction.tick, &Cn.tick, &Transport.tick, &Origin.tick, &Weighed})
            if (tick->on)
                assignments += (assignments.empty() ? "" : ", ") + sqlText(positions.prefix + tick->column + " = {}", tick->value.value());
        if (assignments.empty()) return refuse("Proszę zaznaczyć pola do aktualizacji!");
        std::string wanted = sqlText(positions.parent + " = {}", document);
        if (markedOnly) wanted += " and " + positions.key + " in (" + markedSelect(marks) + ")";
        return succeededOrWarned("update " + positions.table + " set " + assignments + " where " + wanted) ? goOn : notifyLevel;
    }

    const ref document;
    const int32 marks;
    const bool markedOnly;
    const Positions positions;
    byte subject = 0;
    Decimal<3> mass;
    Label Heading{*this, markedOnly ? "Zmiana zaznaczonych pozycji" : "Zmiana wszystkich pozycji", {.bold = true}};
    Tick Subject{*this, "&Podlega deklaracji intrastat", "PODLEGA_DEKLARACJI", subject};
    Radio Yes{*this, "Tak", subject, 1}, No{*this, "Nie", subject, 0};
    Code<3> Country{*this, "Kod &kraju przez/wys (11)", "KOD_KRAJU_PRZEZ_WYS", pickCountry};
    Code<10> Terms{*this, "Kod &dostawy (12)", "KOD_DOSTAWY", INTRA_K_DOSTAWY_BRW};
    Code<10> Transaction{*this, "Kod &transakcji (13)", "KOD_TRANSAKCJI", INTRA_K_TRANSAKCJI_BRW};
    Code<10> Cn{*this, "Kod &CN (14)", "KOD_CN", INTRA_K_CN_BRW};
    Code<10> Transport{*this, "Kod t&ransportu (15)", "KOD_TRANSPORTU", INTRA_K_TRANSPORTU_BRW};
    Code<3> Origin{*this, "Kod kraju poc&hodzenia (16)", "KOD_KRAJU_POCH", pickCountry};
    Tick Weighed{*this, "&Masa netto w kg (17)", "MASA_NETTO", mass};
    Entry Mass{*this, "", mass, {.picture = "@n14_`3"}};
    FormButtons Buttons{*this, &IntrastatChange::change, "&Zatwierdź"};
};

}

void GRUPOWAZMIANAINTRASTAT(ref document, int32 marks, byte markedOnly, byte kind)
{
    GLOBALREQUEST = changeRecord;
    IntrastatChange{document, marks, markedOnly != 0, Of(kind)}.Run();
}
