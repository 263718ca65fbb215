#include "platform/jurmel/positions.hpp"
#include "platform/halveto/words.hpp"
#include "platform/kadris/tables/artykul.hpp"
#include "platform/kadris/tables/globals.hpp"
#include "platform/kadris/tables/jednostka.hpp"
#include "platform/server/common/rows.hpp"
#include "platform/server/warehouse/documents.hpp"
#include "platform/vestran/rights.hpp"
#include "platform/vestran/settings.hpp"
#include <fmt/format.h>

namespace {
using warehouse::Document;

Artykul articleOf(Server& db, const Document& document, const ForeignPosition& line)
{
    const auto by = [&](text condition, text code) {
        if (CLIP(code).empty()) return std::optional<Artykul>();
        return readOne<Artykul>(db, "from ARTYKUL where ID_MAGAZYNU={} and " + std::string(condition), document.ID_MAGAZYNU, code);
    };
    auto article = by("INDEKS_KATALOGOWY={}", line.INDEKS_KATALOGOWY);
    if (!article) article = by("KOD_KRESKOWY={}", line.KOD_KRESKOWY);
    if (!article)
        article = by(sqlText("ID_ARTYKULU in (select ID_ARTYKULU from KOD_KRESKOWY where ID_MAGAZYNU={}", document.ID_MAGAZYNU)
                         + " and KOD_KRESKOWY={})",
                     line.KOD_KRESKOWY);
    if (!article) throw Refusal("Nie ma takiego artykułu w magazynie!");
    if (article->ZABLOKOWANY) throw Refusal("Obrót artykułem jest zablokowany!");

    const bool ofServices =
        contains(db.value<std::string>("select RODZAJ from TYP_DOKUMENTU_MAGAZYNOWEGO where ID_TYPU={}", document.ID_TYPU), "usług");
    if (ofServices != startsWith(article->RODZAJ, "U")) throw Refusal("Artykuł tego rodzaju nie może stać na tym dokumencie!");
    return *article;
}

Jednostka unitOf(Server& db, const Artykul& article, const ForeignPosition& line)
{
    const ref coded = db.value<ref>("select ID_JEDNOSTKI from KOD_KRESKOWY where ID_ARTYKULU={} and KOD_KRESKOWY={}", article.ID_ARTYKULU,
                                    line.KOD_KRESKOWY);
    const auto unit = CLIP(line.JEDNOSTKA).empty()
        ? readOne<Jednostka>(db, "from JEDNOSTKA where ID_JEDNOSTKI={}", coded ? coded : article.ID_JEDNOSTKI)
        : readOne<Jednostka>(db, "from JEDNOSTKA where (ID_ARTYKULU={} or ID_JEDNOSTKI={}) and SKROT={}", article.ID_ARTYKULU,
                             article.ID_JEDNOSTKI, line.JEDNOSTKA);
    if (!unit) throw Refusal("Artykuł nie ma jednostki " + line.JEDNOSTKA + "!");
    if (!unit->PODZIELNA && toPlaces(line.ILOSC, 4) != toPlaces(line.ILOSC, 0))
        throw Refusal("Jednostka " + unit->SKROT + " jest niepodzielna!");
    return *unit;
}

// The file's prices count only for a user who could have typed them.
void price(Server& db, const Document& document, const Artykul& article, const ForeignPosition& line, warehouse::NewPosition& position)
{
    const bool sale = document.WYCENA == "S";
    if (line.CENA_NETTO > 0 && POBIERZUPRAWNIENIE(sale ? "ArtykCenESDok" : "ArtykCenEZDok", document.ID_MAGAZYNU)) {
        const decimal rate = vatRate(db, document.RODZAJ_DOKUMENTU == "WZ" ? article.VAT_SPRZEDAZY : article.VAT_ZAKUPU);
        position.price = completed({line.CENA_NETTO, line.CENA_BRUTTO}, line.CENA_BRUTTO > 0 ? text(document.BRUTTO_NETTO) : "Netto", rate);
        position.discount = line.RABAT;
        position.priceSource = "m";
        return;
    }
    position.price = Amount{article.CENA_ZAKUPU_NETTO, article.CENA_ZAKUPU_BRUTTO} * position.factor;
    if (!sale) return;
    const auto prices =
        db.select<decimal, decimal>("select * from HX_Func_PobierzCeneDomSprz({},{})", article.ID_ARTYKULU, position.factor);
    if (prices.empty()) throw Refusal("Artykuł nie ma ceny sprzedaży!");
    std::tie(position.price.net, position.price.gross) = prices[0];
}

void add(Server& db, const Document& document, const ForeignPosition& line)
{
    constexpr decimal largest = 1e9;
    const auto within = [&](decimal value, decimal least) { return value >= least && value < largest; };
    if (!within(line.ILOSC, 0) || !within(line.CENA_NETTO, 0) || !within(line.CENA_BRUTTO, 0) || !within(line.RABAT, -100))
        throw Refusal("Niepoprawna ilość, cena lub rabat!");
    const Artykul article = articleOf(db, document, line);
    const Jednostka unit = unitOf(db, article, line);
    warehouse::NewPosition position{.article = article.ID_ARTYKULU, .quantity = line.ILOSC * unit.PRZELICZNIK, .unit = unit.SKROT,
                                    .factor = unit.PRZELICZNIK, .withdrawal = POBIERZPARAMKONF("s", "FIFO_LIFO")};
    price(db, document, article, line, position);
    updateRow(db, "POZYCJA_DOKUMENTU_MAGAZYNOWEGO", warehouse::addPosition(db, document, position),
              {{"NR_SERII", Text<50>(line.NR_SERII)}, {"DATA_WAZNOSCI", line.DATA_WAZNOSCI}, {"OPIS", Text<500>(line.OPIS)}});
}
}

void addPositions(ref id, const std::vector<ForeignPosition>& lines)
{
    if (lines.empty()) throw Refusal("Plik nie zawiera żadnych pozycji!");
    Server& db = database();
    db.atomic([&] {
        const Document document = warehouse::openDocument(db, id, GLO::ID_UZYTKOWNIKA);
        for (const ForeignPosition& line : lines) {
            try {
                add(db, document, line);
            } catch (const Refusal& why) {
                const std::string code = CLIP(line.INDEKS_KATALOGOWY).empty() ? line.KOD_KRESKOWY : line.INDEKS_KATALOGOWY;
                throw Refusal(fmt::format("Niczego nie zaimportowano.|Pozycja {}: {}|{}", &line - lines.data() + 1,
                                          joined({code, line.NAZWA}, " "), why.what()));
            }
        }
    });
}
