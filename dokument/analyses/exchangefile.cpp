// The positions of a warehouse document to and from a dBase file, which also tells the receiver how to make their articles.
#include "dokument/analyses.hpp"
#include "platform/common/printouts/files.hpp"
#include "platform/engine/programs.hpp"
#include "platform/kadris/window.hpp"
#include "platform/procedures/articles/articles.hpp"
#include "platform/procedures/articles/exchange.hpp"
#include "platform/procedures/common/amounts.hpp"
#include "platform/procedures/common/arrivals.hpp"
#include "platform/procedures/common/holders.hpp"
#include "platform/procedures/prices/prices.hpp"
#include "platform/procedures/rights/fields.hpp"
#include "platform/procedures/sessions/unsaved.hpp"
#include "platform/procedures/warehouse/calls.hpp"
#include "platform/procedures/warehouse/presets.hpp"
#include "platform/services/amounts.hpp"
#include "platform/services/command.hpp"
#include "platform/services/documentrights.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/session.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include "platform/tables/dokument_magazynowy.hpp"
#include "platform/values/dbase.hpp"
#include <algorithm>
#include <cmath>
#include <fmt/format.h>

namespace {

Text<250> exchangePath;
const OfUser lastPath{exchangePath};

std::vector<DbaseTable::Column> fileColumns()
{
    constexpr auto C = DbaseTable::Characters, N = DbaseTable::Number, D = DbaseTable::Day, L = DbaseTable::Logical;
    return {{"TOW_USL", N, 1},       {"NAZWA_ART", C, 35},    {"OPIS_ART", C, 35},      {"NR_HANDL", C, 20},     {"NR_KATAL", C, 20},
            {"PLU", N, 6},           {"BARKOD", C, 20},       {"IDENT_KAT", N, 8},      {"STAN", N, 11, 3},      {"STAN_FAKT", N, 11, 3},
            {"STAN_MIN", N, 11, 3},  {"STAN_MAX", N, 11, 3},  {"CENA", N, 11, 2},       {"CENAX", N, 11, 2},     {"NARZUT_A", N, 8, 4},
            {"CENA_A", N, 11, 2},    {"CENA_AX", N, 11, 2},   {"UPUST_B", N, 6, 2},     {"CENA_B", N, 11, 2},    {"CENA_BX", N, 11, 2},
            {"UPUST_C", N, 6, 2},    {"CENA_C", N, 11, 2},    {"CENA_CX", N, 11, 2},    {"CENAEWID", N, 11, 2},  {"ZAMOWIENIA", N, 11, 3},
            {"ZAMREZER", N, 11, 3},  {"ZAMOWDOST", N, 11, 3}, {"CENAWALWE", N, 15, 4},  {"NARZUTWAL", N, 8, 4},  {"CENAWALWY", N, 15, 4},
            {"JEDN_M", C, 7},        {"JM_PODZIEL", L, 1},    {"STAWKA_VAT", N, 5, 2},  {"ST_VAT_ZAK", N, 5, 2}, {"SWW_KU", C, 10},
            {"PKWIU", C, 14},        {"PCN", C, 9},           {"WAL_KOD", C, 3},        {"WAL_KURS", N, 12, 6},  {"WAL_KURSS", N, 12, 6},
            {"WAL_DATA", D, 8},      {"CLO", N, 6, 2},        {"TRANSPORT", N, 6, 2},   {"AKCYZA_PR", N, 6, 2},  {"AKCYZA", N, 9, 2},
            {"PODATEK", N, 6, 2},    {"KOSZT_PROC", N, 6, 2}, {"CERTYFIKAT", L, 1},     {"CERTYFOPIS", C, 35},   {"CERTYFDATA", D, 8},
            {"PROD_MNOZ", N, 11, 3}, {"LOKACJA", C, 15},      {"WAGA_JM_KG", N, 10, 4}, {"ID_KAT", N, 4},        {"NAZWA_KAT", C, 25},
            {"KSTAWKAVAT", N, 6, 2}, {"CENAWE", N, 13, 2},    {"CENAWEX", N, 13, 2},    {"DATA_WAZN", D, 8},     {"NR_SERII", C, 10},
            {"STAWKAVATP", N, 5, 2}, {"DATA", D, 8},          {"ILOSC", N, 11, 3}};
}

struct ExchangedPosition : Group {
    COLUMN(decimal, ILOSC);
    COLUMN(decimal, CENA);
    COLUMN(decimal, CENAX);
    COLUMN(decimal, STAWKAVATP);

