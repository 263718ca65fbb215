#include "platform/common/exchange/exchange.hpp"
#include "platform/common/exchange/files.hpp"
#include "platform/common/printouts/contents.hpp"
#include "platform/common/printouts/files.hpp"
#include "platform/procedures/common/copying.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/warehouse/documents.hpp"
#include "platform/services/command.hpp"
#include "platform/services/documentrights.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/tables/globals.hpp"
#include <fmt/format.h>

namespace {
using enum Exchange;

struct ForeignHeader : ForeignFields {
    COLUMN(std::string, SYGNATURA);
    COLUMN(std::string, NUMER);
    COLUMN(std::string, KONTRAHENT);
    COLUMN(std::string, NIP);
    COLUMN(std::string, MAGAZYN);  // symbols
    COLUMN(std::string, MAGAZYN_DOCELOWY);
    COLUMN(std::string, BRUTTO_NETTO);
    COLUMN(Text<1000>,  UWAGI);
    COLUMN(Text<50>,    ODEBRAL);
};

constexpr text table = "DOKUMENT_MAGAZYNOWY", locallyKnown = "ID_KONTRAHENTA2, ID_PRACOWNIKA, SYM_WAL_DM, PRZELICZNIK_WAL_DM";

void writeDocument(const Xml& root, ref id)
{
    Server& db = database();
    const auto document = warehouseDocument(id);
    auto header =
        db.records<ForeignHeader>(
              "select t.SYGNATURA, a.NUMER, k.NAZWA KONTRAHENT, k.NIP, s.SYMBOL MAGAZYN, m.SYMBOL MAGAZYN_DOCELOWY, a.BRUTTO_NETTO, a."
                  + replaced(detailsOf(table, table, locallyKnown), ", ", ", a.")
                  + " from DOKUMENT_MAGAZYNOWY a"
                    " left join TYP_DOKUMENTU_MAGAZYNOWEGO t on t.ID_TYPU=a.ID_TYPU left join KONTRAHENT k on k.ID_KONTRAHENTA=a.ID_KONTRAHENTA"
                    " left join MAGAZYN s on s.ID_MAGAZYNU=a.ID_MAGAZYNU"
                    " left join MAGAZYN m on m.ID_MAGAZYNU=a.ID_MAGAZYNU_DOCELOWEGO where a.ID_DOK_MAGAZYNOWEGO={}",
              id)
            .at(0);
    const Xml xml = root.add("DOKUMENT");
    xml.add("NAGLOWEK", header);
    // Packaging that runs against the document settles this delivery only.
    exchange_file::writePositions(xml, sqlText("ID_DOK_MAGAZYNOWEGO={} and RODZAJ_POZYCJI={}", id, document.ROZCHOD == 1 ? "R" : "P"),
                                  {maySeePrices(document), may("ArtykCenOZ", document.ID_MAGAZYNU)});
}

void writeDocuments(const std::vector<ref>& ids)
{
    if (ids.empty()) throw Refusal("Nie zaznaczono żadnych dokumentów magazynowych!");
    const Xml root(exchange_file::root);
    for (ref id : ids) writeDocument(root, id);
    exchange_file::save(root, ids.size() == 1 ? CLIP(warehouseDocument(ids[0]).NUMER) : "Dokumenty magazynowe");
}

// Between two warehouses of one database a transfer has brought its goods already.
void refuseKnownTransfer(Server& db, const ForeignHeader& header)
{
    if (anyRow(db,
               "from DOKUMENT_MAGAZYNOWY a join MAGAZYN s on s.ID_MAGAZYNU=a.ID_MAGAZYNU where a.RODZAJ_DOKUMENTU='MW' and a.NUMER={}"
               " and s.SYMBOL={} and a.ID_MAGAZYNU_DOCELOWEGO={}",
               header.NUMER, header.MAGAZYN, GLO::ID_MAGAZYNU))
        throw Refusal("Towar z przesunięcia " + CLIP(header.NUMER) + " przyjmuje dokument MP, który już jest w tym magazynie!");
}

Imported addDocument(const Xml& xml)
{
    Server& db = database();
    ForeignHeader header;
    xml.child("NAGLOWEK").read(header);
    auto document = warehouse::headerOfType(db, warehouse::typeWithSignature(db, GLO::ID_FIRMY, header.SYGNATURA));
    const auto here = db.value<std::string>("select SYMBOL from MAGAZYN where ID_MAGAZYNU={}", GLO::ID_MAGAZYNU);
    if (document.RODZAJ_DOKUMENTU == "MW" && same(header.MAGAZYN_DOCELOWY, here)) {  // the goods come in
        refuseKnownTransfer(db, header);
        document = warehouse::headerOfType(db, warehouse::typeWithSignature(db, GLO::ID_FIRMY, "PZ"));
    }
    const auto& kind = document.RODZAJ_DOKUMENTU;
    if (kind != "PZ" && kind != "WZ" && kind != "MW") throw Refusal("Dokumentów " + header.SYGNATURA + " nie można importować!");
    if (!may("DDokMag", GLO::ID_MAGAZYNU, document.ID_TYPU))
        throw Refusal(withMissingRight("Brak uprawnień na dodawanie dokumentów tego typu!", "DDokMag"));
    document.ID_MAGAZYNU = GLO::ID_MAGAZYNU;
    document.ID_UZYTKOWNIKA = GLO::ID_UZYTKOWNIKA;
    document.ID_PRACOWNIKA = GLO::ID_PRACOWNIKA;
    document.DATA = TODAY();
    document.ID_KONTRAHENTA = exchange_file::contractorOf(header.KONTRAHENT, header.NIP);
    document.BRUTTO_NETTO = isGross(header.BRUTTO_NETTO) ? "Brutto" : "Netto";
    if (kind == "MW") {
        const ref target = db.value<ref>("select ID_MAGAZYNU from MAGAZYN where ID_FIRMY={} and SYMBOL={} and ID_MAGAZYNU<>{}",
                                         GLO::ID_FIRMY, header.MAGAZYN_DOCELOWY, GLO::ID_MAGAZYNU);
        if (!target || !may("SYS", target)) throw Refusal("Nie można przesunąć towaru do magazynu " + header.MAGAZYN_DOCELOWY + "!");
        document.ID_MAGAZYNU_DOCELOWEGO = target;
    }
    const ref id = warehouse::addDocument(db, document);
    takeDetails(table, id, header, locallyKnown);
    if (kind == "WZ") db.call("HX_DodajDomDostaweDlaDok", id, +warehouse::ofWarehouse, document.ID_KONTRAHENTA);
    return addPositions(id, exchange_file::positionsIn({xml}));
}

void readInto(ref into)
{
    const auto documents = exchange_file::askAndRead();
    if (!documents) return;
    if (!into) return exchange_file::addDocuments(*documents, table, addDocument);
    const auto positions = exchange_file::positionsIn(*documents);
    MSG_INFORMACJA(addPositions(into, positions).told());
}
}

void IMPORT_EKSPORT_POZYCJE(DocumentFamily family, ref id, Exchange direction)
{
    if (family == DocumentFamily::order) return exchange_file::exchangeOrders(id, direction);
    doneOrWarned([&] {
        if (direction == exportDocuments) return writeDocuments(markedIds(MarkKind::warehouseDocuments));
        if (direction != importDocuments && !id) throw Refusal("Nie wskazano dokumentu!");
        if (direction == exportPositions) return writeDocuments({id});
        readInto(direction == importPositions ? id : ref());
    });
}
