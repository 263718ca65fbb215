// Commercial documents of every kind, with their warehouse documents, advances and payments.
#include "platform/procedures/commercial/invoices.hpp"
#include "platform/procedures/commercial/advances.hpp"
#include "platform/procedures/commercial/calls.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/warehouse/calls.hpp"
#include "platform/procedures/warehouse/totals.hpp"
#include "platform/sample/invoices.hpp"
#include "platform/testing/random/work.hpp"

namespace random_work {
namespace {
using namespace sample;
using invoices::Invoice;

class InvoiceWork final : public Work {
public:
    using Work::Work;
    // Cancelling is never refused. Receipts and corrections that other subjects hold open are theirs.
    bool step() override
    {
        ref id = any("select ID_DOKUMENTU_HANDLOWEGO from DOKUMENT_HANDLOWY where SEMAFOR = {} and DOK_KOREKTY is null", user);
        if (!id && roll(12) == 0) return attempt([&] { duplicate(); });
        if (!id) return attempt([&] { db.atomic([&] { begin(); }); });
        const Invoice h = invoices::readInvoice(db, id);
        if (roll(10) > 0) return attempt([&] { db.atomic([&] { goOn(h); }); });
        biller.cancel(id);
        return true;
    }
private:
    template <class T> T oneOf(std::initializer_list<T> choices) { return choices.begin()[roll(choices.size())]; }
    decimal someAmount() { return decimal(1 + roll(9000)) / 100; }

    Terms someTerms()
    {
        Terms t{.type = oneOf({type::FV, type::FV, type::FV, type::PR, type::FZ, type::FZ, type::FZUE}),
                .paymentForm = oneOf({"przelew", "gotówka", "karta kredytowa"}),
                .mode = oneOf({"Netto", "Brutto"}),
                .discount = oneOf({0.0, -7.5}),
                .user = user};
        if (t.type == type::FZUE || (t.type != type::PR && roll(5) == 0)) t.currency = "EUR";
        if (t.type == type::FV) t.registration = oneOf({0, 0, 1, 3, 3});
        if (t.registration == invoices::advance) t.mode = "Brutto";
        return t;
    }

    void begin()
    {
        const std::string today =
            "select ID_DOKUMENTU_HANDLOWEGO from DOKUMENT_HANDLOWY where DATA_WYSTAWIENIA = {} and FLAGA_STANU = EditState::atRest"
            " and DOK_KOREKTY is null";
        const ref approved = any(today, TODAY()), chain = any(today + " and ID_FZAL_ORG = ID_DOKUMENTU_HANDLOWEGO", TODAY());
        const ref document = any("select ID_DOK_MAGAZYNOWEGO from DOKUMENT_MAGAZYNOWY where ID_DOKUMENTU_HANDLOWEGO = {}", approved);
        switch (roll(19)) {
        case 0:
        case 1:
        case 2: return changeUnlessFiscalised(approved);
        case 3: return biller.remove(approved, roll(2), user);
        case 4: return clerk.change(document, user);
        case 5:
            return void(db.run(call(QZ_AnulujDokumentMagazynowy{.document = document,
                                                                .invoice = approved,
                                                                .company = company,
                                                                .action = "Del",
                                                                .keepInvoice = roll(2) != 0,
                                                                .user = user})));
        case 6:
        case 7: return void(biller.openInChain(chain, oneOf({0, 3}), user));
        case 8: return void(biller.prepayment(someAmount(), someTerms()));
        case 9: return void(db.call("WU_PrzygotujFzalProporcjeVAT", chain, int(roll(6))));
        case 10: return payLater(approved);
        case 11: return issueOrAttach(chain);
        case 12: return invoiceOverDocument();
        case 13: return invoiceReceipt(any(today + " and ID_TYPU = {}", TODAY(), type::PR));
        default: biller.add(biller.open(someTerms()), someLine());
        }
    }

    // Of one that is, the form changes the description only, while other subjects work on whatever is open.
    void changeUnlessFiscalised(ref invoice)
    {
        if (!invoices::readInvoice(db, invoice).FISKALNY_OK) biller.change(invoice, user);
    }

    // The goods of a chain that is paid in full.
    void issueOrAttach(ref chain)
    {
        const Invoice first = invoices::readInvoice(db, chain);
        if (roll(2))
            return void(db.run(call(WU_UtworzWZdoFzal{.company = company, .chain = chain, .day = TODAY(), .user = user, .rate = 4.2})));
        db.execute("delete from ZAZNACZONE where UZYCIE = {} and ID_SESJI = {}", MarkKind::warehouseDocuments, user);
        if (anyRow(db, invoices::advances::issuesOf(first))) {
            db.call("WU_ZaznaczWZdoFzal", chain, user, MarkKind::warehouseDocuments);
            return void(db.call("WU_OdlaczWZodFzal", chain, user, MarkKind::warehouseDocuments));
        }
        db.execute("insert into ZAZNACZONE (UZYCIE, ID_SESJI, ID) values ({}, {}, {})", MarkKind::warehouseDocuments, user,
                   clerk.issue({someLine()}, {.contractor = first.ID_KONTRAHENTA, .user = user}));
        db.call("WU_PodlaczWZdoFzal", chain, user, MarkKind::warehouseDocuments);
    }

