#include "dokument/payments.hpp"
#include "dokument/payments/orderadvances.hpp"
#include "platform/common/printouts/words.hpp"
#include "platform/procedures/settlements/prepayments.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include "platform/tables/globals.hpp"

std::string moneyThatStays(ref document, text kind)
{
    for (
        const auto& [received, currency, payer, correction] : rows<decimal, std::string, std::string, bool>(
            "select round(r.KIERUNEK_ZAPLATY*total(iif(r.SYM_WAL='', i.KWOTA, i.KWOTA_WAL)), 2), rtrim(r.SYM_WAL), k.NAZWA, h.DOK_KOREKTY=1"
            " from ROZRACHUNEK r cross join INTER_FIN_ROZRACH i on i.ID_ROZRACHUNKU=r.ID_ROZRACHUNKU and +i.ID_FAKTURY=0"
            " left join DOKUMENT_HANDLOWY h on r.TYP_DOK='h' and h.ID_DOKUMENTU_HANDLOWEGO=r.ID_DOKUMENTU"
            " join KONTRAHENT k on k.ID_KONTRAHENTA=r.ID_PLATNIKA"
            " where r.TYP_DOK={} and r.ID_DOKUMENTU={} and r.ID_POZYCJI=0 group by r.ID_ROZRACHUNKU",
            kind, document)) {
        if (received == 0) continue;
        const std::string amount = amountText(std::fabs(received)) + " " + (currency.empty() ? CLIP(GLO::WAL_BAZOWA) : currency),
                          what = received > 0 ? "Wpłata " : "Wypłata ";
        return what + amount
               + (correction ? " pozostanie w rozliczeniu korygowanego dokumentu: " : " pozostanie jako wolna płatność kontrahenta ")
               + payer + ".";
    }
    return "";
}

bool acceptedWithoutAdvances(ref warehouseDocument)
{
    const std::string unfit =
        prepayments::unfitForGoods(database(), warehouseDocument ? "ID_DOK_MAGAZYNOWEGO" : "ID_DOK_HANDLOWEGO",
                                   warehouseDocument ? warehouseDocument : DOKH.ID_DOKUMENTU_HANDLOWEGO, DOKH.ID_PLATNIKA,
                                   DOKH.TYP_DOKUMENTU != "z", DOKH.DOK_WAL ? text(DOKH.SYM_WAL) : text());
    return unfit.empty()
           || confirmed("Zaliczki do zamówień nie rozliczą tego dokumentu, bo są w innej walucie albo innego płatnika:" + unfit
                        + "|Czy zapisać dokument z całą kwotą do zapłaty?");
}

std::string advancesThatStay(const std::string& orders)
{
    std::string amounts;
    for (const auto& [amount, currency] :
         rows<decimal, std::string>("select round(total(iif(r.SYM_WAL='', i.KWOTA, i.KWOTA_WAL)), 2), rtrim(r.SYM_WAL) from ZAMOWIENIE A"
                                    " cross join INTER_FIN_ROZRACH i on i.ID_ZAMOWIENIA=A.ID_ZAMOWIENIA and not i.ID_FAKTURY"
                                    " cross join ROZRACHUNEK r on r.ID_ROZRACHUNKU=i.ID_ROZRACHUNKU where "
                                    + orders + " group by 2"))
        amounts += (amounts.empty() ? "" : " i ") + amountText(amount) + " " + (currency.empty() ? CLIP(GLO::WAL_BAZOWA) : currency);
    return amounts.empty() ? "" : "|Nierozliczone zaliczki (" + amounts + ") pozostaną jako wolne płatności kontrahenta.";
}
