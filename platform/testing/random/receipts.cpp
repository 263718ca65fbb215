// The retail desk, as far as the server sees it: receipts are suspended and resumed, paid in several forms, or become something else.
#include "platform/procedures/commercial/calls.hpp"
#include "platform/procedures/commercial/invoices.hpp"
#include "platform/procedures/common/holders.hpp"
#include "platform/sample/invoices.hpp"
#include "platform/testing/random/work.hpp"

namespace random_work {
namespace {
using namespace sample;
using invoices::Invoice;

class ReceiptWork final : public Work {
public:
    ReceiptWork(Server& server, ref user, std::mt19937& dice) : Work(server, user, dice)
    {
        db.execute("insert or replace into PARAMETR_KONFIGURACJI (ZAKRES, ID_FIRMY, ID_UZYTKOWNIKA, KLUCZ, WARTOSC)"
                   " values ('s', {}, 0, 'KPDoDetalu', 'Zbiorcze')",
                   company);
        db.execute("update KONTRAHENT set ZBIORCZE_PLATNOSCI = 1 where ID_KONTRAHENTA = {}", retail);  // the others' stay single
    }
    bool step() override
    {
        const std::string open =
            sqlText("select ID_DOKUMENTU_HANDLOWEGO from DOKUMENT_HANDLOWY h where SEMAFOR = {} and FLAGA_STANU = EditState::added"
                    " and ID_TYPU = {} and ",
                    user, type::PR);
        const std::string held = heldAnywhere("DOKUMENT_HANDLOWY", "h.ID_DOKUMENTU_HANDLOWEGO");
        const ref id = any(open + held);
        if (!id) return attempt([&] { take(roll(2) ? any(open + "not " + held) : ref()); });
        if (roll(15) > 0) return attempt([&] { db.atomic([&] { goOn(invoices::readInvoice(db, id)); }); });
        biller.cancel(id);
        return true;
    }
private:
    template <class T> T oneOf(std::initializer_list<T> choices) { return choices.begin()[roll(choices.size())]; }

    void take(ref suspended)
    {
        if (suspended) db.call("HX_WznowDokumentHandlowy", suspended, user);
        else db.atomic([&] { scan(biller.open({.type = type::PR, .contractor = retail, .paymentForm = "gotówka", .user = user})); });
    }

    void scan(ref receipt) { biller.add(receipt, {oneOf({cement, screws, cable, transport, pallet}), decimal(1 + roll(3))}); }

    void goOn(const Invoice& h)
    {
        switch (roll(11)) {
        case 0:
        case 1: return scan(h.id());
        case 2:
            return void(db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set ILOSC = {} where ID_POZ_DOK_MAG = {}", int(roll(4)),
                                   any("select ID_POZ_DOK_MAG from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p join DOKUMENT_MAGAZYNOWY d"
                                       " using (ID_DOK_MAGAZYNOWEGO) where ID_DOK_HANDLOWEGO = {} and d.FLAGA_STANU = EditState::added",
                                       h.id())));
        case 3:
            return void(
                db.run(call(HX_GrupowaZmianaCeny{.positions = 24, .invoice = h.id(), .operation = "rabat", .value = decimal(roll(20))})));
        case 4: return void(db.call("HX_ZawiesDokumentHandlowy", h.id(), oneOf({retail, customer}), h.OBLICZANIE_WG_CEN, user));
        case 5:
        case 6: return enterPayment(h.id());
        case 7:
            return void(db.run(call(HX_ZatwierdzDetalTylkoWZ{.invoice = h.id(),
                                                             .issueDay = TODAY(),
                                                             .saleDay = TODAY(),
                                                             .contractor = h.ID_KONTRAHENTA,
                                                             .mode = h.OBLICZANIE_WG_CEN,
                                                             .user = user})));
        default: approve(h);
        }
    }

    // They stay when the receipt is changed afterwards, so they need not add up to it.
    void enterPayment(ref receipt)
    {
        const decimal amount = decimal(1 + roll(3000)) / 100, rate = 4.2956;
        const bool inEuro = roll(3) == 0;
        db.execute("insert into ZAPLATA_WIELO_WAL (ID_DOKUMENTU_HANDLOWEGO, FORMA_PLAT, SYM_WAL, KWOTA_WAL, PRZELICZNIK_WAL, KWOTA)"
                   " values ({}, {}, {}, {}, {}, {})",
                   receipt, inEuro ? "gotówka" : oneOf({"gotówka", "karta kredytowa", "przelew"}), inEuro ? "EUR" : "", inEuro ? amount : 0,
                   inEuro ? rate : 1, inEuro ? ROUND(amount * rate, 0.01) : amount);
    }

    void approve(const Invoice& h)
    {
        const bool asInvoice = roll(5) == 0;
        const std::string signature = asInvoice ? "FV" : "PR";
        db.run(call(QZ_ZatwierdzDokumentHandlowy{.invoice = h.id(),
                                                 .type = asInvoice ? type::FV : type::PR,
                                                 .format = signature + " ####/RR",
                                                 .numberingMode = numbering::automatic,
                                                 .restart = numbering::yearly,
                                                 .paymentForm = h.FORMA_PLATNOSCI,
                                                 .issueDay = TODAY(),
                                                 .saleDay = TODAY(),
                                                 .contractor = asInvoice ? customer : h.ID_KONTRAHENTA,
                                                 .rate = 1,
                                                 .mode = h.OBLICZANIE_WG_CEN,
                                                 .user = user}));
        if (roll(4) == 0) db.call("HX_ZmienFormePlatnosci", company, h.id(), oneOf({"gotówka", "przelew"}));  // the card was refused
        db.run(call(HX_GenerujRozliczenieDokumentuHandlowego{.invoice = h.id(), .till = till, .user = user}));
    }

    InvoiceClerk biller{db};
};
const Subject registered{"receipts", make<ReceiptWork>};
}
}
