// The procedures of the order form: its header and its positions.
#include "platform/procedures/common/holders.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/orders/calls.hpp"
#include "platform/procedures/orders/orders.hpp"
#include "platform/procedures/rights/fields.hpp"

WU_ZatwierdzZamowienie approvalOf(const Zamowienie& z)
{
    return {.order = z.ID_ZAMOWIENIA,
            .contractor = z.ID_KONTRAHENTA,
            .number = z.NUMER,
            .figure = z.AUTONUMER,
            .company = z.ID_FIRMY,
            .warehouse = z.ID_MAGAZYNU,
            .day = z.DATA,
            .due = z.DATA_REALIZACJI,
            .advances = std::fabs(z.ZALICZKA),
            .priority = z.PRIORYTET_ZAMOWIENIA,
            .reserving = z.AUTO_REZERWACJA,
            .contractorsNumber = z.NR_ZAMOWIENIA_KLIENTA,
            .side = z.TYP,
            .employee = z.ID_PRACOWNIKA,
            .rate = z.PRZELICZNIK_WAL,
            .rateDay = z.DATA_KURS_WAL,
            .currency = z.SYM_WAL,
            .inCurrency = z.DOK_WAL != 0,
            .state = z.FLAGA_STANU,
            .registration = z.TRYBREJESTRACJI,
            .discount = std::fabs(z.RABAT_NARZUT),
            .discountSign = orderDiscountSign(z.RABAT_NARZUT),
            .remarks = z.UWAGI,
            .account = z.ID_RACHUNKU,
            .information = z.INFORMACJE_DODATKOWE,
            .orderingPerson = z.OSOBA_ZAMAWIAJACA,
            .contact = z.ID_KONTAKTU,
            .paymentForm = z.FORMA_PLATNOSCI,
            .paymentDays = z.DNI_PLATNOSCI,
            .preferredDocument = z.FAKTURA_DO_ZAMOWIENIA};
}

