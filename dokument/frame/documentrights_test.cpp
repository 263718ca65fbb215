#include "dokument/frame.hpp"
#include "platform/desk/desk.hpp"
#include "platform/services/documentrights.hpp"
#include "platform/services/marks.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include "platform/tables/dokument_magazynowy.hpp"
#include "platform/tables/pozycja_dokumentu_magazynowego_v.hpp"
#include <gtest/gtest.h>

namespace {

// The guest works on the administrator's issue, with just the rights given; "!" limits one to own documents.
class DocumentRights : public testing::Test {
protected:
    ~DocumentRights() noexcept override {}
    void grant(text codes)
    {
        db.execute("delete from UPRAWNIENIE where ID_UZYTKOWNIKA={}", sample::guest);
        for (std::string code : split(codes, ' ')) {
            const bool ownOnly = code.ends_with('!'), elsewhere = code.ends_with("@2");
            code = code.substr(0, code.find_first_of("!@"));
            db.execute("insert into UPRAWNIENIE(ID_UZYTKOWNIKA, KOD, TYLKO_WLASNE, ID_MIEJSCA) values ({},{},{},{})", sample::guest, code,
                       ownOnly, elsewhere ? ref(sample::secondWarehouse) : ref());
        }
        desk.loginAs(sample::guest);
    }
    // An empty `told` expects no box.
    template <class Check> int ask(Check check, text told)
    {
        int answer = -1;
        desk.open([&] {
            DOKMAG.read(issue);
            answer = int(check());
        });
        if (!told.empty()) desk.answer(told);
        EXPECT_EQ(desk.question(), "");
        return answer;
    }
    void invoice(text columns)
    {
        db.execute("insert into DOKUMENT_HANDLOWY(ID_FIRMY, ID_MAGAZYNU, TYP_DOKUMENTU, ID_UZYTKOWNIKA) values (1, 1, 's', {})",
                   sample::administrator);
        invoiceId = db.lastId();
        db.execute("update DOKUMENT_HANDLOWY set " + std::string(columns) + " where ID_DOKUMENTU_HANDLOWEGO={}", invoiceId);
        db.execute("update DOKUMENT_MAGAZYNOWY set ID_DOKUMENTU_HANDLOWEGO={} where ID_DOK_MAGAZYNOWEGO={}", invoiceId, issue);
    }

