// A month of sales and purchases in złoty and euro that are paid, corrected, refunded, put right and deleted, of pallets that go out and come
// back, and of slips that are mended.
#include "platform/procedures/commercial/header.hpp"
#include "platform/procedures/commercial/vat.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/settlements/settlements.hpp"
#include "platform/procedures/warehouse/totals.hpp"
#include "platform/sample/invoices.hpp"
#include "platform/testing/random/work.hpp"

namespace random_work {
namespace {
using namespace sample;

class MoneyWork final : public Work {
public:
    using Work::Work;
    bool step() override
    {
        return attempt([&] { db.atomic([&] { act(); }); });
    }
private:
    template <class T> T oneOf(std::initializer_list<T> choices) { return choices.begin()[roll(choices.size())]; }
    date someDay() { return TODAY() - int(roll(30)); }
    decimal someRate() { return decimal(400 + roll(60)) / 100; }

    void act()
    {
        const std::string approved = "select ID_DOKUMENTU_HANDLOWEGO from DOKUMENT_HANDLOWY where FLAGA_STANU = EditState::atRest and"
                                     " TRYBREJESTRACJI = Registration::ordinary and ID_OST_KOREKTY = ID_DOKUMENTU_HANDLOWEGO";
        switch (roll(15)) {
        case 0:
        case 1: return correct(any(approved));
        case 2: return biller.remove(any(approved), roll(2), user);
        case 3: return giveToAnother(any(approved + " and DOK_KOREKTY is null"));
        case 4: return takeBack();
        case 5: return giveBack();
        case 6:
        case 7:
        case 8: return pay();
        case 9: return lend();
        case 10: return sellWithSlips();
        case 11: return moveIn();
        default: return sell();
        }
    }

    void sell()
    {
        biller.invoice({{oneOf({paint, transport}), decimal(1 + roll(9)), decimal(1 + roll(9000)) / 100}},
                       {.type = oneOf({type::FV, type::FV, type::FZ}),
                        .contractor = oneOf({ref(), regularCustomer}),
                        .day = someDay(),
                        .paymentForm = oneOf({"przelew", "gotówka", "karta kredytowa"}),
                        .currency = oneOf({"", "", "EUR"}),
                        .user = user});
    }

    void correct(ref invoice)
    {
        const ref correction = biller.correct(invoice, user);
        for (ref position : biller.positions(correction))
            db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set ILOSC = {}, RABAT = {} where ID_POZ_DOK_MAG = {}", int(roll(6)),
                       -int(roll(2) * roll(30)), position);
        warehouse::completePrices(db, "POZYCJA_DOKUMENTU_MAGAZYNOWEGO", sqlText("p.ID_DOK_HANDLOWEGO = {}", correction),
                                  invoices::readInvoice(db, correction).OBLICZANIE_WG_CEN);
        updateRow(db, "DOKUMENT_HANDLOWY", correction, {{"FORMA_PLATNOSCI", oneOf({"przelew", "gotówka"})}});
        biller.approve(correction);
    }

    void giveToAnother(ref invoice)
    {
        biller.change(invoice, user);
        updateRow(db, "DOKUMENT_HANDLOWY", invoice, {{"ID_PLATNIKA", oneOf({customer, regularCustomer, supplier})}});
        biller.approve(invoice);
    }

    void pay()
    {
        const auto open = db.select<ref, std::string, decimal>(
            "select ID_ROZRACHUNKU, rtrim(SYM_WAL), iif(SYM_WAL = '', POZOSTALO, POZOSTALO_WAL) from ROZRACHUNEK_OTWARTY"
            " where TYP_DOK = 'h' and POZOSTALO > 0");
        if (open.empty()) return;
        const auto& [settlement, currency, left] = open[roll(open.size())];
        const decimal amount = roll(2) ? left : money(left * decimal(1 + roll(99)) / 100), rate = someRate();
        const bool inCurrency = !currency.empty() && roll(2);
        db.execute("insert into ZAPLATA_WIELO_WAL (ID_ROZRACHUNKU, ID_UZYTKOWNIKA, FORMA_PLAT, SYM_WAL, PRZELICZNIK_WAL, KWOTA_WAL, KWOTA)"
                   " values ({}, {}, {}, {}, {}, {}, {})",
                   settlement, user, oneOf({"gotówka", "przelew", "karta kredytowa"}), inCurrency ? currency : "", inCurrency ? rate : 1,
                   inCurrency ? amount : 0, currency.empty() ? amount : money(amount * rate));
        db.call("HX_RozliczZaplatyRozrachunku", settlement, someDay(), till, user, 0, currency.empty() ? 0 : rate);
    }

