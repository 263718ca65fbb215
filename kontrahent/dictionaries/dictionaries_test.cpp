#include "kontrahent/dictionaries.hpp"
#include "platform/desk/desk.hpp"
#include "platform/kadris/window.hpp"
#include "platform/tables/jednostka_podstawowa.hpp"
#include <gmock/gmock.h>

namespace {

using testing::HasSubstr;

struct ArticleDictionaries : testing::Test {
    ~ArticleDictionaries() noexcept override {}
    void open(byte request, std::function<void()> window)
    {
        desk.open([=] {
            GLOBALREQUEST = request;
            window();
        });
        EXPECT_EQ(desk.flaws(), "");
    }
    void openTree(ref warehouse)
    {
        open(0, [=] { KATEGORIA_ARTYKULOW_TREE_BRW(warehouse); });
    }
    std::string tree(ref warehouse)
    {
        return db.value<std::string>("select group_concat(line, ' ') from (select KOD_TREE || ':' || POZIOM || NAZWA line"
                                     " from KATEGORIA_ARTYKULU_TREE where ID_MAGAZYNU={} order by KOD_TREE)",
                                     warehouse);
    }
    void add(text field, text value)
    {
        desk.key(Key::Insert);
        desk.fill(field, value);
        desk.key(Key::F10);
    }
    Desk desk;
    Server& db = desk.company.db;
};

TEST_F(ArticleDictionaries, AClickedBranchIsMeantWhateverWasTypedBefore)
{
    openTree(sample::thirdWarehouse);
    for (text name : {"A", "B", "C"}) add("Nazwa", name);
    desk.fill("Szukaj", "A");
    desk.choose("B");
    EXPECT_EQ(desk.selected("Nazwa") + desk.field("Szukaj"), "B");
    desk.fill("Szukaj", "A");
    desk.key(Key::Enter);
    EXPECT_EQ(desk.selected("Nazwa"), "A");
    desk.key(Key::Esc);
}

TEST_F(ArticleDictionaries, BranchesMoveWithAllBelowThem)
{
    const ref warehouse = sample::thirdWarehouse;
    openTree(warehouse);
    for (text name : {"A", "B", "C"}) add("Nazwa", name);
    desk.key(Key::Ctrl + Key::Up);
    desk.answer("na wyższy poziom?", "Tak");
    EXPECT_EQ(tree(warehouse), "001:1A 002:1C 003:1B");
    const struct {
        text branch;
        int key;
        text after;
    } steps[] = {
        {"C", Key::Right, "001:1A 001001:2C 002:1B"},    {"C", Key::Down, "001:1A 001001:2C 002:1B"},
        {"B", Key::Right, "001:1A 001001:2C 001002:2B"}, {"C", Key::Left, "001:1A 001001:2B 002:1C"},
        {"A", Key::Down, "001:1C 002:1A 002001:2B"},     {"C", Key::Left, "001:1C 002:1A 002001:2B"},
        {"C", Key::Up, "001:1C 002:1A 002001:2B"},
    };
    for (const auto& [branch, key, after] : steps) {
        desk.choose(branch);
        desk.key(Key::Ctrl + key);
        EXPECT_EQ(tree(warehouse), after);
    }
    desk.choose("A");
    desk.drop("B", "");
    desk.answer("do jej własnej podgałęzi");
    desk.drop("C", "");
    EXPECT_EQ(tree(warehouse), "001:1C 001001:2A 001001001:3B");
    desk.key(Key::F2);
    desk.fill("Nazwa", "B");
    desk.key(Key::F10);
    desk.answer("istnieje już kategoria wielopoziomowa", "Nie");
    desk.fill("Nazwa", "D");
    desk.key(Key::F10);
    EXPECT_EQ(tree(warehouse), "001:1C 001001:2D 001001001:3B");
    desk.key(Key::Delete);
    desk.answer("Czy usunąć kategorię", "Tak");
    EXPECT_EQ(tree(warehouse), "001:1C");
}

TEST_F(ArticleDictionaries, TreeIsCopiedAndDeletedInTheWarehouseShown)
{
    auto tied = [&] { return db.value<int>("select count(ID_KATEGORII_TREE) from ARTYKUL where ID_MAGAZYNU={}", sample::secondWarehouse); };
    const std::string original = tree(sample::mainWarehouse);
    openTree(sample::secondWarehouse);
    auto removeAll = [&] {
        desk.menu("Usuń wszystkie");
        desk.answer("Czy usunąć wszystkie", "Tak");
        EXPECT_EQ(tree(sample::secondWarehouse), "");
        EXPECT_EQ(tied(), 0);
    };
    removeAll();
    for (int time = 0; time < 2; ++time) {
        desk.menu("Importuj kategorie wielopoziomowe z magazynu");
        desk.answer("Czy zaimportować", "Tak");
        desk.choose(GLO::NAZWA_MAGAZYNU);
        desk.key(Key::Enter);
        desk.answer("Czy powiązać artykuły", "Tak");
        desk.picture("categorytree");
        EXPECT_EQ(tree(sample::secondWarehouse), original) << time;
        EXPECT_GT(tied(), 0);
    }
    removeAll();
    desk.menu("Importuj kategorie asortymentowe");
    desk.answer("Czy zaimportować", "Tak");
    EXPECT_GT(tied(), 0);
    EXPECT_EQ(tree(sample::mainWarehouse), original);
}

TEST_F(ArticleDictionaries, UnitsHaveUniqueAbbreviationsAndStayWhileUsed)
{
    byte pattern = 0;
    open(selectRecord, [&] {
        JEDNOSTKI_BRW("1");
        pattern = JEDPOD.WZORZEC_INNEJ;
    });
    add("Skrót", "s zt");
    desk.answer("nie może zawierać znaków Spacji");
    desk.key(Key::F10);
    desk.answer("Proszę wprowadzić nazwę jednostki.");
    desk.fill("Nazwa jednostki", "wiązka");
    desk.key(Key::F10);
    desk.answer("Jednostka o wprowadzonym skrócie już istnieje!");
    desk.fill("Skrót", "wiąz");
    desk.picture("unit");
    desk.key(Key::F10);
    desk.picture("units");
    desk.press("1) Jednostki podstawowe");
    EXPECT_FALSE(desk.enabled("Wybierz"));
    desk.choose("szt");
    desk.key(Key::Delete);
    desk.answer("której używają artykuły");
    desk.press("2) Jednostki wzorcowe");
    desk.choose("wiązka");
    desk.key(Key::Enter);
    EXPECT_EQ(pattern, 1);
}

TEST_F(ArticleDictionaries, AUnitIsFoundByWhatBeginsItsAbbreviationOrName)
{
    open(0, [] { JEDNOSTKI_BRW("0"); });
    const auto found = [this](text typed) {
        desk.wait(150);
        desk.keys(typed);
        return desk.selected("Skrót");
    };
    for (auto [typed, unit] : {std::pair{"metr", "m"}, {"kg", "kg"}, {"kpl", "kpl"}, {"godzina", "godz"}, {"metr k", "m2"}, {"sz", "szt"}})
        EXPECT_EQ(found(typed), unit) << typed;
    EXPECT_EQ(found("k") + found("l"), "kgl") << "after a pause a letter begins anew";
    EXPECT_EQ(found("kk"), "kpl") << "the same letter again steps on";
    desk.keys("x");
    desk.key(Key::F2);
    EXPECT_EQ(desk.title(), "Jednostki miary") << "what fits no row is not taken for the one that was kept";
    desk.wait(150);
    desk.key(Key::F2);
    EXPECT_EQ(desk.title(), "Edycja jednostki") << "after a pause the highlighted row is meant";
    desk.key(Key::Esc);
}

TEST_F(ArticleDictionaries, IntrastatCodesHaveOneDefaultAtMost)
{
    auto defaults = [&] { return db.value<std::string>("select group_concat(KOD_CN) from INTRA_K_CN where DOMYSLNY=1"); };
    std::string chosen;
    open(selectRecord, [&] { chosen = INTRA_K_CN_BRW("73181200"); });
    desk.press("Domyślny");
    EXPECT_EQ(defaults(), "73181200");
    desk.picture("cncodes");
    add("Kod", "25232900");
    desk.answer("Podany kod już istnieje!");
    desk.picture("cncode");
    desk.fill("Kod", "1");
    desk.key(Key::F10);
    desk.press("Domyślny");
    EXPECT_EQ(defaults(), "1");
    desk.press("Domyślny");
    EXPECT_EQ(defaults(), "");
    desk.key(Key::Enter);
    EXPECT_EQ(chosen, "1");

    for (auto list : {INTRA_K_DOSTAWY_BRW, INTRA_K_TRANSAKCJI_BRW, INTRA_K_TRANSPORTU_BRW}) {
        open(selectRecord, [&] { chosen = list(""); });
        add("Kod", "Z");
        EXPECT_THAT(desk.rows("", {"Kod"}), HasSubstr("Z\n"));
        desk.key(Key::Esc);
        EXPECT_EQ(chosen, "");
    }
}

}
