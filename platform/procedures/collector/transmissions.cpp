#include "platform/procedures/collector/transmissions.hpp"
#include "platform/procedures/common/arrivals.hpp"
#include "platform/procedures/common/batch.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/prices/prices.hpp"
#include "platform/procedures/rights/documents.hpp"
#include "platform/values/wholeunits.hpp"

namespace collector {
namespace {
constexpr text nothingOpen = "Transmisja nie ma pozycji do rozliczenia!";
constexpr text lineGone = "Pozycja transmisji została już rozliczona lub usunięta!";
const std::string fromLines = "from BUFOR_POZYCJA p left join ARTYKUL a on a.ID_ARTYKULU = p.ID_ARTYKULU where ";

std::string openLines(ref buffer) { return fromLines + sqlText("p.ID_BUFORA = {} and p.DO_ROZLICZENIA > 0", buffer); }
std::string fromMarked(ref buffer, ref user) { return openLines(buffer) + " and p.ID_POZYCJI in " + marked(MarkKind::bufferLines, user); }

std::vector<Line> chosenLines(Server& db, ref buffer, ref user)
{
    const std::string chosen = fromMarked(buffer, user);
    return readAll<Line>(db, (anyRow(db, chosen) ? chosen : openLines(buffer)) + " order by p.ID_POZYCJI");
}

bool suitsUnits(Server& db, ref article, std::string unit, decimal storageQuantity, decimal quantity)
{
    const auto storage = prices::findUnit(db, article), own = prices::findUnit(db, article, 0, unit);
    return storage && own && (storage->divisible || isWhole(storageQuantity)) && (own->divisible || isWhole(quantity));
}

struct Header : Group {
    COLUMN(ref,       company);
    COLUMN(date,      day);
    COLUMN(timeOfDay, time);
    COLUMN(int32,     windowKind);
    COLUMN(ref,       employee);
    COLUMN(ref,       user);
    COLUMN(Text<30>,  number, "optional");
};
Rows addHeader(Server& db, const Header& a)
{
    return Rows::of(addTransmission(db, a.company, a.day, a.time, a.employee, a.user, a.number));
}

const Procedure registered[] = {{"HX_DodajNaglowekBufora", addHeader}, {"TORVAN_DodajNaglowekBufora", addHeader}};
const ScalarFunction suits{"HX_FUNC_CzyPoprawnaIloscNaPozycji", suitsUnits};
}

ref addTransmission(Server& db, ref company, date day, timeOfDay time, ref employee, ref user, text number)
{
    return insertRow(db, "BUFOR",
                     {{"ID_FIRMY", company},
                      {"DATA", day},
                      {"GODZINA", time},
                      {"ID_PRACOWNIKA", employee},
                      {"ID_UZYTKOWNIKA", user},
                      {"NUMER", CLIP(number)}});
}

Line readLine(Server& db, ref id)
{
    auto found = readOne<Line>(db, fromLines + "p.ID_POZYCJI = {}", id);
    if (!found || found->quantity <= 0) throw Refusal(lineGone);
    return *found;
}

void chooseLines(Server& db, ref buffer, ref user)
{
    if (anyRow(db, fromMarked(buffer, user))) return;
    if (!db.execute("insert into ZAZNACZONE (UZYCIE, ID_SESJI, ID) select {}, {}, p.ID_POZYCJI " + openLines(buffer), MarkKind::bufferLines,
                    user))
        throw Refusal(nothingOpen);
}

std::vector<Line> markedLines(Server& db, ref buffer, ref user)
{
    return readAll<Line>(db, fromMarked(buffer, user) + " order by p.ID_POZYCJI");
}

void refuseUnfit(Server& db, const Line& line)
{
    if (!line.article) throw Refusal("Nie znaleziono artykułu!");
    if (isWhole(line.quantity)) return;
    if (const auto storage = prices::findUnit(db, line.article); storage && !storage->divisible)
        throw Refusal("Jednostka " + storage->abbreviation + " jest niepodzielna!");
}

void settle(Server& db, ref line, decimal quantity)
{
    if (!db.execute("update BUFOR_POZYCJA set DO_ROZLICZENIA = round(DO_ROZLICZENIA - {}, 4) where ID_POZYCJI = {}"
                    " and round(DO_ROZLICZENIA - {}, 4) >= 0",
                    quantity, line, quantity))
        throw Refusal(lineGone);
    db.execute("delete from ZAZNACZONE where ID = {} and UZYCIE = {}", line, MarkKind::bufferLines);
}

void deleteSettled(Server& db, ref buffer) { db.execute("delete from BUFOR_POZYCJA where ID_BUFORA = {} and DO_ROZLICZENIA <= 0", buffer); }

void noteSettled(Server& db, const Target& target, ref line, decimal quantity)
{
    if (!target.id) return;
    static const std::string row = [] {
        std::string values;
        for (const std::string& column : split(replaced(columnsOf("BUFOR_POZYCJA"), " ", ""), ','))
            values += (values.empty() ? "'" : ", '") + column + "', " + column;
        return "json_object(" + values + ")";
    }();
    db.execute("insert into T_BUFOR_POZYCJA (WLASCICIEL, ID_WLASCICIELA, ID_POZYCJI, ILOSC, BYLO) select {}, {}, ID_POZYCJI, {}, " + row
                   + " from BUFOR_POZYCJA where ID_POZYCJI = {}",
               target.column, target.id, quantity, line);
}

// A line that was deleted as settled comes back, unless its transmission is gone as well.
void endEdit(Server& db, const Target& target, bool approved)
{
    const std::string noted = sqlText(" from T_BUFOR_POZYCJA where ID_WLASCICIELA = {} and WLASCICIEL = {}", target.id, target.column);
    if (!anyRow(db, noted)) return;
    if (!approved)
        for (auto [line, quantity, was] :
             db.select<ref, decimal, std::string>("select ID_POZYCJI, ILOSC, BYLO" + noted + " order by rowid")) {
            if (db.execute("update BUFOR_POZYCJA set DO_ROZLICZENIA = min(ILOSC, round(DO_ROZLICZENIA + {}, 4)) where ID_POZYCJI = {}",
                           quantity, line))
                continue;
            std::string columns, values;
            for (const auto& cell : db.run(sqlText("select key, value from json_each({})", was)).rows) {
                const std::string column = textOf(cell[0]);
                columns += (columns.empty() ? "" : ", ") + column;
                values += (values.empty() ? "" : ", ") + (column == "DO_ROZLICZENIA" ? sqlText("{}", quantity) : literalOf(cell[1]));
            }
            db.run("insert into BUFOR_POZYCJA (" + columns + ") select " + values
                   + sqlText(" where exists (select 1 from BUFOR where ID_BUFORA = json_extract({}, '$.ID_BUFORA'))", was));
        }
    db.execute("delete" + noted);
}

void endWith(const std::string& leftOut)
{
    constexpr std::size_t mostNamed = 12;
    if (leftOut.empty()) return;
    const std::vector<std::string> names = split(leftOut.substr(1), '|');
    std::string told = "Transmisja zrealizowana częściowo: pominięto";
    for (std::size_t i = 0; i < std::min(names.size(), mostNamed); ++i) told += "|" + names[i];
    throw Done(names.size() > mostNamed ? told + "|i dalsze pozycje: " + std::to_string(names.size() - mostNamed) : told);
}

// As `settle` for each of them. Nobody else can have used them since the same transaction read them.
static void settleWhole(Server& db, const Batch& lines)
{
    const std::string ids = "(select ID from " + lines.source() + ")";
    db.execute("update BUFOR_POZYCJA set DO_ROZLICZENIA = 0 where ID_POZYCJI in " + ids);
    db.execute("delete from ZAZNACZONE where UZYCIE = {} and ID in " + ids, MarkKind::bufferLines);
}

std::string transfer(Server& db, const Transfer& how, const std::function<void(const Line&)>& take)
{
    std::string leftOut;
    Batch taken{"ID"};
    std::vector<Line> settled;
    const std::vector<Line> lines = chosenLines(db, how.buffer, how.user);
    if (lines.empty()) throw Refusal(nothingOpen);
    for (const Line& line : lines) {
        try {
            db.atomic([&] {
                refuseUnfit(db, line);
                if (line.blocked && how.skipBlocked) throw Refusal("Artykuł jest zablokowany!");
                take(line);
            });
            taken.add(line.id);
            settled.push_back(line);
        } catch (const MissingRight&) {
            throw;
        } catch (const Refusal& why) {
            leftOut += "|" + CLIP(line.name) + ": " + inOneLine(why.what(), line.name);
        }
    }
    for (const Line& line : settled) noteSettled(db, how.target, line.id, line.quantity);
    settleWhole(db, taken);
    if (how.deleteSettled) deleteSettled(db, how.buffer);
    return leftOut;
}
}
