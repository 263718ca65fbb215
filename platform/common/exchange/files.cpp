#include "platform/common/exchange/files.hpp"
#include "platform/common/printouts/files.hpp"
#include "platform/common/printouts/words.hpp"
#include "platform/procedures/common/calls.hpp"
#include "platform/procedures/common/copying.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/contractors/taxnumber.hpp"
#include "platform/services/messages.hpp"
#include "platform/tables/globals.hpp"
#include "platform/tables/record.hpp"
#include "platform/tables/states.hpp"
#include <fmt/format.h>

namespace exchange_file {
namespace {
constexpr text xmlFiles = "Pliki XML (*.xml)";
}

void writePositions(const Xml& document, const std::string& positions, const MaySee& user)
{
    const std::string view = "POZYCJA_DOKUMENTU_MAGAZYNOWEGO_V";
    for (auto& position : database().records<ForeignPosition>(
             "select INDEKS_KATALOGOWY, KOD_KRESKOWY, NAZWA, round(ILOSC/PRZELICZNIK,6) ILOSC, JEDNOSTKA, CENA_NETTO, CENA_BRUTTO,"
             " CENA_DOKLADNA, CENA_NETTO_WAL, CENA_BRUTTO_WAL, CZB_MARZA, round(price_after_discounts(100,RABAT,RABAT2,2)-100,2) RABAT, "
             + detailsOf(view, view, "AKT_CEN_PRZY_DOSTAWIE, OPIS_CENY") + " from " + view + " where ILOSC>0 and " + positions
             + " order by ID_POZ_DOK_MAG")) {
        position.BEZPLATNA = user.prices && position.CENA_NETTO == 0;
        if (!user.prices || !user.purchasePrices) position.CZB_MARZA = 0;
        if (!user.prices) {
            position.CENA_NETTO = position.CENA_BRUTTO = position.CENA_DOKLADNA = position.CENA_NETTO_WAL = position.CENA_BRUTTO_WAL =
                position.RABAT = 0;
            position.CN_SPRZ_PZ = position.CB_SPRZ_PZ = position.CENA_N_KGO = position.CENA_B_KGO = 0;
        }
        document.add("POZYCJA", position);
    }
}

void save(const Xml& file, text proposedName)
{
    const std::string path = chooseFile("Eksport do pliku XML", FileChoice::Save, documentPath(proposedName, "xml"), xmlFiles);
    if (path.empty()) return;
    writeFile(path, file.asFile());
    MSG_INFORMACJA("Zapisano plik " + path);
}

std::optional<std::vector<Xml>> askAndRead()
{
    const std::string path = chooseFile("Import z pliku XML", FileChoice::Open, GLO::CUDOCUMENTS, xmlFiles);
    if (path.empty()) return std::nullopt;
    const Xml file = Xml::parse(readFile(path));
    if (!file.is(root)) throw Refusal("To nie jest plik z dokumentami programu Torvan!");
    return file.children("DOKUMENT");
}

std::vector<ForeignPosition> positionsIn(const std::vector<Xml>& documents)
{
    std::vector<ForeignPosition> positions;
    for (const Xml& document : documents)
        for (const Xml& each : document.children("POZYCJA")) each.read(positions.emplace_back());
    return positions;
}

void refuseUnfitCurrency(text symbol, decimal rate)
{
    if (!database().value<bool>("select 1 from WALUTY where SYM_WALUTY={}", symbol))
        throw Refusal("Nieznana waluta " + std::string(symbol) + "!");
    if (!(rate > 0)) throw Refusal("Kurs waluty musi być większy od zera!");
}

ref contractorOf(text name, text nip)
{
    if (name.empty()) return 0;
    const auto found = database().select<ref, bool>(
        "select ID_KONTRAHENTA, ZABLOKOWANY from KONTRAHENT where ID_FIRMY={} and SAM_NIP={} and (SAM_NIP<>'' or NAZWA={})"
        " order by NAZWA<>{}",
        GLO::ID_FIRMY, bareTaxNumber(nip), name, name);
    if (found.empty()) throw Refusal(fmt::format("Nie znaleziono kontrahenta {}!", name));
    if (std::get<bool>(found[0])) throw Refusal(fmt::format("Kontrahent {} jest zablokowany!", name));
    return std::get<ref>(found[0]);
}

namespace {
constexpr text fromFile = "Import z pliku XML";

// The document itself, or one that came of such a file before.
bool isHere(text table, const Xml& header)
{
    const std::string number = header.value("NUMER"), nip = bareTaxNumber(header.value("NIP")), name = header.value("KONTRAHENT");
    return !number.empty()
           && database().value<bool>(fmt::format("select 1 from KONTRAHENT k cross join {} d on d.ID_KONTRAHENTA=k.ID_KONTRAHENTA"
                                                 " where k.ID_FIRMY={{}} and k.SAM_NIP={{}} and (k.SAM_NIP<>'' or k.NAZWA={{}})"
                                                 " and (d.NUMER={{}} or exists (select 1 from LOG_ZMIAN l where l.OBIEKT={{}}"
                                                 " and l.ID_OBIEKTU=d.{} and l.NAZWA={{}} and l.OPIS={{}})) limit 1",
                                                 table, findTable(table)->id()->name),
                                     GLO::ID_FIRMY, nip, name, number, table, number, fromFile);
}

void leaveOutRepeated(std::vector<Xml>& documents, text table)
{
    std::string numbers;
    std::vector<Xml> others;
    for (const Xml& each : documents) {
        const Xml header = each.child("NAGLOWEK");
        if (isHere(table, header)) numbers = joined({numbers, header.value("NUMER")}, ", ");
        else others.push_back(each);
    }
    if (!numbers.empty()
        && !confirmedAgainstDefault("Dokumenty z tego pliku są już w programie: " + numbers + ".|Czy zaimportować je jeszcze raz?"))
        documents = std::move(others);
}
}

void addDocuments(std::vector<Xml> documents, text table, const std::function<Imported(const Xml&)>& add, text whatNext)
{
    leaveOutRepeated(documents, table);
    if (documents.empty()) return;
    std::string leftOut, doubts;
    database().atomic([&] {
        for (const Xml& each : documents) {
            const std::string number = each.child("NAGLOWEK").value("NUMER");
            try {
                const Imported positions = add(each);
                const auto ofDocument = [&](const std::string& lines) { return lines.empty() ? "" : "Dokument " + number + ": " + lines; };
                leftOut = joined({leftOut, ofDocument(positions.leftOut)}, "|");
                doubts = joined({doubts, ofDocument(positions.doubts)}, "|");
                database().run(call(HX_ZapiszDoLogu{.company = GLO::ID_FIRMY,
                                                    .warehouse = GLO::ID_MAGAZYNU,
                                                    .user = GLO::ID_UZYTKOWNIKA,
                                                    .row = positions.document,
                                                    .table = table,
                                                    .request = EditState::added,
                                                    .label = number,
                                                    .description = fromFile}));
            } catch (const Refusal& why) {
                throw Refusal(fmt::format("Dokument {}:|{}", number, why.what()));
            }
        }
    });
    MSG_INFORMACJA(withLeftOut(fmt::format("Zaimportowano dokumentów: {}.|{}", documents.size(), whatNext), leftOut, doubts));
}
}