    decimal rate() const { return std::max<decimal>(STAWKAVATP, 0); }
    // Other programs may fill one side only.
    Amount price() const { return CENAX == 0 ? fromNet(CENA, rate()) : CENA == 0 ? fromGross(CENAX, rate()) : Amount{CENA, CENAX}; }
};

// --- Export

std::string rateOf(const std::string& code, const std::string& field)
{
    return ", case " + code + " when 'ZW' then -1 when 'NP' then -2 else cast(" + code + " as real) end as " + field;
}

// Net and gross in a price column of the article's category, counted from 0. The file knows no currency.
std::string salePrices(int place, const std::string& field)
{
    const std::string ofColumn = "(a.ID_ARTYKULU, (select ID_CENY from CENA_KATEGORII where ID_KATEGORII = a.ID_KATEGORII"
                                 " order by ID_CENY limit 1 offset "
                                 + std::to_string(place) + ")) as " + field;
    return ", HX_Func_CenaNettoBazowa" + ofColumn + ", HX_Func_CenaBruttoBazowa" + ofColumn + "X";
}

// Columns named as the file's fields. The file knows no factor, so unit and prices are those of the storage unit, as the quantity is.
// Strict readers refuse a digit in a logical field, so only a certificate is written, not the lack of one.
std::string exportQuery(ref document)
{
    return "select case p.RODZAJ_ARTYKULU when 'T' then 1 when 'U' then 2 when 'O' then 3 when 'P' then 4 else 0 end as TOW_USL,"
           " a.NAZWA as NAZWA_ART, a.NAZWA2 as OPIS_ART, a.INDEKS_HANDLOWY as NR_HANDL, a.INDEKS_KATALOGOWY as NR_KATAL, a.PLU as PLU, "
           + articles::codeOfOne
           + " as BARKOD, a.STAN_MINIMALNY as STAN_MIN, a.STAN_MAKSYMALNY as STAN_MAX, a.CENA_ZAKUPU_NETTO as CENAWE,"
             " a.CENA_ZAKUPU_BRUTTO as CENAWEX, coalesce(j.SKROT, p.JEDNOSTKA) as JEDN_M, 'T' as JM_PODZIEL, a.SWWKU as SWW_KU,"
             " a.PKWIU as PKWIU, iif(a.CERTYFIKAT, '1', '') as CERTYFIKAT, a.NAZWA_CERTYFIKATU as CERTYFOPIS,"
             " a.DATA_CERTYFIKATU as CERTYFDATA, iif(a.ID_KATEGORII <= 9999, a.ID_KATEGORII, 0) as ID_KAT, k.NAZWA as NAZWA_KAT,"
             " p.CENA_NETTO_R * 1.0 / p.PRZELICZNIK as CENA, p.CENA_BRUTTO_R * 1.0 / p.PRZELICZNIK as CENAX, p.DATA_WAZNOSCI as DATA_WAZN,"
             " p.NR_SERII as NR_SERII, p.DATA as DATA, p.ILOSC as ILOSC"
           + rateOf("a.VAT_SPRZEDAZY", "STAWKA_VAT") + rateOf("a.VAT_ZAKUPU", "ST_VAT_ZAK") + rateOf("k.KOD_VAT", "KSTAWKAVAT")
           + rateOf("p.KOD_VAT", "STAWKAVATP") + salePrices(0, "CENA_A") + salePrices(1, "CENA_B") + salePrices(2, "CENA_C")
           + sqlText(
               " from A1_POZYCJA p join ARTYKUL a on a.ID_ARTYKULU = p.ID_ARTYKULU"
               " left join KATEGORIA_ARTYKULU k on k.ID_KATEGORII = a.ID_KATEGORII left join JEDNOSTKA j on j.ID_JEDNOSTKI = a.ID_JEDNOSTKI"
               " where p.ID_DOK_MAGAZYNOWEGO = {} and p.ILOSC <> 0 order by p.ID_POZ_DOK_MAG",
               document);
}

// The file's prices end at the grosz. Where that would change the value, as for pieces sold by the hundred, some go a grosz dearer.
std::vector<ExchangedPosition> inWholeGrosze(const ExchangedPosition& exact, bool byGross)
{
    const decimal price = byGross ? exact.CENAX : exact.CENA, value = money(price * exact.ILOSC);
    if (money(money(price) * exact.ILOSC) == value) return {exact};
    const auto part = [&](decimal quantity, decimal each) {
        const Amount both = (byGross ? fromGross : fromNet)(money(each), exact.rate());
        return ExchangedPosition{.ILOSC = quantityOf(quantity), .CENA = both.net, .CENAX = both.gross, .STAWKAVATP = exact.STAWKAVATP};
    };
    const decimal lower = std::floor(toPlaces(price / grosz, 6)) * grosz, dearer = std::round((value - money(lower * exact.ILOSC)) / grosz);
    if (dearer <= 0) return {part(exact.ILOSC, lower)};
    if (dearer >= exact.ILOSC) return {part(exact.ILOSC, lower + grosz)};
    return {part(exact.ILOSC - dearer, lower), part(dearer, lower + grosz)};
}

class Export {
public:
    void add(const Rows& positions, std::size_t place)
    {
        DbaseTable::Line line(file.columns.size());
        const auto field = [&](text name) -> Value& { return line.at(std::size_t(file.find(name))); };
        for (std::size_t i = 0; i < positions.names.size(); ++i) field(positions.names[i]) = positions.rows[place][i];
        if (!seesPurchasePrices) field("CENAWE") = field("CENAWEX") = Value();
        if (!seesSalePrices)
            for (text name : {"CENA_A", "CENA_AX", "CENA_B", "CENA_BX", "CENA_C", "CENA_CX"}) field(name) = Value();
        ExchangedPosition exact;
        Server::read(positions, place, exact);
        if (toPlaces(exact.ILOSC, 3) != quantityOf(exact.ILOSC)) ++rounded;
        const auto parts = inWholeGrosze(exact, isGross(DOKMAG.BRUTTO_NETTO));
        if (parts.size() > 1) ++divided;
        for (const ExchangedPosition& part : parts) {
            std::tie(field("ILOSC"), field("CENA"), field("CENAX")) = std::tuple(part.ILOSC, part.CENA, part.CENAX);
            file.lines.push_back(line);
        }
    }

