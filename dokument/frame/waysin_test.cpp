// A position is the same whichever way it comes: every way onto a document, held against every rule about positions.
// A new way is a line in `ways`, a new rule one in `blocks`.
#include "dokument/retail.hpp"
#include "platform/common/exchange/positions.hpp"
#include "platform/desk/fixture.hpp"
#include "platform/procedures/clipboard/clipboard.hpp"
#include "platform/procedures/collector/calls.hpp"
#include "platform/procedures/commercial/calls.hpp"
#include "platform/procedures/commercial/copies.hpp"
#include "platform/procedures/commercial/documents.hpp"
#include "platform/procedures/packaging/calls.hpp"
#include "platform/procedures/warehouse/calls.hpp"
#include "platform/sample/invoices.hpp"
#include "platform/services/marks.hpp"
#include "platform/testing/shown.hpp"
#include <algorithm>
#include <gmock/gmock.h>

using namespace sample;

namespace {

// Each way puts one `paint` onto a document of its own and approves it. What it needs beforehand is made by `prepare`.
struct Trade : AtDesk {
    Clerk clerk{db};
    InvoiceClerk biller{db};
    ref issued, issuedBefore, sold, bought, ordered, pattern, advance, arriving;
    ref kind = type::WZ;  // of the warehouse documents that are filled
    Terms terms;          // of the invoices
    bool reversed = false;

    explicit Trade(text before = {})
    {
        for (const std::string& statement : split(before, ';'))
            if (!statement.empty()) db.execute(statement);
        issued = clerk.issue({{paint}});
        sold = biller.invoice({{paint}}, {.day = TODAY() - 1});
        bought = clerk.receipt({{paint, 1, 60}});
        ordered = clerk.order({{paint}});
        pattern = biller.invoice({{paint}}, {.registration = 4});
        issuedBefore = clerk.issue({{paint}});
        advance = biller.advance({{paint}}, 50);
        arriving = db.value<ref>("select ID_MM from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO = {}",
                                 clerk.transfer({{paint}}, {.deferred = true}));
    }

    ref openInvoice()
    {
        const ref id = biller.open(terms);
        if (reversed) db.execute("update DOKUMENT_HANDLOWY set ODWROTNY = 1 where ID_DOKUMENTU_HANDLOWEGO = {}", id);
        return id;
    }

    // --- What a person enters on the form of a document ends in these calls.
    void typed() { clerk.issue({{paint}}); }
    void typedOnInvoice() { biller.invoice({{paint}}); }
    void typedOnReceipt() { biller.invoice({{paint}}, {.type = type::PR, .paymentForm = "gotówka"}); }
    void givenToAnother()
    {
        const ref id = clerk.open(type::WZ, {.contractor = regularCustomer});
        clerk.add(id, {paint});
        db.run(call(HX_ZmienNaglowekDokMag{.ID_DOK_MAGAZYNOWEGO = id, .ID_KONTRAHENTA = customer, .DATA = TODAY()}));
        clerk.approve(id);
    }
    void givenToAnotherOnInvoice()
    {
        const ref id = biller.open({.contractor = regularCustomer});
        biller.add(id, {paint});
        auto typed = db.records<HX_ZmienNaglowekDokHandl>("select * from DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO = {}", id).at(0);
        typed.ID_KONTRAHENTA = typed.ID_PLATNIKA = customer;
        db.run(call(typed));
        biller.approve(id);
    }

    // To a customer who pays later. Whatever box stops it is the refusal.
    void soldAtTheDesk()
    {
        std::string told;
        const auto step = [&](const std::function<void()>& taken) {
            if (told.empty()) taken();
            if (told.empty()) told = desk.question();
        };
        const auto then = [&](int key) { step([&] { desk.key(key); }); };
        desk.open(SPRZEDAZDETALICZNA);
        then(Key::F7);
        const bool offered = contains(desk.rows(), "Budomex");
        if (offered) desk.choose("Budomex");
        then(offered ? Key::Enter : Key::Esc);
        step([&] { desk.scan(db.value<std::string>("select KOD_KRESKOWY from KOD_KRESKOWY where ID_ARTYKULU = {}", paint)); });
        for (int key : {Key::F10, Key::Enter, Key::F10, Key::Esc}) then(key);
        while (desk.windows() > 0)
            if (const std::string asked = desk.question(); asked.empty()) desk.key(Key::Esc);
            else desk.answer("", contains(asked, "Czy zapisać") ? "Nie" : "");
        if (!told.empty()) throw Refusal(told);
    }

