// Which slots the windows run, and in what order. Every code that could be is defined, and notes itself.
#include "host/core/fixture.hpp"
#include "platform/sample/invoices.hpp"
#include <gmock/gmock.h>

using namespace sample;
using namespace Key;

namespace {

struct Register {
    text menu, prefix, listKey;
};
constexpr Register articles{"Artykuły", "XGA", "ART_BRW"}, contractors{"Kontrahenci", "XGK", "KONTR_BRW"},
    warehouseDocuments{"Dokumenty magazynowe", "XGM", "DOKMAG_BRW"}, invoices{"Dokumenty handlowe", "XGH", "DOKHAN_BRW"},
    orders{"Zamówienia", "XGZ", "ZAM_BRW"};

struct EverySlot : testing::Test {
    ~EverySlot() noexcept override {}
    EverySlot()
    {
        db.execute("create table SLAD (KOD)");
        db.execute("with R(K) as (values ('A'),('K'),('M'),('H'),('Z')),"
                   " W(K) as (values ('L'),('OD'),('OP'),('OA'),('PD'),('PP'),('PA')),"
                   " E(K) as (values ('O'),('Z'),('A'),('YD'),('YP'),('YU'),('YA'),('YC'),('WK'),('WP'),('WPR'),('WM'),('WWD'),('WDM'),"
                   " ('RLZ'),('T'),('ZFP'),('DND'),('ILZ'),('USZ'),('FB')), P(K) as (values ('1'),('2')),"
                   " C(K) as (select 'XG' || R.K || W.K || E.K || P.K from R, W, E, P"
                   " union select 'XG' || R.K || X.column1 || 'WLASNA' from R, (values ('LPrzed'),('LPo'),('OPrzed'),('OPo')) X)"
                   " insert into GNIAZDO (KOD, TRESC, AKTYWNE) select K, 'insert into SLAD values (''' || K || ''')', 1 from C");
        for (text list : {"ART_BRW", "KONTR_BRW", "DOKMAG_BRW", "DOKHAN_BRW", "ZAM_BRW", "POZ_DOKMAG", "POZ_DOKHAN", "POZ_ZAM"})
            db.execute("insert into OPERACJA_DODATKOWA (KONTEKST, KOD, NAZWA, KLAWISZ, TRESC) values ({}, 'WLASNA', 'Własna', {}, {})",
                       list, Ctrl + '7', "insert into SLAD values ('operacja')");
    }

    // The codes since it was last asked, without the beginning that the register's have in common.
    std::string ran()
    {
        std::string codes;
        for (const auto& [code] : db.select<std::string>("select KOD from SLAD order by rowid"))
            codes += (codes.empty() ? "" : " ") + (code.starts_with(prefix) ? code.substr(prefix.size()) : code);
        db.execute("delete from SLAD");
        return codes;
    }
    // On a row of its own, in no other document's way.
    void open(const Register& which)
    {
        prefix = which.prefix;
        std::string row = "Próbny";
        if (prefix == articles.prefix) desk.company.article(row);
        if (prefix == contractors.prefix) desk.company.contractor(row);
        if (prefix == warehouseDocuments.prefix) row = desk.company.number(desk.company.issue({{cement}}));
        if (prefix == invoices.prefix)
            row = db.value<std::string>("select NUMER from DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO={}",
                                        InvoiceClerk(db).invoice({{cement}}));
        if (prefix == orders.prefix)
            row = db.value<std::string>("select NUMER from ZAMOWIENIE where ID_ZAMOWIENIA={}", desk.company.order({{cement}}));
        desk.hostMenu(which.menu);
        desk.choose(row);
    }
    void keys(std::initializer_list<int> pressed)
    {
        for (int key : pressed) desk.key(key);
    }
    void saveUnchanged()
    {
        keys({F2, F10});
        if (desk.box()) desk.answer("Czy", "Tak");
        if (desk.title().starts_with("Wydruk")) desk.key(Esc);
    }
    std::string editorsTitle()
    {
        desk.key(Ctrl + Shift + F12);
        const std::string title = desk.title();
        desk.key(Esc);
        return title;
    }
    struct Step {
        std::function<void()> take;
        text codes;
    };
    void walk(std::initializer_list<Step> steps)
    {
        ran();
        for (const Step& step : steps) {
            step.take();
            EXPECT_EQ(ran(), step.codes) << desk.title() << desk.question();
        }
    }
    std::function<void()> pressing(std::initializer_list<int> pressed)
    {
        return [this, all = std::vector(pressed)] {
            for (int key : all) desk.key(key);
        };
    }
    std::function<void()> picking(text field, text row)
    {
        return [=, this] {
            desk.press("Wybierz: " + std::string(field));
            desk.choose(row);
            desk.key(Enter);
        };
    }

    Program desk;
    Server& db = desk.company.db;
    std::string prefix;
};

struct RegistersSlots : EverySlot, testing::WithParamInterface<Register> {};
struct DocumentsSlots : RegistersSlots {};
std::string nameOf(const testing::TestParamInfo<Register>& each) { return std::string(each.param.prefix); }
void PrintTo(const Register& which, std::ostream* out) { *out << which.prefix; }

}