    Desk desk;
    Server& db = desk.company.db;
    ref issue = desk.company.issue({{sample::cement, 2}});
    ref invoiceId;
};

TEST_F(DocumentRights, LockedAndPostedDocumentNeedsEveryRight)
{
    db.execute("update DOKUMENT_MAGAZYNOWY set DOK_ZABLOKOWANY=1, DOK_ZAKSIEGOWANY=1 where ID_DOK_MAGAZYNOWEGO={}", issue);
    struct {
        text rights, change, deletion;
    } cases[] = {
        {"DokMag", "Brak uprawnień na edycję", "Brak uprawnień na usuwanie"},
        {"EDokMag! UDokMag!", "edycję jedynie własnych", "kasowanie jedynie własnych"},
        {"EDokMag UDokMag", "edycję zablokowanych", "usuwanie zablokowanych"},
        {"EDokMag UDokMag EDokMagBlok UDokMagBlok", "edycję zaksięgowanych", "usuwanie zaksięgowanych"},
        {"EDokMag UDokMag EDokMagBlok UDokMagBlok EDokMagKsieg UDokMagKsieg", "", ""},
    };
    for (auto [rights, change, deletion] : cases) {
        SCOPED_TRACE(rights);
        grant(rights);
        EXPECT_EQ(ask(KontrolaEdycjiDokMag, change), change.empty());
        EXPECT_EQ(ask(KontrolaUsuwaniaDokMag, deletion), deletion.empty());
    }
}

// "!" limits a right to own documents, "@2" to the second warehouse.
TEST_F(DocumentRights, AreThoseOfTheRecordAtHand)
{
    db.execute("update DOKUMENT_MAGAZYNOWY set ID_UZYTKOWNIKA={} where ID_DOK_MAGAZYNOWEGO={}", sample::administrator, issue);
    const struct {
        text rights;
        Action action;
        text missing;  // empty = he may
    } cases[] = {
        {"EDokMag", Action::change, ""},
        {"EDokMag@2", Action::change, "Dokumenty magazynowe: Poprawianie"},
        {"EDokMag! EDokMag@2", Action::change, "jedynie własnych"},
        {"UDokMag@2 UDokMag!", Action::remove, "jedynie własnych"},
        {"UDokMag@2", Action::remove, "Dokumenty magazynowe: Usuwanie"},
        {"EDokMag UDokMag", Action::view, "Dokumenty magazynowe: Oglądanie"},
        {"ODokMag", Action::view, ""},
        {"ODokMag@2", Action::see, "Dokumenty magazynowe: Oglądanie"},
        {"DDokMag@2", Action::add, "Dokumenty magazynowe: Dodawanie"},
    };
    for (const auto& [rights, action, missing] : cases) {
        SCOPED_TRACE(rights);
        grant(rights);
        const std::string why = objection(action, DocumentFamily::warehouse, issue);
        EXPECT_EQ(why.empty(), missing.empty()) << why;
        EXPECT_NE(why.find(missing), std::string::npos) << why;
    }
}

TEST_F(DocumentRights, OfMarkedDocumentsTheRefusedAreNamedAndTheOthersGoOn)
{
    const ref blocked = desk.company.issue({{sample::cement, 1}});
    db.execute("update DOKUMENT_MAGAZYNOWY set DOK_ZABLOKOWANY=1, NUMER='WZ/BLOK' where ID_DOK_MAGAZYNOWEGO={}", blocked);
    grant("EDokMag");
    bool goesOn = false;
    desk.open([&] {
        for (const ref document : {issue, blocked}) ZAZNACZSQL(MarkKind::warehouseDocuments, document);
        goesOn = mayMarkedOrWarned(Action::change, DocumentFamily::warehouse, MarkKind::warehouseDocuments);
    });
    desk.answer("WZ/BLOK", "Tak");
    EXPECT_TRUE(goesOn);
    EXPECT_EQ(markedIds(MarkKind::warehouseDocuments), std::vector<ref>{issue});
}

TEST_F(DocumentRights, RefusedPriceRefreshLeavesAnOrdinaryChange)
{
    grant("EDokMag");
    auto both = [] { return mayReprice(DocumentFamily::warehouse) * 10 + int(KontrolaEdycjiDokMag()); };
    EXPECT_EQ(ask(both, "zmianę cen na dokumentach rozchodu"), 1);
}

TEST_F(DocumentRights, InvoiceDecidesWhatMayChangeUnderIt)
{
    struct {
        text state, told;
        int answer;  // 1 the invoice may change, 2 the amounts too
    } cases[] = {
        {"DOK_WAL=0", "", 2},
        {"FISKALNY_OK=1, DOK_WAL=1", "z zafiskalizowanym", 1},
        {"DOK_WAL=1", "z walutowym", 1},
        {"ID_OST_KOREKTY=999999", "ze skorygowanym", 1},
        {"DOK_ZAKSIEGOWANY=1, FISKALNY_OK=1", "edycję zaksięgowanych dokumentów handlowych", 0},
    };
    grant("EDokHandl");
    for (auto [state, told, answer] : cases) {
        invoice(state);
        EXPECT_EQ(ask([] { return KontrolaEdycjiDokHandl(true) ? 1 + mayChangeAmounts() : 0; }, told), answer) << state;
    }
    grant("UDokHandl");
    EXPECT_EQ(ask(
                  [&] {
                      DOKH.read(invoiceId);
                      return KontrolaUsuwaniaDokHandl();
                  },
                  "usuwanie zaksięgowanych"),
              false);
}

TEST_F(DocumentRights, InvoiceMayIssueOnlyTypesAllowedAndAFailedQueryRefuses)
{
    invoice("DOK_WAL=0");
    db.execute("update DOKUMENT_MAGAZYNOWY set NUMER='<auto>' where ID_DOK_MAGAZYNOWEGO={}", issue);
    auto mayAdd = [&] { return KontrolaDodawaniaDokMag(invoiceId); };
    grant("EDokHandl");
    EXPECT_EQ(ask(mayAdd, "dodawanie dokumentów magazynowych danego typu"), false);
    grant("DDokMag EDokHandl");
    EXPECT_EQ(ask(mayAdd, ""), true);

    db.execute("alter table POZYCJA_DOKUMENTU_MAGAZYNOWEGO rename column ILOSC to GONE");
    EXPECT_EQ(ask(mayAdd, "ilosc"), false);
    db.execute("alter table DOKUMENT_HANDLOWY rename column FISKALNY_OK to GONE");
    EXPECT_EQ(ask(mayChangeAmounts, "fiskalny_ok"), false);
}

TEST_F(DocumentRights, CorrectedPositionStaysAsItIs)
{
    ref position = desk.company.positions(issue)[0];
    auto refused = [&](ref lastCorrection) {
        return [=] {
            POZDOKMAGV.ID_POZ_DOK_MAG = 999999;
            POZDOKMAGV.ID_OST_KOREKTY = lastCorrection;
            return KONTROLAZMIANYPOZDOKHAN();
        };
    };
    EXPECT_EQ(ask(refused(999999), ""), false);
    EXPECT_EQ(ask(refused(position), "została skorygowana (nr korekty " + desk.company.number(issue) + ")!"), true);
}

}