    void settle(ref buffer, ref document, int32 family)
    {
        db.run(call(HX_BuforNaDokument{.company = company,
                                       .warehouse = mainWarehouse,
                                       .contractor = customer,
                                       .buffer = buffer,
                                       .document = document,
                                       .family = family,
                                       .day = TODAY(),
                                       .user = administrator}));
    }
    void transmit(ref document, int32 family)
    {
        const ref buffer = db.value<ref>("call HX_DodajNaglowekBufora(1, {}, 0, {}, 1, {})", TODAY(), family, administrator);
        db.execute("insert into ZAZNACZONE (UZYCIE, ID, ID_SESJI) values ({}, {}, {})", int32(MarkKind::articles), paint, administrator);
        db.call("HX_ArtykulyNaPozycjeBufora", buffer, "s", int32(MarkKind::articles), administrator);
        db.execute("update BUFOR_POZYCJA set ILOSC = 1, DO_ROZLICZENIA = 1 where ID_BUFORA = {}", buffer);
        settle(buffer, document, family);
    }
    void marked()
    {
        const ref id = clerk.open(kind);
        transmit(id, 1);
        clerk.approve(id);
    }
    void markedOnInvoice()
    {
        const ref id = openInvoice();
        transmit(id, 4);
        biller.approve(id);
    }

    void inCarton()
    {
        const auto index = db.value<std::string>("select INDEKS_KATALOGOWY from ARTYKUL where ID_ARTYKULU = {}", paint);
        const ref carton =
            db.value<ref>("call WU_Karton_ZapiszTowar({}, {}, {}, 'K-1', {}, 1, 1)", company, mainWarehouse, administrator, index);
        const ref id = clerk.open(kind);
        settle(db.value<ref>("call WU_Karton_ZaladujBufor({}, {}, {}, {}, 0, 1)", carton, company, administrator, TODAY()), id, 1);
        clerk.approve(id);
    }
    // The paint goes with each bag of cement.
    void soldTogether()
    {
        db.execute("insert into ARTYKUL_WIAZANY (ID_ARTYKULU, ID_ARTYKULU_WIAZ, ILOSC, ILOSC_WIAZ, RODZAJ) values ({}, {}, 1, 1, 'T')",
                   cement, paint);
        db.execute("insert into ZAZNACZONE (UZYCIE, ID, ID_SESJI) values ({}, {}, {})", int32(MarkKind::linkedArticles), paint,
                   administrator);
        const ref id = clerk.open(type::WZ);
        clerk.add(id, {cement});
        db.run(call(HX_ArtykulyWiazaneNaDokument{.company = company,
                                                 .warehouse = mainWarehouse,
                                                 .family = 1,
                                                 .document = id,
                                                 .contractor = customer,
                                                 .day = TODAY(),
                                                 .user = administrator}));
        clerk.approve(id);
    }

    void paste(text onto, ref document)
    {
        db.call("WU_SCHOWEK_DodajZaznaczonePozycje", "DM", issued, administrator, 0, 0);
        db.execute("insert into ZAZNACZONE (UZYCIE, ID, ID_SESJI) select {}, ID_POZYCJI_SCHOWKA, {} from TORVAN_SCHOWEK_POZYCJI_DOKUMENTU",
                   MarkKind::clipboardRows, administrator);
        db.call("WU_SCHOWEK_PrzeniesPozycjeNaDokument", onto, document, administrator, 0, 0, 0, 0);
    }
    void pasted()
    {
        const ref id = clerk.open(kind);
        paste("DM", id);
        clerk.approve(id);
    }
    void pastedOnInvoice()
    {
        const ref id = openInvoice();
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
        const ref id = clerk.open(kind);
        atProgram([&] { addPositions(id, file()); });
        clerk.approve(id);
    }
    void importedOnInvoice()
    {
        const ref id = openInvoice();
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
        const ref id = clerk.open(kind);
        Value message;
        db.run(sqlText("call WU_DodajPozycjeZamowieniaNaDok({}, {}, {}, 1, 1, {}, &message[OUT])", ordered, id, TODAY(), administrator),
               [&](text) { return &message; });
        if (!textOf(message).empty()) throw Refusal(textOf(message));
        clerk.approve(id);
    }