namespace {
using namespace orders;

struct OfOrder : Group {
    COLUMN(ref, order);
};

Rows add(Server& db, const WU_DodajZamowienie& a)
{
    Zamowienie z;
    z.ID_KONTRAHENTA = a.contractor;
    z.ID_MAGAZYNU = a.warehouse;
    z.TYP = byte(a.side);
    z.DATA = a.day;
    z.ID_UZYTKOWNIKA = a.user;
    z.TRYBREJESTRACJI = byte(a.registration);
    z.OBLICZANIE_WG_CEN = a.basis;
    return Rows::of(addOrder(db, z));
}

void storeHeader(Server& db, const WU_ZatwierdzZamowienie& a, bool sale)
{
    constexpr int32 leftOut = 99;
    const bool inCurrency = a.inCurrency && !a.currency.blank();
    if (inCurrency && a.rate <= 0) throw Refusal("Proszę wprowadzić przelicznik waluty zamówienia!");
    updateRow(db, "ZAMOWIENIE", a.order,
              {
                  {"ID_KONTRAHENTA", a.contractor},
                  {"DATA", a.day},
                  {"DATA_REALIZACJI", std::max(a.due, a.day)},
                  {"PRIORYTET_ZAMOWIENIA", sale ? a.priority : 0},
                  {"AUTO_REZERWACJA", !sale                      ? +never
                                      : a.reserving == automatic ? +automatic
                                                                 : +byHand},
                  {"NR_ZAMOWIENIA_KLIENTA", CLIP(a.contractorsNumber)},
                  {"ID_PRACOWNIKA", a.employee},
                  {"DOK_WAL", inCurrency},
                  {"SYM_WAL", inCurrency ? CLIP(a.currency) : ""},
                  {"PRZELICZNIK_WAL", inCurrency ? a.rate : 1},
                  {"DATA_KURS_WAL", inCurrency ? a.rateDay : date()},
                  {"RABAT_NARZUT", orderDiscount(a.discount, a.discountSign)},
                  {"UWAGI", CLIP(a.remarks)},
              });
    if (a.preferredDocument == leftOut) return;
    updateRow(db, "ZAMOWIENIE", a.order,
              {
                  {"ID_RACHUNKU", a.account},
                  {"INFORMACJE_DODATKOWE", CLIP(a.information)},
                  {"OSOBA_ZAMAWIAJACA", CLIP(a.orderingPerson)},
                  {"ID_KONTAKTU", a.contact},
                  {"FORMA_PLATNOSCI", CLIP(a.paymentForm)},
                  {"DNI_PLATNOSCI", a.paymentDays},
                  {"FAKTURA_DO_ZAMOWIENIA", a.preferredDocument},
              });
}

// Only an order that was never approved chooses between the buffer and the main register.
void chooseRegister(Server& db, const Zamowienie& z, int32 registration)
{
    const ref order = z.ID_ZAMOWIENIA;
    if (!mayWrite("ZAMOWIENIE", "TRYBREJESTRACJI", z.ID_MAGAZYNU, orders::typeOf(db, z))) registration = buffer;
    db.execute("update ZAMOWIENIE set TRYBREJESTRACJI = {} where ID_ZAMOWIENIA = {}"
               " and not exists (select 1 from T_ZAMOWIENIE where ID_ZAMOWIENIA = {})",
               registration == buffer ? +buffer : +mainRegister, order, order);
}

Rows approveEdit(Server& db, const WU_ZatwierdzZamowienie& a)
{
    const Zamowienie z = openOrder(db, a.order);
    if (!anyRow(db, "from POZYCJA_ZAMOWIENIA where ID_ZAMOWIENIA = {}", a.order)) throw Refusal("Zamówienie nie zawiera żadnej pozycji!");
    if (!a.contractor) throw Refusal("Proszę wybrać kontrahenta!");
    storeHeader(db, a, z.TYP == fromCustomer);
    chooseRegister(db, z, a.registration);
    if (a.numberingMode == numbering::automatic)
        numberOrder(db, a.order, numbering::Format{CLIP(a.format), a.perWarehouse == 1, a.numberingMode, a.restart});
    else if (a.numberingMode == 0 && (a.number.blank() || same(a.number, numbering::pending))) numberOrder(db, a.order);
    else numberByHand(db, a.order, a.number);
    approve(db, a.order);
    return {};
}

struct Locking : OfOrder {
    COLUMN(ref,   user);
    COLUMN(int32, state);
    COLUMN(bool,  duringRealization);
};

// An edit that the user has open already is resumed.
Rows lock(Server& db, const Locking& a)
{
    const Zamowienie z = ownOrder(db, a.order, a.user);
    if (isInForm(z)) {
        holdHere(db, "ZAMOWIENIE", a.order);
        return {};
    }
    if (a.state == beingRealized) {
        updateRow(db, "ZAMOWIENIE", a.order, {{"FLAGA_STANU", +beingRealized}, {"SEMAFOR", a.user}});
        stopRealizing(db, a.order, a.user);  // the lock stays only while a document needs it
        return {};
    }
    if (!a.duringRealization) freeOrder(db, a.order);
    if (z.FLAGA_STANU == beingRealized) returnToWishes(db, a.order);
    beginChange(db, z, a.user);
    return {};
}

// Answers what the order has lost of its reservations, when it has.
struct Unlocking : OfOrder {
    COLUMN(bool, modified);  // the copies are put back either way
};

Rows unlock(Server& db, const Unlocking& a)
{
    const Zamowienie z = readOrder(db, a.order);
    const std::string lost = isInForm(z) ? cancelEdit(db, z) : "";
    return lost.empty() ? Rows() : Rows::of(lost);
}

struct Deleting : OfOrder {
    COLUMN(ref,   company);
    COLUMN(ref,   warehouse);
    COLUMN(date,  day);
    COLUMN(int32, side);
    COLUMN(int32, figure);
    COLUMN(ref,   user);
};

Rows erase(Server& db, const Deleting& a)
{
    deleteOrder(db, ownOrder(db, a.order, a.user));
    return {};
}

// Net, gross, and the same in the order's currency.
Rows sum(Server& db, const OfOrder& a)
{
    storeTotals(db, a.order);
    return db.query("select WARTOSC_NETTO, WARTOSC_BRUTTO, WARTOSC_NETTO_WAL, WARTOSC_BRUTTO_WAL from ZAMOWIENIE where ID_ZAMOWIENIA = {}",
                    a.order);
}

template <class Call> Position positionOf(const Call& a)
{
    return {.article = a.article,
            .quantity = a.ordered,
            .toReserve = a.toReserve,
            .unit = a.unit,
            .factor = a.factor,
            .vatCode = a.vatCode,
            .price = {a.net, a.gross},
            .currencyPrice = {a.currencyNet, a.currencyGross},
            .discount = orderDiscount(a.discount, a.discountSign),
            .priceSource = a.priceSource,
            .description = a.description,
            .variant = a.variant};
}

Rows storeNew(Server& db, const WU_DodajPozycjeZamowienia& a)
{
    Zamowienie z = openOrder(db, a.order);
    if (a.registration == buffer && z.TRYBREJESTRACJI != buffer) {
        chooseRegister(db, z, a.registration);
        z = readOrder(db, a.order);
        reserveAll(db, a.order);
    }
    return Rows::of(addPosition(db, z, positionOf(a), a.delivery));
}

Rows storeChanged(Server& db, const WU_PoprawPozycjeZamowienia& a)
{
    changePosition(db, a.position, positionOf(a), a.delivery);
    return {};
}

struct OfPosition : Group {
    COLUMN(ref, position);
};

Rows removeOne(Server& db, const OfPosition& a)
{
    removePosition(db, a.position);
    return {};
}

struct ContractorsNumber : OfOrder {
    COLUMN(Text<30>, number);
    COLUMN(ref,      contractor);
};

Rows checkContractorsNumber(Server& db, const ContractorsNumber& a)
{
    if (a.number.blank()) return {};
    for (auto [number] : db.select<std::string>("select NUMER from ZAMOWIENIE where ID_KONTRAHENTA = {} and +NR_ZAMOWIENIA_KLIENTA = {}"
                                                " and ID_ZAMOWIENIA is not {}",
                                                a.contractor, CLIP(a.number), a.order))
        throw Refusal("Numer " + CLIP(a.number) + " tego kontrahenta występuje już na zamówieniu " + CLIP(number) + "!");
    return {};
}

struct ArticleCheck : OfOrder {
    COLUMN(Text<50>,  check);
    COLUMN(Text<255>, question, "out");
};

// Answers 1 with a question when an order from the web shop has articles that the shop does not offer.
Rows checkArticles(Server& db, ArticleCheck& a)
{
    if (!same(a.check, "DOSTEPNY_W_SKLEPIE_INTERNETOWYM")) throw Refusal("Nieznana kontrola artykułów: " + CLIP(a.check) + "!");
    auto names = db.value<Text<150>>(
        "select group_concat(NAZWA, ', ') from ARTYKUL where DOSTEPNY_W_SKLEPIE_INTER = 0 and ID_ARTYKULU in (select p.ID_ARTYKULU"
        " from ZAMOWIENIE z join POZYCJA_ZAMOWIENIA p on p.ID_ZAMOWIENIA = z.ID_ZAMOWIENIA"
        " where z.ID_ZAMOWIENIA = {} and z.ZAMOWIENIE_INTERNETOWE = 1)",
        a.order);
    if (names.blank()) return {};
    a.question = "Na zamówieniu są artykuły niedostępne w sklepie internetowym:|" + CLIP(names) + "|Czy zapisać zamówienie?";
    return {.code = 1};
}

const Procedure registered[] = {
    {add},
    {approveEdit},
    {"WU_UstawBlokadeNaZamowieniu", lock},
    {"WU_UsunBlokadeZamowienia", unlock},
    {"WU_KasujZamowienie", erase},
    {"WU_SumujZamowienie", sum},
    {storeNew},
    {storeChanged},
    {"WU_UsunPozycjeZamowienia", removeOne},
    {"WU_KontrolaNumeruZamKlienta", checkContractorsNumber},
    {"WU_KontrolaArtykulowNaZamowieniu", checkArticles},
};
}
