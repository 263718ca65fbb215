// A program may die before any of its commits, in whatever way money is changing hands. The file then holds nothing of it or all of it,
// and a card that was charged for something unfinished is named at the next login and never charged again.
#include "dokument/commercial.hpp"
#include "dokument/corrections.hpp"
#include "dokument/frame.hpp"
#include "dokument/orders.hpp"
#include "dokument/retail.hpp"
#include "dokument/warehouse.hpp"
#include "host/core/fixture.hpp"
#include "host/core/windows/windows.hpp"
#include "platform/common/devices/fiscal.hpp"
#include "platform/common/devices/simulation.hpp"
#include "platform/desk/fixture.hpp"
#include "platform/kadris/window.hpp"
#include "platform/procedures/settlements/settlements.hpp"
#include "platform/sample/invoices.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include "platform/tables/zamowienie.hpp"
#include "platform/testing/fixture.hpp"
#include "platform/testing/original.hpp"
#include <filesystem>
#include <set>
#include <unistd.h>

using namespace sample;
namespace fs = std::filesystem;

namespace {

// The file as the last commit left it, with the log that a killed program leaves beside it.
std::vector<std::string>* commits = nullptr;
std::string written, folder;
const BeforeCommit noted{[](Server&) {
    if (!commits) return;
    const std::string left = folder + "/" + std::to_string(commits->size());
    for (const std::string part : {"", "-wal"})
        if (fs::exists(written + part)) fs::copy_file(written + part, left + part, fs::copy_options::overwrite_existing);
    commits->push_back(left);
}};

class Cashier : public AtDesk {
public:
    void connect(byte printer)
    {
        desk.run([=] { simulation::connect({.DRUKARKA = printer, .TERMINAL = simulation::Devices::accepts}); });
    }
    void openInvoice(text signature, ref contractor, text form)
    {
        desk.open([=] {
            DOKUMENT_HANDLOWY_UPD(FormMode::create, CommercialPurpose::plain, "",
                                  {.type = std::string(signature), .contractor = contractor});
        });
        biller.add(newest("DOKUMENT_HANDLOWY"), {cement, 10});
        desk.key(Key::F5);
        payBy(form);
    }
    void openIssue()
    {
        desk.open([] { POZYCJE_DOKUMENTU_MAGAZYNOWEGO_BRW(FormMode::create, false, {.type = "WZ", .contractor = customer}); });
        desk.company.add(newest("DOKUMENT_MAGAZYNOWY"), {cement, 10});
        desk.key(Key::F5);
        desk.press("Rejestruj dok. handl.");
        desk.key(Key::F10);
        payBy("karta kredytowa");
    }
    void openCorrection(text form)
    {
        const ref sold = biller.invoice({{cement, 10}}, {.paymentForm = std::string(form)});
        desk.open([=] {
            DOKH.read(sold);
            KOREKTA_PRE(insertRecord);
        });
        desk.key(Key::Insert);
        desk.key(Key::F2);
        desk.type("Ilość", "6");
        desk.key(Key::F10);
    }
    void openPayments()
    {
        biller.invoice({{cement, 10}});
        desk.open(showSettlements);
        desk.choose("FV");
        desk.key(Key::F7);
        payByCard();
    }
    void payByCard()  // the rest, in a list of payments
    {
        desk.key(Key::Insert);
        desk.key(Key::F6);
        desk.choose("karta kredytowa");
        desk.key(Key::Enter);
        desk.key(Key::F10);
    }
    void openPaid()
    {
        openInvoice("FV", customer, "karta kredytowa");
        desk.key(Key::F10);
        const auto number = db.value<std::string>("select NUMER from DOKUMENT_HANDLOWY order by ID_DOKUMENTU_HANDLOWEGO desc limit 1");
        desk.open(showSettlements);
        desk.press("Tylko nierozliczone");
        desk.choose(number);
    }
    void openOverpaid()
    {
        openInvoice("FV", customer, "karta kredytowa");
        desk.key(Key::F10);
        biller.remove(db.value<ref>("select max(ID_DOKUMENTU_HANDLOWEGO) from DOKUMENT_HANDLOWY"));
        desk.open(showSettlements);
        desk.choose(db.value<std::string>("select NUMER from DOKUMENT_FINANSOWY order by 0 + ID_DOKUMENTU_FINANSOWEGO desc limit 1"));
        desk.press("Zwrot nadpłaty");
        EXPECT_EQ(desk.field("Forma"), "karta kredytowa");
    }
    void openOrder()
    {
        desk.open([] {
            GLOBALREQUEST = insertRecord;
            ZAMOWIENIE_UPD({.added = {.contractor = customer}});
        });
        desk.key(Key::Insert);
        desk.keys("Cement");
        desk.key(Key::Enter);
        desk.key(Key::F10);
        desk.type("Kwota", "100");
    }
    void openSale()
    {
        desk.open(SPRZEDAZDETALICZNA);
        desk.scan(cementBarcode);
        desk.key(Key::F6);
        desk.choose("karta kredytowa");
        desk.key(Key::Enter);
        desk.key(Key::F10);
        desk.key(Key::Enter);
    }
    void openReturn()
    {
        const ref lent = desk.company.document(type::RO, {{pallet, 2}}, {.contractor = retail});
        settlements::settlePackaging(db, lent, "karta kredytowa", 0, {.user = administrator});
        desk.open([] { ZWROTOPAKOWAN(0, retail, administratorEmployee); });
        desk.key(Key::Insert);
        desk.keys("Paleta EUR");
        desk.key(Key::Enter);
        desk.fill("Przyjęto", "2");
        desk.key(Key::F10);
        desk.key(Key::F10);
        desk.pick("Forma płatności", "karta kredytowa");
    }
    void payBy(text form)
    {
        desk.press("Wybierz: Forma płatności");
        desk.choose(form);
        desk.key(Key::Enter);
    }
    ref newest(const std::string& table) { return db.value<ref>("select max(rowid) from " + table + " where FLAGA_STANU=1"); }