    void write(const std::string& path) const
    {
        writeFile(path, file.bytes(DbaseTable::Letters::Mazovia));
        std::string told = "Pozycje zostały wyeksportowane do pliku " + path + ".";
        if (divided) told += fmt::format("|Pozycje o cenie z ułamkiem grosza ({}) podzielono na dwie, aby zachować ich wartość.", divided);
        if (rounded) told += fmt::format("|Uwaga: ilości na pozycjach ({}) zaokrąglono do trzech miejsc po przecinku!", rounded);
        MSG_INFORMACJA(told);
    }
private:
    DbaseTable file{.columns = fileColumns()};
    const bool seesPurchasePrices = may("ArtykCenOZ", DOKMAG.ID_MAGAZYNU);
    const bool seesSalePrices = maySeeSalePrices(DOKMAG.ID_MAGAZYNU);
    int divided = 0, rounded = 0;
};

void exportPositions(const std::string& path)
{
    if (const text right = missingForPrices(DOKMAG); !right.empty())
        throw Refusal(withMissingRight("Brak uprawnień na oglądanie cen tego dokumentu!", right));
    Rows positions;
    asSaved(database(), [&] { positions = database().run(exportQuery(DOKMAG.ID_DOK_MAGAZYNOWEGO)); });
    Export all;
    for (std::size_t place = 0; place < positions.rows.size(); ++place) all.add(positions, place);
    all.write(path);
}

std::string chooseTarget()
{
    const std::string path = CLIP(chooseFile("Zapisz jako ...", FileChoice::Save, exchangePath, "Pliki wymiany (*.dbf *.DBF)"));
    return path.empty() || contains(path, ".dbf") ? path : path + ".dbf";
}

// --- Import

// Whatever stands in the fields that are not used does no harm.
Rows readExchangeFile(const std::string& path)
{
    std::vector<text> used;
    for (const auto* layout : {&layoutOf<WU_ArtykulZPlikuWymiany>(), &layoutOf<ExchangedPosition>()})
        for (const ColumnInfo& column : layout->columns) used.emplace_back(column.name);
    DbaseTable file = DbaseTable::parse(readFile(path), DbaseTable::Letters::Mazovia, used);
    for (const char* needed : {"TOW_USL", "NAZWA_ART", "NR_KATAL", "JEDN_M", "ILOSC", "CENA", "CENAX", "STAWKAVATP"})
        if (file.find(needed) < 0) throw BadFile(std::string("To nie jest plik z pozycjami: brak pola ") + needed + ".");
    Rows all{{}, std::move(file.lines)};
    for (const auto& column : file.columns) all.names.push_back(UPPER(column.name));
    return all;
}

// A record that fails is left out, and told at the end.
class Import {
public:
    Import(Rows file, bool updatePrices) : file(std::move(file)), updatePrices(updatePrices) {}

