#include "dokument/frame.hpp"
#include "platform/kadris/browse.hpp"
#include "platform/services/rights.hpp"
#include "platform/tables/stawka_vat.hpp"

namespace {

class WybierzVat final : public WINDOWMANAGER {
public:
    WybierzVat() : WINDOWMANAGER("WybierzVAT", "Wybierz stawkę VAT")
    {
        help("kar_towpom_VAT.htm");
        Rates.VIEWMANAGER::key = VAT.KOD_VAT;
        layout(column(Rates, Buttons));
    }
private:
    byte Init() override
    {
        return mayOrWarned("StawkiVAT", "Brak uprawnień na dostęp do stawek vat!") ? WINDOWMANAGER::Init() : notifyLevel;
    }

    Browse Rates{*this,
                 VAT,
                 {{"VAT", VAT.KOD_VAT}, {"Stawka", VAT.STAWKA, "@n6_`2"}},
                 {.sorts = {{"kod", {VAT.KOD_VAT}, Locator::Step}}, .filter = "(VAT:AKTYWNY=1)"}};
    ListButtons Buttons{*this, Rates};
};

}

void WYBIERZVAT() { WybierzVat{}.Run(); }