    InvoiceClerk biller{db};
};

struct Way {
    text name;
    void (*prepare)(Cashier&);
    void (*finish)(Desk&);
    bool byCard = false, fiscal = false;  // what a program may leave to be named
    friend void PrintTo(const Way& way, std::ostream* out) { *out << way.name; }
};
constexpr auto save = [](Desk& desk) { desk.key(Key::F10); };
constexpr auto correct = [](Desk& desk) {
    desk.key(Key::F10);
    desk.answer("Czy wydrukować korektę", "Nie");
};
const Way ways[] = {
    {"invoice in cash", [](Cashier& c) { c.openInvoice("FV", customer, "gotówka"); }, save},
    {"invoice by card", [](Cashier& c) { c.openInvoice("FV", customer, "karta kredytowa"); }, save, true},
    {"invoice in two forms",
     [](Cashier& c) {
         c.openInvoice("FV", customer, "gotówka");
         c.desk.key(Key::Ctrl + 'I');
         c.desk.fill("Wpłacono", "46");
         c.desk.key(Key::F10);
         c.payByCard();
         c.desk.key(Key::F10);
     },
     save, true},
    {"receipt by card", [](Cashier& c) { c.openInvoice("PR", 0, "karta kredytowa"); }, save, true, true},
    {"purchase", [](Cashier& c) { c.openInvoice("FZ", supplier, "karta kredytowa"); },
     [](Desk& desk) {
         desk.key(Key::F10);
         desk.key(Key::F10);
     }},
    {"retail sale by card", [](Cashier& c) { c.openSale(); }, [](Desk& desk) { desk.key(Key::F10); }, true},
    {"deposit to a card", [](Cashier& c) { c.openReturn(); }, save, true},
    {"invoice with its issue", [](Cashier& c) { c.openIssue(); },
     [](Desk& desk) {
         desk.key(Key::F10);
         if (desk.title().starts_with("Edycja")) desk.key(Key::F10);
     },
     true},
    {"refund in cash", [](Cashier& c) { c.openCorrection("gotówka"); }, correct},
    {"refund to a card", [](Cashier& c) { c.openCorrection("karta kredytowa"); }, correct, true},
    {"payment of a debt", [](Cashier& c) { c.openPayments(); }, save, true},
    {"card payment taken back", [](Cashier& c) { c.openPaid(); },
     [](Desk& desk) {
         desk.press("Cofnij płatność");
         desk.answer("Czy cofnąć płatność", "Tak");
     }},  // a refund for which nothing was booked is withdrawn at the login, unasked
    {"overpayment returned to a card", [](Cashier& c) { c.openOverpaid(); }, save, true},
    {"order with an advance", [](Cashier& c) { c.openOrder(); },
     [](Desk& desk) {
         desk.key(Key::F10);
         desk.answer("przyjęcie zaliczki", "Tak");
     }},
};

// What is approved, paid, owed and taken from cards, in one line.
std::string booked(Server& db)
{
    return shown(db.query("select (select count(*) from DOKUMENT_HANDLOWY where FLAGA_STANU=0),"
                          " (select count(*) from ZAMOWIENIE where FLAGA_STANU=0),"
                          " (select round(total(KWOTA), 2) from DOKUMENT_FINANSOWY),"
                          " (select round(total(KIERUNEK_ZAPLATY*POZOSTALO), 2) from ROZRACHUNEK),"
                          " (select round(total(BRUTTO), 2) from WYDRUK_FISKALNY where RODZAJ={} and STAN={})",
                          byte(WydrukFiskalny::card), byte(WydrukFiskalny::finished)));
}

class KilledProgram : public testing::TestWithParam<Way> {
protected:
    void TearDown() override
    {
        commits = nullptr;
        copyCompaniesFrom("");
        fs::remove_all(folder);
    }
    void SetUp() override
    {
        folder = fs::temp_directory_path() / ("torvan-money-" + std::to_string(getpid()));
        fs::create_directories(folder);
    }

