// Base prices of a document in a currency: its prices at the rate, and on a purchase their share, by value, of the added costs.
#include "platform/procedures/common/amounts.hpp"
#include "platform/procedures/common/rows.hpp"
#include <map>

namespace {
struct Arguments : Group {
    COLUMN(ref,     invoice);
    COLUMN(ref,     position);  // 0 all
    COLUMN(Text<6>, mode);
    COLUMN(decimal, rate);
    COLUMN(bool,    costsInBaseCurrency);
};

// By what part of its value each position grows.
std::map<ref, decimal> costMarkups(Server& db, ref invoice, decimal toCurrency)
{
    std::map<ref, decimal> markups;
    for (auto [cost, amount, onChosen] :
         db.select<ref, decimal, bool>("select ID_KOSZTU, WARTOSC_NETTO, RODZAJ_KOSZTU = KosztDokHandl::onChosen from KOSZT_DOK_HANDL"
                                       " where ID_DOKUMENTU_HANDLOWEGO = {} and ILOSC <> 0 and RODZAJ_KOSZTU > KosztDokHandl::onNone",
                                       invoice)) {
        std::string bearers = sqlText(" from A1_POZYCJA where ID_DOK_HANDLOWEGO = {}", invoice);
        if (onChosen) bearers += sqlText(" and ID_POZ_DOK_MAG in (select ID_POZ_DOK_MAG from INTER_KOSZT_POZ where ID_KOSZTU = {})", cost);
        auto value = db.value<decimal>("select total(WARTOSC_NETTO_WAL)" + bearers);
        if (value <= 0) continue;
        for (ref position : readIds(db, "select ID_POZ_DOK_MAG" + bearers)) markups[position] += amount * toCurrency / value;
    }
    return markups;
}

Rows compute(Server& db, const Arguments& a)
{
    auto header = db.select<bool, bool>("select TYP_DOKUMENTU = 'z', POZ_KOSZTOWE_BAZOWE from DOKUMENT_HANDLOWY"
                                        " where ID_DOKUMENTU_HANDLOWEGO = {} and DOK_WAL = 1",
                                        a.invoice);
    if (header.empty()) return {};
    if (a.rate <= 0) throw Refusal("Kurs waluty musi być większy od zera!");
    auto [purchase, costsInBase] = header[0];
    std::map<ref, decimal> markups;
    if (purchase) markups = costMarkups(db, a.invoice, costsInBase || a.costsInBaseCurrency ? 1 / a.rate : 1);
    for (auto [position, net, gross, code] : db.select<ref, decimal, decimal, std::string>(
             "select ID_POZ_DOK_MAG, CENA_NETTO_WAL, CENA_BRUTTO_WAL, KOD_VAT from POZYCJA_DOKUMENTU_MAGAZYNOWEGO"
             " where ID_DOK_HANDLOWEGO = {}",
             a.invoice)) {
        auto markup = markups.find(position);
        // One position's change moves the shares of all that bear a cost.
        if (a.position && position != a.position && markup == markups.end()) continue;
        decimal times = a.rate * (1 + (markup == markups.end() ? 0 : markup->second));
        Amount base = bothSides({money(net * times), money(gross * times)}, a.mode, vatRate(db, code));
        updateRow(db, "POZYCJA_DOKUMENTU_MAGAZYNOWEGO", position, {{"CENA_NETTO", base.net}, {"CENA_BRUTTO", base.gross}});
    }
    return {};
}
const Procedure registered{"HX_WyliczCenyBazowe", compute};
}
