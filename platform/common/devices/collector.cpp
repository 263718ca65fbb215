#include "platform/common/devices/collector.hpp"
#include "platform/common/printouts/contents.hpp"
#include "platform/common/printouts/files.hpp"
#include "platform/common/printouts/words.hpp"
#include "platform/procedures/sessions/unsaved.hpp"
#include "platform/runtime/threads.hpp"
#include "platform/services/csv.hpp"
#include "platform/services/documentrights.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/orderrights.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/texts.hpp"
#include "platform/tables/zamowienie_v.hpp"
#include <fmt/format.h>

namespace {
struct Counted {
    std::string code;
    decimal quantity;
};

// What comes back from a collector is counted in the unit of the code, so a box's code stands only where a piece has none. An article
// without a fitting barcode goes by its catalogue index.
Counted countedByCode(const Item& item)
{
    for (const auto& [code, factor] : database().select<std::string, decimal>(
             "select top 1 k.KOD_KRESKOWY, coalesce(j.PRZELICZNIK, 1) from KOD_KRESKOWY k join ARTYKUL a on a.ID_ARTYKULU=k.ID_ARTYKULU"
             " left join JEDNOSTKA j on j.ID_JEDNOSTKI=k.ID_JEDNOSTKI and j.ID_JEDNOSTKI<>a.ID_JEDNOSTKI and j.PRZELICZNIK>0"
             " where k.ID_ARTYKULU={} order by coalesce(j.PRZELICZNIK, 1)<>1, k.KOD_KRESKOWY<>a.KOD_KRESKOWY",
             item.article)) {
        const decimal counted = toPlaces(item.quantity / factor, 4);
        if (factor == 1 || counted == toPlaces(counted, 0)) return {code, counted};
    }
    return {item.index, item.quantity};
}

// code;quantity;price;name;document. The price is that of one storage unit, in zloty.
std::string lineOf(const Item& item, text document = "")
{
    const auto [code, quantity] = countedByCode(item);
    return fmt::format("{};{};{:.2f};{};{}\r\n", simpleCell(code), textOf(toPlaces(quantity, 4)), toPlaces(item.price, 2),
                       simpleCell(item.name), simpleCell(document));
}

void send(const std::string& lines)
{
    if (lines.empty()) throw Refusal("Brak danych do wysłania do kolektora!");
    showDocument("Kolektor", "txt", lines);
}

std::string markedArticles()
{
    std::string lines;
    for (auto [id, warehouse, name, index, stock] : database().select<ref, ref, std::string, std::string, decimal>(
             "select ID_ARTYKULU, ID_MAGAZYNU, NAZWA_CALA, INDEKS_KATALOGOWY, STAN from ARTYKUL where ID_ARTYKULU in ("
             + markedSelect(MarkKind::articles) + ") order by NAZWA_CALA")) {
        const bool seesStock = may("ArtykOgladStanow", warehouse);
        lines +=
            lineOf({.article = id, .name = name, .index = index, .quantity = seesStock ? stock : 0, .price = shelfPrice(id, warehouse)});
    }
    return lines;
}

decimal rateOf(const DokumentMagazynowyV&) { return 1; }
template <class Document> decimal rateOf(const Document& document) { return document.DOK_WAL ? +document.PRZELICZNIK_WAL : 1; }

template <class Document> void sendMarked(int32 marks, Document (*read)(ref))
{
    doneOrWarned([&] {
        std::string lines;
        for (ref id : markedIds(marks)) {
            const Document document = read(id);
            for (Item item : itemsOf(document).present) {
                item.quantity *= item.factor;
                item.price = maySeePrices(document) ? item.price / item.factor * rateOf(document) : 0;
                if (!item.service) lines += lineOf(item, document.NUMER);
            }
        }
        send(lines);
    });
}
}

void DCOLLFROMDOCM(text) { sendMarked(MarkKind::warehouseDocuments, warehouseDocument); }
void DCOLLFROMDOCH(text) { sendMarked(MarkKind::commercialDocuments, commercialDocument); }
void DCOLLFROMORDER(text) { sendMarked(MarkKind::orders, orderDocument); }

void DCOLLFROMKART(text)
{
    doneOrWarned([] {
        std::string lines;
        asSaved(database(), [&] { lines = markedArticles(); });
        send(lines);
    });
}

int32 ISDEFAULTPBX() { return 1; }  // the desktop's program for tel: links is the exchange

void PBXFROMKONT(ref contractor, ref contact, text number, text ownNumber)
{
    std::string dialled;
    for (char c : number) {
        if (c == ',' || c == ';' || std::isalpha(static_cast<unsigned char>(c))) {  // a second number or an extension follows
            if (dialled.size() > 1) break;
        } else if ((c >= '0' && c <= '9') || (c == '+' && dialled.empty())) dialled += c;
    }
    if (dialled.size() < 2) return MSG_OSTRZEZENIE(fmt::format("\"{}\" nie jest numerem telefonu!", CLIP(number)));

    const auto person = database().value<std::string>("select IMIE+' '+NAZWISKO from KONTAKT where ID_KONTAKTU={}", contact);
    display().copy(dialled);
    display().openOutside("tel:" + dialled);
    MSG_INFORMACJA(joined({joined({person, contractorAddress(contractor).NAZWA}, ", "), fmt::format("Telefon: {}", CLIP(number)),
                           CLIP(ownNumber).empty() ? "" : fmt::format("Z numeru: {}", ownNumber), "Numer skopiowano do schowka."},
                          "|"));
}