    // In batches, between which other users can save.
    void run()
    {
        constexpr std::size_t batchSize = 100;
        const std::size_t all = file.rows.size();
        PleaseWait wait("TORVAN: Proszę czekać ...", "Import pozycji ...");
        for (std::size_t done = 0; done < all; done += batchSize) {
            wait.step(std::int64_t(done), std::int64_t(all));
            const bool stored = inTransaction([&] {
                for (std::size_t record = done; record < std::min(all, done + batchSize); ++record) take(record);
                return true;
            });
            if (!stored) throw Refusal(fmt::format("Import przerwany po {} z {} pozycji.|{}", done, all, FILEERRORMSG()));
            letOthersWrite();
        }
    }

    void tellOmissions() const
    {
        constexpr std::size_t mostTold = 5;
        std::string told = fmt::format("Nie dodano pozycji: {}.", failures.size());
        for (std::size_t i = 0; i < std::min(mostTold, failures.size()); ++i) told += "||" + failures[i];
        if (!failures.empty()) MSG_OSTRZEZENIE(failures.size() > mostTold ? told + "||…" : told);
        if (skipped && ofServices)
            MSG_OSTRZEZENIE("Na dokumencie specyfikacji usług można wprowadzać jedynie usługi!|Opuszczam pozycje z towarami.");
        if (skipped && !ofServices)
            MSG_OSTRZEZENIE("Usługi można wprowadzać jedynie na dokument specyfikacji usług!|Opuszczam pozycje z usługami.");
        if (takenBarcodes > 0)
            MSG_OSTRZEZENIE("Pominięto kody kreskowe, które mają już inne artykuły (" + std::to_string(takenBarcodes) + "), np. "
                            + takenBarcode + ".");
        if (!keptPrices.empty()) MSG_OSTRZEZENIE("Nie zmieniono cen artykułów, które są właśnie poprawiane:" + keptPrices);
    }
private:
    void take(std::size_t record)
    {
        WU_ArtykulZPlikuWymiany article;
        ExchangedPosition position;
        Server::read(file, record, article);
        Server::read(file, record, position);
        article.company = GLO::ID_FIRMY;
        article.warehouse = DOKMAG.ID_MAGAZYNU;
        article.updatePrices = updatePrices;
        if (!mayWrite("ARTYKUL", "CENA_ZAKUPU_NETTO", article.warehouse)) article.CENAWE = article.CENAWEX = 0;
        if (isService(article) != ofServices) skipped = true;
        else if (const std::string failure = store(article, position); !failure.empty())
            failures.push_back(CLIP(article.NAZWA_ART.blank() ? text(article.NR_KATAL) : text(article.NAZWA_ART)) + ":|" + failure);
    }