    // As the form of a warehouse document does it.
    void invoiceOverDocument()
    {
        const bool sale = roll(2);
        const ref contractor = sale ? customer : supplier;
        const ref document = clerk.open(sale ? type::WZ : type::PZ, {.contractor = contractor, .user = user});
        clerk.add(document, {cement, 1 + decimal(roll(3)), someAmount()});
        const numbering::Format format =
            numbering::formatOf(db, {numbering::commercialDocument, company, mainWarehouse, sale ? type::FV : type::FZ, TODAY()});
        const ref invoice = db.value<ref>(call(QZ_DodajDokumentHandlowy{.type = sale ? type::FV : type::FZ,
                                                                        .format = format.pattern,
                                                                        .perWarehouse = format.perWarehouse,
                                                                        .numberingMode = format.mode,
                                                                        .restart = format.restart,
                                                                        .paymentForm = "przelew",
                                                                        .issueDay = TODAY(),
                                                                        .saleDay = TODAY(),
                                                                        .contractor = contractor,
                                                                        .discount = decimal(roll(3)),
                                                                        .mode = "Netto",
                                                                        .document = document,
                                                                        .user = user}));
        roll(4) ? clerk.approve(document) : biller.cancel(invoice);
    }

    void listPayment(const Invoice& h)
    {
        if (h.FLAGA_STANU != warehouse::added || h.DOK_WAL) return;
        db.execute("insert into ZAPLATA_WIELO_WAL (ID_DOKUMENTU_HANDLOWEGO, FORMA_PLAT, KWOTA) values ({}, {}, {})", h.id(),
                   oneOf({"gotówka", "przelew", "karta kredytowa"}), someAmount());
    }

    void parkAndResume(const Invoice& h)
    {
        db.call("HX_ZawiesDokumentHandlowy", h.id(), h.ID_KONTRAHENTA, h.OBLICZANIE_WG_CEN, user);
        if (roll(2)) db.call("HX_WznowDokumentHandlowy", h.id(), user);
    }

    // Now and then an advance is all that is left.
    decimal advanceFor(const Invoice& h)
    {
        return roll(3) ? someAmount() / 10 : invoices::vat::sumOf(invoices::advances::rest(db, h)).gross;
    }

    void invoiceReceipt(ref receipt)
    {
        constexpr int marks = 4;
        const Invoice h = invoices::readInvoice(db, receipt);
        db.execute("delete from ZAZNACZONE where UZYCIE = {} and ID_SESJI = {}", marks, user);
        db.execute("insert into ZAZNACZONE (UZYCIE, ID_SESJI, ID) values ({}, {}, {})", marks, user, receipt);
        const ref id = biller.open({.type = type::FN, .contractor = h.ID_KONTRAHENTA, .registration = invoices::nonTurnover, .user = user});
        db.run(call(WU_FakturaNieobrotowaDoWieluParagonow{.invoice = id,
                                                          .kind = "s",
                                                          .contractor = h.ID_KONTRAHENTA,
                                                          .day = TODAY(),
                                                          .mode = "Brutto",
                                                          .company = company,
                                                          .warehouse = h.ID_MAGAZYNU,
                                                          .user = user}));
        biller.approve(id);
    }

    void payLater(ref invoice)
    {
        const ref settlement = any("select ID_ROZRACHUNKU from ROZRACHUNEK where TYP_DOK = 'h' and ID_DOKUMENTU = {}", invoice);
        const decimal amount = someAmount();
        const std::string currency = oneOf({"", "EUR"});
        db.execute("insert into ZAPLATA_WIELO_WAL (ID_ROZRACHUNKU, ID_UZYTKOWNIKA, FORMA_PLAT, SYM_WAL, KWOTA_WAL, KWOTA)"
                   " values ({}, {}, {}, {}, {}, {})",
                   settlement, user, oneOf({"gotówka", "przelew"}), currency, currency.empty() ? 0 : amount,
                   currency.empty() ? amount : amount * 4);
        db.call("HX_RozliczZaplatyRozrachunku", settlement, TODAY(), till, user, 0);
    }

    void duplicate()
    {
        const ref invoice = any("select ID_DOKUMENTU_HANDLOWEGO from DOKUMENT_HANDLOWY where DATA_WYSTAWIENIA = {}", TODAY());
        try {
            db.call("HX_PowielDokHandl", mainWarehouse, user, invoice, TODAY());
        } catch (const Done&) {}  // goods were short, and the copy stands without them
    }

    Line someLine() { return {oneOf({cement, paint, transport, cable}), decimal(1 + roll(30)) / 10, someAmount()}; }

