// New articles from a CSV file whose first line names its columns. The user sees what each row would do before anything is stored.
#include "platform/engine/programs.hpp"
#include "platform/kadris/lists.hpp"
#include "platform/kadris/window.hpp"
#include "platform/procedures/articles/exchange.hpp"
#include "platform/procedures/common/calls.hpp"
#include "platform/procedures/prices/saleprices.hpp"
#include "platform/procedures/rights/fields.hpp"
#include "platform/services/amounts.hpp"
#include "platform/services/csv.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/operations.hpp"
#include "platform/services/pictures.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/services/texts.hpp"
#include "platform/values/foreign.hpp"
#include <fmt/format.h>
#include <set>

namespace {

struct Line : Group {
    COLUMN(std::string, NAZWA);
    COLUMN(std::string, INDEKS_KATALOGOWY);
    COLUMN(std::string, INDEKS_HANDLOWY);
    COLUMN(std::string, KOD_KRESKOWY);
    COLUMN(std::string, JEDNOSTKA);
    COLUMN(std::string, VAT);
    COLUMN(std::string, KATEGORIA);
    COLUMN(std::string, CENA_ZAKUPU);
    COLUMN(std::string, CENA_SPRZEDAZY);
    COLUMN(std::string, WALUTA_SPRZEDAZY);
    std::string fault;
    ref category, unit;
};
constexpr std::size_t nameLength = 40, codeLength = 20;

// As the list of articles heads them when it is exported.
constexpr std::pair<text, text> alsoNamed[] = {{"J.M.", "JEDNOSTKA"},
                                               {"VAT_SPRZ.", "VAT"},
                                               {"CENA_ZAKUPU_NETTO", "CENA_ZAKUPU"},
                                               {"CENA_SPRZEDAZY_NETTO", "CENA_SPRZEDAZY"},
                                               {"WAL._SPRZEDAZY", "WALUTA_SPRZEDAZY"}};

std::string fieldNamed(text heading)
{
    const std::string name = replaced(TEKSTZPOLNAANG(CLIP(heading)), " ", "_");
    const auto known = std::ranges::find_if(alsoNamed, [&](const auto& other) { return same(other.first, name); });
    return known == std::end(alsoNamed) ? name : std::string(known->second);
}

// Spreadsheets turn 23% into 0,23 and 23,00.
std::string vatCodeOf(text written)
{
    const std::string code = UPPER(CLIP(replaced(written, "%", "")));
    const auto rate = code.empty() ? std::nullopt : foreignNumber(code);
    return rate ? articles::exchangedVatCode(*rate > 0 && *rate < 1 ? toPlaces(*rate * 100, 2) : *rate) : code;
}

void complete(Server& db, Line& line)
{
    line.category = line.KATEGORIA.empty() ? db.value<ref>(
                        "select top 1 ID_KATEGORII from KATEGORIA_ARTYKULU where ID_MAGAZYNU={} order by DOMYSLNA desc", GLO::ID_MAGAZYNU)
                                           : db.value<ref>("select ID_KATEGORII from KATEGORIA_ARTYKULU where ID_MAGAZYNU={} and NAZWA={}",
                                                           GLO::ID_MAGAZYNU, line.KATEGORIA);
    if (line.JEDNOSTKA.empty()) line.JEDNOSTKA = POBIERZPARAMKONF("s", "DomJedMag");
    line.unit = db.value<ref>("select ID_JEDNOSTKI from JEDNOSTKA where ID_ARTYKULU is null and ID_FIRMY={}"
                              " and rtrim(SKROT, '.')=rtrim({}, '.')",
                              GLO::ID_FIRMY, line.JEDNOSTKA);
    line.VAT = vatCodeOf(line.VAT);
    if (line.VAT.empty()) line.VAT = db.value<std::string>("select KOD_VAT from KATEGORIA_ARTYKULU where ID_KATEGORII={}", line.category);
}

bool isTaken(Server& db, text table, text column, text value)
{
    return !value.empty()
           && db.value<bool>(fmt::format("select 1 from {} where {}", table, column)
                             + sqlText("={} and ID_MAGAZYNU={}", value, GLO::ID_MAGAZYNU));
}

text faultOf(Server& db, const Line& line)
{
    if (line.NAZWA.empty()) return "brak nazwy";
    if (line.INDEKS_KATALOGOWY.empty()) return "brak indeksu katalogowego";
    if (lengthOf(line.NAZWA) > nameLength) return "nazwa dłuższa niż 40 znaków";
    for (const std::string& code : {line.INDEKS_KATALOGOWY, line.INDEKS_HANDLOWY, line.KOD_KRESKOWY}) {
        if (lengthOf(code) > codeLength) return "indeks lub kod dłuższy niż 20 znaków";
        if (isMangledCode(code)) return "arkusz zamienił kod na liczbę";
    }
    if (isTaken(db, "ARTYKUL", "INDEKS_KATALOGOWY", line.INDEKS_KATALOGOWY)) return "artykuł o tym indeksie już istnieje";
    if (isTaken(db, "KOD_KRESKOWY", "KOD_KRESKOWY", line.KOD_KRESKOWY) || isTaken(db, "ARTYKUL", "KOD_KRESKOWY", line.KOD_KRESKOWY))
        return "kod kreskowy jest zajęty";
    if (line.category == 0) return "nieznana kategoria";
    if (line.unit == 0) return "nieznana jednostka";
    if (!VATQ.find(&VatRate::KOD, line.VAT)) return "nieznana stawka VAT";
    if (!foreignPrice(line.CENA_ZAKUPU) || !foreignPrice(line.CENA_SPRZEDAZY)) return "błędna cena";
    if (!line.CENA_SPRZEDAZY.empty() && !line.WALUTA_SPRZEDAZY.empty() && !same(line.WALUTA_SPRZEDAZY, GLO::WAL_BAZOWA))
        return "cena sprzedaży w walucie";
    if (!line.CENA_ZAKUPU.empty() && !mayWrite("ARTYKUL", "CENA_ZAKUPU_NETTO", GLO::ID_MAGAZYNU)) return "brak uprawnień do cen zakupu";
    if (!line.CENA_SPRZEDAZY.empty() && !mayWrite("CENA_ARTYKULU", "CENA_NETTO", GLO::ID_MAGAZYNU))
        return "brak uprawnień do cen sprzedaży";
    return "";
}

void judge(Server& db, std::span<Line> lines)
{
    std::set<std::string> indexes, barcodes;
    for (Line& line : lines) {
        complete(db, line);
        line.fault = faultOf(db, line);
        if (!line.fault.empty()) continue;
        if (!indexes.insert(folded(line.INDEKS_KATALOGOWY)).second) line.fault = "indeks powtarza się w pliku";
        else if (!line.KOD_KRESKOWY.empty() && !barcodes.insert(folded(line.KOD_KRESKOWY)).second) line.fault = "kod powtarza się w pliku";
    }
}

// The file's sale price goes into the category's default column; the others follow from their markups, as in the article's form.
void addPrices(Server& db, ref article, const Line& line)
{
    const std::string ofArticle = sqlText(" where ID_ARTYKULU={}", article);
    const std::string grossFollows = "update CENA_ARTYKULU set " + prices::otherSideOfPrice("Netto");
    db.call("HX_WprowadzCenyDlaArt", article, line.category, 1);
    if (db.value<int>("select count(*) from CENA_ARTYKULU" + ofArticle) == 0) {  // the category names no columns
        db.execute("insert into CENA_ARTYKULU (ID_CENY, ID_ARTYKULU, CENA_NETTO, PRZELICZNIK_WAL, AKT_CEN_PRZY_DOSTAWIE)"
                   " select ID_CENY, {}, {}, 1, 1 from CENA where ID_FIRMY={}",
                   article, ROUND(*foreignPrice(line.CENA_ZAKUPU), 0.01), GLO::ID_FIRMY);
        db.execute("update ARTYKUL set ID_CENY_DOM=(select ID_CENY from CENA where ID_FIRMY={} order by KOLEJNOSC limit 1)" + ofArticle,
                   GLO::ID_FIRMY);
        db.run(grossFollows + ofArticle);
    }
    if (line.CENA_SPRZEDAZY.empty()) return;
    const std::string standard = ofArticle + sqlText(" and ID_CENY=(select ID_CENY_DOM from ARTYKUL where ID_ARTYKULU={})", article);
    db.execute("update CENA_ARTYKULU set CENA_NETTO={}" + standard, ROUND(*foreignPrice(line.CENA_SPRZEDAZY), 0.01));
    db.run(grossFollows + standard);
}

void add(Server& db, const Line& line)
{
    decimal bought = *foreignPrice(line.CENA_ZAKUPU);
    const ref article = articles::addFromFile(db,
                                              {.warehouse = GLO::ID_MAGAZYNU,
                                               .category = line.category,
                                               .unit = line.unit,
                                               .catalogueIndex = line.INDEKS_KATALOGOWY,
                                               .tradeIndex = line.INDEKS_HANDLOWY,
                                               .barcode = line.KOD_KRESKOWY},
                                              {{"NAZWA", line.NAZWA},
                                               {"RODZAJ", POBIERZPARAMKONF("s", "DomRodzajArt")},
                                               {"VAT_ZAKUPU", line.VAT},
                                               {"VAT_SPRZEDAZY", line.VAT},
                                               {"CENA_ZAKUPU_NETTO", bought},
                                               {"CENA_ZAKUPU_BRUTTO", OBLICZBRUTTO(bought, line.VAT, 0.01)}});
    addPrices(db, article, line);
    db.run(call(HX_ZapiszDoLogu{.company = GLO::ID_FIRMY,
                                .warehouse = GLO::ID_MAGAZYNU,
                                .user = GLO::ID_UZYTKOWNIKA,
                                .row = article,
                                .table = "Artykul",
                                .request = insertRecord,
                                .label = line.NAZWA,
                                .description = "Import z pliku CSV"}));
}

class ImportCsv final : public WINDOWMANAGER {
public:
    ImportCsv() : WINDOWMANAGER("ImportCsv_Brw", "Import artykułów z pliku CSV")
    {
        Lines.emptyText = "Wybierz plik (F3)";
        FirstField = &File;
        layout(column(Hint, Names, Lines, Summary, Ignored, row(File, stretch(), Import, Close)));
    }
private:
    std::int64_t sound() const { return std::ranges::count(lines, "", &Line::fault); }

