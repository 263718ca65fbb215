#include "platform/siblings/jurmel/positions.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/prices/prices.hpp"
#include "platform/services/vestran/rights.hpp"
#include "platform/services/vestran/settings.hpp"
#include "platform/siblings/halveto/words.hpp"
#include "platform/tables/artykul.hpp"
#include "platform/tables/globals.hpp"
#include <fmt/format.h>

namespace {
using warehouse::Document;

Artykul articleOf(Server& db, const Document& document, const ForeignPosition& line)
{
    const auto by = [&](text from, text code) {
        return CLIP(code).empty()
                   ? ref()
                   : db.value<ref>(fmt::format("select ID_ARTYKULU from {}={{}} and ID_MAGAZYNU={{}}", from), code, document.ID_MAGAZYNU);
    };
    ref id = by("ARTYKUL where INDEKS_KATALOGOWY", line.INDEKS_KATALOGOWY);
    if (!id) id = by("ARTYKUL where KOD_KRESKOWY", line.KOD_KRESKOWY);
    if (!id) id = by("KOD_KRESKOWY where KOD_KRESKOWY", line.KOD_KRESKOWY);
    const auto article = readOne<Artykul>(db, "from ARTYKUL where ID_ARTYKULU={}", id);
    if (!article) throw Refusal("Nie ma takiego artykułu w magazynie!");
    if (article->ZABLOKOWANY) throw Refusal("Obrót artykułem jest zablokowany!");

    const auto kind = db.value<std::string>("select RODZAJ from TYP_DOKUMENTU_MAGAZYNOWEGO where ID_TYPU={}", document.ID_TYPU);
    if (contains(kind, "usług") != startsWith(article->RODZAJ, "U")) throw Refusal("Artykuł tego rodzaju nie może stać na tym dokumencie!");
    return *article;
}

prices::Unit unitOf(Server& db, const Artykul& article, const ForeignPosition& line)
{
    const ref coded = db.value<ref>("select ID_JEDNOSTKI from KOD_KRESKOWY where ID_ARTYKULU={} and KOD_KRESKOWY={}", article.ID_ARTYKULU,
                                    line.KOD_KRESKOWY);
    const auto unit = prices::findUnit(db, article.ID_ARTYKULU, CLIP(line.JEDNOSTKA).empty() ? coded : ref(), line.JEDNOSTKA);
    const bool own = unit
                     && (unit->id == article.ID_JEDNOSTKI
                         || anyRow(db, "from JEDNOSTKA where ID_JEDNOSTKI={} and ID_ARTYKULU={}", unit->id, article.ID_ARTYKULU));
    if (!own) throw Refusal("Artykuł nie ma jednostki " + line.JEDNOSTKA + "!");
    if (!unit->divisible && toPlaces(line.ILOSC, 4) != toPlaces(line.ILOSC, 0))
        throw Refusal("Jednostka " + unit->abbreviation + " jest niepodzielna!");
    return *unit;
}

// The file's prices count only for a user who could have typed them.
warehouse::NewPosition priced(Server& db, const Document& document, const Artykul& article, const ForeignPosition& line)
{
    const prices::Unit unit = unitOf(db, article, line);
    const decimal quantity = line.ILOSC * unit.factor;
    if (line.CENA_NETTO == 0 || !POBIERZUPRAWNIENIE(document.WYCENA == "S" ? "ArtykCenESDok" : "ArtykCenEZDok", document.ID_MAGAZYNU)) {
        const auto listed = prices::atListPrice(db, document, article.ID_ARTYKULU, quantity, unit.abbreviation);
        if (!listed) throw Refusal("Artykuł nie ma ceny!");
        return *listed;
    }
    const decimal rate = vatRate(db, document.RODZAJ_DOKUMENTU == "WZ" ? article.VAT_SPRZEDAZY : article.VAT_ZAKUPU);
    const text side = line.CENA_BRUTTO > 0 ? text(document.BRUTTO_NETTO) : "Netto";
    return {.article = article.ID_ARTYKULU,
            .quantity = quantity,
            .unit = unit.abbreviation,
            .factor = unit.factor,
            .price = bothSides({line.CENA_NETTO, line.CENA_BRUTTO}, side, rate),
            .discount = line.RABAT,
            .priceSource = "m"};
}

void add(Server& db, const Document& document, const ForeignPosition& line)
{
    constexpr decimal largest = 1e9;
    const auto within = [&](decimal value, decimal least) { return value >= least && value < largest; };
    if (!within(line.ILOSC, 0) || !within(line.CENA_NETTO, 0) || !within(line.CENA_BRUTTO, 0) || !within(line.RABAT, -100))
        throw Refusal("Niepoprawna ilość, cena lub rabat!");
    auto position = priced(db, document, articleOf(db, document, line), line);
    position.withdrawal = POBIERZPARAMKONF("s", "FIFO_LIFO");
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
