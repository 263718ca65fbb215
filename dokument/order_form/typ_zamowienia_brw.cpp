// The types of orders are fixed: they are only renamed, or counted on the other basis.
#include "dokument/order_form/order.hpp"
#include "dokument/orders.hpp"
#include "platform/kadris/browse.hpp"
#include "platform/tables/typ_dokumentu_magazynowego.hpp"

namespace {

class TypZamowieniaUpd final : public WINDOWMANAGER {
public:
    TypZamowieniaUpd() : WINDOWMANAGER("Typ_zamowienia_Upd", "Edycja typu zamówienia")
    {
        if (Request == viewRecord) title = "Podgląd typu zamówienia";
        help("kar_typdok_zam.htm");
        edits(TYPDMAG);
        remembers(Name);
        remembers(Signature);
        layout(column(form(Name, Signature, Kind, Basis), Buttons));
    }
private:
    void Open() override
    {
        WINDOWMANAGER::Open();
        if (TYPDMAG.SUMOWANIE.blank()) TYPDMAG.SUMOWANIE = "Netto";
        // All orders find their type by these two.
        if (TYPDMAG.SYGNATURA == "ZO" || TYPDMAG.SYGNATURA == "ZD") Signature.readOnly = true;
        if (Request != changeRecord || mayOrWarned("ETypZam", "Brak uprawnień na zmiany w typach zamówień!")) return;
        Name.disabled = Signature.disabled = Kind.disabled = Basis.disabled = Buttons.Ok.disabled = true;
        Buttons.Cancel.caption = "Zamknij";
    }

    Entry Name{*this, "&Nazwa typu", TYPDMAG.NAZWA, {.required = true, .width = 30}};
    Entry Signature{*this, "&Sygnatura", TYPDMAG.SYGNATURA, {.required = true}};
    Entry Kind{*this, "Typ dokumentu", TYPDMAG.RODZAJ, {.readOnly = true}};
    DropList Basis{*this, "&Obliczanie wg cen", TYPDMAG.SUMOWANIE, "Netto|Brutto"};
    FormButtons Buttons{*this};
};

class TypZamowieniaBrw final : public WINDOWMANAGER {
public:
    TypZamowieniaBrw() : WINDOWMANAGER("Typ_zamowienia_Brw", "Typy zamówień")
    {
        help("kar_typdok_zam.htm");
        registeredAs("TypZam");
        Types.before = [](byte request) {
            if (request == viewRecord) return goOn;
            return request == changeRecord && mayOrWarned("ETypZam", "Brak uprawnień na edycję typów zamówień!") ? goOn : notifyLevel;
        };
        layout(column(Types, Buttons));
    }
private:
    byte Init() override
    {
        return mayOrWarned("TypDokZam", "Brak uprawnień na dostęp do typów zamówień!") ? WINDOWMANAGER::Init() : notifyLevel;
    }
    void Open() override
    {
        WINDOWMANAGER::Open();
        Buttons.Insert.caption = "Dopisz";
        Buttons.Insert.disabled = Buttons.Delete.disabled = true;
        Buttons.Insert.tip = Buttons.Delete.tip = "Typów zamówień nie można dodawać ani usuwać.";
    }

    Browse Types{
        *this,
        TYPDMAG,
        {{"Nazwa typu", TYPDMAG.NAZWA, "", 30}, {"Sygnatura", TYPDMAG.SYGNATURA, "", 10}, {"Obliczanie wg cen", TYPDMAG.SUMOWANIE, "", 15}},
        {.sorts = {{"nazwa", {TYPDMAG.NAZWA}}},
         .range = {{TYPDMAG.ID_FIRMY, GLO::ID_FIRMY}},
         .filter = "A.RODZAJ='Zamówienie'",
         .form = {askedByWindow, [] { TypZamowieniaUpd{}.Run(); }}}};
    ListButtons Buttons{*this, Types};
};

}

void TYP_ZAMOWIENIA_BRW() { TypZamowieniaBrw{}.Run(); }