    static bool isService(const WU_ArtykulZPlikuWymiany& article)
    {
        const auto known =
            rows<bool>("select RODZAJ like 'U%' from ARTYKUL where ID_ARTYKULU = {}", articles::knownArticle(database(), article));
        return known.empty() ? article.TOW_USL == articles::exchangedService : std::get<0>(known[0]);
    }

    // The file counts in storage units and prices the unit that it names.
    static decimal factorOf(ref article, text unit)
    {
        const auto storage = prices::findUnit(database(), article), named = prices::findUnit(database(), article, 0, unit, GLO::ID_FIRMY);
        return storage && named && storage->id != named->id ? named->factor : 1;
    }

    // Answers what went wrong.
    std::string store(const WU_ArtykulZPlikuWymiany& article, const ExchangedPosition& position)
    {
        const std::string vatCode = articles::exchangedVatCode(position.STAWKAVATP);
        if (!one<bool>("select 1 from STAWKA_VAT where KOD_VAT = {}", vatCode)) return "Nieznana stawka VAT: " + vatCode + "!";
        if (position.ILOSC <= 0) return "Ilość na pozycji musi być większa od zera!";
        if (position.CENA < 0 || position.CENAX < 0) return "Cena nie może być ujemna!";
        if (!mayAddArticles && !articles::knownArticle(database(), article))
            return "Nie ma takiego artykułu w kartotece. Brak uprawnienia: " + nameOfRight("DArtyk");
        const auto found = tryRows<ref, bool, std::string, bool>(call(article));
        if (found.empty()) return FILEERRORMSG();
        const auto [id, barcodeTaken, unit, inForm] = found[0];
        if (inForm)
            keptPrices += "|" + CLIP(article.NAZWA_ART.blank() ? text(article.NR_KATAL) : text(article.NAZWA_ART))
                          + heldBy(database(), one<ref>("select SEMAFOR from ARTYKUL where ID_ARTYKULU={}", id));
        if (barcodeTaken && takenBarcodes++ == 0) takenBarcode = article.BARKOD;
        warehouse::NewPosition typed{
            .article = id, .unit = unit, .factor = factorOf(id, unit), .vatCode = vatCode, .price = position.price()};
        if (const std::string refusal = refusalOf(database(), [&] { bringWithinRights(typed); }); !refusal.empty()) return refusal;
        const QZ_ZatwierdzPozycje stored{.document = DOKMAG.ID_DOK_MAGAZYNOWEGO,
                                         .invoice = invoice,
                                         .article = id,
                                         .unit = unit,
                                         .factor = typed.factor,
                                         .quantity = position.ILOSC,
                                         .vatCode = vatCode,
                                         .net = typed.price.net,
                                         .gross = typed.price.gross,
                                         .currencyNet = typed.currencyPrice.net,
                                         .currencyGross = typed.currencyPrice.gross,
                                         .discount = std::fabs(typed.discount),
                                         .discountSign = typed.discount < 0 ? 0 : 2,
                                         .documentDiscount = std::fabs(discount),
                                         .documentDiscountSign = discount < 0 ? 0 : 2,
                                         .withdrawal = withdrawal,
                                         .isNew = true,
                                         .priceSource = typed.priceSource};
        const auto made = tryRows<ref>(call(stored));
        if (made.empty()) return FILEERRORMSG();
        describe(std::get<0>(made[0]), id, position.ILOSC);
        return "";
    }

