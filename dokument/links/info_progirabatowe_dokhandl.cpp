#include "dokument/invoicelinks.hpp"
#include "platform/kadris/window.hpp"
#include "platform/procedures/commercial/calls.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/dokument_handlowy.hpp"

namespace {
class Thresholds final : public WINDOWMANAGER {
public:
    Thresholds() : WINDOWMANAGER("Info_ProgiRabatowe_DokHandl", "Rabaty i progi rabatowe")
    {
        layout(column(Heading, form(Before, Discount, After), row(stretch(), Close)));
    }
private:
    byte Init() override
    {
        const auto found = tryRows<decimal, decimal, decimal>(call(HX_SumujDokHandl_Progi{.company = GLO::ID_FIRMY,
                                                                                          .invoice = DOKH.ID_DOKUMENTU_HANDLOWEGO,
                                                                                          .kind = "s",
                                                                                          .mode = DOKH.OBLICZANIE_WG_CEN,
                                                                                          .net = DOKH.WARTOSC_NETTO,
                                                                                          .gross = DOKH.WARTOSC_BRUTTO}));
        if (found.empty()) return refuse(FILEERRORMSG());
        std::tie(RABAT, std::ignore, KWOTA_PO) = found[0];
        return WINDOWMANAGER::Init();
    }

    Decimal<2> KWOTA_PRZED = decimal(DOKH.WARTOSC_BRUTTO), RABAT, KWOTA_PO;
    Label Heading{*this, "Informacja o rabacie wyliczanym na podstawie progów rabatowych", {.bold = true}};
    Entry Before{*this, "Wartość dok. przed rabatem", KWOTA_PRZED, {.picture = "@n-14_`2", .readOnly = true, .skipped = true}};
    Entry Discount{*this, "Narzut/Rabat [+/-]", RABAT, {.picture = "@n-14_`2", .readOnly = true, .skipped = true}};
    Entry After{*this, "Wartość dok. po rabacie", KWOTA_PO, {.bold = true, .picture = "@n-14_`2", .readOnly = true, .skipped = true}};
    Button Close{*this, command::close, &Thresholds::closes};
};
}

void INFO_PROGIRABATOWE_DOKHANDL()
{
    GLOBALREQUEST = 0;
    Thresholds().Run();
}
