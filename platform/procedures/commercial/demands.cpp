#include "platform/procedures/commercial/demands.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/prices/othervat.hpp"
#include "platform/procedures/warehouse/admission.hpp"
#include "platform/values/positionvalue.hpp"

namespace invoices {
namespace {
using warehouse::Document;

// Whoever marked the reverse charge has set the codes, whatever the buyer is.
std::string codeBy(const Demands& h, const warehouse::Entry& e, bool fromAnyBuyer)
{
    return warehouse::demandedVat(e, {.sale = h.sale,
                                      .inCurrency = h.inCurrency,
                                      .domesticCurrency = h.domesticCurrency,
                                      .triangular = h.triangular,
                                      .reverseCharge = h.reverseCharge && (h.buyerPaysVat || fromAnyBuyer),
                                      .signature = h.signature,
                                      .issued = h.issued});
}

using CodeChoice = std::function<std::string(const warehouse::Entry&, const std::string& present)>;
// True when it has changed any. `only` begins with " and".
bool taxAnew(Server& db, ref invoice, const Document& d, const CodeChoice& codeFor, const std::string& only = {})
{
    bool changed = false;
    for (auto [position, article, present] : db.select<ref, ref, std::string>(
             "select ID_POZ_DOK_MAG, ID_ARTYKULU, KOD_VAT from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p where ID_DOK_MAGAZYNOWEGO = {}" + only,
             d.id())) {
        const std::string code = codeFor(warehouse::entryOf(db, d, article, invoice), present);
        if (same(code, present)) continue;
        changed = true;
        taxPosition(db, position, code);
    }
    return changed;
}

// A code that the former terms gave gives way to that of the present ones.
CodeChoice following(const Demands& before, const Demands& now, const Document& d, bool waits = false)
{
    return [=](const warehouse::Entry& e, const std::string& present) {
        const std::string was = codeBy(before, e, true), wanted = codeBy(now, e, false);
        if (same(was, wanted)) return present;
        const std::string& ordinary = warehouse::ordinaryVat(e, d);
        if (!was.empty() && same(present, was)) return wanted.empty() ? ordinary : wanted;
        if (was.empty() && d.FLAGA_STANU == warehouse::added && same(present, ordinary) && !waits) return wanted;  // as if added now
        return wanted.empty() || !now.bindAttached() || waits ? present : wanted;
    };
}

bool sameButForDay(Demands a, Demands b)
{
    a.issued = b.issued;
    return Record(a).values() == Record(b).values();
}

struct OfDocument : Group {
    COLUMN(ref, document);
};
// For one whose invoice was only begun over it: the codes that HX_UstawOdwrotneObciazenie has set.
Rows endReverseCharge(Server& db, const OfDocument& a)
{
    const Document d = warehouse::openDocument(db, a.document);
    taxAnew(db, 0, d, [&](const warehouse::Entry& e, const std::string& present) {
        return e.reverseCharge && same(present, "--") ? warehouse::ordinaryVat(e, d) : present;
    });
    return {};
}

struct TypeChange : OfDocument {
    COLUMN(Text<5>, former);  // signatures; empty = no invoice
    COLUMN(Text<5>, present);
    COLUMN(date,    issued);
};
// While an invoice is entered over the document.
Rows followType(Server& db, const TypeChange& a)
{
    const Document d = warehouse::openDocument(db, a.document);
    const auto terms = [&](text signature) {
        Demands demands;
        demands.sale = d.ROZCHOD == 1;
        demands.signature = signature;
        demands.issued = a.issued;
        return demands;
    };
    taxAnew(db, 0, d, following(terms(a.former), terms(a.present), d));
    return {};
}
const Procedure registered[] = {{"HX_CofnijOdwrotneObciazenie", endReverseCharge}, {"HX_ZmienVatDlaTypuDokHandl", followType}};
}

void taxPosition(Server& db, ref position, text code)
{
    const bool purchase = anyRow(db, "from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_POZ_DOK_MAG = {} and RODZAJ_POZYCJI = 'P'", position);
    prices::changeVat(db, "POZYCJA_DOKUMENTU_MAGAZYNOWEGO", position, code, PositionValue::placesFor(purchase));
}

bool Demands::bindAttached() const { return reverseCharge || signature == "FUE" || signature == "FZUE" || signature == "FR"; }

Demands demandsOf(Server& db, ref invoice)
{
    return readOne<Demands>(db,
                            "from DOKUMENT_HANDLOWY h left join TYP_DOKUMENTU_HANDLOWEGO t on t.ID_TYPU = h.ID_TYPU"
                            " left join KONTRAHENT k on k.ID_KONTRAHENTA = h.ID_KONTRAHENTA where h.ID_DOKUMENTU_HANDLOWEGO = {}",
                            invoice)
        .value_or(Demands{});
}

void takeDemandedVat(Server& db, const Invoice& h, const Document& d)
{
    const Demands terms = demandsOf(db, h.id());
    if (!terms.bindAttached()) return;  // a sale in a currency is asked about its VAT when it is approved
    taxAnew(db, h.id(), d, [&](const warehouse::Entry& e, const std::string& present) {
        const std::string demanded = codeBy(terms, e, false);
        return demanded.empty() ? present : demanded;
    });
}

// Else the next invoice would sell the goods untaxed at home.
void giveDemandedVatBack(Server& db, const Invoice& h, const Document& d)
{
    const Demands terms = demandsOf(db, h.id());
    if (d.isCorrected() || !(terms.inCurrency || terms.reverseCharge || terms.signature == "FR")) return;
    const auto ordinary = [&](const warehouse::Entry& e, const std::string& present) {
        return same(present, codeBy(terms, e, true)) ? warehouse::ordinaryVat(e, d) : present;
    };
    taxAnew(db, h.id(), d, ordinary, " and " + std::string(agreedCode) + " is not p.KOD_VAT");
}

void followDemands(Server& db, ref invoice, const Demands& before)
{
    const Demands now = demandsOf(db, invoice);
    if (sameButForDay(before, now) || readInvoice(db, invoice).FISKALNY_OK) return;
    openWithDocuments(db, invoice);
    const bool justMarked = now.reverseCharge && !before.reverseCharge;
    for (const Document& d : documentsOf(db, invoice)) {
        if (!d.isOpen() || d.inCorrectionChain()) continue;
        if (taxAnew(db, invoice, d, following(before, now, d, justMarked)))
            warehouse::demandPricing(db, sqlText("p.ID_DOK_MAGAZYNOWEGO = {}", d.id()));
    }
}
}