    // Pallets go out for a deposit, or come back for it, whichever way it is paid.
    void lend()
    {
        const decimal pallets = decimal(1 + roll(3)) * (roll(2) ? 1 : -1);
        const ref lent = clerk.document(type::RO, {{pallet, pallets}}, {.contractor = oneOf({customer, regularCustomer}), .user = user});
        settlements::settlePackaging(db, lent, oneOf({"przelew", "gotówka", "karta kredytowa"}), 0, {till, user});
    }

    // By gross prices, with a reverse charge that was a mistake and a buyer who was another's.
    void sellWithSlips()
    {
        const ref invoice = biller.open({.contractor = customer, .mode = "Brutto", .user = user});
        for (int i = 0; i < 3; ++i) biller.add(invoice, {paint, decimal(1 + roll(9)), decimal(100 + roll(9000)) / 100});
        const auto worth = [&] {
            return invoices::vat::sumOf(invoices::vat::valueOfPositions(db, invoices::readInvoice(db, invoice))).gross;
        };
        const auto mark = [&](ref buyer, byte reversed) {
            invoices::changeHeader(db, invoice, [&] {
                updateRow(db, "DOKUMENT_HANDLOWY", invoice, {{"ID_KONTRAHENTA", buyer}, {"ID_PLATNIKA", buyer}, {"ODWROTNY", reversed}});
            });
        };
        const decimal agreed = worth();
        mark(customer, 1);
        db.execute("update ARTYKUL set ODWROTNY = 1 where ID_ARTYKULU = {}", paint);
        db.call("HX_UstawOdwrotneObciazenie", invoice, 0);
        mark(regularCustomer, 0);
        mark(customer, 0);
        db.execute("update ARTYKUL set ODWROTNY = 0 where ID_ARTYKULU = {}", paint);
        if (worth() != agreed) throw std::logic_error("A mistaken reverse charge has changed what an invoice asks for.");
        biller.approve(invoice);
    }

    // Whoever belongs to the firm owes nothing for what he takes from then on.
    void moveIn() { db.execute("update KONTRAHENT set WEWNETRZNY = 1 - WEWNETRZNY where ID_KONTRAHENTA = {}", regularCustomer); }

    void takeBack()  // of a collected payment what it holds for the last document
    {
        const ref payment = any("select ID_DOKUMENTU_FINANSOWEGO from DOKUMENT_FINANSOWY");
        db.call("HX_CofnijPlatnosc", payment, user,
                db.value<ref>("select max(ID_ROZRACHUNKU) from INTER_FIN_ROZRACH where ID_DOKUMENTU_FINANSOWEGO = {}", payment));
    }

    void giveBack()
    {
        const ref settlement = any("select ID_ROZRACHUNKU from ROZRACHUNEK_OTWARTY where TYP_DOK = 'f' or POZOSTALO < 0");
        const auto left = db.value<decimal>(
            "select abs(iif(SYM_WAL = '', POZOSTALO, POZOSTALO_WAL)) from ROZRACHUNEK where ID_ROZRACHUNKU = {}", settlement);
        db.call("HX_ZwrocNadplate", settlement, roll(2) ? left : money(left / 3), someRate(), oneOf({"gotówka", "przelew"}), someDay(),
                till, user);
    }

    InvoiceClerk biller{db};
};
const Subject registered{"money", make<MoneyWork>};
}
}