    std::vector<std::string> left;
    std::set<std::string> told;
};

}

TEST_P(KilledProgram, LeavesNothingOfItsMoneyOrAll)
{
    std::string before, after;
    {
        Cashier cashier;
        cashier.connect(simulation::Devices::receipts);
        GetParam().prepare(cashier);
        before = booked(cashier.db);
        written = cashier.desk.company.file();
        commits = &left;
        GetParam().finish(cashier.desk);
        commits = nullptr;
        after = booked(cashier.db);
        ASSERT_NE(before, after) << cashier.desk.title() << cashier.desk.question();
    }
    ASSERT_FALSE(left.empty());
    for (const std::string& file : left) {
        SCOPED_TRACE(file);
        std::string reminder;
        {
            Server db(file);
            EXPECT_THAT(booked(db), testing::AnyOf(before, after));
            EXPECT_THAT(inconsistencies(db), testing::IsEmpty());
            if (GetParam().byCard
                && db.value<bool>("select round(total(BRUTTO), 2)<>0 from WYDRUK_FISKALNY where RODZAJ={} and STAN={}",
                                  byte(WydrukFiskalny::card), byte(WydrukFiskalny::open)))
                reminder = "po płatności kartą, zanim ją zaksięgował";
            if (db.value<bool>("select 1 from DOKUMENT_HANDLOWY where SEMAFOR>0 and FLAGA_STANU=0 and FISKALNY_OK=0"))
                reminder = "zanim wydrukował paragony fiskalne";
            db.copyTo(file + ".kept");
        }
        if (reminder.empty() || !told.insert(reminder).second) continue;
        copyCompaniesFrom(file + ".kept");
        Program desk;
        desk.answer(reminder);
        while (desk.box()) desk.answer("");
    }
    EXPECT_EQ(told.size(), std::size_t(GetParam().byCard + GetParam().fiscal));
}
INSTANTIATE_TEST_SUITE_P(, KilledProgram, testing::ValuesIn(ways));

// The customer has gone with his goods: his card is neither charged again nor refunded, unless the document is given up.
TEST(ChargedCard, IsUsedWhenItsDocumentIsFinishedAndRefundedWhenItIsNot)
{
    for (bool finished : {true, false}) {
        Cashier cashier;
        Desk& desk = cashier.desk;
        cashier.connect(simulation::Devices::noPrinter);
        cashier.openInvoice("FV", customer, "karta kredytowa");
        const ref invoice = cashier.newest("DOKUMENT_HANDLOWY");
        desk.run([=] { AUTHORIZATIONEFT(0, 246, invoice); });
        desk.restart(runHost);
        desk.key(Key::F10);
        desk.answer("246,00 – dokument bez numeru, Budomex");
        desk.answer("Masz niedokończone dokumenty: 1.");
        desk.open([=] {
            DOKH.read(invoice);
            GLOBALREQUEST = changeRecord;
            DOKUMENT_HANDLOWY_UPD_PRE();
        });
        if (finished) desk.key(Key::F10);
        else {
            desk.key(Key::Esc);
            desk.answer("Czy chcesz zapisać", "Nie");
            desk.answer("246,00 została zwrócona");
        }
        std::string roll;
        desk.run([&] { roll = simulation::rollSummary(); });
        EXPECT_EQ(roll, finished ? "karta 246,00\n" : "karta 246,00\nzwrot na kartę -246,00\n");
        EXPECT_EQ(
            cashier.db.value<int>("select count(*) from DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO={} and FLAGA_STANU=0", invoice),
            finished);
        EXPECT_THAT(inconsistencies(cashier.db), testing::IsEmpty());
    }
}

TEST(ChargedCard, IsRefundedAtTheLoginWhenItsDocumentHasBeenPaidOtherwise)
{
    Cashier cashier;
    cashier.connect(simulation::Devices::noPrinter);
    const ref invoice = cashier.biller.invoice({{cement, 10}}, {.paymentForm = "gotówka"});
    cashier.desk.run([=] { AUTHORIZATIONEFT(0, 246, invoice); });
    cashier.desk.restart(runHost);
    cashier.desk.key(Key::F10);
    cashier.desk.answer("246,00 została zwrócona");
    EXPECT_EQ(cashier.desk.question(), "");
}
