// Tells of the documents that an interrupted program has left, since they go on holding their goods.
#include "dokument/commercial.hpp"
#include "dokument/payments.hpp"
#include "host/core/host.hpp"
#include "platform/procedures/common/documentnames.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/globals.hpp"
#include "platform/tables/states.hpp"
#include "platform/tables/zamowienie.hpp"
#include "platform/values/somenames.hpp"
#include <fmt/format.h>
#include <set>

namespace {

constexpr text invoices = "DOKUMENT_HANDLOWY";

// The retail desk opens a receipt before its customer comes, and takes an empty one back by itself.
bool isEmptyReceipt(ref document)
{
    return one<bool>("select 1 from DOKUMENT_HANDLOWY h join TYP_DOKUMENTU_HANDLOWEGO t on t.ID_TYPU=h.ID_TYPU"
                     " where h.ID_DOKUMENTU_HANDLOWEGO={} and t.SYGNATURA='PR' and not exists"
                     " (select 1 from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p where p.ID_DOK_HANDLOWEGO=h.ID_DOKUMENTU_HANDLOWEGO)",
                     document);
}

// A suspended receipt waits at the retail desk, held by no program.
std::set<std::pair<std::string, ref>> unfinishedDocuments()
{
    constexpr int16 invoiceOrOrder = 2;
    std::set<std::pair<std::string, ref>> all;
    for (const UnapprovedDocument& left : DOKNIEZATWQ)
        for (const auto& [table] : rows<std::string>("select TABELA from BLOKADA where ID={} and PROGRAM=this_program()", left.ID))
            if ((table != "DOKUMENT_MAGAZYNOWY") == (left.RODZAJ == invoiceOrOrder) && !(table == invoices && isEmptyReceipt(left.ID)))
                all.emplace(table, left.ID);
    return all;
}

// Where its list shows it, unless that is under "Wszystko" in the present warehouse.
std::string placeOf(const std::string& table, ref document)
{
    const std::string unregistered = " when TRYBREJESTRACJI=Registration::unregistered then 'Dokumenty nierejestrowane'";
    const std::string node = table == invoices ? "when TRYBREJESTRACJI=Registration::pattern then 'Szablony dokumentów seryjnych'"
                                                 " when TRYBREJESTRACJI=Registration::nonTurnover then 'Dokumenty nieobrotowe'"
                                                     + unregistered
                             : table == "ZAMOWIENIE" ? "when TRYBREJESTRACJI=Zamowienie::buffer then 'Bufor zamówień'"
                                                     : "when RODZAJ_DOKUMENTU='RO' then 'Rozliczenie opakowań'" + unregistered;
    const std::string elsewhere = table == invoices
                                      ? ""
                                      : sqlText(" when ID_MAGAZYNU<>{} then (select 'magazyn ' || rtrim(m.NAZWA) from MAGAZYN m"
                                                " where m.ID_MAGAZYNU=d.ID_MAGAZYNU)",
                                                GLO::ID_MAGAZYNU);
    const auto place = one<std::string>("select case " + node + elsewhere + " else '' end from " + table + " d where rowid={}", document);
    return place.empty() ? "" : " (" + place + ")";
}

}

void remindOfUnfinished()
{
    remindOfUnbookedCharges();
    remindOfMissingReceipts();
    std::vector<std::string> names;
    for (const auto& [table, document] : unfinishedDocuments())
        names.push_back(documentName(database(), table, document) + placeOf(table, document));
    if (names.empty()) return;
    MSG_INFORMACJA(
        fmt::format("Masz niedokończone dokumenty: {}.|{}||Program przerwał pracę, zanim zostały zapisane. Na swoich listach są czerwone.|"
                    "Otwórz każdy przyciskiem Popraw, a potem zapisz albo anuluj.",
                    names.size(), someOf(names)));
}