    void change(const Invoice& h, ref position, int quantity, text vatCode)
    {
        updateRow(db, "POZYCJA_DOKUMENTU_MAGAZYNOWEGO", position, {{"ILOSC", quantity}, {"KOD_VAT", vatCode}});
        warehouse::completePrices(db, "POZYCJA_DOKUMENTU_MAGAZYNOWEGO", sqlText("p.ID_POZ_DOK_MAG = {}", position), h.OBLICZANIE_WG_CEN);
    }

    void goOn(const Invoice& h)
    {
        const bool ownPositions = !h.ID_FZAL_ORG || h.ID_FZAL_ORG == h.id();
        const ref position =
            any("select p.ID_POZ_DOK_MAG from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p join DOKUMENT_MAGAZYNOWY d"
                " on d.ID_DOK_MAGAZYNOWEGO = p.ID_DOK_MAGAZYNOWEGO where p.ID_DOK_HANDLOWEGO = {} and d.FLAGA_STANU > EditState::atRest",
                h.id());
        const ref document = any("select ID_DOK_MAGAZYNOWEGO from DOKUMENT_MAGAZYNOWY" + h.where());
        switch (ownPositions ? roll(16) : 6 + roll(10)) {
        case 0: return void(biller.add(h.id(), someLine()));
        case 1: return change(h, position, int(roll(4)), oneOf({"23", "8", "ZW"}));
        case 2:
            return void(db.call("QZ_DolaczWZdoDokumentuHandlowego", h.id(),
                                any("select ID_DOK_MAGAZYNOWEGO from DOKUMENT_MAGAZYNOWY where ID_KONTRAHENTA = {}"
                                    " and ID_DOKUMENTU_HANDLOWEGO is null and DATA = {}",
                                    h.ID_KONTRAHENTA, TODAY()),
                                user));
        case 3: return void(db.call("QZ_OdlaczWZdoDokumentuHandlowego", h.id(), document, 2));
        case 4:
            return void(
                db.run(call(HX_GrupowaZmianaCeny{.positions = 24, .invoice = h.id(), .operation = "rabat", .value = decimal(roll(20))})));
        case 5: return h.sells() ? void() : enterPurchase(h);
        case 6: return linkOrUnlink(h);
        case 7:
            return void(
                db.call("HX_KopiaDataVAT_DokMag", h.id(), document, TODAY() - roll(40), TODAY(), 4 + someAmount() / 100, h.currency()));
        case 8: return h.FLAGA_STANU == warehouse::changed && document ? clerk.approve(document) : void();
        case 9: return listPayment(h);
        case 10: return parkAndResume(h);
        default: biller.approve(h.id(), h.isAdvance() ? advanceFor(h) : -1);
        }
    }

    void enterPurchase(const Invoice& h)
    {
        if (roll(2))
            db.execute(
                "insert into KOSZT_DOK_HANDL (ID_DOKUMENTU_HANDLOWEGO, ILOSC, KOD_VAT, WARTOSC_NETTO, WARTOSC_BRUTTO, BEZ_WPLYWU_NA_VAT,"
                " ID_PLATNIKA) values ({}, 1, '23', 10, 12.3, {}, {})",
                h.id(), int(roll(2)), oneOf({ref(), supplier}));
        db.call("QZ_ObliczVATDokumentuHandlowego", h.id(), 0, h.OBLICZANIE_WG_CEN);
        db.execute(oneOf({"update INTER_DOK_VAT set VAT = VAT + 0.01, MODYFIKOWANY = 1",
                          "update INTER_DOKH_VAT set VAT = VAT - 0.02, CZY_MODYFIKOWANO = 1"})
                   + h.where());
        if (roll(2)) db.call("WU_PrzywrocVATzkopii_Server", h.id(), 1);
        if (roll(2)) db.call("WU_DoRejestru_ModyfikacjaVAT", h.id());
    }

    void linkOrUnlink(const Invoice& h)
    {
        const ref linked =
            any("select id_rozrachunku from dbo.HX_Func_PodajZaliczkiFaktury('f', {}, {}, {})", h.payer, h.id(), h.TYP_DOKUMENTU);
        if (linked && roll(2)) return void(db.call("HX_OdlaczZaliczkeOd", h.id(), "f", linked, user));
        auto free = db.select<ref, decimal>("select id_rozrachunku, kwota from dbo.HX_Func_PodajZaliczkiPlatnika(1, 'f', {}, {}, {}, {})",
                                            h.payer, h.id(), h.TYP_DOKUMENTU, h.currency());
        if (free.empty()) return;
        auto [payment, amount] = free[roll(free.size())];
        db.call("HX_PodlaczZaliczkeZRozbiciemDo", h.id(), amount, someAmount(), payment, 1, user);
    }

    InvoiceClerk biller{db};
};
const Subject registered{"invoices", make<InvoiceWork>};
}
}