    // The call stores what it is given, as from a form, which would have greyed the price.
    static void bringWithinRights(warehouse::NewPosition& position)
    {
        Server& db = database();
        warehouse::bringWithinRights(db, warehouse::openDocument(db, DOKMAG.ID_DOK_MAGAZYNOWEGO), position);
    }

    // No form shows the position before it is stored.
    static void describe(ref position, ref article, decimal quantity)
    {
        Server& db = database();
        const warehouse::Document document = warehouse::openDocument(db, DOKMAG.ID_DOK_MAGAZYNOWEGO);
        warehouse::presets::describe(db, position, warehouse::entryOf(db, document, article), document,
                                     {.article = article, .quantity = quantity});
    }

    const Rows file;
    const bool updatePrices;
    const bool ofServices = warehouse::takesServices(database(), DOKMAG.ID_TYPU);
    const bool mayAddArticles = may("DArtyk", DOKMAG.ID_MAGAZYNU);
    const ref invoice = DOKMAG.ID_DOKUMENTU_HANDLOWEGO;
    const decimal discount = invoice && DOKH.ID_DOKUMENTU_HANDLOWEGO == invoice ? decimal(DOKH.NARZUT_RABAT) : 0;
    const std::string withdrawal = POBIERZPARAMKONF("s", "FIFO_LIFO");
    std::vector<std::string> failures;
    bool skipped = false;
    int takenBarcodes = 0;
    std::string takenBarcode, keptPrices;
};

void importPositions(const std::string& path)
{
    constexpr int32 yes = 1, no = 2;
    const int32 updatesPrices = mayWrite("CENA_ARTYKULU", "CENA_NETTO", DOKMAG.ID_MAGAZYNU)
                                    ? MESSAGE("Czy aktualizować ceny sprzedaży?", "TORVAN: Pytanie", ICON::QUESTION, "&Tak|&Nie", no)
                                    : no;
    if (!updatesPrices) return;
    Import positions(readExchangeFile(path), updatesPrices == yes);
    positions.run();
    positions.tellOmissions();
}

std::string chooseSource() { return chooseFile("Wybierz plik z pozycjami", FileChoice::Open, exchangePath, "Pliki DBF (*.dbf *.DBF)"); }

// --- The window of both

class ExchangeWindow final : public WINDOWMANAGER {
public:
    ExchangeWindow(text procedure, text title, std::string (*choose)(), void (*exchange)(const std::string& path))
        : WINDOWMANAGER(procedure, title), choose(choose), exchange(exchange)
    {
        Path.Pick.icon = "folder";
        Path.Pick.tip = "Wybierz plik";
        layout(column(form(Path), Buttons));
    }
private:
    void pick()
    {
        Path.Value.update();
        if (const std::string chosen = choose(); !chosen.empty()) exchangePath = chosen;
    }
    byte work()
    {
        if (exchangePath.blank()) return refuse("Proszę wprowadzić ścieżkę do pliku z pozycjami!", Path.Value);
        try {
            exchange(CLIP(exchangePath));
        } catch (const std::runtime_error& failure) {
            return refuse(failure.what(), Path.Value);
        }
        return goOn;
    }

    std::string (*const choose)();
    void (*const exchange)(const std::string&);
    PickEntry Path{*this, "&Plik z pozycjami", exchangePath, &ExchangeWindow::pick, {.width = 60}};
    FormButtons Buttons{*this, &ExchangeWindow::work, "&Zatwierdź"};
};

}

void ImportZPeltraDos()
{
    GLOBALREQUEST = changeRecord;
    ExchangeWindow{"ImportZPeltraDos", "Import pozycji z dokumentu magazynowego TORVAN-a", chooseSource, importPositions}.Run();
}

void EksportDoPeltraDos()
{
    GLOBALREQUEST = changeRecord;
    ExchangeWindow{"EksportDoPeltraDos", "Eksport pozycji na dokument magazynowy TORVAN-a", chooseTarget, exportPositions}.Run();
}
