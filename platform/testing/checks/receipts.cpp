// The roll of the devices agrees with the documents. FISKALNY_OK alone proves nothing: a user may set it.
#include "platform/tables/wydruk_fiskalny.hpp"
#include "platform/testing/checks/checks.hpp"

namespace checks {
namespace {
using Entry = WydrukFiskalny;

std::string entries(Entry::Kind kind, Entry::State state)
{
    return sqlText("select ID_DOKUMENTU_HANDLOWEGO from WYDRUK_FISKALNY w where RODZAJ = {} and STAN = {}", byte(kind), byte(state));
}

std::vector<Check> checksOfReceipts()
{
    const std::string printed = entries(Entry::sale, Entry::finished), charged = entries(Entry::card, Entry::finished);
    const std::string itsDocument = " from DOKUMENT_HANDLOWY h where h.ID_DOKUMENTU_HANDLOWEGO = w.ID_DOKUMENTU_HANDLOWEGO";
    return {
        {"fiscalised twice: invoice", printed + " group by 1 having count(*) > 1"},
        {"fiscalised, yet never approved: invoice", printed + " and (select FLAGA_STANU" + itsDocument + ") = 1"},
        {"its last slip has another sum: invoice",
         sqlText("select ID_DOKUMENTU_HANDLOWEGO from DOKUMENT_HANDLOWY h where FISKALNY_OK and WARTOSC_BRUTTO <> (select BRUTTO"
                 " from WYDRUK_FISKALNY w where w.ID_DOKUMENTU_HANDLOWEGO = h.ID_DOKUMENTU_HANDLOWEGO and RODZAJ in ({}, {}) and STAN = {}"
                 " order by ID_WYDRUKU desc limit 1)",
                 byte(Entry::sale), byte(Entry::repeatedSale), byte(Entry::finished))},
        {"two bills are open: invoice", entries(Entry::sale, Entry::open) + " group by 1 having count(*) > 1"},
        {"approved, and its bill is still open: invoice",
         entries(Entry::sale, Entry::open) + " and (select FLAGA_STANU" + itsDocument + ") = 0"},
        {"gone, and its bill is still open: invoice", entries(Entry::sale, Entry::open) + " and not exists (select 1" + itsDocument + ")"},
        {"the card was charged with more than its fiscalised sale is worth: invoice",
         charged + " and ID_DOKUMENTU_HANDLOWEGO in (" + printed + ") group by 1 having round(total(BRUTTO) - (select WARTOSC_BRUTTO"
             + itsDocument + "), 2) > 0"},
    };
}
const Subject registered{checksOfReceipts};
}
}
