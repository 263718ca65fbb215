// A position is the same whichever way it comes: every way onto a document, held against every rule about positions.
// A new way is a line in `ways`, a new rule one in `blocks`.
#include "platform/common/exchange/positions.hpp"
#include "platform/desk/fixture.hpp"
#include "platform/procedures/clipboard/clipboard.hpp"
#include "platform/procedures/collector/calls.hpp"
#include "platform/procedures/commercial/calls.hpp"
#include "platform/procedures/commercial/copies.hpp"
#include "platform/procedures/commercial/documents.hpp"
#include "platform/sample/invoices.hpp"
#include "platform/services/marks.hpp"
#include "platform/testing/shown.hpp"
#include <gmock/gmock.h>

using namespace sample;

namespace {

// Each way puts one `paint` onto a document of its own and approves it. What it needs beforehand is made by `prepare`.
struct Trade : AtDesk {
    Clerk clerk{db};
    InvoiceClerk biller{db};
    ref issued, sold, bought, ordered, pattern;

    Trade()
    {
        issued = clerk.issue({{paint}});
        sold = biller.invoice({{paint}}, {.day = TODAY() - 1});
        bought = clerk.receipt({{paint, 1, 60}});
        ordered = clerk.order({{paint}});
        pattern = biller.invoice({{paint}}, {.registration = 4});
    }

    // --- What a person enters on the form of a document ends in these calls.
    void typed() { clerk.issue({{paint}}); }
    void typedOnInvoice() { biller.invoice({{paint}}); }
    void typedOnReceipt() { biller.invoice({{paint}}, {.type = type::PR, .paymentForm = "gotówka"}); }

    void transmit(ref document, int32 family)
    {
        const ref buffer = db.value<ref>("call HX_DodajNaglowekBufora(1, {}, 0, {}, 1, {})", TODAY(), family, administrator);
        db.execute("insert into ZAZNACZONE (UZYCIE, ID, ID_SESJI) values ({}, {}, {})", int32(MarkKind::articles), paint, administrator);
        db.call("HX_ArtykulyNaPozycjeBufora", buffer, "s", int32(MarkKind::articles), administrator);
        db.execute("update BUFOR_POZYCJA set ILOSC = 1, DO_ROZLICZENIA = 1 where ID_BUFORA = {}", buffer);
        db.run(call(HX_BuforNaDokument{.company = company,
                                       .warehouse = mainWarehouse,
                                       .contractor = customer,
                                       .buffer = buffer,
                                       .document = document,
                                       .family = family,
                                       .day = TODAY(),
                                       .user = administrator}));
    }
    void marked()
    {
        const ref id = clerk.open(type::WZ);
        transmit(id, 1);
        clerk.approve(id);
    }
    void markedOnInvoice()
    {
        const ref id = biller.open();
        transmit(id, 4);
        biller.approve(id);
    }

    void paste(text kind, ref document)
    {
        db.call("WU_SCHOWEK_DodajZaznaczonePozycje", "DM", issued, administrator, 0, 0);
        db.execute("insert into ZAZNACZONE (UZYCIE, ID, ID_SESJI) select {}, ID_POZYCJI_SCHOWKA, {} from TORVAN_SCHOWEK_POZYCJI_DOKUMENTU",
                   clipboard::rowMarks, administrator);
        db.call("WU_SCHOWEK_PrzeniesPozycjeNaDokument", kind, document, administrator, 0, 0, 0, 0);
    }
    void pasted()
    {
        const ref id = clerk.open(type::WZ);
        paste("DM", id);
        clerk.approve(id);
    }
    void pastedOnInvoice()
    {
        const ref id = biller.open();
        paste("DH", id);
        biller.approve(id);
    }

    std::vector<ForeignPosition> file()
    {
        return {{.INDEKS_KATALOGOWY = db.value<std::string>("select INDEKS_KATALOGOWY from ARTYKUL where ID_ARTYKULU = {}", paint),
                 .ILOSC = 1}};
    }
    // The window tells a refusal; here it stops the way like all others.
    void atProgram(const std::function<void()>& work)
    {
        std::string why;
        desk.run([&] {
            try {
                work();
            } catch (const Refusal& refusal) {
                why = refusal.what();
            }
        });
        if (!why.empty()) throw Refusal(why);
    }
    void imported()
    {
        const ref id = clerk.open(type::WZ);
        atProgram([&] { addPositions(id, file()); });
        clerk.approve(id);
    }
    void importedOnInvoice()
    {
        const ref id = biller.open();
        atProgram([&] { addInvoicePositions(id, file()); });
        biller.approve(id);
    }

    void moved()
    {
        db.execute("insert into ZAZNACZONE (UZYCIE, ID, ID_SESJI) values (1, {}, {})", bought, administrator);
        const ref id =
            db.value<ref>("call HX_RealizujPZnaMM(1, {}, {}, {}, 1, {}, {})", mainWarehouse, type::WZ, TODAY(), administrator, customer);
        clerk.approve(id);
    }

