#include "dokument/commercial.hpp"
#include "dokument/frame.hpp"
#include "dokument/payments.hpp"
#include "platform/desk/desk.hpp"
#include "platform/kadris/window.hpp"
#include "platform/sample/invoices.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include "platform/testing/shown.hpp"
#include <gmock/gmock.h>

namespace {

class CommercialDispatcher : public testing::Test {
protected:
    ~CommercialDispatcher() noexcept override {}
    void TearDown() override { EXPECT_THAT(inconsistencies(db), testing::IsEmpty()); }

    void ask(byte request, bool repricing = false)
    {
        desk.open([=, this] {
            DOKH.read(invoice);
            GLOBALREQUEST = request;
            DOKUMENT_HANDLOWY_UPD_PRE({.atPresentPrices = repricing});
            response = GLOBALRESPONSE;
        });
    }
    void set(const std::string& changes)
    {
        db.execute("update DOKUMENT_HANDLOWY set " + changes + " where ID_DOKUMENTU_HANDLOWEGO={}", invoice);
    }
    std::string rowsOf(const std::string& table, const std::string& column, ref id)
    {
        return shown(db.query("select * from " + table + " where " + column + "={}", id));
    }
    std::string header() { return rowsOf("DOKUMENT_HANDLOWY", "ID_DOKUMENTU_HANDLOWEGO", invoice); }
    std::string positions() { return rowsOf("POZYCJA_DOKUMENTU_MAGAZYNOWEGO", "ID_DOK_MAGAZYNOWEGO", issue); }

    Desk desk;
    Server& db = desk.company.db;
    const ref issue = db.value<ref>("select max(ID_DOK_MAGAZYNOWEGO) from DOKUMENT_MAGAZYNOWY"
                                    " where ROZCHOD=1 and ID_DOKUMENTU_HANDLOWEGO>0");
    ref invoice = db.value<ref>("select ID_DOKUMENTU_HANDLOWEGO from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO={}", issue);
    byte response = 0;
};

TEST_F(CommercialDispatcher, ChangeThatTheFormGivesUpLeavesNoTrace)
{
    db.execute("update CENA_ARTYKULU set CENA_NETTO=CENA_NETTO+1");
    const std::string before = header() + positions();
    ask(changeRecord, true);
    desk.answer("na aktualne z cennika?", "Tak");
    desk.key(Key::Esc);
    EXPECT_EQ(header() + positions(), before);
    EXPECT_EQ(response, cancelled);
}

TEST_F(CommercialDispatcher, AnInvoiceThatASlotKeepsFromBeingResumedCanBeResumedLater)
{
    sample::InvoiceClerk(db).change(invoice);
    UnapprovedDocument& left = DOKNIEZATWQ.emplace_back();
    left.RODZAJ = 2;
    left.ID = invoice;
    db.execute("insert into GNIAZDO (KOD, TRESC, AKTYWNE) values ('XGHOPO1', 'select 0, ''nie dziś'' as KOMUNIKAT', 1)");
    for (int attempt = 0; attempt < 2; ++attempt) {
        ask(changeRecord);
        desk.answer("nie dziś");
    }
    db.execute("delete from GNIAZDO where KOD='XGHOPO1'");
    ask(changeRecord);
    desk.key(Key::F10);
    desk.answer("Nie wybrano numeru rachunku bankowego wystawcy.", "Tak");
    EXPECT_EQ(rowsOf("BLOKADA", "ID", invoice), "");
}

TEST_F(CommercialDispatcher, PostedDocumentOffersItsRemarks)
{
    set("DOK_ZAKSIEGOWANY=1");
    ask(changeRecord);
    desk.answer("programu księgowego");
    desk.answer("Czy chcesz zmienić uwagi dokumentu?", "Nie");
    EXPECT_EQ(response, cancelled);
}

TEST_F(CommercialDispatcher, DeletesWithItsWarehouseDocuments)
{
    const ref lent = desk.company.document(sample::type::RO, {{sample::pallet, 5}});
    db.execute("update DOKUMENT_MAGAZYNOWY set ID_RO={} where ID_DOK_MAGAZYNOWEGO={}", issue, lent);
    ask(deleteRecord);
    desk.picture("deleting");
    EXPECT_EQ(desk.focus(), "Nie");
    desk.press("Tak");
    desk.answer("dokument RO?", "Tak");
    EXPECT_EQ(header() + positions() + rowsOf("DOKUMENT_MAGAZYNOWY", "ID_DOK_MAGAZYNOWEGO", lent), "");
    EXPECT_EQ(response, completed);
}

TEST_F(CommercialDispatcher, DeletesAlone)
{
    ask(deleteRecord);
    desk.press("usuń powiązane dokumenty magazynowe");
    desk.press("Tak");
    EXPECT_EQ(header(), "");
    EXPECT_NE(positions(), "");
}

TEST_F(CommercialDispatcher, TheQuestionNamesTheMoneyThatStays)
{
    invoice = sample::InvoiceClerk(db).invoice({{sample::paint, 2, 100}}, {.paymentForm = "gotówka"});
    desk.run([this] { EXPECT_EQ(moneyThatStays(invoice), "Wpłata 246,00 PLN pozostanie jako wolna płatność kontrahenta Budomex."); });
    ask(deleteRecord);
    EXPECT_EQ(desk.flaws(), "");
    desk.picture("deleting what was paid");
    desk.press("Tak");
    EXPECT_EQ(header(), "");
}

TEST_F(CommercialDispatcher, AnEarlierAdvanceInvoiceCanStillGetARemark)
{
    sample::InvoiceClerk biller(db);
    invoice = biller.advance({{sample::paint, 2, 123}}, 100);
    biller.finalInvoice(invoice);
    ask(changeRecord);
    desk.answer("Zmienić można tylko ostatnią fakturę zaliczkową!");
    desk.answer("Czy chcesz zmienić uwagi dokumentu?", "Tak");
    desk.type("Uwagi", "Wysłano 14 czerwca");
    desk.key(Key::F10);
    EXPECT_THAT(header(), testing::HasSubstr("Wysłano 14 czerwca"));
}

TEST_F(CommercialDispatcher, RefusesToDelete)
{
    const std::tuple<std::string, text, std::string> cases[] = {
        {"SEMAFOR=2", "inną stację roboczą", "SEMAFOR=null"},
        {"FISKALNY_OK=1", "FISKALNEGO", "FISKALNY_OK=0"},
        {"ID_FZAL_ORG=1, ID_FZAL_OST=99999", "faktury zaliczkowej", "ID_FZAL_ORG=0"},
    };
    for (const auto& [state, refusal, undone] : cases) {
        set(state);
        ask(deleteRecord);
        desk.answer(refusal);
        EXPECT_EQ(response, cancelled);
        set(undone);
    }
    set("ID_OST_KOREKTY=99999");
    ask(deleteRecord);
    desk.answer("Usuwanie dokumentu pierwotnego, do którego istnieją korekty,", "Tak");
    EXPECT_TRUE(desk.title().starts_with("Korekty dokumentu FV"));
    desk.key(Key::Esc);
    set("ID_OST_KOREKTY=ID_DOKUMENTU_HANDLOWEGO");
    EXPECT_NE(header(), "");
}
}
