#include "platform/siblings/jurmel/exchange.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/warehouse/documents.hpp"
#include "platform/services/vestran/documentrights.hpp"
#include "platform/services/vestran/marks.hpp"
#include "platform/services/vestran/messages.hpp"
#include "platform/services/vestran/rights.hpp"
#include "platform/siblings/halveto/contents.hpp"
#include "platform/siblings/halveto/files.hpp"
#include "platform/siblings/jurmel/positions.hpp"
#include "platform/tables/globals.hpp"
#include "platform/values/xml.hpp"
#include <fmt/format.h>

// <DOKUMENTY> holds <DOKUMENT>s, each a <NAGLOWEK> and its <POZYCJA>s, whose elements are the fields of the two groups.
namespace {
enum Direction { exportPositions, importPositions, importDocuments, exportDocuments };
constexpr text xmlFiles = "Pliki XML (*.xml)";

struct ForeignHeader : Group {
    COLUMN(std::string, SYGNATURA);
    COLUMN(std::string, NUMER);
    COLUMN(std::string, KONTRAHENT);
    COLUMN(std::string, NIP);
    COLUMN(std::string, MAGAZYN_DOCELOWY);  // its symbol
    COLUMN(std::string, BRUTTO_NETTO);
    COLUMN(std::string, UWAGI);
};

void writeDocument(const Xml& root, ref id)
{
    Server& db = database();
    const auto document = warehouseDocument(id);
    auto header =
        db.records<ForeignHeader>(
              "select t.SYGNATURA, a.NUMER, k.NAZWA KONTRAHENT, k.NIP, m.SYMBOL MAGAZYN_DOCELOWY, a.BRUTTO_NETTO, a.UWAGI from "
              "DOKUMENT_MAGAZYNOWY a"
              " left join TYP_DOKUMENTU_MAGAZYNOWEGO t on t.ID_TYPU=a.ID_TYPU left join KONTRAHENT k on k.ID_KONTRAHENTA=a.ID_KONTRAHENTA"
              " left join MAGAZYN m on m.ID_MAGAZYNU=a.ID_MAGAZYNU_DOCELOWEGO where a.ID_DOK_MAGAZYNOWEGO={}",
              id)
            .at(0);
    const Xml xml = root.add("DOKUMENT");
    xml.add("NAGLOWEK", header);
    // Packaging that runs against the document settles this delivery only.
    for (
        auto& position : db.records<ForeignPosition>(
            "select INDEKS_KATALOGOWY, KOD_KRESKOWY, NAZWA, round(ILOSC/PRZELICZNIK,6) ILOSC, JEDNOSTKA, CENA_NETTO, CENA_BRUTTO,"
            " round(price_after_discounts(100,RABAT,RABAT2,2)-100,2) RABAT, NR_SERII, DATA_WAZNOSCI, OPIS from POZYCJA_DOKUMENTU_MAGAZYNOWEGO_V"
            " where ID_DOK_MAGAZYNOWEGO={} and RODZAJ_POZYCJI={} and ILOSC>0 order by ID_POZ_DOK_MAG",
            id, document.ROZCHOD == 1 ? "R" : "P")) {
        if (!maySeePrices(document)) position.CENA_NETTO = position.CENA_BRUTTO = position.RABAT = 0;
        xml.add("POZYCJA", position);
    }
}

void writeDocuments(const std::vector<ref>& ids)
{
    if (ids.empty()) throw Refusal("Nie zaznaczono żadnych dokumentów magazynowych!");
    const Xml root("DOKUMENTY");
    for (ref id : ids) writeDocument(root, id);
    const std::string name = ids.size() == 1 ? std::string(warehouseDocument(ids[0]).NUMER) : "Dokumenty magazynowe";
    const std::string path = chooseFile("Eksport do pliku XML", FileChoice::Save, documentPath(name, "xml"), xmlFiles);
    if (path.empty()) return;
    writeFile(path, root.asFile());
    MSG_INFORMACJA("Zapisano plik " + path);
}

std::vector<ForeignPosition> positionsIn(const std::vector<Xml>& documents)
{
    std::vector<ForeignPosition> positions;
    for (const Xml& document : documents)
        for (const Xml& each : document.children("POZYCJA")) each.read(positions.emplace_back());
    return positions;
}

ref contractorOf(Server& db, const ForeignHeader& header)
{
    if (header.KONTRAHENT.empty()) return 0;
    const auto found = db.select<ref, bool>(
        "select ID_KONTRAHENTA, ZABLOKOWANY from KONTRAHENT where ID_FIRMY={} and NIP={} and (NIP<>'' or NAZWA={}) order by NAZWA<>{}",
        GLO::ID_FIRMY, header.NIP, header.KONTRAHENT, header.KONTRAHENT);
    if (found.empty()) throw Refusal("Nie znaleziono kontrahenta " + header.KONTRAHENT + "!");
    if (std::get<bool>(found[0])) throw Refusal("Kontrahent " + header.KONTRAHENT + " jest zablokowany!");
    return std::get<ref>(found[0]);
}

void addDocument(Server& db, const ForeignHeader& header, const std::vector<ForeignPosition>& positions)
{
    auto document = warehouse::headerOfType(db, warehouse::typeWithSignature(db, GLO::ID_FIRMY, header.SYGNATURA));
    const auto& kind = document.RODZAJ_DOKUMENTU;
    if (kind != "PZ" && kind != "WZ" && kind != "MW") throw Refusal("Dokumentów " + header.SYGNATURA + " nie można importować!");
    if (!POBIERZUPRAWNIENIE("DDokMag", GLO::ID_MAGAZYNU, document.ID_TYPU))
        throw Refusal("Brak uprawnień na dodawanie dokumentów tego typu!");
    document.ID_MAGAZYNU = GLO::ID_MAGAZYNU;
    document.ID_UZYTKOWNIKA = GLO::ID_UZYTKOWNIKA;
    document.ID_PRACOWNIKA = GLO::ID_PRACOWNIKA;
    document.DATA = TODAY();
    document.ID_KONTRAHENTA = contractorOf(db, header);
    document.BRUTTO_NETTO = isGross(header.BRUTTO_NETTO) ? "Brutto" : "Netto";
    if (kind == "MW") {
        const ref target = db.value<ref>("select ID_MAGAZYNU from MAGAZYN where ID_FIRMY={} and SYMBOL={} and ID_MAGAZYNU<>{}",
                                         GLO::ID_FIRMY, header.MAGAZYN_DOCELOWY, GLO::ID_MAGAZYNU);
        if (!target || !POBIERZUPRAWNIENIE("SYS", target))
            throw Refusal("Nie można przesunąć towaru do magazynu " + header.MAGAZYN_DOCELOWY + "!");
        document.ID_MAGAZYNU_DOCELOWEGO = target;
    }
    const ref id = warehouse::addDocument(db, document);
    updateRow(db, "DOKUMENT_MAGAZYNOWY", id, {{"UWAGI", Text<1000>(header.UWAGI)}});
    addPositions(id, positions);
}

// They stay open, so that the checks of the form decide about their approval.
void readDocuments(const std::vector<Xml>& documents)
{
    database().atomic([&] {
        for (const Xml& each : documents) {
            ForeignHeader header;
            each.child("NAGLOWEK").read(header);
            try {
                addDocument(database(), header, positionsIn({each}));
            } catch (const Refusal& why) {
                throw Refusal(fmt::format("Dokument {}:|{}", header.NUMER, why.what()));
            }
        }
    });
    MSG_INFORMACJA(fmt::format("Zaimportowano dokumentów: {}.|Są niezatwierdzone: proszę każdy otworzyć przyciskiem Popraw i zatwierdzić.",
                               documents.size()));
}

void readFrom(const std::string& path, ref into)
{
    if (path.empty()) return;
    const Xml root = Xml::parse(readFile(path));
    if (!root.is("DOKUMENTY")) throw Refusal("To nie jest plik z dokumentami programu Torvan!");
    if (!into) return readDocuments(root.children("DOKUMENT"));
    const auto positions = positionsIn(root.children("DOKUMENT"));
    addPositions(into, positions);
    MSG_INFORMACJA(fmt::format("Zaimportowano pozycji: {}.", positions.size()));
}
}

void IMPORT_EKSPORT_POZYCJE(int32 kind, ref id, int32 direction)
{
    if (kind != MarkKind::warehouseDocuments) return notThereYet("Import i eksport zamówień");
    doneOrWarned([&] {
        if (direction == exportDocuments) return writeDocuments(markedIds(kind));
        if (direction != importDocuments && !id) throw Refusal("Nie wskazano dokumentu!");
        if (direction == exportPositions) return writeDocuments({id});
        readFrom(chooseFile("Import z pliku XML", FileChoice::Open, GLO::CUDOCUMENTS, xmlFiles), direction == importPositions ? id : ref());
    });
}
