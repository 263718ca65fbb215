// Nobody types what he has no right to. Each field of the forms below is changed and saved by somebody who lacks every right to a single
// column: none of those columns may follow. What is grey for him alone tells the right that he lacks. A new field and a new line in
// procedures/rights/fields.cpp need no line here.
#include "host/core/fixture.hpp"
#include "platform/procedures/rights/codes.hpp"
#include "platform/procedures/rights/fields.hpp"
#include "platform/procedures/rights/rights.hpp"
#include "platform/sample/invoices.hpp"
#include "platform/testing/shown.hpp"
#include <algorithm>
#include <fmt/format.h>
#include <gtest/gtest.h>
#include <set>

using namespace sample;
using screen::ControlState, screen::Gesture, screen::Look;

namespace {

struct Register {
    text table, list, name = "NUMER";
};
constexpr Register registers[] = {{"ARTYKUL", "Artykuły", "NAZWA"},
                                  {"KONTRAHENT", "Kontrahenci", "NAZWA"},
                                  {"DOKUMENT_MAGAZYNOWY", "Dokumenty magazynowe"},
                                  {"DOKUMENT_HANDLOWY", "Dokumenty handlowe"},
                                  {"ZAMOWIENIE", "Zamówienia"}};
void PrintTo(const Register& one, std::ostream* out) { *out << one.table; }

// The purchase price follows the VAT that it is reckoned with, whoever changes that.
constexpr text movesPrices[] = {"Artykuł podlegający VAT-marża", "VAT zakupu"};

class GuardedFields : public testing::TestWithParam<Register> {
protected:
    ~GuardedFields() noexcept override {}
    void SetUp() override
    {
        Clerk clerk{db};
        InvoiceClerk biller{db};
        const text table = GetParam().table;
        row = table == "ARTYKUL"               ? paint
              : table == "KONTRAHENT"          ? regularCustomer
              : table == "DOKUMENT_MAGAZYNOWY" ? clerk.issue({{paint}})
              : table == "DOKUMENT_HANDLOWY"   ? biller.invoice({{paint}}, {.paymentForm = "przelew"})
                                               : clerk.order({{paint}});
        for (const Right& right : allRights())
            if (std::ranges::none_of(guardedColumns(), [&](const GuardedColumns& one) { return same(one.right, right.code); }))
                db.execute("insert into UPRAWNIENIE (ID_UZYTKOWNIKA, KOD) values ({}, {})", guest, right.code);
        for (const GuardedColumns& one : guardedColumns())
            if (one.table == table) columns += (columns.empty() ? "" : ", ") + replaced(std::string(one.columns), " ", ", ");
        db.execute(fmt::format("create temp table BEFORE as select * from {} where {} = {{}}", table, findTable(table)->id()->name), row);
    }

    // Of the record.
    std::string of(text selected) const
    {
        return shown(db.query(
            fmt::format("select {} from {} where {} = {{}}", selected, GetParam().table, findTable(GetParam().table)->id()->name), row));
    }
    void open()
    {
        desk.hostMenu(GetParam().list);
        desk.choose(CLIP(of(GetParam().name)));
        desk.key(Key::F2);
        agree();
    }
    void agree()
    {
        for (int boxes = 0; boxes < 10 && desk.box(); ++boxes) {
            const bool asks =
                std::ranges::any_of(desk.box()->items, [](const auto& item) { return replaced(item.text, "&", "") == "Tak"; });
            if (desk.box()->kind == screen::Question::Message) desk.answer("", asks ? "Tak" : "");
            else desk.answerWith("");
        }
    }
    void leave()
    {
        for (int steps = 0; steps < 60 && (desk.box() || desk.windows() > 0); ++steps)
            if (!desk.box()) desk.title().empty() ? desk.activate("") : desk.key(Key::Esc);
            else if (desk.box()->kind != screen::Question::Message) desk.answerWith("");
            else if (contains(desk.question(), "zapisa") && !contains(desk.question(), "bez zapisywania")) desk.answer("", "Nie");
            else agree();
    }
    std::vector<std::shared_ptr<const ControlState>> controls() { return desk.window().controls; }