TEST_P(RegistersSlots, SurroundEachRequestAndOperationAndHaveTheirEditor)
{
    open(GetParam());
    EXPECT_EQ(editorsTitle(), "Gniazda rozszerzeń: " + prefix + "L");
    const std::string closed = prefix == invoices.prefix ? "OPA2 OAA2 " : "";  // its form runs them after an approval too
    const std::string saved = "LYP1 LYA1 OPO1 OAO1 OPO2 OAO2 OPZ1 OAZ1 OPZ2 OAZ2 " + closed + "LYP2 LYA2";
    walk({
        {pressing({Ctrl + '7'}), "LPrzedWLASNA operacja LPoWLASNA"},
        {pressing({F2}), "LYP1 LYA1 OPO1 OAO1 OPO2 OAO2"},
        {[&] { EXPECT_EQ(editorsTitle(), "Gniazda rozszerzeń: " + prefix + "O"); }, ""},
        {pressing({Esc}), "OPA1 OAA1 OPA2 OAA2 LYP2 LYA2"},
        {[&] { saveUnchanged(); }, saved},
    });
    db.execute("update GNIAZDO set TRESC = 'select 0' where KOD like '%LYA1'");
    walk({{pressing({Insert}), "LYD1"}, {pressing({Delete}), "LYU1"}});
    EXPECT_EQ(desk.windows(), 1);
}
INSTANTIATE_TEST_SUITE_P(, RegistersSlots, testing::Values(articles, contractors, warehouseDocuments, invoices, orders), nameOf);

TEST_P(DocumentsSlots, SurroundTheWorkOnPositions)
{
    open(GetParam());
    desk.key(F2);
    desk.choose("Cement");
    const std::string asked = prefix == orders.prefix ? "" : "PPA1 PAA1 ";  // an order's position asks them only about changes
    const std::string cancelled = asked + "PPA2 PAA2 OPYP2 OPYA2 OAYP2 OAYA2";
    walk({
        {pressing({Ctrl + '7'}), "OPrzedWLASNA operacja OPoWLASNA"},
        {pressing({F2}), "OPYP1 OPYA1 OAYP1 OAYA1 PPO1 PAO1 PPO2 PAO2"},
        {[&] { EXPECT_EQ(editorsTitle(), "Gniazda rozszerzeń: " + prefix + "P"); }, ""},
        {pressing({Esc}), cancelled},
        {[&] {
             desk.key(F2);
             desk.keys("2");
             keys({Enter, F10});
         },
         "OPYP1 OPYA1 OAYP1 OAYA1 PPO1 PAO1 PPO2 PAO2 PPILZ2 PAILZ2 PPZ1 PAZ1 PPZ2 PAZ2 OPYP2 OPYA2 OAYP2 OAYA2"},
        {[&] {
             desk.key(Delete);
             desk.answer("", "Tak");
         },
         "OPYU1 OPYA1 OAYU1 OAYA1 OPYU2 OPYA2 OAYU2 OAYA2"},
    });
}
INSTANTIATE_TEST_SUITE_P(, DocumentsSlots, testing::Values(warehouseDocuments, invoices, orders), nameOf);

TEST_F(EverySlot, OfANewInvoicesHeader)
{
    open(invoices);
    desk.key(Insert);
    walk({
        {[&] { desk.pick("Dokument", "Zakup"); }, "ODT2 OAT2"},
        {[&] { desk.pick("Dokument", "Sprzedaż"); }, "ODT2 OAT2"},
        {picking("Kontrahent", "Budomex"), "ODWK1 OAWK1 ODWK2 OAWK2 ODDND2"},
        {picking("Płatnik", "Dom i Ogród"), "ODWP1 OAWP1 ODWP2 OAWP2"},
        {picking("Pracownik", ""), "ODWPR1 OAWPR1 ODWPR2 OAWPR2"},
        {picking("Forma płatności", "gotówka"), "ODZFP2 OAZFP2"},
        {pressing({Ctrl + 'M', Esc}), "ODWDM1 OAWDM1 ODWDM2 OAWDM2"},
        {pressing({Ctrl + 'R', Esc}), "ODRLZ2 OARLZ2"},
    });
}

TEST_F(EverySlot, OfTheCurrencyOfAChangedInvoice)
{
    const ref invoice = InvoiceClerk(db).invoice({{cement}}, {.type = type::FW, .currency = "EUR"});
    open(invoices);
    desk.choose(db.value<std::string>("select NUMER from DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO={}", invoice));
    desk.key(F2);
    walk({{picking("Waluta (kurs NBP)", "EUR"), "OPWWD2 OAWWD2"}});
}

TEST_F(EverySlot, OfANewWarehouseDocumentsHeader)
{
    open(warehouseDocuments);
    desk.key(Insert);
    walk({
        {[&] { desk.pick("Typ dokumentu", "MM"); }, "ODT2 OAT2"},
        {picking("Magazyn docelowy", "SK"), "ODWM1 OAWM1 ODWM2 OAWM2 ODDND2"},
        {picking("Pracownik", ""), "ODWPR1 OAWPR1 ODWPR2 OAWPR2"},
    });
}