    // --- Copies
    void duplicated() { db.call("HX_PowielDokMagazynowy", company, issued, TODAY(), administrator); }
    void duplicatedInvoice()
    {
        biller.approve(db.value<ref>("call HX_PowielDokHandl({},{},{},{})", mainWarehouse, administrator, sold, TODAY()));
    }
    void serial()
    {
        if (db.value<ref>(call(WU_GenerujDokSeryjne{.user = administrator, .pattern = pattern, .day = TODAY()}))) return;
        throw Refusal(db.value<std::string>("select OPIS from LOG_WYKONANIA order by ID_LOGU desc limit 1"));
    }
    // The user has chosen the positions before anything changed.
    void realized()
    {
        db.call("WU_ZablokujZamowienieDoRealizacji", ordered, administrator);
        db.execute("update POZYCJA_ZAMOWIENIA set DO_REALIZACJI = ZAMOWIONO where ID_ZAMOWIENIA = {}", ordered);
        db.execute("insert into ZAZNACZONE (UZYCIE, ID, ID_SESJI) select 201, ID_POZYCJI_ZAMOWIENIA, {} from POZYCJA_ZAMOWIENIA"
                   " where ID_ZAMOWIENIA = {}",
                   administrator, ordered);
        const ref id = clerk.open(type::WZ);
        Value message;
        db.run(sqlText("call WU_DodajPozycjeZamowieniaNaDok({}, {}, {}, 1, 1, {}, &message[OUT])", ordered, id, TODAY(), administrator),
               [&](text) { return &message; });
        if (!textOf(message).empty()) throw Refusal(textOf(message));
        clerk.approve(id);
    }

    // What the way was told, if it was stopped.
    std::string refusalOf(void (Trade::*way)())
    {
        try {
            (this->*way)();
        } catch (const std::runtime_error& why) {
            return why.what();
        }
        return "";
    }
};

constexpr struct {
    text name;
    void (Trade::*take)();
} ways[] = {
    {"typed", &Trade::typed},
    {"typed on an invoice", &Trade::typedOnInvoice},
    {"typed on a receipt", &Trade::typedOnReceipt},
    {"marked", &Trade::marked},
    {"marked on an invoice", &Trade::markedOnInvoice},
    {"pasted", &Trade::pasted},
    {"pasted on an invoice", &Trade::pastedOnInvoice},
    {"from a file", &Trade::imported},
    {"from a file on an invoice", &Trade::importedOnInvoice},
    {"moved from a receipt", &Trade::moved},
    {"duplicated", &Trade::duplicated},
    {"duplicated invoice", &Trade::duplicatedInvoice},
    {"serial invoice", &Trade::serial},
    {"from an order", &Trade::realized},
};

constexpr struct {
    text setting, value;  // of the company
    text change;          // of the article 4 or the customer 2
    text refusal;
    text passes = {};  // the way that names its delivery, or is paid on the spot
} blocks[] = {
    {"", "", "update ARTYKUL set ZABLOKOWANY=1 where ID_ARTYKULU=4", "Obrót artykułem został zablokowany!"},
    {"", "", "update ARTYKUL set MARZOWY=1 where ID_ARTYKULU=4", "innej procedurze VAT"},
    {"", "", "update KONTRAHENT set ZABLOKOWANY=1 where ID_KONTRAHENTA=2", "Obrót magazynowy z kontrahentem został zablokowany!"},
    {"", "", "update STAWKA_VAT set AKTYWNY=0 where KOD_VAT='23'", "Stawka VAT pozycji została wycofana!"},
    {"CenaZakSprz", "Blokuj", "update ARTYKUL set CENA_ZAKUPU_NETTO=100.01 where ID_ARTYKULU=4", "niższa niż cena zakupu"},
    {"DataZakSprzDostawa", "Blokuj", "update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set DATA=DATA+99 where ID_ARTYKULU=4",
     "nie ma wystarczającej ilości towaru"},
    {"", "", "update ARTYKUL set WYMUSZAJ_DOSTAWY=1 where ID_ARTYKULU=4", "trzeba wybrać dostawę", "moved from a receipt"},
    {"WliczajWZDoLimitu", "Tak", "update KONTRAHENT set BLOKOWANIE=1 where ID_KONTRAHENTA=2", "Przekroczono limit kupiecki!",
     "typed on a receipt"},
    {"", "",
     "insert into KLASYFIKATOR_POLE (KOD_KLAS_GRUPY, NUMER_POLA, NAZWA_POLA, CZY_AKTYWNE, WYMAGANE)"
     " values ('Pozycja_dokumentu_magazynowego', 1, 'Klasa', 1, 1)",
     "\"Klasa\" musi być wypełnione"},
};

}

// What a position takes from its article and the customer.
constexpr struct {
    text change, columns, expected;
} presets[] = {
    {"update ARTYKUL set AKCYZA=1 where ID_ARTYKULU=4", "AKCYZA", "0"},  // only of a customer who is exempt
    {"update ARTYKUL set PODLEGA_RABATOWANIU=0 where ID_ARTYKULU=4; update KONTRAHENT set ID_GRUPY=2 where ID_KONTRAHENTA=2",
     "RABAT+RABAT2", "0"},
};

TEST(WaysIn, NoneIsStoppedWithoutAReason)
{
    Trade trade;
    for (const auto& [name, take] : ways) EXPECT_EQ(trade.refusalOf(take), "") << name;
}

TEST(WaysIn, EachBlockHoldsOnEveryWay)
{
    for (const auto& [setting, value, change, refusal, passes] : blocks) {
        Trade trade;
        if (!setting.empty()) trade.set("s", setting, value);
        trade.db.execute(std::string(change));
        for (const auto& [name, take] : ways)
            EXPECT_THAT(trade.refusalOf(take), testing::HasSubstr(std::string(name == passes ? text() : refusal))) << name;
    }
}

TEST(WaysIn, EachTakesTheSameFromArticleAndCustomer)
{
    for (const auto& [change, columns, expected] : presets) {
        Trade trade;
        for (const std::string& statement : split(change, ';')) trade.db.execute(statement);
        for (const auto& [name, take] : ways) {
            EXPECT_EQ(trade.refusalOf(take), "") << name;
            EXPECT_EQ(shown(trade.db.query("select " + std::string(columns)
                                           + " from POZYCJA_DOKUMENTU_MAGAZYNOWEGO order by ID_POZ_DOK_MAG desc limit 1")),
                      expected)
                << name;
        }
    }
}
