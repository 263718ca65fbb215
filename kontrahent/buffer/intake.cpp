#include "kontrahent/buffer/intake.hpp"
#include "kontrahent/articles.hpp"
#include "kontrahent/articles/codelookup.hpp"
#include "platform/engine/programs.hpp"
#include "platform/kadris/window.hpp"
#include "platform/procedures/commercial/header.hpp"
#include "platform/procedures/prices/terms.hpp"
#include "platform/services/amounts.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/scanner.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/artykul.hpp"
#include "platform/values/wholeunits.hpp"
#include "platform/values/workingdays.hpp"
#include <fmt/format.h>
#include <map>
#include <utility>

namespace goods_buffer {
namespace {
constexpr text unknownArticleName = "nie znaleziono artykułu";

// A label of the scales holds the quantity of its goods.
ref weighedArticle(SCANER_DATA& read, bool byGross)
{
    BARCODE_INFO label;
    if (GETBARCODEINFO(read.CBARCODE, label) != 1 || (label.NTYPE != BarcodeType::inStore && label.NTYPE != BarcodeType::plu)) return 0;
    const auto match = matchCode(GLO::ID_MAGAZYNU, read.CBARCODE, label);
    if (!match || !match->chosen.article) return 0;
    Chosen chosen = match->chosen;
    weighLabel(chosen, byGross, false);
    const decimal goods = prices::portionOf(database(), chosen.article, TradeSide::none, chosen.quantity).storageUnits;
    if (goods > 0) read.NQUANTITY = read.NQUANTITY * goods;
    return chosen.article;
}

// Files that the program itself writes for the collector name an article without a barcode by its index.
ref articleOf(SCANER_DATA& read, bool byGross)
{
    if (read.CBARCODE.blank()) return 0;
    ref article = DCOLL_ISART(read.CBARCODE);
    if (!article)
        article = one<ref>("select top 1 ID_ARTYKULU from ARTYKUL where ID_MAGAZYNU={} and INDEKS_KATALOGOWY={}", GLO::ID_MAGAZYNU,
                           read.CBARCODE);
    return article ? article : weighedArticle(read, byGross);
}

// A single mark is the choice: marking has moved the highlight on.
ref pickArticle(text condition)
{
    const MarkSet chosen(MarkKind::articles);
    GLOBALREQUEST = selectRecord;
    GLO::KONTEKST = condition;
    ARTYKUL_BRW();
    GLO::KONTEKST.clear();
    ref article = GLOBALRESPONSE == completed ? ART.ID_ARTYKULU : ref();
    const std::vector<ref> marked = markedIds(MarkKind::articles);
    if (const bool byMarks = !std::exchange(GLO::ARTYKUL_RESPONSE, "").blank(); byMarks && article) {
        if (marked.size() != 1) {
            MSG_OSTRZEZENIE("Proszę wybrać jeden artykuł!");
            return 0;
        }
        article = marked[0];
    }
    return article && ART.read(article) == 0 ? article : ref();
}

void setPrice(BuforPozycja& line, decimal price, bool gross, text vatCode)
{
    price = ROUND(price, 0.01);
    line.CENA_NETTO = gross ? OBLICZNETTO(price, vatCode) : price;
    line.CENA_BRUTTO = gross ? price : OBLICZBRUTTO(price, vatCode);
}

date dayOf(ref buffer) { return one<date>("select DATA from BUFOR where ID_BUFORA={}", buffer); }
}

Intake::Intake(const Target& target, ref employee)
    : warehouseSymbol(one<std::string>("select SYMBOL from MAGAZYN where ID_MAGAZYNU={}", target.warehouse)), target(target),
      employee(employee), lastPriceFirst(prices::lastPriceFirst(database(), GLO::ID_UZYTKOWNIKA, target.contractor))
{}

// The unit is that of the line's code, else the article's own.
std::optional<Intake::Article> Intake::takeArticle(BuforPozycja& line, ref id) const
{
    for (const auto& [name, plu, index, kind, vatCode, ofCode, usual] :
         rows<std::string, int32, std::string, std::string, std::string, ref, decimal>(
             "select a.NAZWA, a.PLU, a.INDEKS_KATALOGOWY, a.RODZAJ, a.VAT_SPRZEDAZY, k.ID_JEDNOSTKI, k.DOM_ILOSC"
             " from ARTYKUL a left join KOD_KRESKOWY k on k.ID_ARTYKULU=a.ID_ARTYKULU and k.KOD_KRESKOWY={} where a.ID_ARTYKULU={}",
             line.KOD_KRESKOWY, id)) {
        const prices::Unit unit = prices::presentUnit(database(), id, ofCode, {}, 0);
        line.SYMBOL_MAGAZYNU = warehouseSymbol;
        line.ID_ARTYKULU = id;
        line.NAZWA_ARTYKULU = name;
        line.PLU = plu;
        line.INDEKS_KATALOGOWY = index;
        line.RODZAJ_ARTYKULU = cut(kind, 1);
        line.JEDNOSTKA = unit.abbreviation;
        line.PRZELICZNIK = unit.factor;
        return Article{usual > 0 ? usual : 1, vatCode};
    }
    return std::nullopt;
}

// As a document of the contractor would ask it; goods that come in get the price of a purchase.
void Intake::lookUpPrice(BuforPozycja& line, date day)
{
    if (!target.contractor) return;
    const bool sale = target.side != Target::Side::in;
    const prices::Deal deal{.contractor = target.contractor,
                            .day = day,
                            .sale = sale,
                            .lastPriceFirst = lastPriceFirst,
                            .mode = target.gross ? "Brutto" : "Netto",
                            .rateDay = target.isDocument() ? lastWorkingDayBefore(day) : TODAY(),
                            .invoiceDiscount = sale ? invoices::usualDiscount(database(), target.contractor, GLO::ID_UZYTKOWNIKA) : 0};
    const prices::Quotations quotations(database(), target.contractor, sqlText("({})", line.ID_ARTYKULU));
    try {
        const auto terms = quotations.terms(deal, {.article = line.ID_ARTYKULU, .unit = {.factor = line.PRZELICZNIK}});
        if (!terms) return warnings.push_back("Brak parametrów sprzedaży/zakupu dla wybranego kontrahenta/artykułu!");
        line.RABAT = terms->discount;
        line.RABAT2 = 0;
        line.CENA_NETTO = terms->price.net;
        line.CENA_BRUTTO = terms->price.gross;
    } catch (const Refusal& why) {
        warnings.emplace_back(why.what());
    }
}

bool Intake::admits(BuforPozycja& line)
{
    const bool service = line.RODZAJ_ARTYKULU == "U", ofServices = target.signature == "SU" || target.signature == "ZU";
    if (target.kind == Target::Kind::warehouse && service != ofServices) {
        warnings.emplace_back(service ? "Usługa nie może być wprowadzona na inny dokument niż SU lub ZU!"
                                      : "Na dokument SU lub ZU można wprowadzic tylko usługę!");
        return false;
    }
    const decimal inItsUnit = toPlaces(line.DO_ROZLICZENIA / line.PRZELICZNIK, 4);
    line.POZ_OK = (isWhole(line.DO_ROZLICZENIA) && isWhole(inItsUnit))
                  || one<bool>("select dbo.HX_FUNC_CzyPoprawnaIloscNaPozycji({},{},{},{})", line.ID_ARTYKULU, line.JEDNOSTKA,
                               line.DO_ROZLICZENIA, inItsUnit);
    return true;
}

// One that many lines have earned is told once, with their number.
void Intake::tellWarnings()
{
    for (auto left = std::exchange(warnings, {}); !left.empty();) {
        const std::string warning = left.front();
        const std::size_t lines = std::erase(left, warning);
        MSG_OSTRZEZENIE(lines > 1 ? fmt::format("{}|Liczba takich pozycji: {}", warning, lines) : warning);
    }
}

std::optional<BuforPozycja> Intake::lineOf(const SCANER_DATA& read, ref id, ref buffer, date day)
{
    BuforPozycja line;
    line.ID_BUFORA = buffer;
    line.KOD_KRESKOWY = text(read.CBARCODE);
    const auto article = takeArticle(line, id);
    if (!article) {
        line.SYMBOL_MAGAZYNU = warehouseSymbol;
        line.NAZWA_ARTYKULU = read.CNAME.blank() ? unknownArticleName : text(read.CNAME);
        line.DO_ROZLICZENIA = line.ILOSC = read.NQUANTITY;
        line.CENA_BRUTTO = line.CENA_NETTO = read.NPRICE;
        line.PRZELICZNIK = 1;
        return line;
    }
    line.ILOSC = read.NQUANTITY * line.PRZELICZNIK;
    if (codeQuantities) line.ILOSC = line.ILOSC * article->usualQuantity;
    line.DO_ROZLICZENIA = line.ILOSC;
    if (typedPrices) setPrice(line, read.NPRICE * line.PRZELICZNIK, target.gross, article->vatCode);
    else lookUpPrice(line, day);
    return admits(line) ? std::optional(line) : std::nullopt;
}

// Whole or not at all.
ref Intake::store(const std::vector<SCANER_DATA>& document)
{
    ref buffer;
    const date today = TODAY();
    const bool stored = inTransaction([&] {
        buffer = one<ref>("call TORVAN_DodajNaglowekBufora({},{},{},{},{},{},{})", GLO::ID_FIRMY, today, CLOCK(), byte(target.kind),
                          employee, GLO::ID_UZYTKOWNIKA, document.front().CNOBILL);
        if (!buffer) return false;
        for (SCANER_DATA read : document) {
            const ref article = articleOf(read, target.gross);
            if (auto line = lineOf(read, article, buffer, today)) database().insert(BuforPozycja::table, *line);
        }
        return true;
    });
    if (!stored) warnings.push_back(FILEERRORMSG());
    letOthersWrite();
    return stored ? buffer : ref();
}

ref Intake::readCollector()
{
    DCOLLFROMBUFFER("1");
    ref last;
    std::vector<SCANER_DATA> document;
    for (bool more = QSCANDATA_TOFIRST(); more;) {
        QSCANDATA_GET(document.emplace_back());
        more = QSCANDATA_TONEXT();
        if (more && !QSCANDATA_ISNEXTDOC()) continue;
        const ref buffer = store(std::exchange(document, {}));
        if (!buffer) break;
        last = buffer;
    }
    tellWarnings();
    return last;
}

ref Intake::addByHand(ref buffer)
{
    const ref article = pickArticle("");
    const auto line = article ? lineOf({.CBARCODE = text(ART.KOD_KRESKOWY), .NQUANTITY = 1}, article, buffer, dayOf(buffer)) : std::nullopt;
    tellWarnings();
    if (!line) return 0;
    Record(BUFP).copyFrom(*line);
    return BUFP.insert() == 0 || refused(FILEERRORMSG()) ? BUFP.ID_POZYCJI : ref();
}

// The collector counted in the unit of the code, which was not known then.
bool Intake::fillFromArticle(ref id)
{
    const decimal formerFactor = BUFP.PRZELICZNIK > 0 ? +BUFP.PRZELICZNIK : 1;
    const auto article = takeArticle(BUFP, id);
    if (!article) return false;
    const decimal scale = BUFP.PRZELICZNIK / formerFactor;
    BUFP.ILOSC = BUFP.ILOSC * scale;
    BUFP.DO_ROZLICZENIA = BUFP.DO_ROZLICZENIA * scale;
    if (typedPrices) setPrice(BUFP, (target.gross ? BUFP.CENA_BRUTTO : BUFP.CENA_NETTO) * scale, target.gross, article->vatCode);
    else lookUpPrice(BUFP, dayOf(BUFP.ID_BUFORA));
    const bool stored = admits(BUFP) && (BUFP.update() == 0 || refused(FILEERRORMSG()));
    tellWarnings();
    return stored;
}

bool Intake::associate()
{
    const ref line = BUFP.ID_POZYCJI, article = pickArticle("a.rodzaj<>'Usługa'");
    if (!article || BUFP.read(line)) return false;
    if (BUFP.KOD_KRESKOWY.blank()) BUFP.KOD_KRESKOWY = text(ART.KOD_KRESKOWY);
    const std::string code = CLIP(BUFP.KOD_KRESKOWY);
    if (ART.KOD_KRESKOWY == code) return fillFromArticle(article);
    const auto holder = tryOne<ref>("select ID_ARTYKULU from KOD_KRESKOWY where KOD_KRESKOWY={} and ID_MAGAZYNU={}", code, ART.ID_MAGAZYNU);
    if (!holder) return refused(FILEERRORMSG());
    if (*holder && *holder != article) {
        MSG_OSTRZEZENIE("W kartotece asortymentowej znajduje się już inna pozycja o kodzie kreskowym <" + code + ">");
        return true;
    }
    if (*holder) return fillFromArticle(article);
    // Who may not edit articles still counts this line as the article, but the register does not learn the code.
    if (!mayOrWarned("EArtyk", "Brak uprawnień na edytowanie artykułów!|Kod <" + code + "> nie zostanie zapisany w kartotece.",
                     ART.ID_MAGAZYNU))
        return fillFromArticle(article);
    const bool stored = inTransaction([&] {
        return !EXECSQL("insert into KOD_KRESKOWY (ID_MAGAZYNU, ID_ARTYKULU, KOD_KRESKOWY, ID_JEDNOSTKI, DOM_ILOSC) values ({},{},{},{},1)",
                        ART.ID_MAGAZYNU, article, code, ART.ID_JEDNOSTKI)
               && !EXECSQL("update ARTYKUL set KOD_KRESKOWY={} where ID_ARTYKULU={}", code, article);
    });
    return stored ? fillFromArticle(article) : refused(FILEERRORMSG());
}

// The form inserts the article with its barcode, and takes both back when it is cancelled.
bool Intake::createArticle()
{
    const ref line = BUFP.ID_POZYCJI;
    const std::string code = CLIP(BUFP.KOD_KRESKOWY);
    if (code.empty()) return refused("Nie można dodać artykułu z pustym kodem kreskowym!");
    if (!mayOrWarned("DArtyk", "Brak uprawnień na dodawanie artykułów!", target.warehouse)) return false;
    if (one<bool>("select 1 from KOD_KRESKOWY where ID_MAGAZYNU={} and KOD_KRESKOWY={}", target.warehouse, code))
        return refused("Artykuł o kodzie kreskowym " + code + " już istnieje w kartotece!");
    ART.clear();
    ART.ID_MAGAZYNU = target.warehouse;
    ART.SEMAFOR = GLO::ID_UZYTKOWNIKA;
    ART.FLAGA_STANU = EditState::added;
    ART.AKT_CEN_PRZY_DOSTAWIE = 1;
    ART.NAZWA = BUFP.NAZWA_ARTYKULU == unknownArticleName ? text() : text(BUFP.NAZWA_ARTYKULU);
    ART.KOD_KRESKOWY = code;
    GLOBALREQUEST = insertRecord;
    ARTYKUL_UPD();
    const ref article = ART.ID_ARTYKULU;
    return GLOBALRESPONSE == completed && runOrWarn("call HX_KartotekaSemaforPoloz('artykul',{},{})", article, GLO::ID_UZYTKOWNIKA)
           && BUFP.read(line) == 0 && fillFromArticle(article);
}

void Intake::removeArticle()
{
    runOrWarn(
        std::string("update BUFOR_POZYCJA set ID_ARTYKULU=0, NAZWA_ARTYKULU={}, PLU=0, INDEKS_KATALOGOWY='', RODZAJ_ARTYKULU='', POZ_OK=0")
            + (typedPrices ? "" : ", CENA_NETTO=0, CENA_BRUTTO=0, WARTOSC_BRUTTO=0, WARTOSC_NETTO=0, RABAT=0, RABAT2=0")
            + " where ID_POZYCJI={}",
        unknownArticleName, BUFP.ID_POZYCJI);
}

Intake::Resolved Intake::resolve()
{
    enum Answer { add = 1, associateWith, skip };
    switch (MESSAGE("Nie znaleziono w kartotece artykułu o kodzie kreskowym <" + CLIP(BUFP.KOD_KRESKOWY)
                        + ">.|Dodać, skojarzyć, pominąć czy anulować?",
                    "TORVAN: Pytanie", ICON::QUESTION, "&Dodaj|&Skojarz|&Pomiń|&Anuluj")) {
    case add: return createArticle() ? Resolved::yes : Resolved::no;
    case associateWith: return associate() ? Resolved::yes : Resolved::no;
    case skip: return Resolved::skipped;
    default: return Resolved::stop;
    }
}

int Intake::check(ref buffer, bool quietWhenSound)
{
    const std::string ofBuffer = sqlText(" from BUFOR_POZYCJA where ID_BUFORA={}", buffer);
    const std::string marked = " and ID_POZYCJI in (" + markedSelect(MarkKind::bufferLines) + ")";
    const auto lines =
        tryRows<ref, bool, bool, bool>("select ID_POZYCJI, ID_ARTYKULU>0, POZ_OK, SYMBOL_MAGAZYNU={}" + ofBuffer
                                           + (one<bool>("select top 1 1" + ofBuffer + marked) ? marked : "") + " order by ID_POZYCJI",
                                       warehouseSymbol);
    if (lines.failed) return !refused(FILEERRORMSG());
    int missing = 0, wrongUnit = 0, otherWarehouse = 0;
    std::map<std::string, std::pair<Resolved, ref>> answers;  // one for all lines of a code
    const auto resolveOnce = [&] {
        const std::string code = CLIP(BUFP.KOD_KRESKOWY);
        const auto given = answers.find(code);
        if (given != answers.end() && given->second.first == Resolved::yes)
            return fillFromArticle(given->second.second) ? Resolved::yes : Resolved::no;
        if (given != answers.end()) return given->second.first;
        const Resolved resolved = resolve();
        if (!code.empty()) answers[code] = {resolved, BUFP.ID_ARTYKULU};
        return resolved;
    };
    for (auto [line, known, fits, here] : lines) {
        if (!known && BUFP.read(line) == 0) {
            const Resolved resolved = resolveOnce();
            missing += resolved == Resolved::no || resolved == Resolved::stop;
            if (resolved == Resolved::stop) break;
            if (resolved == Resolved::skipped) continue;
            fits = one<bool>("select POZ_OK from BUFOR_POZYCJA where ID_POZYCJI={}", line);
        }
        otherWarehouse += known && !here;
        wrongUnit += !fits;
    }
    const int faults = missing + wrongUnit + otherWarehouse;
    if (faults > 0 || !quietWhenSound)
        MSG_INFORMACJA(
            fmt::format("Sprawdzanie transmisji zostało zakończone.|Ilość pozycji brakujących : {}|Ilość pozycji o błędnych j.m. : {}|"
                        "Ilość pozycji o magazynie innym niż magazyn,w którym wystawiany jest dokument :{}",
                        missing, wrongUnit, otherWarehouse));
    return faults;
}

}
