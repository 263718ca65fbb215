// Corrections of commercial documents.
//
// A correction has a correction of every warehouse document of the one before it, so its positions are the whole state afterwards, and
// its header, VAT and settlement the difference. It is the last of its chain from the moment it is opened; only the last can change.
// The costs of a purchase are repeated like its positions. The correction of an advance leaves the deal as it is and lowers the payment.
#include "platform/procedures/warehouse/corrections.hpp"
#include "platform/procedures/commercial/advances.hpp"
#include "platform/procedures/commercial/calls.hpp"
#include "platform/procedures/commercial/documents.hpp"
#include "platform/procedures/commercial/payments.hpp"
#include "platform/procedures/commercial/receipts.hpp"
#include "platform/procedures/common/holders.hpp"
#include "platform/procedures/common/rows.hpp"
#include <algorithm>

namespace {
using namespace invoices;
using warehouse::added, warehouse::changed, warehouse::Document;

constexpr text headers = "DOKUMENT_HANDLOWY";

struct Request : Group {
    COLUMN(ref, correction);
    COLUMN(ref, user);
};

Invoice readLast(Server& db, const Request& a)
{
    const Invoice h = readInvoice(db, a.correction);
    if (!h.DOK_KOREKTY) throw Refusal("Dokument " + CLIP(h.NUMER) + " nie jest korektą!");
    if (h.ID_OST_KOREKTY != h.id()) throw Refusal("Zmienić lub usunąć można tylko ostatnią korektę dokumentu!");
    warehouse::refuseForeignLock(db, h.SEMAFOR, a.user);
    return h;
}

void endChainIn(Server& db, ref first, ref last)
{
    db.execute("update DOKUMENT_HANDLOWY set ID_OST_KOREKTY = {} where ID_DOK_ORYGINALNEGO = {}", last, first);
}

ref before(Server& db, const Invoice& h)
{
    return db.value<ref>("select max(ID_DOKUMENTU_HANDLOWEGO) from DOKUMENT_HANDLOWY where ID_DOK_ORYGINALNEGO = {}"
                         " and +ID_DOKUMENTU_HANDLOWEGO < {}",
                         h.ID_DOK_ORYGINALNEGO, h.id());
}

ref typeOfCorrection(Server& db, ref invoiceType)
{
    const auto side = db.value<std::string>("select TYP_DOKUMENTU from TYP_DOKUMENTU_HANDLOWEGO where ID_TYPU = {}", invoiceType);
    if (side.starts_with('k')) return invoiceType;
    return corrections::typeFor(db, "TYP_DOKUMENTU_HANDLOWEGO", invoiceType, side.starts_with('z') ? "FZk" : "FVk");
}

void refuseUncorrectable(Server& db, const Invoice& first)
{
    if (first.TRYBREJESTRACJI == pattern) throw Refusal("Nie można korygować szablonu dokumentu seryjnego!");
    if (first.TRYBREJESTRACJI == deferred)
        throw Refusal("Nie można korygować dokumentu, którego towar nie został jeszcze przyjęty!|"
                      "Proszę go poprawić albo najpierw zatwierdzić przychód odłożony w czasie.");
    for (const ref holder :
         readIds(db, "select SEMAFOR from DOKUMENT_HANDLOWY where ID_DOK_ORYGINALNEGO = {} and +SEMAFOR is not null and DOK_KOREKTY = 1",
                 first.id()))
        throw Refusal(Refusal::held, "Poprzednia korekta nie została jeszcze zatwierdzona" + heldBy(db, holder) + "!");
    if (first.SEMAFOR)
        throw Refusal(Refusal::held, "Nie można korygować dokumentu, który jest właśnie modyfikowany" + heldBy(db, first.SEMAFOR) + "!");
}

void repeatCosts(Server& db, ref corrected, ref correction)
{
    for (ref cost :
         readIds(db, "select ID_KOSZTU from KOSZT_DOK_HANDL where ID_DOKUMENTU_HANDLOWEGO = {} and ILOSC <> 0 order by 1", corrected)) {
        const ref copy = copyRow(db, "KOSZT_DOK_HANDL", cost, {{"ID_DOKUMENTU_HANDLOWEGO", correction}, {"ID_KOSZTU_KORYGOWANEGO", cost}});
        db.execute("insert into INTER_KOSZT_POZ (ID_KOSZTU, ID_POZ_DOK_MAG) select {}, p.ID_OST_KOREKTY from INTER_KOSZT_POZ t"
                   " cross join POZYCJA_DOKUMENTU_MAGAZYNOWEGO p on p.ID_POZ_DOK_MAG = t.ID_POZ_DOK_MAG where t.ID_KOSZTU = {}",
                   copy, cost);
    }
}

struct Addition : Group {
    COLUMN(ref,  document);  // any of the chain
    COLUMN(date, day);
    COLUMN(ref,  user);
    COLUMN(ref,  employee);
};

// The correction of a document from outside the register is itself registered, and moves no goods.
Rows addCorrection(Server& db, const Addition& a)
{
    demandRight("KorDokHandl", "Brak uprawnień na dostęp do korekt dokumentów handlowych!");
    const Invoice first = readInvoice(db, readInvoice(db, a.document).ID_DOK_ORYGINALNEGO), last = readInvoice(db, first.ID_OST_KOREKTY);
    refuseUncorrectable(db, first);
    const ref type = typeOfCorrection(db, first.ID_TYPU);
    if (!type) throw Refusal("Dla dokumentów typu " + CLIP(first.signature) + " nie zdefiniowano typu korekty!");
    demandRight("DDokHandl", "Brak uprawnień na dodawanie dokumentów handlowych!", first.ID_MAGAZYNU, type);
    const date day = std::max(a.day, last.DATA_WYSTAWIENIA);
    const ref id = add(db, {type, first.ID_MAGAZYNU, first.ID_KONTRAHENTA, a.user, day});
    copyColumns(
        db, std::string(headers), "ID_DOKUMENTU_HANDLOWEGO", first.id(), id,
        "DATA_SPRZEDAZY, ID_PLATNIKA, ID_RACHUNKU, ID_BANKU, OBLICZANIE_WG_CEN, FORMA_PLATNOSCI, MIEJSCE, NARZUT_RABAT, DOK_WAL,"
        " DOK_WAL_KRAJOWY, SYM_WAL, PRZELICZNIK_WAL, DATA_KURS_WAL, PRZELICZNIK_WAL_PZ, DATA_KURS_WAL_PZ, TROJSTRONNY_UE, WEWNETRZNY,"
        " MARZOWY, MARZOWY_OPIS, METODA_KASOWA, ODWROTNY, MP, POTWIERDZONY_UE, POZ_KOSZTOWE_BAZOWE, ID_FZAL_ORG, ID_FZAL_OST");
    updateRow(db, headers, id,
              {{"DOK_KOREKTY", 1},
               {"ID_DOK_ORYGINALNEGO", first.id()},
               {"ID_PRACOWNIKA", a.employee},
               {"TERMIN_PLAT", day + std::max(0, first.TERMIN_PLAT - first.DATA_WYSTAWIENIA)},
               {"TRYBREJESTRACJI", first.TRYBREJESTRACJI == unregistered ? +ordinary : +first.TRYBREJESTRACJI}});
    if (first.isAdvance()) advances::refuseFixedRefund(db, readInvoice(db, id));
    endChainIn(db, first.id(), id);
    for (const Document& d : documentsOf(db, last.id()))
        if (!d.isCorrected()) corrections::add(db, d.id(), day, a.user, a.employee, id);
    if (!anyRow(db, "from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_HANDLOWEGO = {}", id))
        throw Refusal("Dokument " + CLIP(first.NUMER) + " nie ma pozycji, które można by skorygować!");
    repeatCosts(db, last.id(), id);
    return Rows::of(id);
}

// What the user left open is only taken up.
Rows change(Server& db, const Request& a)
{
    const Invoice h = readLast(db, a);
    demand(db, Action::change, DocumentFamily::commercial, h.id());
    if (h.refundsAdvance()) advances::refuseFixedRefund(db, h);
    if (h.isOpen()) openInvoice(db, h.id(), a.user);
    else if (anyRow(db, "from DOKUMENT_HANDLOWY" + h.where() + " and DOK_ZAKSIEGOWANY = 1"))
        throw Refusal("Dokument przeniesiono do programu księgowego!");
    else {
        receipts::refuseRepeated(db, h);
        lock(db, h.id(), a.user);
    }
    for (const Document& d : documentsOf(db, h.id())) corrections::beginChange(db, d, a.user);
    return {};
}

void approveDocument(Server& db, const Invoice& h, const Document& d)
{
    const date day = std::max(h.sells() ? h.DATA_WYSTAWIENIA : h.DATA_WPLYWU, warehouse::readDocument(db, d.ID_DOK_KORYGOWANEGO).DATA);
    updateRow(db, "DOKUMENT_MAGAZYNOWY", d.id(), {{"DATA", day}});
    if (d.FLAGA_STANU == added && movesGoods(d.TRYBREJESTRACJI)) warehouse::numberDocument(db, d.id());
    else if (d.FLAGA_STANU == added) nameAfterInvoice(db, d.id(), h);
    corrections::approve(db, d);
}

Invoice openCorrection(Server& db, ref id, ref user)
{
    const Invoice h = openInvoice(db, id, user);
    if (!h.DOK_KOREKTY) throw Refusal("Dokument " + CLIP(h.NUMER) + " nie jest korektą!");
    return h;
}

// Tax points that the user has not moved go along with the day. Answers the latest.
date storeDays(Server& db, const Invoice& h, date day, date received)
{
    received = h.sells() ? day : std::max(day, received);
    updateRow(db, headers, h.id(), {{"DATA_WYSTAWIENIA", day}, {"DATA_WPLYWU", received}, {"DATA_OTRZYMANIA", received}});
    db.execute("update DOKUMENT_MAGAZYNOWY set DATA_VAT = {}" + h.where() + " and DATA_VAT = {}", received, h.DATA_OTRZYMANIA);
    return vat::taxPointsOf(db, readInvoice(db, h.id())).back().day;
}

struct Days : Request {
    COLUMN(date, day);
    COLUMN(date, received);
};
Rows setDays(Server& db, const Days& a) { return Rows::of(storeDays(db, openCorrection(db, a.correction, a.user), a.day, a.received)); }

decimal advanceBefore(Server& db, ref correction)
{
    return money(
        db.value<decimal>("select total(case DOK_WAL when 1 then WARTOSC_BRUTTO_WAL else WARTOSC_BRUTTO end) from DOKUMENT_HANDLOWY"
                          " where ID_DOK_ORYGINALNEGO = {} and +ID_DOKUMENTU_HANDLOWEGO < {}",
                          readInvoice(db, correction).ID_DOK_ORYGINALNEGO, correction));
}

struct Refund : Request {
    COLUMN(decimal, left);  // of the advance: gross, in its currency
};
Rows lowerAdvance(Server& db, const Refund& a)
{
    const Invoice h = openCorrection(db, a.correction, a.user);
    if (!h.refundsAdvance()) throw Refusal("Korygowany dokument nie jest fakturą zaliczkową!");
    demandRight("KorDokHandlCena", "Brak uprawnień na korygowanie kwoty zaliczki!", h.ID_MAGAZYNU);
    const decimal change = money(a.left - advanceBefore(db, h.id()));
    if (a.left < 0) throw Refusal("Kwota zaliczki nie może być ujemna!");
    if (change > 0) throw Refusal("Korekta może tylko zmniejszyć zaliczkę.|Na dopłatę proszę wystawić kolejną fakturę zaliczkową.");
    updateRow(db, headers, h.id(), {{h.DOK_WAL ? "WARTOSC_BRUTTO_WAL" : "WARTOSC_BRUTTO", change}});
    return {};
}

bool changesCosts(Server& db, const Invoice& h)
{
    const std::string costs = "select ILOSC, KOD_VAT, WARTOSC_NETTO, WARTOSC_BRUTTO, RODZAJ_KOSZTU, BEZ_WPLYWU_NA_VAT from KOSZT_DOK_HANDL";
    const std::string counted = " and ILOSC <> 0 order by ID_KOSZTU";
    return db.run(costs + h.where() + counted).rows != db.run(costs + h.correctedCosts() + counted).rows;
}

bool changesGoods(Server& db, const Invoice& h)
{
    return std::ranges::any_of(documentsOf(db, h.id()), [&](const Document& d) { return corrections::changesAnything(db, d); });
}

// One that changes no amount corrects what its remark names, as a wrong tax number.
void refuseUnfit(Server& db, const Invoice& h, text remarks)
{
    if (h.refundsAdvance()) {
        advances::refuseFixedRefund(db, h);
        if (changesGoods(db, h))
            throw Refusal("Korekta faktury zaliczkowej zmienia tylko kwotę zaliczki. Pozycje można zmienić na fakturze końcowej.");
    }
    if (CLIP(remarks).empty() && !changesAmounts(db, h))
        throw Refusal(
            std::string(h.refundsAdvance() ? "Korekta nie zmienia kwoty zaliczki!" : "Korekta nie zmienia ilości ani ceny żadnej pozycji!")
            + "|Jeżeli korekta poprawia inne dane, proszę napisać w uwagach, co zmienia.");
}

void storeHeader(Server& db, const Invoice& h, const HX_ZatwierdzKorekteDokHandl& a)
{
    if (a.day < readInvoice(db, before(db, h)).DATA_WYSTAWIENIA)
        throw Refusal("Data korekty nie może być wcześniejsza niż data korygowanego dokumentu!");
    if (a.due < a.day) throw Refusal("Termin płatności nie może być wcześniejszy niż data korekty!");
    updateRow(db, headers, h.id(),
              {{"DATA_SPRZEDAZY", storeDays(db, h, a.day, a.received)},
               {"TERMIN_PLAT", a.due},
               {"FORMA_PLATNOSCI", CLIP(a.paymentForm)},
               {"UWAGI", CLIP(a.remarks)}});
    // What it changes of a cost is owed from its own day.
    db.execute("update KOSZT_DOK_HANDL set DATA_WYST_FAK = {}, TERMIN_PLAT = {}" + h.where() + " and ID_KOSZTU_KORYGOWANEGO > 0", a.day,
               a.due);
    const numbering::Format format = numbering::formatOf(db, readInvoice(db, h.id()).subject());
    if (h.FLAGA_STANU == added) giveNumber(db, h.id(), format, a.number);
    else renumberByHand(db, h.id(), format.mode == numbering::automatic ? text(h.NUMER) : text(a.number));
}

// Cash changes hands with a new correction; any other way of paying leaves its settlement open.
Rows approveCorrection(Server& db, const HX_ZatwierdzKorekteDokHandl& a)
{
    const Invoice opened = openCorrection(db, a.correction, a.user);
    const std::vector<Document> documents = documentsOf(db, opened.id());
    refuseUnfit(db, opened, a.remarks);
    storeHeader(db, opened, a);
    for (const Document& d : documents) approveDocument(db, readInvoice(db, opened.id()), d);
    approve(db, opened.id());
    const Invoice h = readInvoice(db, opened.id());
    if (opened.FLAGA_STANU == added && settlements::meansOf(db, h.ID_FIRMY, h.FORMA_PLATNOSCI) == settlements::Means::cash)
        payments::payAtOnce(db, h, std::fabs(h.ownGross),
                            {.till = a.till, .user = a.user, .employee = h.ID_PRACOWNIKA, .hasCard = !a.cardRefused});
    return {};
}

void erase(Server& db, const Invoice& h, ref user)
{
    std::vector<Document> documents = documentsOf(db, h.id());
    std::ranges::reverse(documents);  // the latest first, so that the numbers return to their series
    for (const Document& d : documents) corrections::remove(db, d);
    endChainIn(db, h.ID_DOK_ORYGINALNEGO, before(db, h));
    updateRow(db, headers, h.id(), {{"DOK_KOREKTY", Value{}}, {"ID_OST_KOREKTY", h.id()}, {"ID_FZAL_ORG", 0}});
    remove(db, h.id(), user);
}

Rows cancel(Server& db, const Request& a)
{
    const Invoice h = openInvoice(db, readLast(db, a).id(), a.user);
    if (h.FLAGA_STANU == added) erase(db, h, a.user);
    else cancelChange(db, h.id());
    return {};
}

Rows removeCorrection(Server& db, const Request& a)
{
    const Invoice h = readLast(db, a);
    if (h.refundsAdvance() && h.FLAGA_STANU != added) advances::refuseFixedRefund(db, h);
    if (!h.isOpen()) receipts::refuseRepeated(db, h);
    demand(db, Action::remove, DocumentFamily::commercial, h.id());
    for (const Document& d : documentsOf(db, h.id())) demand(db, Action::remove, d);
    db.commitDurably();
    cancelChange(db, h.id());
    erase(db, h, a.user);
    return {};
}

// Net and gross, then both in the currency.
Rows sum(Server& db, const Request& a) { return vat::rowOf(vat::sumOf(vat::entriesOf(db, readInvoice(db, a.correction)))); }

const Procedure registered[] = {
    {"HX_DodajKorekteDokHandl", addCorrection}, {"HX_PoprawKorekteDokHandl", change},         {approveCorrection},
    {"HX_AnulujKorekteDokHandl", cancel},       {"HX_UsunKorekteDokHandl", removeCorrection}, {"HX_SumujKorekteDokHandl", sum},
    {"HX_UstawDatyKorekty", setDays},           {"HX_ZmniejszZaliczke", lowerAdvance},
};
const ScalarFunction functions[] = {{"HX_Func_PodajTypKorekty", typeOfCorrection}, {"HX_Func_ZaliczkaPrzedKorekta", advanceBefore}};
}

bool invoices::changesAmounts(Server& db, const Invoice& h)
{
    return h.refundsAdvance() ? h.ownGross != 0 : changesGoods(db, h) || changesCosts(db, h);
}