    void fill(Row& row)
    {
        if (!current.fault.empty()) row.colour = rgb(192, 0, 0);
    }

    byte load()
    {
        std::string path = chooseFile("Plik z artykułami", FileChoice::Open, GLO::CUDOCUMENTS, "Pliki CSV (*.csv *.txt)");
        Blob file;
        if (path.empty()) return goOn;
        if (!PLIKTOBLOB(path, file)) return refuse("Nie można odczytać pliku:|" + path);
        auto table = parseCsv(file.bytes);
        if (table.empty() || std::ranges::none_of(table[0], [](text name) { return same(name, "NAZWA"); }))
            return refuse("Pierwszy wiersz pliku musi zawierać nazwy kolumn, w tym NAZWA!");
        lines.assign(table.size() - 1, {});
        std::string ignored;
        for (std::size_t i = 0; i < table[0].size(); ++i)
            if (!take(table, i)) ignored += (ignored.empty() ? "Tych kolumn import nie czyta: " : ", ") + CLIP(table[0][i]);
        Ignored.caption = ignored;
        judge(database(), lines);
        Summary.caption = fmt::format("Do dodania: {}. Zostanie pominiętych: {}.", sound(), std::ssize(lines) - sound());
        Import.disabled = sound() == 0;
        Lines.reload();
        return goOn;
    }

