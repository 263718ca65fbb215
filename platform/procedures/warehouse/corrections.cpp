#include "platform/procedures/warehouse/corrections.hpp"
#include "platform/procedures/common/holders.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/orders/reservations.hpp"
#include "platform/procedures/prices/deliveries.hpp"
#include "platform/procedures/warehouse/pieces.hpp"
#include "platform/procedures/warehouse/stock.hpp"

namespace corrections {
namespace {
using namespace warehouse;

constexpr text headers = "DOKUMENT_MAGAZYNOWY", positions = "POZYCJA_DOKUMENTU_MAGAZYNOWEGO";

std::string chainOf(const Document& d)
{
    return sqlText("(select ID_DOK_MAGAZYNOWEGO from DOKUMENT_MAGAZYNOWY where ID_DOK_ORYGINALNEGO = {})", d.ID_DOK_ORYGINALNEGO);
}

void refuseInvoiced(Server& db, const Document& d)
{
    if (anyRow(db, "from DOKUMENT_MAGAZYNOWY where ID_DOK_ORYGINALNEGO = {} and +ID_DOKUMENTU_HANDLOWEGO > 0", d.ID_DOK_ORYGINALNEGO))
        throw Refusal("Korygowanie dokumentu powiązanego z dokumentem handlowym jest możliwe tylko od strony dokumentów handlowych!");
}

void refuseUnlessLast(const Document& d)
{
    if (d.isCorrected()) throw Refusal("Zmienić lub usunąć można tylko ostatnią korektę dokumentu!");
}

void refuseUncorrectable(Server& db, const Document& last, ref invoice)
{
    if (last.RODZAJ_DOKUMENTU != "WZ" && last.RODZAJ_DOKUMENTU != "PZ") throw Refusal("Korekty dotyczą tylko dokumentów WZ,PZ !");
    if (last.FLAGA_STANU != atRest)
        throw Refusal(Refusal::held, (last.DOK_KOREKTY ? "Poprzednia korekta nie została jeszcze zatwierdzona"
                                                       : "Nie można korygować dokumentu, który jest właśnie modyfikowany")
                                         + heldBy(db, last.SEMAFOR) + "!");
    if (invoice) return;
    if (last.TRYBREJESTRACJI != ordinary) throw Refusal("Korygować można tylko dokumenty, które zmieniły stan magazynu!");
    refuseInvoiced(db, last);
}

ref typeOfCorrection(Server& db, const Document& last)
{
    if (last.DOK_KOREKTY) return last.ID_TYPU;
    const std::string usual = CLIP(last.RODZAJ_DOKUMENTU) + "k";
    const ref type = typeFor(db, "TYP_DOKUMENTU_MAGAZYNOWEGO", last.ID_TYPU, usual);
    return type ? type : typeWithSignature(db, last.ID_FIRMY, usual);  // which tells what is missing
}

// All that names a position as a delivery or as the taker of one, in the pending changes of other documents too.
void handOver(Server& db, ref from, ref to)
{
    auto [delivery, issued, reserved] =
        db.select<bool, decimal, decimal>(
              "select POZ_PRZYCHODU_OK, WYDANO, ZAREZERWOWANO from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_POZ_DOK_MAG = {}", from)
            .at(0);
    updateRow(db, positions, from, {{"POZ_PRZYCHODU_OK", 0}, {"WYDANO", 0}, {"ZAREZERWOWANO", 0}});
    updateRow(db, positions, to, {{"POZ_PRZYCHODU_OK", delivery}, {"WYDANO", issued}, {"ZAREZERWOWANO", reserved}});
    auto move = [&](const std::string& table, const std::string& column, const std::string& only = {}) {
        db.execute("update " + table + " set " + column + " = {} where " + column + " = {}" + only, to, from);
    };
    move("TABELA_POWIAZAN_POZYCJI", "ID_POZ_DOK_ROZCH");
    move("ZWROT_DO_DOSTAWY", "ID_POZ_PRZYCH");
    for (std::string copy : {"", "T_"}) {
        move(copy + "TABELA_POWIAZAN_POZYCJI", "ID_POZ_DOK_PRZYCH");
        move(copy + "TABELA_POWIAZAN_ZAMOWIEN", "ID_POZ_DOK_MAG", sqlText(" and REZ_REALIZ = {}", +orders::reservation));
    }
}

void endChainIn(Server& db, const Document& member, ref last)
{
    db.execute("update DOKUMENT_MAGAZYNOWY set ID_OST_KOREKTY = {} where ID_DOK_ORYGINALNEGO = {}", last, member.ID_DOK_ORYGINALNEGO);
    db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set ID_OST_KOREKTY = z.LAST from (select ID_POZ_ORYGINALNEJ as FIRST,"
               " ID_POZ_DOK_MAG as LAST from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_MAGAZYNOWEGO = {}) z"
               " where ID_POZ_ORYGINALNEJ = z.FIRST and ID_DOK_MAGAZYNOWEGO in "
                   + chainOf(member),
               last);
}

void repeatPosition(Server& db, ref corrected, ref correction, ref invoice)
{
    ref id = copyRow(db, positions, corrected,
                     {
                         {"ID_DOK_MAGAZYNOWEGO", correction},
                         {"ID_DOK_HANDLOWEGO", invoice},
                         {"POZ_KOREKTY", 1},
                         {"ID_POZ_KORYGOWANEJ", corrected},
                         {"ID_POZ_ZAM", ref()},
                         {"ID_POZ_ZAM_ZAL", ref()},
                         {"ID_POZ_OBROTOWEJ", ref()},
                     });
    updateRow(db, positions, id, {{"ID_POW_KOREKTY", id}});
    handOver(db, corrected, id);
    // Copied, so that the corrected position has its own again when the correction goes.
    db.execute("insert into KOD_EGZEMPLARZA (ID_POZYCJI_DOK_MAG, KOD_EGZEMPLARZA) select {}, KOD_EGZEMPLARZA from KOD_EGZEMPLARZA"
               " where ID_POZYCJI_DOK_MAG = {} order by ID_KODU",
               id, corrected);
    db.execute("insert into ZWROT_DO_DOSTAWY (ID_POZ_ROZCH_KOR, ID_POZ_PRZYCH, ILOSC) select ID_POZ_DOK_ROZCH, ID_POZ_DOK_PRZYCH, ILOSC"
               " from TABELA_POWIAZAN_POZYCJI where ID_POZ_DOK_ROZCH = {} order by 2",
               id);
}

// `quantity` is SQL over the position's rows of returns.
std::vector<Share> sharesByReturns(Server& db, ref position, const std::string& quantity)
{
    std::vector<Share> shares;
    for (auto [delivery, share] :
         db.select<ref, decimal>("select ID_POZ_PRZYCH, " + quantity + " from ZWROT_DO_DOSTAWY where ID_POZ_ROZCH_KOR = {}", position))
        if (quantityOf(share) > 0) shares.push_back({delivery, quantityOf(share)});
    return shares;
}

// Where the user named no deliveries, booking gives back what was taken last.
void returnAsChosen(Server& db, ref correction)
{
    for (auto [position, article, quantity] : db.select<ref, ref, decimal>(
             "select ID_POZ_DOK_MAG, ID_ARTYKULU, ILOSC from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p where ID_DOK_MAGAZYNOWEGO = {} and exists"
             " (select 1 from ZWROT_DO_DOSTAWY z where z.ID_POZ_ROZCH_KOR = p.ID_POZ_DOK_MAG and z.ILOSC_ZWRACANA > 0)",
             correction)) {
        std::vector<Share> kept = sharesByReturns(db, position, "ILOSC - ILOSC_ZWRACANA");
        if (sumOf(kept) != quantityOf(quantity))
            throw Refusal("Zwroty do dostaw nie zgadzają się z ilością po korekcie!|" + articleName(db, article));
        if (!takeExactly(db, position, kept))
            throw Refusal("Wybrana dostawa nie zawiera wystarczającej ilości towaru!|" + articleName(db, article));
        dropCodesOfReturned(db, position);
    }
}

void recordReturns(Server& db, ref correction)
{
    db.execute("update ZWROT_DO_DOSTAWY set ILOSC_ZWRACANA = max(0, round(ILOSC - (select total(l.ILOSC) from TABELA_POWIAZAN_POZYCJI l"
               " where l.ID_POZ_DOK_ROZCH = ID_POZ_ROZCH_KOR and l.ID_POZ_DOK_PRZYCH = ID_POZ_PRZYCH), 6))"
               " where ID_POZ_ROZCH_KOR in "
               + idsOfPositions(correction));
}

// Goods that are taken again when a correction is deleted cost what the documents before it have booked for them.
void costAsBooked(Server& db, ref position, const Document& d)
{
    const decimal lacking = money(db.value<decimal>(
        "select total(h.WARTOSC_ZAKUPU) - (select total(NETTO) from ZAKUP_WYDANIA where ID_POZ_DOK_MAG = {}) from HISTORIA_MAGAZYNU h"
        " cross join POZYCJA_DOKUMENTU_MAGAZYNOWEGO p on p.ID_POZ_DOK_MAG = h.ID_POZYCJI where p.ID_OST_KOREKTY = {} and h.ID_DOKUMENTU in "
            + chainOf(d),
        position, position));
    const ref delivery = db.value<ref>("select ID_POZ_DOK_PRZYCH from TABELA_POWIAZAN_POZYCJI where ID_POZ_DOK_ROZCH = {}"
                                       " order by ILOSC desc",
                                       position);
    if (lacking == 0 || !delivery) return;
    db.execute("update TABELA_POWIAZAN_POZYCJI set KOSZT_NETTO = round(KOSZT_NETTO + {}, 2), KOSZT_BRUTTO = round(KOSZT_BRUTTO"
               " + {} * ifnull(KOSZT_BRUTTO / KOSZT_NETTO, 1), 2) where ID_POZ_DOK_ROZCH = {} and ID_POZ_DOK_PRZYCH = {}",
               lacking, lacking, position, delivery);
}

void leaveDifferenceInHistory(Server& db, const Document& d)
{
    std::string differences, totals;
    for (std::string column : {"ILOSC2", "WARTOSC", "WARTOSC_NETTO_WALUTA", "WARTOSC_ZAKUPU", "WARTOSC_ZAKUPU_WALUTA", "ZYSK"}) {
        differences += (differences.empty() ? "" : ", ") + column + " = round(" + column + " - earlier.ALL_" + column + ", 6)";
        totals += ", total(h." + column + ") as ALL_" + column;
    }
    db.execute("update HISTORIA_MAGAZYNU set " + differences + " from (select p.ID_OST_KOREKTY as LAST" + totals
                   + " from HISTORIA_MAGAZYNU h cross join POZYCJA_DOKUMENTU_MAGAZYNOWEGO p on p.ID_POZ_DOK_MAG = h.ID_POZYCJI"
                     " where not (h.RODZAJ = 'P' and h.KOREKTA = {}) and h.ID_DOKUMENTU <> {} and h.ID_DOKUMENTU in "
                   + chainOf(d)
                   + " group by 1) earlier"
                     " where ID_DOKUMENTU = {} and ID_POZYCJI = earlier.LAST",
               +ofIssuedPrice, d.id(), d.id());
    db.execute("delete from HISTORIA_MAGAZYNU where ID_DOKUMENTU = {} and ILOSC2 = 0 and WARTOSC = 0 and WARTOSC_ZAKUPU = 0", d.id());
    // A row shows by how much the quantity changed or, where that stayed, the price.
    db.execute(
        "update HISTORIA_MAGAZYNU set POZOSTALO = 0, ILOSC = iif(was.MORE <> 0, was.MORE, ILOSC),"
        " CENA = round(CENA - (was.MORE = 0) * was.PRICE, 2),"
        " CENA_NETTO_WALUTA = round(CENA_NETTO_WALUTA - (was.MORE = 0) * was.CURRENCY_PRICE, 2),"
        " KOREKTA = case when was.MORE <> 0 then {} when RODZAJ = 'R' then {} else {} end"
        " from (select p.ID_POZ_DOK_MAG as ID, round(p.ILOSC - k.ILOSC, 6) as MORE, round(k.CENA_NETTO_R / k.PRZELICZNIK, 2) as PRICE,"
        " round(k.CENA_NETTO_WAL_R / k.PRZELICZNIK, 2) as CURRENCY_PRICE from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p"
        " cross join A1_POZYCJA k on k.ID_POZ_DOK_MAG = p.ID_POZ_KORYGOWANEJ where p.ID_DOK_MAGAZYNOWEGO = {}) was"
        " where ID_DOKUMENTU = {} and ID_POZYCJI = was.ID",
        +ofQuantity, +ofIssuedPrice, +ofReceiptPrice, d.id(), d.id());
}
}

ref typeFor(Server& db, const std::string& types, ref corrected, text usual)
{
    return db.value<ref>("select k.ID_TYPU from " + types + " t join " + types
                             + " k on k.ID_FIRMY = t.ID_FIRMY and k.SYGNATURA in (rtrim(t.SYGNATURA) + 'k', {}) where t.ID_TYPU = {}"
                               " order by k.SYGNATURA = {}",
                         usual, corrected, usual);
}

Document readCorrection(Server& db, ref id)
{
    Document d = readDocument(db, id);
    if (!d.DOK_KOREKTY) throw Refusal("Dokument " + CLIP(d.NUMER) + " nie jest korektą!");
    refuseInvoiced(db, d);
    return d;
}

ref add(Server& db, ref document, date day, ref user, ref employee, ref invoice)
{
    const Document last = readDocument(db, readDocument(db, document).ID_OST_KOREKTY);
    refuseUncorrectable(db, last, invoice);
    Document header = last;
    header.ID_TYPU = typeOfCorrection(db, last);
    header.DOK_KOREKTY = 1;
    header.DOK_ZABLOKOWANY = header.DOK_ZAKSIEGOWANY = 0;
    header.ID_DOKUMENTU_HANDLOWEGO = invoice;
    header.DATA = std::max(day, last.DATA);
    header.ID_UZYTKOWNIKA = user;
    header.ID_PRACOWNIKA = employee;
    ref id = addDocument(db, header);
    updateRow(db, headers, id,
              {{"DOK_KOREKTY", 1},
               {"ID_DOK_ORYGINALNEGO", last.ID_DOK_ORYGINALNEGO},
               {"ID_DOK_KORYGOWANEGO", last.id()},
               {"ID_DOKUMENTU_HANDLOWEGO", invoice}});
    for (ref position :
         readIds(db, "select ID_POZ_DOK_MAG from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_MAGAZYNOWEGO = {} order by 1", last.id()))
        repeatPosition(db, position, id, invoice);
    endChainIn(db, last, id);
    makeCopies(db, id);
    return id;
}

// During an edit the returns hold only what the user chooses in it; booking writes them all again.
void beginChange(Server& db, const Document& d, ref user)
{
    refuseUnlessLast(d);
    warehouse::beginChange(db, d, user);
    if (!d.isOpen()) db.execute("update ZWROT_DO_DOSTAWY set ILOSC_ZWRACANA = 0 where ID_POZ_ROZCH_KOR in " + idsOfPositions(d.id()));
}

bool changesAnything(Server& db, const Document& d)
{
    return anyRow(
        db,
        "from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p join POZYCJA_DOKUMENTU_MAGAZYNOWEGO k on k.ID_POZ_DOK_MAG = p.ID_POZ_KORYGOWANEJ"
        " where p.ID_DOK_MAGAZYNOWEGO = {} and (p.ILOSC <> k.ILOSC or p.CENA_NETTO <> k.CENA_NETTO or p.CENA_BRUTTO <> k.CENA_BRUTTO"
        " or p.CENA_NETTO_WAL <> k.CENA_NETTO_WAL or p.RABAT <> k.RABAT or p.KOD_VAT <> k.KOD_VAT)",
        d.id());
}

void approve(Server& db, const Document& d)
{
    refuseUnlessLast(d);
    if (!d.ID_DOKUMENTU_HANDLOWEGO && !changesAnything(db, d)) throw Refusal("Korekta nie zmienia ilości ani ceny żadnej pozycji!");
    returnAsChosen(db, d.id());
    warehouse::approve(db, d.id());
}

// Booked with the quantities that it found, a correction has moved nothing. Returned goods are taken again from the deliveries
// that got them, and from others where those have run out.
void remove(Server& db, const Document& given)
{
    refuseUnlessLast(given);
    if (given.isOpen()) cancelChange(db, given);
    const Document d = readDocument(db, given.id());
    auto repeated = db.select<ref, ref, decimal, bool>(
        "select p.ID_POZ_DOK_MAG, k.ID_POZ_DOK_MAG, k.ILOSC, p.RODZAJ_POZYCJI = 'R' from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p"
        " join POZYCJA_DOKUMENTU_MAGAZYNOWEGO k on k.ID_POZ_DOK_MAG = p.ID_POZ_KORYGOWANEJ where p.ID_DOK_MAGAZYNOWEGO = {}",
        d.id());
    for (auto [position, corrected, quantity, issue] : repeated) {
        updateRow(db, positions, position, {{"ILOSC", quantity}});
        if (issue) takeExactly(db, position, sharesByReturns(db, position, "ILOSC"));
    }
    book(db, d.id());
    db.execute("delete from HISTORIA_MAGAZYNU where ID_DOKUMENTU = {}", d.id());
    for (auto [position, corrected, quantity, issue] : repeated) {
        if (issue) costAsBooked(db, position, d);
        for (ref delivery : readIds(db,
                                    "select ID_POZ_PRZYCH from ZWROT_DO_DOSTAWY where ID_POZ_ROZCH_KOR = {} union"
                                    " select ID_POZ_DOK_PRZYCH from TABELA_POWIAZAN_POZYCJI where ID_POZ_DOK_ROZCH = {}",
                                    position, position))
            revalueIssued(db, delivery);
        if (!issue) forgetReturned(db, sqlText("({})", position));
        handOver(db, position, corrected);
    }
    erasePositions(db, idsOfPositions(d.id()));
    eraseHeader(db, d);
    endChainIn(db, d, d.ID_DOK_KORYGOWANEGO);
    recordReturns(db, d.ID_DOK_KORYGOWANEGO);
    for (auto [position, corrected, quantity, issue] : repeated)
        if (!issue) revalueIssued(db, corrected);
    prices::followReceipt(db, d.ID_DOK_KORYGOWANEGO, asBefore);
}

void bookAsChange(Server& db, ref correction)
{
    leaveDifferenceInHistory(db, readDocument(db, correction));
    recordReturns(db, correction);
    // Packaging counts what went each way, and a correction changes their balance.
    db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set"
               " OPAKOWANIA_WYDANO = case RODZAJ_POZYCJI when 'R' then ILOSC + OPAKOWANIA_PRZYJETO else OPAKOWANIA_WYDANO end,"
               " OPAKOWANIA_PRZYJETO = case RODZAJ_POZYCJI when 'P' then ILOSC + OPAKOWANIA_WYDANO else OPAKOWANIA_PRZYJETO end"
               " where ID_DOK_MAGAZYNOWEGO = {} and RODZAJ_ARTYKULU = 'O'",
               correction);
    // Sets off the trigger that shows what is left of a delivery.
    db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set WYDANO = WYDANO where ID_DOK_MAGAZYNOWEGO = {}", correction);
}
}