    bool isWritable(const ControlState& one)
    {
        const bool picks = one.look == Look::Button && (one.tip.starts_with("Wybierz: ") || one.icon == "czysc");
        const bool field = one.look == Look::Entry || one.look == Look::Spin || one.look == Look::Check || one.look == Look::Radio
                           || one.look == Look::DropList;
        return !one.readOnly && !one.disabled && (picks || field) && desk.reachable(one);
    }
    void change(const ControlState& one)
    {
        desk.reveal(one.number);
        if (one.look == Look::DropList)
            return desk.send({.gesture = Gesture::Change, .control = one.number, .value = one.value == 1 ? 2 : 1});
        if (one.look != Look::Entry && one.look != Look::Spin) {
            const int form = desk.window().id;
            desk.send({.gesture = Gesture::Press, .control = one.number, .on = !one.on});
            if (desk.box() || desk.title().empty() || desk.window().id == form) return;
            desk.key(Key::Down);  // a picker: another row than the present one
            return desk.key(Key::Enter);
        }
        desk.send({.gesture = Gesture::Focus, .control = one.number});
        if (desk.box() || desk.window().focus != one.number) return;
        const bool day = one.shown.size() == 10 && one.shown[4] == '-';
        desk.send({.gesture = Gesture::KeyPress, .key = Key::Tab, .edited = true, .shown = day ? isoDate(TODAY() - 1) : "7"});
    }
    // The next field finds the record as this one did.
    void putBack()
    {
        std::string all;
        for (const ColumnInfo& column : findTable(GetParam().table)->layout->columns)
            if (!hasNote(column, "key")) all += (all.empty() ? "" : ", ") + std::string(column.name);
        db.execute(fmt::format("update {0} set ({1}) = (select {1} from temp.BEFORE) where {2} = {{}}", GetParam().table, all,
                               findTable(GetParam().table)->id()->name),
                   row);
    }
    // Answers whether a guarded column has followed.
    bool changes(int number)
    {
        const std::string before = of(columns);
        open();
        change(*controls().at(std::size_t(number - 1)));
        agree();
        if (!desk.title().empty()) desk.key(Key::F10);
        agree();
        leave();
        const bool followed = of(columns) != before;
        putBack();
        return followed;
    }

    Program desk;
    Server& db = desk.company.db;
    ref row;
    std::string columns;
};

TEST_P(GuardedFields, AreGreyAndNameTheirRight)
{
    open();
    std::vector<std::shared_ptr<const ControlState>> ofAdministrator;
    for (const auto& one : controls()) ofAdministrator.push_back(isWritable(*one) ? one : nullptr);
    leave();
    desk.loginAs(guest);
    open();
    desk.picture("guarded_" + std::string(GetParam().table));
    const auto ofGuest = controls();
    ASSERT_EQ(ofGuest.size(), ofAdministrator.size());
    leave();

    std::vector<int> grey;
    for (std::size_t i = 0; i < ofGuest.size(); ++i) {
        if (!ofAdministrator[i]) continue;
        const ControlState& his = *ofGuest[i];
        const std::string name = his.caption + " (" + ofAdministrator[i]->tip + ")";
        if (std::ranges::count(movesPrices, replaced(his.caption, "&", ""))) continue;
        if (!his.disabled) EXPECT_FALSE(changes(his.number)) << name;
        else if (his.hidden) continue;
        else {
            EXPECT_TRUE(his.tip.starts_with("Brak uprawnienia: ")) << name << " is grey and says: " << his.tip;
            grey.push_back(his.number);
        }
    }
    desk.loginAs(administrator);
    EXPECT_TRUE(std::ranges::any_of(grey, [&](int number) { return changes(number); })) << "the test can change nothing";
}

INSTANTIATE_TEST_SUITE_P(, GuardedFields, testing::ValuesIn(registers), [](const auto& tested) { return std::string(tested.param.table); });

}
