// A form says nothing of rights: what procedures/rights/fields.cpp guards is grey in it by itself.
#include "platform/desk/fixture.hpp"
#include "platform/kadris/window.hpp"
#include "platform/tables/artykul.hpp"
#include <gtest/gtest.h>

using namespace sample;

namespace {

class ArticleForm final : public WINDOWMANAGER {
public:
    ArticleForm() : WINDOWMANAGER("Proba_Upd", "Próba")
    {
        edits(ART);
        layout(column(form(Name, Least, Markup, Blocked, Promoted), Elsewhere, Buttons));
    }
private:
    void Reset() override { Blocked.disabled = true; }
    byte inPromotion = 0;
    Entry Name{*this, "Nazwa", ART.NAZWA}, Least{*this, "Stan", ART.STAN_MINIMALNY};
    Entry Markup{*this, "Narzut", ART.MIN_NARZUT, {.tip = "Najmniejszy"}};
    Check Blocked{*this, "Blokada", ART.ZABLOKOWANY}, Promoted{*this, "Promocja", inPromotion, {.column = ART.PROMOCJA_OD}};
    Button Elsewhere{*this, "Drugi magazyn", [] { ART.ID_MAGAZYNU = secondWarehouse; }};
    FormButtons Buttons{*this};
};

struct Guards : AtDesk, testing::Test {
    std::string greyed()
    {
        std::string all;
        for (text field : {"Nazwa", "Stan", "Narzut", "Blokada", "Promocja"})
            if (!desk.enabled(field)) all += std::string(field) + ": " + desk.control(field).tip + "\n";
        return all;
    }
};

TEST_F(Guards, AFieldIsGreyWhereItsRightIsMissingAndNamesIt)
{
    db.execute("insert into UPRAWNIENIE (ID_UZYTKOWNIKA, KOD, ID_MIEJSCA) values ({}, 'ArtykMinNarzut', {})", guest, secondWarehouse);
    const auto open = [&](byte request) {
        desk.open([=] {
            ART.read(paint);
            GLOBALREQUEST = request;
            ArticleForm{}.Run();
        });
    };
    open(changeRecord);
    EXPECT_EQ(greyed(), "Blokada: \n") << "the administrator may do everything";
    desk.press("Anuluj");

    desk.loginAs(guest);
    open(changeRecord);
    const std::string stays = "Blokada: \nPromocja: Brak uprawnienia: Ceny: Zmiana ceny promocyjnej\n",
                      level = "Stan: Brak uprawnienia: Artykuły: Zmiana stanu minimalnego i maksymalnego\n";
    EXPECT_EQ(greyed(), level + "Narzut: Brak uprawnienia: Ceny: Zmiana minimalnego narzutu\n" + stays);
    desk.press("Drugi magazyn");
    EXPECT_EQ(greyed(), level + stays);
    EXPECT_EQ(desk.control("Narzut").tip, "Najmniejszy");
    desk.press("Anuluj");

    open(insertRecord);
    EXPECT_FALSE(contains(greyed(), "Stan")) << "whoever may add an article gives it its levels";
    desk.press("Anuluj");
}

}
