// What the lists do to approved documents without opening their forms: duplicates, receipts moved on, issues revalued, deferred goods
// taken in, invoices deleted alone.
#include "platform/procedures/common/amounts.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/sample/invoices.hpp"
#include "platform/testing/random/work.hpp"

namespace random_work {
namespace {
using namespace sample;

class ListWork final : public Work {
public:
    using Work::Work;
    bool step() override
    {
        return attempt([&] {
            try {
                db.atomic([&] { operate(); });
            } catch (const Done&) {}  // tells what it did
        });
    }
private:
    ref anyDocument(text only)
    {
        return any("select ID_DOK_MAGAZYNOWEGO from DOKUMENT_MAGAZYNOWY where FLAGA_STANU = EditState::atRest and DATA = {} and "
                       + std::string(only),
                   TODAY());
    }
    ref anyInvoice()
    {
        return any("select ID_DOKUMENTU_HANDLOWEGO from DOKUMENT_HANDLOWY where FLAGA_STANU = EditState::atRest and DATA_WYSTAWIENIA = {}",
                   TODAY());
    }
    void markOnly(int kind, ref id)
    {
        db.execute("delete from ZAZNACZONE where UZYCIE = {} and ID_SESJI = {}", kind, user);
        if (id) insertRow(db, "ZAZNACZONE", {{"UZYCIE", kind}, {"ID", id}, {"ID_SESJI", user}});
    }

    void operate()
    {
        switch (roll(11)) {
        case 0: return void(db.call("HX_PowielDokMagazynowy", company, anyDocument("1"), TODAY(), user));
        case 1: return void(db.call("HX_PrzeliczRozchodyWcenachZakupu", 0, anyDocument("PRZYCHOD = 1"), user));
        case 2: return moveReceiptOn();
        case 3:
        case 4:
            return void(db.call("HX_ZatwierdzOdlozonyMP", company, anyDocument("TRYBREJESTRACJI = Registration::deferred"), user, 0,
                                roll(2) ? date() : TODAY(), 1));
        case 5: return void(db.call("QZ_AnulujDokumentPlatnosci", anyInvoice(), company, mainWarehouse, "", user));
        case 6:
            return void(
                clerk.transfer({{paint, decimal(1 + roll(5))}, {cement, decimal(1 + roll(5))}}, {.user = user, .deferred = roll(2) == 0}));
        case 7: return issueAtCost();
        case 8: return invoiceMarked();
        case 9: return changePrice(anyDocument("RODZAJ_DOKUMENTU = 'PZ' and ID_DOKUMENTU_HANDLOWEGO is null"));
        default: return changeDay(anyDocument("ID_DOKUMENTU_HANDLOWEGO is null"));
        }
    }

    void moveReceiptOn()
    {
        markOnly(MarkKind::warehouseDocuments, anyDocument("PRZYCHOD = 1"));
        const ref type = roll(2) ? type::WZ : type::MW;
        const ref id =
            fromValue<ref>(db.call("HX_RealizujPZnaMM", company, mainWarehouse, type, TODAY(), MarkKind::warehouseDocuments, user, customer)
                               .rows.at(0)
                               .at(0));
        if (type == type::MW) updateRow(db, "DOKUMENT_MAGAZYNOWY", id, {{"ID_MAGAZYNU_DOCELOWEGO", secondWarehouse}});
        clerk.approve(id);
    }

    void issueAtCost() { clerk.document(type::RW, {{paint, decimal(1 + roll(50)) / 10}, {cement, decimal(1 + roll(5))}}, {.user = user}); }

    void changePrice(ref receipt)
    {
        clerk.change(receipt, user);
        const ref position = any("select ID_POZ_DOK_MAG from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_MAGAZYNOWEGO = {}", receipt);
        const decimal price = decimal(1 + roll(9000)) / 100;
        updateRow(db, "POZYCJA_DOKUMENTU_MAGAZYNOWEGO", position,
                  {{"CENA_NETTO", price}, {"CENA_BRUTTO", toPlaces(price * 1.23, 2)}, {"KOD_VAT", "23"}});
        clerk.approve(receipt);
    }

    void changeDay(ref document)
    {
        clerk.change(document, user);
        updateRow(db, "DOKUMENT_MAGAZYNOWY", document, {{"DATA", TODAY() - roll(3)}});
        clerk.approve(document);
    }

    void invoiceMarked()
    {
        const ref issue = anyDocument("RODZAJ_DOKUMENTU = 'WZ' and ID_DOKUMENTU_HANDLOWEGO is null");
        markOnly(MarkKind::warehouseDocuments, issue);
        InvoiceClerk biller(db);
        const ref invoice = biller.open(
            {.contractor = db.value<ref>("select ID_KONTRAHENTA from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO = {}", issue),
             .mode = roll(2) ? "Netto" : "Brutto",
             .discount = roll(3) ? 0.0 : -10.0,
             .currency = roll(3) ? "" : "EUR",
             .user = user});
        db.call("QZ_DolaczWieleWZdoDokumentuHandlowego", invoice, MarkKind::warehouseDocuments, user, roll(2) == 0);
        biller.approve(invoice);
    }
};
const Subject registered{"lists", make<ListWork>};
}
}
