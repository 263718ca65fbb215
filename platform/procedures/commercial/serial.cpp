// A serial document is made whole or not at all; the log says why not.
#include "platform/procedures/commercial/copies.hpp"
#include "platform/procedures/commercial/documents.hpp"
#include "platform/procedures/commercial/header.hpp"
#include "platform/procedures/commercial/payments.hpp"
#include "platform/procedures/commercial/vat.hpp"
#include "platform/procedures/common/remarks.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/packaging/links.hpp"
#include "platform/procedures/prices/prices.hpp"
#include "platform/procedures/rights/fields.hpp"
#include "platform/procedures/rights/rights.hpp"
#include "platform/procedures/settlements/settlements.hpp"

namespace invoices {
namespace {
constexpr text headers = "DOKUMENT_HANDLOWY", positions = "POZYCJA_DOKUMENTU_MAGAZYNOWEGO";

void refuseUnfit(Server& db, const WU_GenerujDokSeryjne& a, const Invoice& model, ref contractor)
{
    if (!a.skipReason.blank()) throw Refusal(CLIP(a.skipReason));
    if (a.day != TODAY() && !mayWrite(headers, "DATA_WYSTAWIENIA", model.ID_MAGAZYNU, model.ID_TYPU))
        throw Refusal(withMissingRight("Brak uprawnień na zmianę daty dokumentu!", rightOfColumn(headers, "DATA_WYSTAWIENIA")));
    if (model.TRYBREJESTRACJI != pattern) throw Refusal("Dokument nie jest szablonem!");
    if (!anyRow(db, "from KONTRAHENT where ID_KONTRAHENTA = {}", contractor)) throw Refusal("Nie znaleziono kontrahenta!");
    if (!a.skipIssued) return;
    for (auto [number] : db.select<std::string>(
             "select NUMER from DOKUMENT_HANDLOWY where ID_KONTRAHENTA = {} and DATA_WYSTAWIENIA = {} and ID_SZABDOKSER = {}", contractor,
             a.day, a.pattern))
        throw Refusal("Z tego szablonu wystawiono już z tą datą dokument " + number + ".");
}

// Without what the template's own contractor has on his card.
std::string remarksWithoutHis(Server& db, const Invoice& h)
{
    const auto remarks = [&](text from, ref id) {
        return CLIP(db.value<std::string>("select UWAGI from " + std::string(from) + " = {}", id));
    };
    return withoutRemark(remarks("DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO", h.id()),
                         remarks("KONTRAHENT where ID_KONTRAHENTA", h.ID_KONTRAHENTA));
}

void addressTo(Server& db, const Invoice& h, ref contractor)
{
    if (contractor == h.ID_KONTRAHENTA) return;
    const std::string remarks = remarksWithoutHis(db, h);
    const ref payer = db.value<ref>("select coalesce(ID_PLATNIKA, ID_KONTRAHENTA) from KONTRAHENT where ID_KONTRAHENTA = {}", contractor);
    changeHeader(db, h.id(), [&] {
        updateRow(db, headers, h.id(), {{"ID_KONTRAHENTA", contractor}, {"ID_PLATNIKA", payer}, {"ODEBRAL", ""}, {"UWAGI", remarks}});
    });
}

// An article that the price list lacks keeps the template's price.
void takePresentTerms(Server& db, const Invoice& h, ref user)
{
    const std::string ofInvoice = sqlText("p.ID_DOK_HANDLOWEGO = {}", h.id());
    if (!h.sells()) return prices::takePresent(db, ofInvoice, 0, user);
    const decimal discount = usualDiscount(db, h.ID_KONTRAHENTA, user);
    updateRow(db, headers, h.id(), {{"NARZUT_RABAT", discount}});
    prices::takePresent(db, ofInvoice, 0, user);
    if (!same(userSetting(db, user, "ProgiRabat"), "Tak")) return;
    const decimal gross = vat::sumOf(vat::valueOfPositions(db, h)).gross * (h.DOK_WAL ? h.PRZELICZNIK_WAL : 1);
    if (const decimal more = thresholdDiscount(db, h.ID_FIRMY, gross)) giveDiscount(db, h.ID_FIRMY, ofInvoice, discount, more);
}

void takePositions(Server& db, const Invoice& h, const WU_GenerujDokSeryjne& a)
{
    for (auto [position, article] : positionsToCopy(db, a.pattern)) copyPosition(db, h, position, warehouse::Copied::ofTemplate);
    if (h.DOK_WAL)
        db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set CENA_NETTO = round(CENA_NETTO_WAL * {}, 2),"
                   " CENA_BRUTTO = round(CENA_BRUTTO_WAL * {}, 2) where ID_DOK_HANDLOWEGO = {}",
                   h.PRZELICZNIK_WAL, h.PRZELICZNIK_WAL, h.id());
    if (a.currentPrices) takePresentTerms(db, h, a.user);
}

// Nobody is asked about the packaging that the goods go out in, so all of it is lent, as far as there is some.
void lendPackaging(Server& db, const Invoice& h, ref user, bool pays)
{
    if (!h.sells() || !movesGoods(h.TRYBREJESTRACJI) || companySetting(db, h.ID_FIRMY, "OpakowaniaPowiazane") != "Tak") return;
    constexpr int commercial = 2;
    const std::string marks = sqlText(" from ZAZNACZONE where UZYCIE = {} and ID_SESJI = {}", MarkKind::linkedArticles, user);
    db.execute("delete" + marks);
    for (const packaging::Link& link : packaging::packagingOf(db, commercial, h.id(), user))
        db.execute("insert into ZAZNACZONE (UZYCIE, ID, ID2, ID_SESJI) values ({}, {}, {}, {})", MarkKind::linkedArticles, link.article,
                   link.document, user);
    for (const auto& row : db.call("HX_OpakowaniaNaDokumenty", h.ID_FIRMY, commercial, h.id(), h.DATA_WYSTAWIENIA, user).rows) {
        const ref loan = fromValue<ref>(row[0]);
        if (!anyRow(db, "from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_MAGAZYNOWEGO = {}", loan)) {
            warehouse::deleteDocument(db, warehouse::readDocument(db, loan));
            continue;
        }
        warehouse::numberDocument(db, loan);
        warehouse::approve(db, loan);
        settlements::settlePackaging(db, loan, h.FORMA_PLATNOSCI, h.TERMIN_PLAT - h.DATA_WYSTAWIENIA,
                                     {.user = user, .employee = h.ID_PRACOWNIKA, .hasCard = false, .settles = pays});
    }
    db.execute("delete" + marks);
}

ref issue(Server& db, const WU_GenerujDokSeryjne& a, const Invoice& model, ref contractor)
{
    refuseUnfit(db, a, model, contractor);
    const ref id = copyHeader(db, a.pattern, model.ID_MAGAZYNU, a.user, a.day);
    updateRow(db, headers, id, {{"ID_SZABDOKSER", a.pattern}, {"ID_PRACOWNIKA", model.ID_PRACOWNIKA}});
    addressTo(db, readInvoice(db, id), contractor);
    if (model.DOK_WAL && !takeListedRate(db, id)) throw Refusal("Brak kursu waluty " + model.currency() + "!");
    const Invoice h = readInvoice(db, id);
    takePositions(db, h, a);
    const numbering::Format format = numbering::formatOf(db, h.subject());
    if (format.mode != numbering::automatic) throw Refusal("Dokumenty tego typu nie są numerowane automatycznie!");
    giveNumber(db, id, format);
    approve(db, id, {.prices = warehouse::unasked});
    lendPackaging(db, readInvoice(db, id), a.user, a.pay);
    if (a.pay && settlements::meansOf(db, h.ID_FIRMY, h.FORMA_PLATNOSCI) != settlements::Means::later) {
        const Invoice approved = readInvoice(db, id);
        payments::payAtOnce(db, approved, approved.ownGross, {.user = a.user, .employee = h.ID_PRACOWNIKA, .hasCard = !h.sells()});
    }
    return id;
}

Rows generate(Server& db, const WU_GenerujDokSeryjne& a)
{
    if (!a.day) throw Refusal("Proszę wprowadzić datę wystawienia dokumentu!");
    const Invoice model = readInvoice(db, a.pattern);
    const ref contractor = a.contractor ? a.contractor : model.ID_KONTRAHENTA;
    ref made;
    try {
        db.atomic([&] { made = issue(db, a, model, contractor); });
    } catch (const Refusal& why) {
        const auto name = db.value<std::string>("select NAZWA from KONTRAHENT where ID_KONTRAHENTA = {}", contractor);
        db.execute("insert into LOG_WYKONANIA (ID_SESJI, KONTEKST, DATA_CZAS, OPIS) values ({}, {}, getdate(), {})", a.user, serialLog,
                   Text<1000>("Szablon " + CLIP(model.NUMER) + ", kontrahent " + name + ": " + why.what()));
    }
    return Rows::of(std::int64_t(made));
}

struct Settling : Group {
    COLUMN(ref, user);
    COLUMN(ref, invoice);
};
Rows settle(Server& db, const Settling& a)
{
    const Invoice h = readInvoice(db, a.invoice);
    if (!h.isOpen()) payments::settle(db, h);  // an edit settles when it ends
    return {};
}

const Procedure registered[] = {{generate}, {"WU_GenAktRozrach", settle}};
}
}
