#include "platform/procedures/orders/orders.hpp"
#include "platform/procedures/collector/transmissions.hpp"
#include "platform/procedures/common/calls.hpp"
#include "platform/procedures/common/codes.hpp"
#include "platform/procedures/common/holders.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/orders/admission.hpp"
#include "platform/procedures/orders/pricing.hpp"
#include "platform/procedures/rights/fields.hpp"
#include "platform/procedures/rights/rights.hpp"
#include "platform/procedures/warehouse/documents.hpp"
#include "platform/procedures/warehouse/totals.hpp"
#include <algorithm>
#include <map>

namespace orders {
namespace {
constexpr text headers = "ZAMOWIENIE", positions = "POZYCJA_ZAMOWIENIA";

std::string whereOrder(ref id) { return sqlText(" where ID_ZAMOWIENIA = {}", id); }
bool hasCopy(Server& db, ref id) { return anyRow(db, "from T_ZAMOWIENIE" + whereOrder(id)); }
numbering::Subject subjectOf(Server& db, const Zamowienie& z)
{
    return {numbering::order, z.ID_FIRMY, z.ID_MAGAZYNU, typeOf(db, z), z.DATA};
}

struct Stored : Group {
    COLUMN(ref,     ID_ZAMOWIENIA);
    COLUMN(ref,     ID_ARTYKULU);
    COLUMN(decimal, ZREALIZOWANO);
    COLUMN(ref,     ID_POZ_DOSTAWY);
};
Stored positionInForm(Server& db, ref id)
{
    auto found = readOne<Stored>(db, "from POZYCJA_ZAMOWIENIA where ID_POZYCJI_ZAMOWIENIA = {}", id);
    if (!found) throw Refusal("Nie znaleziono pozycji zamówienia!");
    openOrder(db, found->ID_ZAMOWIENIA);
    return *found;
}

using Fields = std::initializer_list<Assigned>;

// Hands the columns of the position's terms to `store`, and `more` with them.
void storeTerms(const Position& p, const std::function<void(Fields)>& store, const std::same_as<Assigned> auto&... more)
{
    const decimal quantity = quantityOf(p.quantity);
    if (quantity <= 0) throw Refusal("Ilość na pozycji musi być większa od zera!");
    store({
        {"ZAMOWIONO", quantity},
        {"JEDNOSTKA", CLIP(p.unit)},
        {"PRZELICZNIK", p.factor > 0 ? p.factor : 1},
        {"KOD_VAT", CLIP(p.vatCode)},
        {"CENA_NETTO", toPlaces(p.price.net, 4)},
        {"CENA_BRUTTO", toPlaces(p.price.gross, 4)},
        {"CENA_NETTO_WAL", toPlaces(p.currencyPrice.net, 4)},
        {"CENA_BRUTTO_WAL", toPlaces(p.currencyPrice.gross, 4)},
        {"NARZUT", p.discount},
        {"ZNACZNIK_CENY", CLIP(p.priceSource)},
        {"OPIS", CLIP(p.description)},
        {"ID_WARIANTU", p.variant},
        more...,
    });
}

void storeWish(Server& db, ref id, const Position& p)
{
    db.execute("update POZYCJA_ZAMOWIENIA as p set (DO_REZ_USER, DO_REZ_POP, DO_REZERWACJI) ="
               " (select WISH, WISH, min(WISH, round(p.ZAMOWIONO - p.ZREALIZOWANO, 6)) from (select {} * "
                   + reservesGoods + " as WISH)) where ID_POZYCJI_ZAMOWIENIA = {}",
               quantityOf(std::clamp<decimal>(p.toReserve, 0, quantityOf(p.quantity))), id);
}

void takeUsualPayment(Server& db, Zamowienie& z)
{
    std::tie(z.FORMA_PLATNOSCI, z.DNI_PLATNOSCI) =
        db.select<Text<50>, int32>("select FORMA_PLATNOSCI, case when {} then TERMIN_NALEZNOSCI else TERMIN_ZOBOWIAZAN end from KONTRAHENT"
                                   " where ID_KONTRAHENTA = {}",
                                   z.TYP == fromCustomer, z.ID_KONTRAHENTA)
            .at(0);
}

// `ordered` stands after "in". A document counts also while its pending change has taken the position out.
void refuseUsed(Server& db, const std::string& ordered, text realized, text advanced)
{
    if (anyRow(db, "from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_POZ_ZAM in " + ordered)) throw Refusal(realized);
    if (anyRow(db, "from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_POZ_ZAM_ZAL in " + ordered)) throw Refusal(advanced);
}

// The codes of removed positions are among them.
void endEditOfCodes(Server& db, ref order, bool approved)
{
    codes::endEdit(db,
                   "ID_POZYCJI_ZAMOWIENIA in (select ID_POZYCJI_ZAMOWIENIA from POZYCJA_ZAMOWIENIA" + whereOrder(order)
                       + " union all select ID_POZYCJI_ZAMOWIENIA from T_POZYCJA_ZAMOWIENIA" + whereOrder(order) + ")",
                   approved);
}

void endEdit(Server& db, ref id)
{
    for (std::string table : {"T_ZAMOWIENIE", "T_POZYCJA_ZAMOWIENIA", "T_TABELA_POWIAZAN_ZAMOWIEN", "T_ZALICZKA_ZAMOWIENIA",
                              "T_PRZENIESIONA_REZERWACJA", "T_DOSTAWA", "DOSTAWA_ODLOZONA"})
        db.execute("delete from " + table + whereOrder(id));
    db.execute(
        "update ZAMOWIENIE as z set FLAGA_STANU = EditState::atRest, SEMAFOR = null, WPISANE = 0, ZALICZKA = (select round(total(case"
        " z.SYM_WAL when '' then i.KWOTA else i.KWOTA_WAL end), 2) from INTER_FIN_ROZRACH i where i.ID_ZAMOWIENIA = z.ID_ZAMOWIENIA)"
        + whereOrder(id));
    storeProgress(db, id);
    storeTotals(db, id);
}

// A select of the positions whose rows in the table are not, in these columns, those of its copy.
std::string differing(ref order, const std::string& columns, const std::string& table, const std::string& narrowed = {})
{
    const std::string present = "select " + columns + " from " + table + whereOrder(order) + narrowed,
                      copied = "select " + columns + " from T_" + table + whereOrder(order);
    return "select ID_POZYCJI_ZAMOWIENIA from (" + present + " except " + copied + ") union select ID_POZYCJI_ZAMOWIENIA from (" + copied
           + " except " + present + ")";
}

// What the select of one column finds now, to stand after "in" while the rows change.
std::string fixedList(Server& db, const std::string& select)
{
    return "(" + db.value<std::string>("with found (ID) as (" + select + ") select group_concat(ID) from found") + ")";
}

// What the form has moved from other orders and onto them goes back first.
void undoMovedReservations(Server& db, ref id)
{
    struct Wishes : Group {
        COLUMN(ref,     ID_POZYCJI_ZAMOWIENIA);
        COLUMN(ref,     ID_POZ_DOK_MAG);
        COLUMN(decimal, ILOSC);
        COLUMN(decimal, DO_REZERWACJI);
        COLUMN(decimal, DO_REZ_USER);
        COLUMN(decimal, DO_REZ_POP);
    };
    const auto moves = readAll<Wishes>(db, "from T_PRZENIESIONA_REZERWACJA" + whereOrder(id) + " order by rowid desc");
    if (moves.empty()) return;
    releaseAll(db, "(select ID_POZYCJI_ZAMOWIENIA from POZYCJA_ZAMOWIENIA" + whereOrder(id) + ")");
    for (const Wishes& m : moves) {
        if (m.ILOSC > 0) {
            reserveFrom(db, m.ID_POZYCJI_ZAMOWIENIA, m.ILOSC, {{m.ID_POZ_DOK_MAG, m.ILOSC}});
            continue;
        }
        db.execute("update POZYCJA_ZAMOWIENIA set DO_REZERWACJI = {}, DO_REZ_USER = {}, DO_REZ_POP = {} where ID_POZYCJI_ZAMOWIENIA = {}",
                   m.DO_REZERWACJI, m.DO_REZ_USER, m.DO_REZ_POP, m.ID_POZYCJI_ZAMOWIENIA);
        release(db, m.ID_POZYCJI_ZAMOWIENIA, -m.ILOSC, m.ID_POZ_DOK_MAG);
        warehouse::countHeld(
            db, sqlText("(select ID_ARTYKULU from POZYCJA_ZAMOWIENIA where ID_POZYCJI_ZAMOWIENIA = {})", m.ID_POZYCJI_ZAMOWIENIA));
    }
}

// The articles of which less came back than the order had held before its change.
std::string notRetaken(Server& db, ref id)
{
    std::string names;
    for (auto [name] : db.select<std::string>(
             "select a.NAZWA from POZYCJA_ZAMOWIENIA p cross join ARTYKUL a on a.ID_ARTYKULU = p.ID_ARTYKULU" + whereOrder(id)
             + " and p.ZAREZERWOWANO < min(p.DO_REZERWACJI, round(p.ZAMOWIONO - p.ZREALIZOWANO, 6)) and p.ZAREZERWOWANO < (select"
               " round(total(t.ZAREZERWOWANO), 6) from T_TABELA_POWIAZAN_ZAMOWIEN t where t.ID_ZAMOWIENIA = p.ID_ZAMOWIENIA"
               " and t.ID_POZYCJI_ZAMOWIENIA = p.ID_POZYCJI_ZAMOWIENIA) order by p.ID_POZYCJI_ZAMOWIENIA"))
        names += (names.empty() ? "" : ", ") + CLIP(name);
    return names;
}

// The former reservations come back as far as the goods are still free, and what documents have realized meanwhile is counted anew.
void retakeGoods(Server& db, const std::string& where)
{
    for (ref position : readIds(db, "select ID_POZYCJI_ZAMOWIENIA from POZYCJA_ZAMOWIENIA p" + where
                                        + " and (ZREALIZOWANO > 0 or exists (select 1 from POZYCJA_DOKUMENTU_MAGAZYNOWEGO"
                                          " where ID_POZ_ZAM = p.ID_POZYCJI_ZAMOWIENIA))"))
        countRealized(db, position);
    std::map<ref, std::vector<warehouse::Share>> held;
    for (auto [position, delivery, quantity] : db.select<ref, ref, decimal>(
             "select ID_POZYCJI_ZAMOWIENIA, ID_POZ_DOK_MAG, ZAREZERWOWANO from T_TABELA_POWIAZAN_ZAMOWIEN" + where))
        held[position].push_back({delivery, quantity});
    for (const auto& [position, shares] : held) reserveFrom(db, position, warehouse::sumOf(shares), shares);
    // Goods of an issue that was deleted meanwhile are the order's again.
    for (ref position : readIds(db, "select ID_POZYCJI_ZAMOWIENIA from POZYCJA_ZAMOWIENIA p" + where
                                        + " and ZREALIZOWANO < (select t.ZREALIZOWANO from T_POZYCJA_ZAMOWIENIA t"
                                          " where t.ID_POZYCJI_ZAMOWIENIA = p.ID_POZYCJI_ZAMOWIENIA)"))
        followRealization(db, position);
}

// A position whose quantities and deliveries are still those of its copy keeps its goods.
void putPositionsBack(Server& db, ref id)
{
    const std::string table(positions), among = whereOrder(id) + " and ID_POZYCJI_ZAMOWIENIA in ";
    const std::string moved =
        fixedList(db, differing(id, "ID_POZYCJI_ZAMOWIENIA, ZAMOWIONO, ZREALIZOWANO, DO_REZERWACJI", table) + " union "
                          + differing(id, "ID_POZYCJI_ZAMOWIENIA, ID_POZ_DOK_MAG, ZAREZERWOWANO", "TABELA_POWIAZAN_ZAMOWIEN",
                                      sqlText(" and REZ_REALIZ = {}", +reservation)));
    const auto notIn = [&](const std::string& other) {
        return whereOrder(id) + " and ID_POZYCJI_ZAMOWIENIA not in (select ID_POZYCJI_ZAMOWIENIA from " + other + whereOrder(id) + ")";
    };
    releaseAll(db, moved);
    db.execute("delete from POZYCJA_ZAMOWIENIA" + notIn("T_" + table));
    const std::string columns = columnsOf(positions, {"ZAREZERWOWANO"});
    db.execute("insert into POZYCJA_ZAMOWIENIA (" + columns + ") select " + columns + " from T_POZYCJA_ZAMOWIENIA" + notIn(table));
    const std::string terms = columnsOf(positions, {"ID_POZYCJI_ZAMOWIENIA", "ID_ZAMOWIENIA", "ID_ARTYKULU", "ZAREZERWOWANO"});
    db.execute("update POZYCJA_ZAMOWIENIA as p set (" + terms + ") = (select " + terms
               + " from T_POZYCJA_ZAMOWIENIA t where t.ID_POZYCJI_ZAMOWIENIA = p.ID_POZYCJI_ZAMOWIENIA)" + among + "("
               + differing(id, "ID_POZYCJI_ZAMOWIENIA, " + terms, table) + ")");
    retakeGoods(db, among + moved);
}

// An advance that another document has taken meanwhile stays there.
void putAdvancesBack(Server& db, ref id)
{
    const std::string linked = "(select ID_POWIAZANIA from T_ZALICZKA_ZAMOWIENIA" + whereOrder(id) + ")";
    db.execute("update INTER_FIN_ROZRACH set ID_ZAMOWIENIA = null" + whereOrder(id) + " and ID_POWIAZANIA not in " + linked);
    db.execute("update INTER_FIN_ROZRACH set ID_ZAMOWIENIA = {} where ID_POWIAZANIA in " + linked
                   + " and +ID_ZAMOWIENIA is null and not ID_FAKTURY",
               id);
}
}

Zamowienie readOrder(Server& db, ref id)
{
    auto found = readOne<Zamowienie>(db, "from ZAMOWIENIE where ID_ZAMOWIENIA = {}", id);
    if (!found) throw Refusal("Nie znaleziono zamówienia. Mogło zostać usunięte przez innego użytkownika!");
    return *found;
}

Zamowienie ownOrder(Server& db, ref id, ref user)
{
    Zamowienie z = readOrder(db, id);
    if (user && z.SEMAFOR && z.SEMAFOR != user)
        throw Refusal(Refusal::held, "Zamówienie jest zmieniane przez innego użytkownika" + heldBy(db, z.SEMAFOR) + "!");
    return z;
}

Zamowienie openOrder(Server& db, ref id, ref user)
{
    Zamowienie z = ownOrder(db, id, user);
    if (!isInForm(z)) throw Refusal("Zamówienie " + CLIP(z.NUMER) + " nie jest otwarte do edycji!");
    return z;
}

Zamowienie freeOrder(Server& db, ref id)
{
    Zamowienie z = readOrder(db, id);
    if (z.SEMAFOR)
        throw Refusal(Refusal::held, "Zamówienie " + CLIP(z.NUMER) + " jest właśnie " + (isInForm(z) ? "zmieniane" : "realizowane")
                                         + heldBy(db, z.SEMAFOR) + "!");
    return z;
}

ref typeOf(Server& db, const Zamowienie& z) { return warehouse::typeWithSignature(db, z.ID_FIRMY, z.TYP == fromCustomer ? "ZO" : "ZD"); }

std::string changeablePositions(Server& db, const Zamowienie& z)
{
    const ref type = typeOf(db, z);
    const bool all =
        may("EZamPozZ", z.ID_MAGAZYNU, type) && (z.ID_UZYTKOWNIKA == userAtWork() || !mayOnlyOwn("EZamPozZ", z.ID_MAGAZYNU, type));
    return all ? "" : " and ZAMOWIONO > ZREALIZOWANO";
}

std::vector<ref> chosenOrders(Server& db, ref order, ref user)
{
    if (order) return {order};
    return readIds(db, "select ID_ZAMOWIENIA from ZAMOWIENIE where ID_ZAMOWIENIA in " + marked(MarkKind::orders, user)
                           + " order by DATA_REALIZACJI, PRIORYTET_ZAMOWIENIA, ID_ZAMOWIENIA");
}

ref addOrder(Server& db, Zamowienie z)
{
    constexpr int ordinaryPriority = 2;
    z.ID_FIRMY = db.value<ref>("select ID_FIRMY from MAGAZYN where ID_MAGAZYNU = {}", z.ID_MAGAZYNU);
    if (!z.ID_FIRMY) throw Refusal("Nie znaleziono magazynu!");
    if (!z.ID_UZYTKOWNIKA) throw Refusal("Nie podano użytkownika wystawiającego zamówienie!");
    if (!anyRow(db, "from KONTRAHENT where ID_KONTRAHENTA = {}", z.ID_KONTRAHENTA)) throw Refusal("Nie znaleziono kontrahenta!");
    if (z.TYP != fromCustomer && z.TYP != toSupplier) throw Refusal("Nie podano rodzaju zamówienia!");
    if (z.TYP == toSupplier) z.AUTO_REZERWACJA = never;
    else if (z.PRIORYTET_ZAMOWIENIA <= 0) z.PRIORYTET_ZAMOWIENIA = ordinaryPriority;
    const bool skipsBuffer = z.ZAMOWIENIE_INTERNETOWE || mayWrite(headers, "TRYBREJESTRACJI", z.ID_MAGAZYNU, typeOf(db, z));
    if (z.TRYBREJESTRACJI != buffer) z.TRYBREJESTRACJI = skipsBuffer ? +mainRegister : +buffer;
    if (z.FORMA_PLATNOSCI.blank()) takeUsualPayment(db, z);
    z.OBLICZANIE_WG_CEN = isGross(z.OBLICZANIE_WG_CEN) ? "Brutto" : "Netto";
    z.DATA_REALIZACJI = std::max(z.DATA_REALIZACJI, z.DATA);
    z.NUMER = numbering::pending;
    z.AUTONUMER = 0;
    z.STAN_REALIZ = "N";
    z.FLAGA_STANU = added;
    z.SEMAFOR = z.ID_UZYTKOWNIKA;
    return db.insert(headers, z);
}

// By its original position, as corrections of the delivery come and go.
static ref originalOf(Server& db, ref delivery)
{
    return db.value<ref>(
        "select coalesce(ID_POZ_ORYGINALNEJ, ID_POZ_DOK_MAG) from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_POZ_DOK_MAG = {}", delivery);
}

static void refuseBeyondChosen(Server& db, ref position, decimal lackedBefore = 0)
{
    if (quantityOf(lackingOfChosen(db, position) - lackedBefore) > 0)
        throw Refusal("Wybrana dostawa nie zawiera wystarczającej ilości towaru!");
}

ref addPosition(Server& db, const Zamowienie& z, Position p, ref delivery)
{
    admit(db, z, p, delivery);
    ref id;
    const auto insert = [&](Fields fields) { id = insertRow(db, positions, fields); };
    storeTerms(p, insert, Assigned("ID_ZAMOWIENIA", z.ID_ZAMOWIENIA), Assigned("ID_ARTYKULU", p.article), Assigned("TYP", z.TYP),
               Assigned("TRYBREJESTRACJI", z.TRYBREJESTRACJI), Assigned("ID_POZ_DOSTAWY", originalOf(db, delivery)));
    // Counting goes through all positions, and a new one can only reopen an order that was done.
    if (anyRow(db, "from ZAMOWIENIE" + whereOrder(z.ID_ZAMOWIENIA) + " and STAN_REALIZ = 'Z'")) storeProgress(db, z.ID_ZAMOWIENIA);
    storeWish(db, id, p);
    reserve(db, id);
    refuseBeyondChosen(db, id);
    return id;
}

// What was reserved elsewhere goes; the change that follows reserves anew.
static void chooseDelivery(Server& db, ref position, ref article, ref delivery)
{
    const ref chosen = delivery > 0 ? originalOf(db, delivery) : ref();
    if (delivery > 0 && !anyRow(db, "from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_POZ_DOK_MAG = {} and ID_ARTYKULU = {}", chosen, article))
        throw Refusal("Wybrana dostawa nie istnieje lub dotyczy innego artykułu!");
    releaseAll(db, sqlText("({})", position));
    updateRow(db, positions, position, {{"ID_POZ_DOSTAWY", chosen}});
}

void changePosition(Server& db, ref position, const Position& p, ref delivery)
{
    const Stored stored = positionInForm(db, position);
    if (p.article != stored.ID_ARTYKULU) throw Refusal("Nie można zmienić artykułu na pozycji zamówienia!");
    if (quantityOf(p.quantity) < stored.ZREALIZOWANO) throw Refusal("Ilość zamówiona nie może być mniejsza niż ilość już zrealizowana!");
    const bool choosesAnew = delivery && delivery != stored.ID_POZ_DOSTAWY && (delivery > 0 || stored.ID_POZ_DOSTAWY);
    if (choosesAnew) chooseDelivery(db, position, p.article, delivery);
    const decimal lacked = choosesAnew ? 0 : lackingOfChosen(db, position);
    storeTerms(p, [&](Fields fields) { updateRow(db, positions, position, fields); });
    countRealized(db, position);
    storeWish(db, position, p);
    reserve(db, position);
    refuseBeyondChosen(db, position, lacked);
}

void removePosition(Server& db, ref position)
{
    const Stored stored = positionInForm(db, position);
    const std::string where = sqlText(" where ID_POZYCJI_ZAMOWIENIA = {}", position);
    refuseUsed(db, sqlText("({})", position), "Nie można usunąć pozycji zamówienia, która została zrealizowana!",
               "Nie można usunąć pozycji zamówienia, do której wystawiono fakturę zaliczkową!");
    releaseAll(db, sqlText("({})", position));
    db.execute("delete from KOD_EGZEMPLARZA" + where + " and (FLAGA_STANU = {} or not exists (select 1 from T_POZYCJA_ZAMOWIENIA" + where
                   + "))",
               +codes::added);
    db.execute("update KOD_EGZEMPLARZA set FLAGA_STANU = {}" + where, +codes::deleted);
    db.execute("delete from POZYCJA_ZAMOWIENIA" + where);
    storeProgress(db, stored.ID_ZAMOWIENIA);
}

std::string valueByRate(ref order)
{
    const auto sides = [](const std::string& in) {
        const std::string net = "total(v.WARTOSC_NETTO" + in + ")", gross = "total(v.WARTOSC_BRUTTO" + in + ")";
        return ", iif(r.ODBRUTTO, round(round(" + gross + " / r.MNOZNIK, 8), 2), round(" + net + ", 2)) as NETTO" + in
               + ", iif(r.ODBRUTTO, round(" + gross + ", 2), round(round(" + net + " * r.MNOZNIK, 8), 2)) as BRUTTO" + in;
    };
    return "select v.VAT" + sides("") + sides("_WAL")
           + sqlText(" from POZYCJA_ZAMOWIENIA_V v cross join POZYCJA_ZAMOWIENIA_R r on r.ID_POZYCJI_ZAMOWIENIA = v.ID_POZYCJI_ZAMOWIENIA"
                     " where v.ID_ZAMOWIENIA = {} group by v.VAT",
                     order);
}

void storeTotals(Server& db, ref order)
{
    db.execute("update ZAMOWIENIE set (WARTOSC_NETTO, WARTOSC_BRUTTO, WARTOSC_NETTO_WAL, WARTOSC_BRUTTO_WAL) = (select"
               " round(total(NETTO), 2), round(total(BRUTTO), 2), round(total(NETTO_WAL), 2), round(total(BRUTTO_WAL), 2) from ("
               + valueByRate(order) + "))" + whereOrder(order));
}

void recompute(Server& db, ref order)
{
    warehouse::completePrices(db, positions, sqlText("p.ID_ZAMOWIENIA = {}", order), readOrder(db, order).OBLICZANIE_WG_CEN);
    storeTotals(db, order);
}

void beginChange(Server& db, const Zamowienie& z, ref user)
{
    if (!user) throw Refusal("Nie podano użytkownika zmieniającego zamówienie!");
    const std::string where = whereOrder(z.ID_ZAMOWIENIA);
    auto copy = [&](const std::string& table, const std::string& narrowed = {}) {
        const std::string columns = columnsOf(table);
        db.execute("insert into T_" + table + " (" + columns + ") select " + columns + " from " + table + where + narrowed);
    };
    updateRow(db, headers, z.ID_ZAMOWIENIA, {{"FLAGA_STANU", +changed}, {"SEMAFOR", user}});
    copy("ZAMOWIENIE");
    copy("POZYCJA_ZAMOWIENIA");
    copy("DOSTAWA");
    copy("TABELA_POWIAZAN_ZAMOWIEN", sqlText(" and REZ_REALIZ = {}", +reservation));
    db.execute("insert into T_ZALICZKA_ZAMOWIENIA (ID_ZAMOWIENIA, ID_POWIAZANIA) select ID_ZAMOWIENIA, ID_POWIAZANIA from INTER_FIN_ROZRACH"
               + where);
}

std::string cancelEdit(Server& db, const Zamowienie& z)
{
    const ref id = z.ID_ZAMOWIENIA;
    if (!hasCopy(db, id)) {
        deleteOrder(db, z);
        return "";
    }
    undoMovedReservations(db, id);
    collector::endEdit(db, {"ID_ZAMOWIENIA", id}, false);
    const std::string columns = columnsOf(headers, {"ID_ZAMOWIENIA", "KONTRAHENT", "PRACOWNIK", "ID_ETYKIETY", "DOK_ZABLOKOWANY"});
    endEditOfCodes(db, id, false);
    db.execute("update ZAMOWIENIE set (" + columns + ") = (select " + columns + " from T_ZAMOWIENIE" + whereOrder(id) + ")"
               + whereOrder(id));
    putPositionsBack(db, id);
    putAdvancesBack(db, id);
    warehouse::putAddressBack(db, whereOrder(id));
    const std::string lost = notRetaken(db, id);
    endEdit(db, id);
    return lost;
}

void numberOrder(Server& db, ref id, const std::optional<numbering::Format>& format)
{
    // Whatever the form has written into the header meanwhile, a changed order has the number of its copy.
    db.execute("update ZAMOWIENIE set (NUMER, AUTONUMER) = (select NUMER, AUTONUMER from T_ZAMOWIENIE" + whereOrder(id) + ")"
               + whereOrder(id) + " and exists (select 1 from T_ZAMOWIENIE" + whereOrder(id) + ")");
    const Zamowienie z = readOrder(db, id);
    const bool isNew = isInForm(z) && !hasCopy(db, id);
    if (!isNew && !z.NUMER.blank() && !same(z.NUMER, numbering::pending)) return;
    const numbering::Subject subject = subjectOf(db, z);
    const numbering::Number number = format ? numbering::take(db, subject, *format) : numbering::take(db, subject);
    updateRow(db, headers, id, {{"NUMER", number.shown}, {"AUTONUMER", number.figure}});
}

void numberByHand(Server& db, ref id, text number)
{
    if (CLIP(number).empty() || same(number, numbering::pending)) throw Refusal("Proszę wprowadzić numer zamówienia!");
    numbering::refuseTaken(db, subjectOf(db, readOrder(db, id)), number, id);
    updateRow(db, headers, id, {{"NUMER", CLIP(number)}});
}

void approve(Server& db, ref id)
{
    const Zamowienie z = openOrder(db, id);
    refuseUnfit(db, z);
    db.commitDurably();
    if (!z.DOK_WAL)
        db.execute("update POZYCJA_ZAMOWIENIA set CENA_NETTO_WAL = 0, CENA_BRUTTO_WAL = 0" + whereOrder(id)
                   + " and (CENA_NETTO_WAL <> 0 or CENA_BRUTTO_WAL <> 0)");
    endEditOfCodes(db, id, true);
    returnToWishes(db, id);
    collector::endEdit(db, {"ID_ZAMOWIENIA", id}, true);
    endEdit(db, id);
    db.run(call(HX_ZapiszDoLogu{.company = z.ID_FIRMY,
                                .warehouse = z.ID_MAGAZYNU,
                                .user = z.SEMAFOR,
                                .row = id,
                                .table = headers,
                                .request = z.FLAGA_STANU,
                                .label = z.NUMER,
                                .description = "Zatwierdzenie"}));
}

void deleteOrder(Server& db, const Zamowienie& given)
{
    const ref id = given.ID_ZAMOWIENIA;
    refuseUsed(db, "(select ID_POZYCJI_ZAMOWIENIA from POZYCJA_ZAMOWIENIA" + whereOrder(id) + ")",
               "Nie można usunąć zamówienia, które zostało zrealizowane!",
               "Nie można usunąć zamówienia, do którego wystawiono fakturę zaliczkową!");
    if (given.FLAGA_STANU == beingRealized) freeOrder(db, id);
    if (hasCopy(db, id)) cancelEdit(db, given);
    else undoMovedReservations(db, id);
    collector::endEdit(db, {"ID_ZAMOWIENIA", id}, false);
    const Zamowienie z = readOrder(db, id);
    numbering::giveBack(db, subjectOf(db, z), z.AUTONUMER);
    for (std::string table : {"T_PRZENIESIONA_REZERWACJA", "DOSTAWA_ODLOZONA"}) db.execute("delete from " + table + whereOrder(id));
    db.execute("delete from ZAMOWIENIE" + whereOrder(id));
    forgetObject(db, MarkKind::orders, id);
}
}