    // --- What only ends something that was begun
    void finallyInvoiced() { biller.finalInvoice(advance); }
    void invoicedLater() { biller.invoiceOf({issued}); }
    void changedLater()
    {
        clerk.change(bought);
        clerk.approve(bought);
        clerk.change(issuedBefore);
        clerk.approve(issuedBefore);
    }
    void corrected()
    {
        const ref id = biller.correct(sold);
        db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set ILOSC = 0 where ID_DOK_HANDLOWEGO = {}", id);
        biller.approve(id);
    }
    void arrived()
    {
        clerk.change(arriving);
        clerk.approve(arriving);
    }
    void zeroed() { db.call("QZ_ZerujStan", 1); }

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

// Who completes the position: a form that shows it first, the entrance, or the original.
enum class By { form, entrance, entranceOfInvoice, original };

constexpr struct {
    text name;
    void (Trade::*take)();
    By completed;
} ways[] = {
    {"typed", &Trade::typed, By::form},
    {"typed on an invoice", &Trade::typedOnInvoice, By::form},
    {"typed on a receipt", &Trade::typedOnReceipt, By::form},
    {"another contractor afterwards", &Trade::givenToAnother, By::form},
    {"another contractor of an invoice", &Trade::givenToAnotherOnInvoice, By::form},
    {"sold at the desk", &Trade::soldAtTheDesk, By::form},
    {"marked", &Trade::marked, By::entrance},
    {"marked on an invoice", &Trade::markedOnInvoice, By::entranceOfInvoice},
    {"in a carton", &Trade::inCarton, By::entrance},
    {"sold together", &Trade::soldTogether, By::original},
    {"pasted", &Trade::pasted, By::original},
    {"pasted on an invoice", &Trade::pastedOnInvoice, By::original},
    {"from a file", &Trade::imported, By::entrance},
    {"from a file on an invoice", &Trade::importedOnInvoice, By::entranceOfInvoice},
    {"moved from a receipt", &Trade::moved, By::original},
    {"duplicated", &Trade::duplicated, By::original},
    {"duplicated invoice", &Trade::duplicatedInvoice, By::original},
    {"serial invoice", &Trade::serial, By::original},
    {"from an order", &Trade::realized, By::original},
};

// No block holds up what ends something that was begun before it. The last one empties the warehouse.
constexpr struct {
    text name;
    void (Trade::*take)();
} ends[] = {
    {"final invoice of an advance", &Trade::finallyInvoiced},
    {"invoice for an issue", &Trade::invoicedLater},
    {"change", &Trade::changedLater},
    {"correction", &Trade::corrected},
    {"receipt of a transfer", &Trade::arrived},
    {"all stock brought to zero", &Trade::zeroed},
};

constexpr struct {
    text setting, value;  // of the company
    text change;          // of the article 4 or the customer 2
    text refusal;
    text passes = {};  // the ways that name their delivery, or are paid on the spot
} blocks[] = {
    {"", "", "update ARTYKUL set ZABLOKOWANY=1 where ID_ARTYKULU=4", "Obrót artykułem został zablokowany!"},
    {"", "", "update ARTYKUL set MARZOWY=1 where ID_ARTYKULU=4", "innej procedurze VAT"},
    {"", "", "update ARTYKUL set FLAGA_STANU=1 where ID_ARTYKULU=4", "nie został jeszcze zapisany"},
    {"", "", "update KONTRAHENT set ZABLOKOWANY=1 where ID_KONTRAHENTA=2", "Obrót magazynowy z kontrahentem został zablokowany!",
     "sold at the desk"},  // which does not offer him
    {"", "", "update STAWKA_VAT set AKTYWNY=0 where KOD_VAT='23'", "Stawka VAT pozycji została wycofana!"},
    {"CenaZakSprz", "Blokuj", "update ARTYKUL set CENA_ZAKUPU_NETTO=100.01 where ID_ARTYKULU=4", "niższa niż cena zakupu"},
    {"", "", "update CENA_ARTYKULU set CENA_NETTO=0, CENA_BRUTTO=0 where ID_ARTYKULU=4", "nie ma ceny|mniejsza niż cena zakupu",
     "pasted|pasted on an invoice|duplicated|duplicated invoice|serial invoice|from an order"},  // these bring their own
    {"DataZakSprzDostawa", "Blokuj", "update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set DATA=DATA+99 where ID_ARTYKULU=4",
     "nie ma wystarczającej ilości towaru|z dostawy o dacie późniejszej"},
    {"", "", "update ARTYKUL set WYMUSZAJ_DOSTAWY=1 where ID_ARTYKULU=4", "trzeba wybrać dostawę",
     "moved from a receipt|from an order|sold at the desk"},
    {"WliczajWZDoLimitu", "Tak", "update KONTRAHENT set BLOKOWANIE=1 where ID_KONTRAHENTA=2", "Przekroczono limit kupiecki!",
     "typed on a receipt"},
    {"", "",
     "insert into KLASYFIKATOR_POLE (KOD_KLAS_GRUPY, NUMER_POLA, NAZWA_POLA, CZY_AKTYWNE, WYMAGANE)"
     " values ('Pozycja_dokumentu_magazynowego', 1, 'Klasa', 1, 1)",
     "\"Klasa\" musi być wypełnione"},
};

// What a position takes from its article and the customer, on every way.
constexpr struct {
    text change, columns, expected;
} presets[] = {
    {"update ARTYKUL set AKCYZA=1 where ID_ARTYKULU=4", "AKCYZA", "0"},  // only of a customer who is exempt
    {"update ARTYKUL set AKCYZA=1 where ID_ARTYKULU=4;update KONTRAHENT set AKCYZA_ZWOLNIONY=1 where ID_KONTRAHENTA=2", "AKCYZA", "1"},
    {"update ARTYKUL set PODLEGA_RABATOWANIU=0 where ID_ARTYKULU=4;update KONTRAHENT set ID_GRUPY=2 where ID_KONTRAHENTA=2", "RABAT+RABAT2",
     "0"},
};

// And what the entrance completes besides where no form has shown it, on the documents that it concerns.
const struct {
    text change;
    std::function<void(Trade&)> onto;
    std::vector<By> ways;
    text columns, expected;
} completions[] = {
    {"update ARTYKUL set AKCYZA=1, KOD_CN='27101943' where ID_ARTYKULU=4;"
     "insert into OPIS_DOK_POZ_FIN (RODZAJ, ID_TYPU, OPIS, DOMYSLNY) values (14, 0, 'Zwolnione z akcyzy', 1)",
     {},
     {By::entrance, By::entranceOfInvoice},
     "I_KOD_CN, OPIS",
     "27101943|Zwolnione z akcyzy"},
    {"", [](Trade& t) { t.kind = type::PZ; }, {By::entrance}, "CN_SPRZ_PZ, CB_SPRZ_PZ", "100|123"},
    {"", [](Trade& t) { t.terms = {.type = type::FW, .currency = "EUR"}; }, {By::entranceOfInvoice}, "KOD_VAT, CENA_NETTO_WAL", "0|23.26"},
    {"update ARTYKUL set ODWROTNY=1 where ID_ARTYKULU=4;update KONTRAHENT set VAT_CZYNNY=1 where ID_KONTRAHENTA=2",
     [](Trade& t) { t.reversed = true; },
     {By::entranceOfInvoice},
     "KOD_VAT, CENA_BRUTTO",
     "--|100"},
};

std::string lastPosition(Trade& trade, text columns)
{
    return shown(trade.db.query("select " + std::string(columns)
                                + " from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_ARTYKULU = 4 order by ID_POZ_DOK_MAG desc limit 1"));
}
}

TEST(WaysIn, NoneIsStoppedWithoutAReason)
{
    Trade trade;
    for (const auto& way : ways) EXPECT_EQ(trade.refusalOf(way.take), "") << way.name;
}

TEST(WaysIn, EachBlockHoldsOnEveryWay)
{
    for (const auto& [setting, value, change, refusal, passes] : blocks) {
        Trade trade;
        if (!setting.empty()) trade.set("s", setting, value);
        trade.db.execute(std::string(change));
        const std::vector<std::string> passing = split(passes, '|');
        for (const auto& way : ways)
            if (std::ranges::find(passing, way.name) != passing.end()) EXPECT_EQ(trade.refusalOf(way.take), "") << way.name;
            else EXPECT_THAT(trade.refusalOf(way.take), testing::ContainsRegex(std::string(refusal))) << way.name;
    }
}

TEST(WaysIn, WhatWasBegunIsFinishedInSpiteOfEachBlock)
{
    for (const auto& [setting, value, change, refusal, passes] : blocks) {
        if (setting == "DataZakSprzDostawa") continue;  // these goods have not come yet
        Trade trade;
        if (!setting.empty()) trade.set("s", setting, value);
        trade.db.execute(std::string(change));
        for (const auto& [name, take] : ends) EXPECT_EQ(trade.refusalOf(take), "") << name << ": " << refusal;
    }
}

TEST(WaysIn, EachTakesTheSameFromArticleAndCustomer)
{
    for (const auto& [change, columns, expected] : presets) {
        Trade trade(change);
        for (const auto& way : ways) {
            EXPECT_EQ(trade.refusalOf(way.take), "") << way.name;
            EXPECT_EQ(lastPosition(trade, columns), expected) << way.name << ": " << change;
        }
    }
}

TEST(WaysIn, TheEntranceCompletesWhatNoFormHasShown)
{
    for (const auto& [change, onto, concerned, columns, expected] : completions) {
        Trade trade(change);
        if (onto) onto(trade);
        for (const auto& way : ways) {
            if (std::ranges::find(concerned, way.completed) == concerned.end()) continue;
            EXPECT_EQ(trade.refusalOf(way.take), "") << way.name;
            EXPECT_EQ(lastPosition(trade, columns), expected) << way.name;
        }
    }
}

TEST(WaysIn, AnOrderFromBeforeARateWasWithdrawnIsSoldAtThePresentOne)
{
    Trade trade;
    trade.db.execute("update POZYCJA_ZAMOWIENIA set KOD_VAT = '22', CENA_BRUTTO = 122 where ID_ZAMOWIENIA = {}", trade.ordered);
    trade.db.execute("update STAWKA_VAT set AKTYWNY = 0 where KOD_VAT = '22'");
    EXPECT_EQ(trade.refusalOf(&Trade::realized), "");
    EXPECT_EQ(lastPosition(trade, "KOD_VAT, CENA_NETTO, CENA_BRUTTO"), "23|100|123");
}

TEST(WaysIn, GoodsTaxedByMarginAreMovedAndUsedUp)
{
    Trade trade;
    trade.db.execute("update ARTYKUL set MARZOWY = 1 where ID_ARTYKULU = {}", paint);
    trade.db.execute("update DOKUMENT_MAGAZYNOWY set MARZOWY = 1 where ID_DOK_MAGAZYNOWEGO = {}", trade.bought);
    trade.clerk.document(type::RW, {{paint}});
    trade.db.execute("insert into ZAZNACZONE (UZYCIE, ID, ID_SESJI) values (1, {}, {})", trade.bought, administrator);
    const ref transfer =
        trade.db.value<ref>("call HX_RealizujPZnaMM(1, {}, {}, {}, 1, {}, 0)", mainWarehouse, type::MW, TODAY(), administrator);
    EXPECT_EQ(trade.clerk.positions(transfer).size(), 1U);
}

TEST(WaysIn, AnOldIssueIsChangedAlthoughItsInstanceWentOutTwice)
{
    Trade trade;
    for (ref document : {trade.issued, trade.issuedBefore})
        trade.db.execute("insert into KOD_EGZEMPLARZA (ID_POZYCJI_DOK_MAG, KOD_EGZEMPLARZA) values ({}, 'SN-1')",
                         trade.clerk.positions(document).at(0));
    EXPECT_EQ(trade.refusalOf(&Trade::changedLater), "");
}
