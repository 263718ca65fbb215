// Every picker and filter that can mark, opened while a register has marks of its own. A register's command then acts on the rows that were
// marked in it, whatever was marked elsewhere meanwhile.
#include "dokument/commercial.hpp"
#include "dokument/orders.hpp"
#include "dokument/warehouse.hpp"
#include "kontrahent/articles.hpp"
#include "platform/common/dictionaries/pickers.hpp"
#include "platform/desk/fixture.hpp"
#include "platform/engine/schema.hpp"
#include "platform/kadris/window.hpp"
#include "platform/services/marks.hpp"
#include "platform/tables/globals.hpp"
#include "zelkorin/contractors.hpp"
#include <fmt/format.h>
#include <gtest/gtest.h>

namespace {

struct Register {
    text name, key;
    int32 marks;
    std::function<void()> open;
    text header;  // that only this list has
    text table, place;
    std::vector<int> keys;  // of commands over the marked rows
};
void PrintTo(const Register& one, std::ostream* out) { *out << one.name; }

struct Picker {
    text name, context;
    std::function<void()> open;
};
const Picker pickers[] = {
    {"contractors", "", [] { KONTRAHENT_BRW(); }},
    {"contacts", "", KONTRAHENTKONTAKT_BRW},
    {"articles", "", ARTYKUL_BRW},
    {"articles of a price list", "", [] { SUROWCE_BRW(); }},
    {"warehouses", "MAGIK", [] { MAGAZYN_BRW(GLO::ID_FIRMY); }},
    {"issues for an advance", "", [] { DOKUMENT_MAGAZYNOWY_BRW("id_fzal_sel"); }},
};

struct MarksOf : testing::TestWithParam<Register>, AtDesk {
    // An operation of the company's own notes each row that it is run for, and the marks that it finds in the table.
    void SetUp() override
    {
        db.execute("create table NOTED (ROW, MARKED)");
        db.execute(
            "insert into OPERACJA_DODATKOWA (KONTEKST, KOD, NAZWA, TRESC) values ({}, 'NOTE', 'Zanotuj', {})", list.key,
            sqlText("insert into NOTED select $IdObiektu, (select group_concat(ID, '+') from ZAZNACZONE where UZYCIE={} and ID_SESJI={})",
                    list.marks, sample::administrator));
    }
    std::string acts()
    {
        desk.menu("Zanotuj", list.header);
        const auto noted = db.value<std::string>("select group_concat(ROW || ' of ' || MARKED) from NOTED");
        db.execute("delete from NOTED");
        return noted;
    }
    void pick(const Picker& picker, int end)
    {
        desk.open([&picker] {
            GLO::KONTEKST = picker.context;
            GLOBALREQUEST = selectRecord;
            picker.open();
        });
        desk.key(Key::Plus);
        desk.key(end);
        while (desk.box()) desk.answer("");
        while (desk.windows() > 1) desk.key(Key::Esc);
    }
    const Register& list = GetParam();
};

TEST_P(MarksOf, ARegisterStayAsTheyWereWhateverIsPickedMeanwhile)
{
    desk.open(list.open);
    desk.key(Key::Shift + Key::Space);
    const std::string own = acts();
    ASSERT_EQ(own, replaced("X of X", "X", own.substr(0, own.find(' '))));
    for (const Picker& picker : pickers)
        for (int end : {Key::Enter, Key::Esc}) {
            SCOPED_TRACE(std::string(picker.name));
            pick(picker, end);
            EXPECT_EQ(acts(), own);
        }
    desk.open([] { DOKUMENT_MAGAZYNOWY_BRW(); });  // another register over the same documents
    desk.key(Key::Plus);
    desk.key(Key::Esc);
    EXPECT_EQ(acts(), own);
}

TEST_P(MarksOf, TwoRegistersOfOneKindAndOfTwoUsersAreApart)
{
    desk.open(list.open);
    desk.key(Key::Home);
    desk.key(Key::Shift + Key::Space);
    const std::string first = acts(), title = desk.title();
    desk.open(list.open);
    desk.key(Key::End);
    desk.key(Key::Shift + Key::Space);
    const std::string second = acts();
    EXPECT_NE(second, first);
    desk.activate(title);
    EXPECT_EQ(acts(), first);
    desk.activate(title);
    EXPECT_EQ(acts(), second);
    desk.key(Key::Esc);
    EXPECT_EQ(acts(), first);
    desk.key(Key::Esc);
    for (ref user : {sample::storeman, sample::administrator}) {
        desk.loginAs(user);
        desk.open(list.open);
        EXPECT_EQ(ILEZAZNACZONYCH(list.marks), 0);
        desk.key(Key::Plus);
        desk.key(Key::Esc);
    }
}

TEST_P(MarksOf, ARegisterAreNamedWhenTheyHaveLeftItBeforeACommandTakesThem)
{
    desk.open(list.open);
    desk.key(Key::Space);
    const std::string own = acts(), marked = own.substr(0, own.find(' '));
    const auto move = [&](int by) {
        db.run(
            fmt::format("update {0} set {1}={1}+{2} where {3}={4}", list.table, list.place, by, findTable(list.table)->id()->name, marked));
    };
    move(10);
    for (int key : list.keys) {
        desk.key(key);
        desk.answer("Lista nie pokazuje teraz wszystkich zaznaczonych", "Anuluj");
        EXPECT_EQ(desk.question(), "");
    }
    move(-10);
}

constexpr int print = Key::Ctrl + 'D', copy = Key::Shift + Key::Insert;
const Register registers[] = {
    {"Articles", "ART_BRW", MarkKind::articles, ARTYKUL_BRW, "R", "ARTYKUL", "ID_MAGAZYNU", {Key::Delete}},
    {"Contractors",
     "KONTR_BRW",
     MarkKind::contractors,
     [] { KONTRAHENT_BRW(); },
     "Nazwa kontrahenta",
     "KONTRAHENT",
     "ID_FIRMY",
     {Key::Delete, print}},
    {"WarehouseDocuments",
     "DOKMAG_BRW",
     MarkKind::warehouseDocuments,
     [] { DOKUMENT_MAGAZYNOWY_BRW(std::to_string(GLO::ID_MAGAZYNU)); },
     "Data VAT",
     "DOKUMENT_MAGAZYNOWY",
     "ID_MAGAZYNU",
     {print, copy}},
    {"Invoices",
     "DOKHAN_BRW",
     MarkKind::commercialDocuments,
     DOKUMENT_HANDLOWY_BRW,
     "Pozostało",
     "DOKUMENT_HANDLOWY",
     "ID_FIRMY",
     {print, copy}},
    {"Orders", "ZAM_BRW", MarkKind::orders, ZAMOWIENIE_BRW, "Priorytet", "ZAMOWIENIE", "TRYBREJESTRACJI", {Key::Delete, print, copy}},
};
INSTANTIATE_TEST_SUITE_P(, MarksOf, testing::ValuesIn(registers), [](const auto& tested) { return std::string(tested.param.name); });

}
