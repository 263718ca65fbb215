// The procedures and functions of advance invoices, and of the issues that close a chain paid in full.
#include "platform/procedures/commercial/advances.hpp"
#include "platform/procedures/commercial/calls.hpp"
#include "platform/procedures/commercial/documents.hpp"
#include "platform/procedures/commercial/payments.hpp"
#include "platform/procedures/common/holders.hpp"
#include "platform/procedures/common/refusals.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/values/pictures.hpp"

namespace invoices::advances {
namespace {
using warehouse::Document;

struct OfInvoice : Group {
    COLUMN(ref, invoice);
};

// A new advance offers all that is left.
Rows sum(Server& db, const OfInvoice& a)
{
    const Invoice h = readInvoice(db, a.invoice);
    if (h.FLAGA_STANU == warehouse::added || (h.isOpen() && !h.isAdvance())) return vat::rowOf(vat::sumOf(vat::spread(db, h, rest(db, h))));
    return db.query("select WARTOSC_NETTO, WARTOSC_BRUTTO, WARTOSC_NETTO_WAL, WARTOSC_BRUTTO_WAL from DOKUMENT_HANDLOWY" + h.where());
}

Rows checkCodes(Server& db, const OfInvoice& a)
{
    const Invoice h = readInvoice(db, a.invoice);
    const vat::ByCode value = vat::valueOfPositions(db, h);
    const auto former = formerCodes(db, h);
    for (const auto& [code, taxed] : taxedBefore(db, h))
        if (taxed.gross != 0 && !value.contains(code) && !former.contains(code))
            throw Refusal("Na fakturze końcowej brakuje pozycji ze stawką VAT " + code + ", którą opodatkowano zaliczkę!");
    return {};
}

Rows checkRates(Server& db, const OfInvoice& a)
{
    if (anyRow(db,
               "from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p cross join STAWKA_VAT v on v.KOD_VAT = p.KOD_VAT where p.ID_DOK_HANDLOWEGO = {}"
               " and v.AKTYWNY = 0",
               readInvoice(db, a.invoice).ID_FZAL_ORG))
        throw Refusal(
            "Od wystawienia początkowej faktury zaliczkowej zmieniła się stawka VAT.|Które ceny pozycji mają pozostać bez zmian?");
    return {};
}

struct Proportions : OfInvoice {
    COLUMN(int32, code);
};
// The rows always mirror the VAT table, so there is nothing to prepare; of an earlier member they only show.
Rows shareOut(Server& db, const Proportions& a)
{
    enum { prepare = 0, chooseByHand = 4, again = 5 };
    Invoice h = readInvoice(db, a.invoice);
    if (a.code < prepare || a.code > again) throw Refusal("Nieznany sposób opodatkowania zaliczki!");
    if (a.code == prepare || !h.isAdvance()) return {};
    const bool isNew = h.FLAGA_STANU == warehouse::added;
    if ((!isNew && !isLast(h)) || h.inCorrectionChain() || h.FISKALNY_OK) {
        if (a.code == again) return {};
        throw Refusal("Nie można już zmienić sposobu opodatkowania tej zaliczki!");
    }
    if (a.code != again) h.PROPORCJA_ZAL_AUTO_NETTO_BRUTTO = byte(a.code == chooseByHand ? byHand : a.code);
    updateRow(db, "DOKUMENT_HANDLOWY", h.id(), {{"PROPORCJA_ZAL_AUTO_NETTO_BRUTTO", h.PROPORCJA_ZAL_AUTO_NETTO_BRUTTO}});
    if (isNew) return {};  // its amount is known at approval
    const vat::Entries entries = vat::entriesOf(db, h);
    if (vat::own(h, vat::sumOf(entries)).gross != h.ownGross)
        throw Refusal("Kwota zaliczki jest większa od wartości pozostałej do rozliczenia!");
    vat::store(db, h, entries);
    if (!h.isOpen()) payments::settle(db, h);
    return {};
}

// --- Issues of a chain
void refuseIssued(Server& db, const Invoice& first)
{
    if (auto found = db.select<std::string>("select NUMER " + issuesOf(first)); !found.empty())
        throw Refusal(refusals::exists, "Do faktury zaliczkowej istnieje już dokument magazynowy " + CLIP(std::get<0>(found[0])) + "!");
}

Invoice paidInFull(Server& db, ref chain)
{
    const Invoice first = readInvoice(db, chain);
    if (first.ID_FZAL_ORG != chain || leftOfChain(db, first) > 0 || readInvoice(db, first.ID_FZAL_OST).isFinal())
        throw Refusal("Faktury zaliczkowe nie obejmują całej wartości towarów i usług!");
    if (const Invoice last = readInvoice(db, first.ID_FZAL_OST); last.isOpen())
        throw Refusal(Refusal::held, "Faktura zaliczkowa jest właśnie modyfikowana" + heldBy(db, last.SEMAFOR) + "!");
    refuseOpenCorrection(db, chain);
    return first;
}

struct Check : Group {
    COLUMN(ref,   chain);
    COLUMN(int32, check);  // 1 refuses, 3 only answers
};
Rows checkIssues(Server& db, const Check& a)
{
    if (!a.chain) return {};
    const Invoice first = readInvoice(db, a.chain);
    if (a.check == 1) refuseIssued(db, first);
    return {.code = anyRow(db, issuesOf(first))};
}

Rows issue(Server& db, const WU_UtworzWZdoFzal& a)
{
    Invoice h = paidInFull(db, a.chain);
    refuseIssued(db, h);
    if (h.DOK_WAL && a.rate <= 0) throw Refusal("Kurs waluty musi być większy od zera!");
    h.TRYBREJESTRACJI = ordinary;
    h.DATA_WYSTAWIENIA = a.day;
    h.SEMAFOR = a.user;
    std::map<std::pair<std::int64_t, bool>, ref> made;
    copyPositions(db, a.chain, [&](ref place, bool services) {
        ref& id = made[{place, services}];
        if (!id) id = addDocumentLike(db, h, place, services);
        return warehouse::readDocument(db, id);
    });
    for (const auto& [kind, id] : made) {
        if (h.DOK_WAL)
            db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set CENA_NETTO = round(CENA_NETTO_WAL * {}, 2),"
                       " CENA_BRUTTO = round(CENA_BRUTTO_WAL * {}, 2) where ID_DOK_MAGAZYNOWEGO = {}",
                       a.rate, a.rate, id);
        updateRow(db, "DOKUMENT_MAGAZYNOWY", id,
                  {{"ID_FZAL_ORG", a.chain}, {"SYM_WAL_DM", h.currency()}, {"PRZELICZNIK_WAL_DM", h.DOK_WAL ? a.rate : 0}});
        warehouse::numberDocument(db, id);
        warehouse::approve(db, id, {.passesBlocks = true});
    }
    return {};
}

struct Marked : Group {
    COLUMN(ref,      chain);
    COLUMN(ref,      user);
    COLUMN(int32,    marks);
    COLUMN(Text<30>, number, "optional");
};
std::vector<Document> fitting(Server& db, const Invoice& first, const Marked& a)
{
    std::vector<Document> documents = warehouse::markedDocuments(db, a.marks, a.user);
    for (const Document& d : documents)
        if (d.RODZAJ_DOKUMENTU != "WZ" || d.ID_KONTRAHENTA != first.ID_KONTRAHENTA || d.ID_DOKUMENTU_HANDLOWEGO
            || d.TRYBREJESTRACJI != ordinary
            || anyRow(db, "from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO = {} and ID_FZAL_ORG is not null", d.id()))
            throw Refusal("Dokumentu " + CLIP(d.NUMER) + " nie można podłączyć do tej faktury zaliczkowej!");
    return documents;
}

Rows checkValue(Server& db, const Marked& a)
{
    const Invoice first = paidInFull(db, a.chain);
    auto issued = db.value<decimal>("select total(WARTOSC_BRUTTO) " + issuesOf(first));
    for (const Document& d : fitting(db, first, a)) issued = money(issued + d.WARTOSC_BRUTTO);
    const decimal agreed = vat::sumOf(vat::spread(db, first, vat::valueOfPositions(db, first))).base.gross;
    if (issued != agreed)
        throw Refusal(refusals::question, "Wartość dokumentów magazynowych (" + format(issued, "@n-15_`2")
                                              + ") jest inna niż wartość pozycji faktury zaliczkowej (" + format(agreed, "@n-15_`2")
                                              + ").|Czy kontynuować?");
    return {};
}

Rows attachMarked(Server& db, const Marked& a)
{
    for (const Document& d : fitting(db, paidInFull(db, a.chain), a))
        updateRow(db, "DOKUMENT_MAGAZYNOWY", d.id(), {{"ID_FZAL_ORG", a.chain}});
    return {};
}

Rows detachMarked(Server& db, const Marked& a)
{
    for (const Document& d : warehouse::markedDocuments(db, a.marks, a.user))
        db.execute("update DOKUMENT_MAGAZYNOWY set ID_FZAL_ORG = null where ID_DOK_MAGAZYNOWEGO = {} and ID_FZAL_ORG = {}"
                   " and +ID_DOKUMENTU_HANDLOWEGO is null",
                   d.id(), a.chain);
    return {};
}

Rows markIssues(Server& db, const Marked& a)
{
    db.execute("delete from ZAZNACZONE where UZYCIE = {} and ID_SESJI = {}", a.marks, a.user);
    if (!db.execute("insert into ZAZNACZONE (UZYCIE, ID_SESJI, ID) select {}, {}, ID_DOK_MAGAZYNOWEGO "
                        + issuesOf(readInvoice(db, a.chain)),
                    a.marks, a.user))
        throw Refusal("Faktura zaliczkowa " + CLIP(a.number) + " nie ma dokumentów magazynowych!");
    return {};
}

const Procedure registered[] = {
    {"WU_SumaFakturyZaliczkowej", sum},
    {"WU_KontrolaVatFakturyZaliczkowej", checkCodes},
    {"WU_KontrolaZmianyVatFakturyZaliczkowej", checkRates},
    {"WU_PrzygotujFzalProporcjeVAT", shareOut},
    {"WU_SprawdzWZdoFzal", checkIssues},
    {issue},
    {"WU_KontrolaKwotWZdoFzal", checkValue},
    {"WU_PodlaczWZdoFzal", attachMarked},
    {"WU_OdlaczWZodFzal", detachMarked},
    {"WU_ZaznaczWZdoFzal", markIssues},
};

bool severalRates(Server& db, ref invoice)
{
    return db.value<int>("select count(distinct KOD_VAT) from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_HANDLOWEGO = {} and ILOSC > 0",
                         invoice)
           > 1;
}
const ScalarFunction registeredRates{"WU_Func_CzyProporcjaZaliczkiVAT", severalRates};

// A list asks only about the chains of its page.
bool isPaidInFull(Server& db, ref chain, int issues)
{
    enum { without = 1, with = 2 };
    const auto first = readOne<Invoice>(
        db,
        "from DOKUMENT_HANDLOWY h where ID_DOKUMENTU_HANDLOWEGO = {} and FLAGA_STANU <> EditState::added and (select"
        " z.TRYBREJESTRACJI from DOKUMENT_HANDLOWY z where z.ID_DOKUMENTU_HANDLOWEGO = h.ID_FZAL_OST) = Registration::advance",
        chain);
    return first && issues != (anyRow(db, issuesOf(*first)) ? without : with) && leftOfChain(db, *first) <= 0;
}
const ScalarFunction registeredChain{"WU_Func_CzyFzal100procent", isPaidInFull};

Rows chainsPaidInFull(Server& db, int issues)
{
    Rows chains;
    for (ref chain : readIds(db, "select distinct ID_FZAL_ORG from DOKUMENT_HANDLOWY where ID_FZAL_ORG > 0"))
        if (isPaidInFull(db, chain, issues)) chains.add(chain);
    return chains;
}
const TableFunction registeredChains{"WU_Func_PodajFzal100procent", "id_fzal_org", chainsPaidInFull};
}
}
