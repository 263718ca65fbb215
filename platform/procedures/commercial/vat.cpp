#include "platform/procedures/commercial/vat.hpp"
#include "platform/procedures/commercial/advances.hpp"
#include "platform/procedures/commercial/documents.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/prices/prices.hpp"
#include <algorithm>
#include <ranges>

namespace invoices::vat {
namespace {
using warehouse::Totals;

const std::string table = "INTER_DOKH_VAT", europeanTable = "INTER_DOKH_VAT_UE", vatRegister = "INTER_DOK_VAT";
const std::string beforeChange = "VAT_PRZED_ZMIANA", taxedCosts = " and BEZ_WPLYWU_NA_VAT = 0";

bool hasTaxPoints(const Invoice& h) { return invoices::hasTaxPoints(h.TRYBREJESTRACJI, CLIP(h.signature)); }

bool isUnionTrade(const Invoice& h) { return (h.signature == "FUE" || h.signature == "FZUE") && hasTaxPoints(h) && !h.DOK_KOREKTY; }

TaxPoint pointOfHeader(const Invoice& h)
{
    const date day = h.DATA_SPRZEDAZY && !h.DOK_KOREKTY ? h.DATA_SPRZEDAZY : h.DATA_WYSTAWIENIA;
    return {0, dayOfTax(h, day), h.DOK_WAL ? h.DATA_KURS_WAL : date(), h.DOK_WAL ? h.PRZELICZNIK_WAL : 1};
}

// Goods are corrected at the rate at which they were taxed.
void takeRateOfCorrected(Server& db, const Invoice& h, TaxPoint& point)
{
    if (!h.DOK_WAL) return;
    for (const auto& rate : db.select<date, decimal>(
             "select k.DATA_KURS_WAL_VAT, k.PRZELICZNIK_WAL_VAT from DOKUMENT_MAGAZYNOWY d cross join DOKUMENT_MAGAZYNOWY k"
             " on k.ID_DOK_MAGAZYNOWEGO = d.ID_DOK_KORYGOWANEGO where d.ID_DOK_MAGAZYNOWEGO = {} and k.SYM_WAL_VAT = {}",
             point.document, h.currency()))
        std::tie(point.rateDay, point.rate) = rate;
}

Amount exchanged(const Amount& a, decimal rate)
{
    const decimal net = money(a.net * rate);
    return {net, money(net + money(a.vat() * rate))};
}

Entry entryAt(const Invoice& h, const TaxPoint& point, const std::string& code, const Amount& amount)
{
    return {h.DOK_WAL ? Totals{exchanged(amount, point.rate), amount} : Totals{amount}, point, code};
}

ByCode valueOf(Server& db, const Invoice& h, const std::string& positions)
{
    ByCode value;
    for (const warehouse::VatLine& line : warehouse::vatLines(db, positions, h.OBLICZANIE_WG_CEN)) value[line.code] = own(h, line);
    return value;
}

// Onto the last entry of the code.
void addTo(Entries& entries, const Entry& more)
{
    auto backwards = std::views::reverse(entries);
    auto last = std::ranges::find(backwards, more.code, &Entry::code);
    if (last == backwards.end()) return entries.push_back(more);
    last->base += more.base;
    last->currency += more.currency;
    last->typed = last->typed || more.typed;
}

std::map<std::string, Entry> byCode(const Entries& entries)
{
    std::map<std::string, Entry> sums;
    for (const Entry& entry : entries) {
        Entry& sum = sums[entry.code];
        sum.base += entry.base;
        sum.currency += entry.currency;
        sum.typed = sum.typed || entry.typed;
    }
    return sums;
}

Entries readEntries(Server& db, const std::string& select)
{
    Entries entries;
    for (auto [code, net, tax, currencyNet, currencyTax, typed, document, day, rateDay, rate] :
         db.select<std::string, decimal, decimal, decimal, decimal, bool, ref, date, date, decimal>(select))
        entries.push_back({{{money(net), money(net + tax)}, {money(currencyNet), money(currencyNet + currencyTax)}},
                           {document, day, rateDay, rate},
                           CLIP(code),
                           typed});
    return entries;
}

Entries readRegister(Server& db, const std::string& from, const Invoice& h)
{
    return readEntries(db, "select KOD_VAT, NETTO, VAT, NETTO_WAL, VAT_WAL, MODYFIKOWANY, ID_DOK_MAGAZYNOWEGO, DATA_VAT, DATA_KURS_WAL,"
                           " PRZELICZNIK_WAL from "
                               + from + h.where() + " order by ID_INTER_DOK_VAT");
}

Entries readTable(Server& db, const std::string& from, const Invoice& h, const std::string& narrowed = {})
{
    return readEntries(db, "select KOD_VAT, NETTO, VAT, " + std::string(from == table ? "NETTO_WAL, VAT_WAL" : "0, 0")
                               + ", CZY_MODYFIKOWANO, 0, 0, 0, 0 from " + from + h.where() + narrowed);
}

void writeRegister(Server& db, const std::string& into, const Invoice& h, const Entries& entries)
{
    db.execute("delete from " + into + h.where());
    for (const Entry& e : entries) {
        const Calendar when = calendarOf(e.point.day);
        insertRow(db, into,
                  {
                      {"ID_DOKUMENTU_HANDLOWEGO", h.id()},
                      {"ID_DOK_MAGAZYNOWEGO", e.point.document},
                      {"DATA_VAT", e.point.day},
                      {"KOD_VAT", e.code},
                      {"NETTO", e.base.net},
                      {"VAT", e.base.vat()},
                      {"NETTO_WAL", e.currency.net},
                      {"VAT_WAL", e.currency.vat()},
                      {"SPRZEDAZ", h.sells() || h.isSelfAssessed()},
                      {"ZAKUP", !h.sells()},
                      {"MODYFIKOWANY", e.typed},
                      {"MIESIAC", when.month},
                      {"KWARTAL", (when.month + 2) / 3},
                      {"ROK", when.year},
                      {"DATA_KURS_WAL", e.point.rateDay},
                      {"PRZELICZNIK_WAL", e.point.rate},
                  });
    }
}

// Tax points of one day and rate.
struct Period {
    TaxPoint point;
    std::string documents;  // to stand in "in (…)"
};

std::vector<Period> periodsOf(Server& db, const Invoice& h)
{
    std::vector<TaxPoint> points = taxPointsOf(db, h);
    if (points.empty()) points.push_back(pointOfHeader(h));
    std::vector<Period> periods;
    for (const TaxPoint& point : points) {
        if (periods.empty() || periods.back().point.day != point.day || periods.back().point.rate != point.rate)
            periods.push_back({point, "0"});
        periods.back().documents += sqlText(", {}", point.document);
    }
    return periods;
}

bool isNothing(const Amount& a) { return a.net == 0 && a.gross == 0; }
Entry opposite(const Entry& e) { return {{e.base * -1, e.currency * -1}, e.point, e.code}; }

// `chosen` follows the name of the table of costs.
Entries costsAtLastPoint(Server& db, const Invoice& h, const std::string& chosen)
{
    Entries costs;
    if (h.sells()) return costs;
    for (auto [code, net, gross] : db.select<std::string, decimal, decimal>(
             "select rtrim(KOD_VAT), WARTOSC_NETTO, WARTOSC_BRUTTO from KOSZT_DOK_HANDL" + chosen + " and ILOSC <> 0")) {
        const std::vector<TaxPoint> points = taxPointsOf(db, h);
        const TaxPoint point = points.empty() ? pointOfHeader(h) : points.back();
        Entry cost = entryAt(h, point, code, {net, gross});
        if (h.DOK_WAL && h.POZ_KOSZTOWE_BAZOWE) {
            cost.base = {net, gross};
            cost.currency = exchanged(cost.base, point.rate > 0 ? 1 / point.rate : 0);
        }
        costs.push_back(cost);
    }
    return costs;
}

// What the documents before a correction have booked, by rate; with a final invoice its advances too.
std::map<std::string, Entry> bookedBefore(Server& db, const Invoice& h)
{
    const bool ofFinal = h.ID_FZAL_ORG && h.TRYBREJESTRACJI == ordinary;
    return byCode(readEntries(
        db, sqlText("select v.KOD_VAT, v.NETTO, v.VAT, v.NETTO_WAL, v.VAT_WAL, 0, 0, 0, 0, 0 from DOKUMENT_HANDLOWY m"
                    " cross join INTER_DOKH_VAT v on v.ID_DOKUMENTU_HANDLOWEGO = m.ID_DOKUMENTU_HANDLOWEGO"
                    " where +m.FLAGA_STANU <> EditState::added and +m.ID_DOKUMENTU_HANDLOWEGO < {} and ",
                    h.id())
                + (ofFinal ? sqlText("m.ID_FZAL_ORG = {}", h.ID_FZAL_ORG) : sqlText("m.ID_DOK_ORYGINALNEGO = {}", h.ID_DOK_ORYGINALNEGO))));
}

// By how much a correction changes each rate in each of its periods, the earliest first.
std::map<std::string, Entries> changesByPeriod(Server& db, const Invoice& h, const std::vector<Period>& periods)
{
    std::map<std::string, Entries> changes;
    if (periods.size() == 1) return changes;
    for (const Period& period : periods) {
        const std::string documents = " in (" + period.documents + ")";
        ByCode change = valueOf(db, h, "p.ID_DOK_MAGAZYNOWEGO" + documents);
        for (const auto& [code, before] :
             valueOf(db, h,
                     "p.ID_DOK_MAGAZYNOWEGO in (select ID_DOK_KORYGOWANEGO from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO" + documents
                         + ")"))
            change[code] += before * -1;
        for (const auto& [code, amount] : change)
            if (!isNothing(amount)) changes[code].push_back(entryAt(h, period.point, code, amount));
    }
    return changes;
}

// An advance may have taxed the goods by a code that has been withdrawn since. They go back by it once all of their present one has.
void giveBackByFormer(const Invoice& h, Entries& entries, const std::map<std::string, Entry>& booked,
                      const std::map<std::string, Entry>& present, decimal Amount::*side)
{
    const auto part = [](const Entry& of, decimal share, const TaxPoint& point) {
        const auto cut = [&](const Amount& a) { return Amount{money(a.net * share), money(a.gross * share)}; };
        return Entry{{cut(of.base), cut(of.currency)}, point, of.code};
    };
    for (auto [code, beyond] : byCode(entries)) {
        const auto before = booked.find(code);
        if (before == booked.end()) continue;
        beyond.code = code;
        beyond.base += before->second.base;
        beyond.currency += before->second.currency;
        const decimal whole = -(own(h, beyond).*side);
        for (decimal left = whole; auto [former, taxed] : booked) {
            const decimal worth = own(h, taxed).*side, given = std::min(left, worth);
            if (given <= 0 || present.contains(former)) continue;
            taxed.code = former;
            const TaxPoint point = std::ranges::find(entries, code, &Entry::code)->point;
            addTo(entries, part(beyond, -given / whole, point));
            addTo(entries, part(taxed, -given / worth, point));
            left = money(left - given);
        }
    }
}

// Each side is exchanged by itself, so that a chain adds up to its last state. A rate of which nothing is left gives back just what
// was booked for it, whatever was typed and whichever tax points it had.
Entries ofCorrection(Server& db, const Invoice& h)
{
    const std::vector<Period> periods = periodsOf(db, h);
    std::map<std::string, Entries> changes = changesByPeriod(db, h, periods);
    const auto lastPoint = [&](const std::string& code) {
        return changes[code].empty() ? periods.back().point : changes[code].back().point;
    };
    const auto side = [&](const std::string& positions, const std::string& costs) {
        Entries sums;
        for (const auto& [code, value] : valueOf(db, h, positions)) addTo(sums, entryAt(h, lastPoint(code), code, value));
        for (const Entry& cost : costsAtLastPoint(db, h, costs + taxedCosts)) addTo(sums, cost);
        return byCode(sums);
    };
    std::map<std::string, Entry> after = side(sqlText("p.ID_DOK_HANDLOWEGO = {}", h.id()), h.where()),
                                 before = side(h.correctedPositions(), h.correctedCosts()), booked = bookedBefore(db, h);
    for (const auto& [code, sum] : before) after.try_emplace(code);
    // What advances taxed by a code that has been withdrawn since has no positions, and goes with the last of the others.
    const bool nothingLeft = h.ID_FZAL_ORG && std::ranges::all_of(after, [&](const auto& left) { return own(h, left.second).gross == 0; });
    if (nothingLeft)
        for (const auto& [code, sum] : booked) after.try_emplace(code);
    Entries entries;
    for (const auto& [code, left] : after) {
        const bool givenBack = own(h, left).gross == 0 && (nothingLeft || own(h, before[code]).gross != 0) && booked.contains(code);
        Entries rest{{left, lastPoint(code), code}};
        rest[0].base += (givenBack ? booked : before)[code].base * -1;
        rest[0].currency += (givenBack ? booked : before)[code].currency * -1;
        for (std::size_t i = 0; i + 1 < changes[code].size(); ++i) {
            const Entry& earlier = entries.emplace_back(changes[code][i]);
            addTo(rest, opposite(givenBack ? earlier : entryAt(h, lastPoint(code), code, own(h, earlier))));
        }
        if (!isNothing(rest[0].base) || !isNothing(rest[0].currency)) entries.push_back(rest[0]);
    }
    if (h.ID_FZAL_ORG && !nothingLeft && std::ranges::any_of(booked, [&](const auto& taxed) { return !after.contains(taxed.first); }))
        giveBackByFormer(h, entries, booked, after, advances::agreedSide(db, readInvoice(db, h.ID_DOK_ORYGINALNEGO)));
    return entries;
}

// The refund, its ownGross, lowers every rate of the advance alike.
Entries ofRefund(Server& db, const Invoice& h)
{
    const std::map<std::string, Entry> booked = bookedBefore(db, h);
    decimal whole = 0, refund = -h.ownGross;
    for (const auto& [code, taxed] : booked) whole = money(whole + own(h, taxed).gross);
    Entries entries;
    for (const auto& [code, taxed] : booked) {
        const Amount before = own(h, taxed);
        if (before.gross <= 0) continue;
        const decimal share = money(refund * before.gross / whole), gross = money(before.gross - share);
        refund = money(refund - share);
        whole = money(whole - before.gross);
        if (share == 0) continue;
        const Amount after = h.MARZOWY ? Amount{money(before.net * gross / before.gross), gross} : fromGross(gross, vatRate(db, code));
        entries.push_back(entryAt(h, pointOfHeader(h), code, after));
        addTo(entries, {{taxed.base * -1, taxed.currency * -1}, {}, code});
    }
    return entries;
}

Entries computed(Server& db, const Invoice& h)
{
    if (h.DOK_KOREKTY) return h.refundsAdvance() ? ofRefund(db, h) : ofCorrection(db, h);
    Entries entries = spread(db, h,
                             h.isAdvance() ? advances::taxedPart(db, h)
                             : h.isFinal() ? advances::rest(db, h)
                                           : valueOfPositions(db, h));
    for (const Entry& cost : costsOf(db, h, taxedCosts)) addTo(entries, cost);
    return entries;
}

// Typed amounts hold as long as this, what the positions gave when they were typed, does.
decimal basisOf(const Entries& entries)
{
    const Totals sum = sumOf(entries);
    return money(sum.base.net + sum.base.gross + sum.currency.gross);
}

bool anyTyped(const Entries& entries) { return std::ranges::any_of(entries, &Entry::typed); }

// The register as it was typed, at the present tax points.
Entries typedRegister(Entries typed, const Entries& fresh)
{
    for (Entry& entry : typed) {
        auto same = std::ranges::find(fresh, entry.point.document, [](const Entry& e) { return e.point.document; });
        if (!fresh.empty()) entry.point = (same == fresh.end() ? fresh.back() : *same).point;
    }
    return typed;
}

Entries withTyped(Server& db, const Invoice& h, Entries entries, bool fromTables)
{
    const Entries stored = readRegister(db, vatRegister, h);
    if (anyTyped(stored)) entries = typedRegister(stored, entries);
    if (!fromTables) return entries;
    Entries lines = readTable(db, table, h, " and CZY_MODYFIKOWANO = 1");
    const bool european = lines.empty() && !anyTyped(stored);
    if (european) lines = readTable(db, europeanTable, h, " and CZY_MODYFIKOWANO = 1");
    std::map<std::string, Entry> sums = byCode(entries);
    for (Entry line : lines) {
        line.base += sums[line.code].base * -1;
        if (!european) line.currency += sums[line.code].currency * -1;
        line.point = entries.empty() ? pointOfHeader(h) : entries.back().point;
        addTo(entries, line);
    }
    return entries;
}

void writeTables(Server& db, const Invoice& h, const Entries& entries)
{
    const decimal basis = anyTyped(entries) || h.isOpen() ? basisOf(computed(db, h)) : 0;
    for (const std::string& name : {table, europeanTable}) db.execute("delete from " + name + h.where());
    for (const auto& [code, sum] : byCode(entries)) {
        insertRow(db, table,
                  {{"ID_DOKUMENTU_HANDLOWEGO", h.id()},
                   {"KOD_VAT", code},
                   {"NETTO", sum.base.net},
                   {"VAT", sum.base.vat()},
                   {"NETTO_WAL", sum.currency.net},
                   {"VAT_WAL", sum.currency.vat()},
                   {"CZY_MODYFIKOWANO", sum.typed},
                   {"PODSTAWA", basis}});
    }
    if (h.firstSignature.find("UE") != std::string::npos)
        db.execute("insert into INTER_DOKH_VAT_UE (ID_DOKUMENTU_HANDLOWEGO, KOD_VAT, NETTO, VAT, CZY_MODYFIKOWANO)"
                   " select ID_DOKUMENTU_HANDLOWEGO, KOD_VAT, NETTO, VAT, CZY_MODYFIKOWANO from INTER_DOKH_VAT"
                   + h.where());
    // The windows that check VAT work on the register, also of a document that will not stand in it.
    writeRegister(db, vatRegister, h, h.isRegistered() || h.isOpen() ? entries : Entries());
}
}

std::string baseCurrency(Server& db)
{
    std::string symbol = CLIP(db.value<std::string>("select SYM_WALUTY from WALUTY where NUMER = 1"));
    return symbol.empty() ? "PLN" : symbol;
}

// Union trade is taxed with its invoice, at the latest on the 15th of the month after the delivery, whenever the invoice arrives. What is
// bought at home is deducted once the invoice is here.
date dayOfTax(const Invoice& h, date delivered)
{
    constexpr int monthsOfYear = 12, lastDayForUnion = 15;
    if (!isUnionTrade(h)) return h.sells() ? delivered : std::max(delivered, h.DATA_OTRZYMANIA);
    const Calendar when = calendarOf(delivered ? delivered : h.DATA_WYSTAWIENIA);
    return std::min(h.DATA_WYSTAWIENIA, dateOf(when.year + when.month / monthsOfYear, when.month % monthsOfYear + 1, lastDayForUnion));
}

void takeRateOfDay(Server& db, const Invoice& h, TaxPoint& point)
{
    if (!h.DOK_WAL) return;
    const auto [rateDay, rate] = prices::workingDayRateBefore(db, h.SYM_WAL, point.day);
    // The form proposes either of the two days for it.
    if ((h.DATA_KURS_WAL == rateDay || h.DATA_KURS_WAL == point.day)
        && anyRow(db, "from DOKUMENT_HANDLOWY" + h.where() + " and ID_BANKU = {}", typedRate))
        std::tie(point.rateDay, point.rate) = std::tuple(h.DATA_KURS_WAL, h.PRZELICZNIK_WAL);
    else if (rate > 0) std::tie(point.rateDay, point.rate) = std::tuple(rateDay, rate);
}

void moveTaxPoints(Server& db, const Invoice& before, const Invoice& now)
{
    for (TaxPoint& point : taxPointsOf(db, before)) {
        const date day = dayOfTax(now, point.delivered);
        if (!point.stored || !point.delivered || point.day == day || point.day != dayOfTax(before, point.delivered)) continue;
        point.day = day;
        takeRateOfDay(db, now, point);
        storeTaxPoint(db, now, point);
    }
}

// A correction before the invoice has changed how much there is to tax, not when it left.
std::vector<TaxPoint> taxPointsOf(Server& db, const Invoice& h)
{
    std::vector<TaxPoint> points;
    for (auto [document, isNew, delivered, taxed, set, currency, rateDay, rate] :
         db.select<ref, bool, date, date, date, Text<3>, date, decimal>(
             "select d.ID_DOK_MAGAZYNOWEGO, d.FLAGA_STANU = EditState::added, f.DATA, iif(f.DATA_VAT, f.DATA_VAT, f.DATA),"
             " iif(d.DATA_VAT, d.DATA_VAT, d.DATA), d.SYM_WAL_VAT, d.DATA_KURS_WAL_VAT, d.PRZELICZNIK_WAL_VAT from DOKUMENT_MAGAZYNOWY d"
             " cross join DOKUMENT_MAGAZYNOWY f on f.ID_DOK_MAGAZYNOWEGO = iif(d.DOK_KOREKTY and not {}, d.ID_DOK_ORYGINALNEGO,"
             " d.ID_DOK_MAGAZYNOWEGO) where d.ID_DOKUMENTU_HANDLOWEGO = {}"
             " and exists (select 1 from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p where p.ID_DOK_MAGAZYNOWEGO = d.ID_DOK_MAGAZYNOWEGO"
             " and +p.ID_DOK_HANDLOWEGO = {} and (p.ILOSC <> 0 or {})) order by 1",
             h.DOK_KOREKTY, h.id(), h.id(), h.DOK_KOREKTY)) {
        TaxPoint point = pointOfHeader(h);
        point.document = document;
        if (hasTaxPoints(h) && !currency.blank() && currency == (h.DOK_WAL ? h.currency() : baseCurrency(db)))
            point = {document, set, h.DOK_WAL ? rateDay : date(), h.DOK_WAL ? rate : 1, true};
        else if (h.DOK_KOREKTY) takeRateOfCorrected(db, h, point);
        else if (hasTaxPoints(h) && isNew && !h.sells()) point.day = dayOfTax(h, h.DATA_WPLYWU);
        else if (hasTaxPoints(h) && !isNew) point.day = dayOfTax(h, isUnionTrade(h) ? delivered : taxed);
        if (!isNew) point.delivered = delivered;
        points.push_back(point);
    }
    std::ranges::stable_sort(points, {}, [](const TaxPoint& point) { return int32(point.day); });
    return points;
}

void storeTaxPoint(Server& db, const Invoice& h, const TaxPoint& point)
{
    if (!point.day) throw Refusal("Data VAT musi być większa od zera!");
    if (h.DOK_WAL && point.rate <= 0) throw Refusal("Kurs musi być większy od zera!");
    if (!db.execute("update DOKUMENT_MAGAZYNOWY set DATA_VAT = {}, SYM_WAL_VAT = {}, DATA_KURS_WAL_VAT = {}, PRZELICZNIK_WAL_VAT = {}"
                        + h.where() + " and ID_DOK_MAGAZYNOWEGO = {} and FLAGA_STANU <> {}",
                    point.day, h.DOK_WAL ? h.currency() : baseCurrency(db), point.rateDay, point.rate, point.document, +detached))
        throw Refusal("Dokument magazynowy nie należy do tego dokumentu handlowego!");
}

void fixTaxPoints(Server& db, const Invoice& h)
{
    for (const TaxPoint& point : taxPointsOf(db, h))
        if (!point.stored) storeTaxPoint(db, h, point);
}

ByCode valueOfPositions(Server& db, const Invoice& h, const std::string& narrowed)
{
    ByCode value = valueOf(db, h, sqlText("p.ID_DOK_HANDLOWEGO = {}", h.id()) + narrowed);
    if (!h.DOK_KOREKTY) return value;
    for (const auto& [code, before] : valueOf(db, h, h.correctedPositions() + narrowed)) value[code] += before * -1;
    return value;
}

Entries spread(Server& db, const Invoice& h, const ByCode& value)
{
    const std::vector<Period> periods = periodsOf(db, h);
    std::vector<ByCode> shares(periods.size());
    for (std::size_t i = 0; periods.size() > 1 && i < periods.size(); ++i)
        shares[i] = valueOf(db, h, "p.ID_DOK_MAGAZYNOWEGO in (" + periods[i].documents + ")");
    for (auto [code, left] : value) {
        std::size_t last = periods.size() - 1;
        for (std::size_t i = 0; i < periods.size(); ++i)
            if (shares[i].contains(code)) last = i;
        for (std::size_t i = 0; i < last; ++i)
            if (shares[i].contains(code)) left += shares[i][code] * -1;
        shares[last][code] = left;
    }
    Entries entries;
    for (std::size_t i = 0; i < periods.size(); ++i)
        for (const auto& [code, amount] : shares[i])
            if (value.contains(code)) entries.push_back(entryAt(h, periods[i].point, code, amount));
    return entries;
}

Entries costsOf(Server& db, const Invoice& h, const std::string& narrowed)
{
    Entries costs = costsAtLastPoint(db, h, h.where() + narrowed);
    if (!h.DOK_KOREKTY) return costs;
    for (const Entry& before : costsAtLastPoint(db, h, h.correctedCosts() + narrowed)) costs.push_back(opposite(before));
    return costs;
}

Entries entriesOf(Server& db, const Invoice& h)
{
    Entries entries = computed(db, h);
    if (h.sells() || anyRow(db, "from INTER_DOKH_VAT" + h.where() + " and PODSTAWA not in (0, {})", basisOf(entries))) return entries;
    return withTyped(db, h, entries, true);
}

Totals sumOf(const Entries& entries)
{
    Totals sum;
    for (const Entry& entry : entries) {
        sum.base += entry.base;
        sum.currency += entry.currency;
    }
    return sum;
}

Amount sumOf(const ByCode& value)
{
    Amount sum;
    for (const auto& [code, amount] : value) sum += amount;
    return sum;
}

void store(Server& db, const Invoice& h, const Entries& entries)
{
    writeTables(db, h, entries);
    const Totals sum = sumOf(entries);
    updateRow(db, "DOKUMENT_HANDLOWY", h.id(),
              {{"WARTOSC_NETTO", sum.base.net},
               {"WARTOSC_BRUTTO", sum.base.gross},
               {"WARTOSC_NETTO_WAL", sum.currency.net},
               {"WARTOSC_BRUTTO_WAL", sum.currency.gross}});
    if (h.TRYBREJESTRACJI == advance) advances::followVatTable(db, h);
}

void recompute(Server& db, const Invoice& h)
{
    for (const std::string& name : {table, europeanTable, vatRegister}) {
        if (!anyRow(db, "from " + name + h.where() + (name == vatRegister ? " and MODYFIKOWANY = 1" : " and CZY_MODYFIKOWANO = 1")))
            continue;
        db.execute("delete from T_" + name + h.where());
        if (name == vatRegister) writeRegister(db, "T_" + name, h, readRegister(db, name, h));
        else copyRows(db, name, "T_" + name, h.where());
    }
    writeTables(db, h, computed(db, h));
}

void restoreTyped(Server& db, const Invoice& h, bool european)
{
    const std::string& name = european ? europeanTable : table;
    if (anyRow(db, "from T_" + name + h.where())) {
        db.execute("delete from " + name + h.where());
        copyRows(db, "T_" + name, name, h.where());
        db.execute("update " + name + " set CZY_MODYFIKOWANO = 1" + h.where());
    }
    const Entries kept = european ? Entries() : readRegister(db, "T_" + vatRegister, h);
    if (!kept.empty()) writeRegister(db, vatRegister, h, kept);
    writeTables(db, h, withTyped(db, h, computed(db, h), true));
}

void confirmRegister(Server& db, const Invoice& h)
{
    writeTables(db, h, withTyped(db, h, computed(db, h), false));
    writeRegister(db, "T_" + vatRegister, h, readRegister(db, vatRegister, h));
}

void makeCopy(Server& db, const Invoice& h)
{
    writeRegister(db, beforeChange, h, h.isRegistered() ? readRegister(db, vatRegister, h) : readTable(db, table, h));
}

void putCopyBack(Server& db, const Invoice& h)
{
    writeTables(db, h, readRegister(db, beforeChange, h));
    if (h.TRYBREJESTRACJI == advance) advances::followVatTable(db, h);
}

void dropCopies(Server& db, const Invoice& h)
{
    for (const std::string& name : {"T_" + table, "T_" + europeanTable, "T_" + vatRegister, beforeChange})
        db.execute("delete from " + name + h.where());
}

void remove(Server& db, const Invoice& h)
{
    dropCopies(db, h);
    for (const std::string& name : {table, europeanTable, vatRegister, table + "_FZAL", table + "_PROPORCJE_ZALICZKI"})
        db.execute("delete from " + name + h.where());
}
}
