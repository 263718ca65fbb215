// The open lines of a transmission become positions of an open document. A line that cannot stays behind and is named;
// the others count.
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/prices/prices.hpp"

namespace {

constexpr int bufferLines = 500;

struct Transfer : Group {
    COLUMN(ref,   company);
    COLUMN(ref,   warehouse);
    COLUMN(ref,   contractor);
    COLUMN(ref,   buffer);
    COLUMN(ref,   document);
    COLUMN(int32, family);
    COLUMN(date,  day);
    COLUMN(ref,   user);
    COLUMN(bool,  deleteSettled);
    COLUMN(bool,  ownPrices, "optional");
    COLUMN(bool,  defaultUnit, "optional");
    COLUMN(bool,  skipBlocked, "optional");
};

struct Line : Group {
    COLUMN(ref,         id,       "= p.ID_POZYCJI");
    COLUMN(ref,         article,  "= a.ID_ARTYKULU");
    COLUMN(std::string, name,     "= p.NAZWA_ARTYKULU");
    COLUMN(decimal,     quantity, "= p.DO_ROZLICZENIA");
    COLUMN(std::string, unit,     "= p.JEDNOSTKA");
    COLUMN(decimal,     net,      "= p.CENA_NETTO");
    COLUMN(decimal,     gross,    "= p.CENA_BRUTTO");
    COLUMN(decimal,     discount, "= p.RABAT");
    COLUMN(Text<10>,    kind,     "= a.RODZAJ");
    COLUMN(bool,        blocked,  "= a.ZABLOKOWANY");
    COLUMN(ref,         saleUnit, "= a.ID_JEDNOSTKI_SPRZ");
    COLUMN(ref,         purchaseUnit, "= a.ID_JEDNOSTKI_ZAK");
};

// The marked ones, or all when the user has marked none.
std::vector<Line> linesOf(Server& db, const Transfer& a)
{
    std::string open = sqlText("from BUFOR_POZYCJA p left join ARTYKUL a on a.ID_ARTYKULU = p.ID_ARTYKULU where p.ID_BUFORA = {} "
                               "and p.DO_ROZLICZENIA > 0",
                               a.buffer);
    std::string chosen = open + " and p.ID_POZYCJI in " + marked(bufferLines, a.user);
    return readAll<Line>(db, (anyRow(db, chosen) ? chosen : open) + " order by p.ID_POZYCJI");
}

void refuseWrongKind(Server& db, const warehouse::Document& document, const Line& line)
{
    if (line.article == 0) throw Refusal("Nie znaleziono artykułu!");
    bool ofServices = warehouse::takesServices(db, document);
    if (ofServices != (line.kind == "Usługa") || (document.RODZAJ_DOKUMENTU == "RO" && line.kind != "Opakowanie"))
        throw Refusal("Artykuł tego rodzaju nie może znaleźć się na tym dokumencie!");
}

void addLine(Server& db, const Transfer& a, const warehouse::Document& document, const Line& line)
{
    refuseWrongKind(db, document, line);
    if (line.blocked && a.skipBlocked) throw Refusal("Artykuł jest zablokowany!");
    auto standard = prices::findUnit(db, line.article, document.ROZCHOD ? line.saleUnit : line.purchaseUnit);
    std::string unit = a.defaultUnit && standard ? standard->abbreviation : line.unit;
    auto position = prices::atListPrice(db, document, line.article, line.quantity, unit);
    if (!position) throw Refusal("Artykuł nie ma ceny!");
    if (a.ownPrices && line.net > 0) {
        position->price = bothSides(Amount{line.net, line.gross} * position->factor, document.BRUTTO_NETTO, vatRate(db, position->vatCode));
        position->discount = line.discount;
        position->priceSource.clear();
    }
    warehouse::addPosition(db, document, *position);
    db.execute("update BUFOR_POZYCJA set DO_ROZLICZENIA = 0 where ID_POZYCJI = {}", line.id);
    db.execute("delete from ZAZNACZONE where UZYCIE = {} and ID = {}", bufferLines, line.id);
}

Rows transfer(Server& db, const Transfer& a)
{
    if (a.family != warehouse::ofWarehouse) throw Refusal("W tej wersji programu bufor można przenieść tylko na dokument magazynowy!");
    warehouse::Document document = warehouse::openDocument(db, a.document, a.user);
    if (a.contractor != 0) document.ID_KONTRAHENTA = a.contractor;  // the form may hold one that is not stored yet
    std::string leftOut;
    for (const Line& line : linesOf(db, a)) {
        try {
            db.atomic([&] { addLine(db, a, document, line); });
        } catch (const Refusal& why) {
            leftOut += "|" + CLIP(line.name) + ": " + why.what();
        }
    }
    if (a.deleteSettled) db.execute("delete from BUFOR_POZYCJA where ID_BUFORA = {} and DO_ROZLICZENIA <= 0", a.buffer);
    if (!leftOut.empty()) throw Done("Transmisja zrealizowana częściowo: pominięto" + leftOut);
    return {};
}
const Procedure registered{"HX_BuforNaDokument", transfer};

}