    // False = it says something that nobody reads.
    bool take(const std::vector<std::vector<std::string>>& table, std::size_t column)
    {
        const std::string name = fieldNamed(table[0][column]);
        bool unread = false;
        for (std::size_t at = 1; at < table.size(); ++at) {
            if (column >= table[at].size()) continue;
            const std::string cell = WYTNIJZNAKIZOPISU(table[at][column]);
            if (Field field = Record(lines[at - 1]).field(name)) field.set(cell);
            else unread = unread || !cell.empty();
        }
        return !unread;
    }

    // Judged again under the write lock: somebody may have added the same articles meanwhile.
    static bool addSound(std::span<Line> batch)
    {
        judge(database(), batch);
        for (const Line& line : batch)
            if (line.fault.empty()) add(database(), line);
        return true;
    }

    // In batches, between which other users can save. After a failure the same file adds what is left.
    void store()
    {
        constexpr std::size_t batchSize = 200;
        for (std::size_t done = 0; done < lines.size(); done += batchSize) {
            if (!inTransaction([&] { return addSound(std::span(lines).subspan(done, std::min(batchSize, lines.size() - done))); })) {
                auto added = std::ranges::count(std::span(lines).first(done), "", &Line::fault);
                return MSG_OSTRZEZENIE(
                    (added ? fmt::format("Import przerwany. Dodano artykułów: {}.|", added) : "Nie dodano żadnego artykułu.|")
                    + FILEERRORMSG());
            }
            letOthersWrite();
        }
        MSG_INFORMACJA(fmt::format("Dodano artykułów: {}. Pominięto wierszy: {}.", sound(), std::ssize(lines) - sound()));
        finish(completed);
    }

    std::vector<Line> lines;
    Line current;
    Label Hint{*this, "Pierwszy wiersz pliku nazywa kolumny; dwie pierwsze z poniższych są wymagane, ceny są netto:"};
    Label Names{*this, "Nazwa; Indeks katalogowy; Indeks handlowy; Kod kreskowy; Jednostka; VAT; Kategoria; Cena zakupu; Cena sprzedaży"};
    MemoryList Lines{*this,
                     lines,
                     current,
                     {{"Nazwa", current.NAZWA, "", 30},
                      {"Indeks katalogowy", current.INDEKS_KATALOGOWY, "", 17},
                      {"J.m.", current.JEDNOSTKA, "", 6},
                      {"VAT", current.VAT, "", 4},
                      {"Cena zakupu", current.CENA_ZAKUPU, "", 12},
                      {"Cena sprzedaży", current.CENA_SPRZEDAZY, "", 14},
                      {"Powód pominięcia", current.fault, "", 34}},
                     &ImportCsv::fill};
    Label Summary{*this, ""}, Ignored{*this, ""};
    Button File{*this, "Wybierz &plik", &ImportCsv::load, {.icon = "import", .key = Key::F3}};
    Button Import{*this, "&Importuj", &ImportCsv::store, {.disabled = true, .icon = "zapisz", .key = Key::F10}};
    Button Close{*this, command::close, &ImportCsv::cancels};
};

}

void IMPORTCSV_BRW()
{
    if (mayOrWarned("DArtyk", GLO::ID_MAGAZYNU)) ImportCsv{}.Run();
}
