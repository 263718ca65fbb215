#include "platform/common/dialogs/editors.hpp"
#include "platform/common/extensions/definitions.hpp"
#include "platform/kadris/browse.hpp"
#include "platform/services/extensions/slots.hpp"
#include "platform/services/rights.hpp"
#include "platform/tables/gniazdo.hpp"

namespace {

BUFFER(Gniazdo, GNI);

class SlotForm final : public WINDOWMANAGER {
public:
    explicit SlotForm(text prefix) : WINDOWMANAGER("Gniazdo_Upd", "Gniazdo rozszerzeń"), prefix(prefix)
    {
        edits(GNI);
        layout(column(form(Code, Name, row(Order, Active)), CodeHint, Script, ScriptHint, ResultHint, Buttons));
    }
private:
    void PrimeFields() override
    {
        GNI.KOD = prefix;
        GNI.AKTYWNE = 1;
    }

    byte check()
    {
        if (startsWith(GNI.KOD, prefix) && lengthOf(GNI.KOD) > prefix.size()) return goOn;
        return refuse("Kod gniazda to " + prefix + " i oznaczenie zdarzenia!", Code);
    }

    std::string prefix;
    Entry Code{*this, "&Kod", GNI.KOD, {.required = true, .width = 36}};
    Entry Name{*this, "&Nazwa", GNI.NAZWA, {.required = true, .width = 50}};
    Entry Order{*this, "K&olejność", GNI.KOLEJNOSC, {.picture = "@n4"}};
    Check Active{*this, "Akt&ywne", GNI.AKTYWNE};
    Label CodeHint{*this, "Kod to okno, czynność i zdarzenie, np. XGMODO1; dla operacji np. XGMLPrzed1111_000_BLOKDOK."};
    Memo Script{*this, "&Treść SQL", GNI.TRESC, {.lines = 10, .required = true, .width = 90}};
    Label ScriptHint{*this, scriptHint};
    Label ResultHint{*this, "Wynik 0 w pierwszej kolumnie przerywa czynność; kolumna KOMUNIKAT jest pokazywana."};
    FormButtons Buttons{*this, &SlotForm::check};
};

class Slots final : public WINDOWMANAGER {
public:
    explicit Slots(text prefix) : WINDOWMANAGER("Gniazda_Brw", "Gniazda rozszerzeń"), prefix(prefix)
    {
        if (prefix != "XG") title += ": " + this->prefix;
        Defined.setFilter(sqlText("instr(upper(A.KOD), {})=1", UPPER(prefix)));
        layout(column(Defined, Buttons));
    }
private:
    void fill(Row&) { active = GNI.AKTYWNE ? "Tak" : "Nie"; }
    void edit() { SlotForm{prefix}.Run(); }

    std::string prefix;
    Text<3> active;
    Browse Defined{*this,
                   GNI,
                   {{"Kod", GNI.KOD, "", 30}, {"Kolejność", GNI.KOLEJNOSC, "@n4"}, {"Nazwa", GNI.NAZWA}, {"Aktywne", active}},
                   {.sorts = {{"kod", {GNI.KOD, GNI.KOLEJNOSC}}}, .row = &Slots::fill, .form = {only(extensionsRight), &Slots::edit}}};
    ListButtons Buttons{*this, Defined};
};

}

void EDYTUJSLOTY(text, text prefix)
{
    GLOBALREQUEST = 0;
    if (mayOrWarned(extensionsRight)) Slots{prefix.empty() ? "XG" : prefix}.Run();
}

void editSlots() { EDYTUJSLOTY("", ""); }
