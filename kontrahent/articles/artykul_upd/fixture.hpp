// The article's form, reached as a person reaches it: from the list.
#pragma once
#include "kontrahent/articles.hpp"
#include "platform/desk/desk.hpp"
#include "platform/services/settings.hpp"
#include "platform/tables/globals.hpp"
#include "platform/testing/shown.hpp"
#include <gmock/gmock.h>

class ArticleFormTest : public testing::Test {
protected:
    ~ArticleFormTest() noexcept override {}
    void TearDown() override
    {
        EXPECT_EQ(desk.question(), "");
        EXPECT_THAT(inconsistencies(db), testing::IsEmpty());
    }

    void set(text key, text value)
    {
        desk.run([&] { USTAWPARAMKONF("s", key, value); });
    }
    void openList()
    {
        GLO::ID_KATEGORII = 0;
        desk.open(ARTYKUL_BRW);
        desk.pick("Sortuj wg", "nazwa");
    }
    void add(text name)
    {
        openList();
        desk.key(Key::Insert);
        desk.type("Nazwa artykułu", name);
        desk.type("Indeks handlowy", cut(name, 12));
    }
    void standOn(ref article)
    {
        openList();
        std::string name = valueOf(article, "NAZWA");
        desk.keys(name.substr(0, name.find(' ')));
        desk.choose(name, "Nazwa");
    }
    void change(ref article)
    {
        standOn(article);
        desk.key(Key::F2);
    }
    // In the picker that has just opened.
    void choose(text row)
    {
        desk.choose(row);
        desk.press("Wybierz");
    }
    void chooseArticle(text name)
    {
        desk.keys(name.substr(0, name.find(' ')));
        choose(name);
    }
    void pick(const std::string& field, text row)
    {
        desk.press("Wybierz: " + field);
        choose(row);
    }
    void looksCaredFor(text picture)
    {
        EXPECT_EQ(desk.flaws(), "") << picture;
        desk.picture(picture);
    }

    template <class... V> std::string show(text sql, const V&... values) { return shown(db.query(sql, values...)); }
    ref named(text name) { return db.value<ref>("select ID_ARTYKULU from ARTYKUL where NAZWA={}", name); }
    std::string valueOf(ref article, const std::string& columns)
    {
        return show("select " + columns + " from ARTYKUL where ID_ARTYKULU={}", article);
    }
    std::string pricesOf(ref article)
    {
        return show("select CENA_NETTO, CENA_BRUTTO from CENA_ARTYKULU where ID_ARTYKULU={} order by ID_CENY", article);
    }
    std::string listedPrices() { return desk.rows("Nazwa ceny", {"Cena netto", "Cena brutto", "Narzut %"}); }
    // All that a form may touch.
    std::string everything()
    {
        std::string all =
            show("select * from NUMERACJA where NUMER>0 order by 1, 2, 3, 4, 5") + show("select * from CENA_ARTYKULU order by 2, 1");
        for (std::string table :
             {"ARTYKUL", "JEDNOSTKA", "KOD_KRESKOWY", "ZAMIENNIK", "ARTYKUL_WIAZANY", "PRODUKT_WARIANT", "DEFINICJA_PRODUKTU"})
            all += show("select * from " + table + " order by rowid");
        return all;
    }

    Desk desk;
    Server& db = desk.company.db;
};
