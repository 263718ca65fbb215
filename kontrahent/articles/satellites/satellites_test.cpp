#include "kontrahent/articles/artykul_upd/fixture.hpp"
#include "kontrahent/dictionaries.hpp"
#include "platform/services/marks.hpp"
#include "platform/tables/produkt_wariant.hpp"

namespace {

using ArticleSatellites = ArticleFormTest;

TEST_F(ArticleSatellites, DeletedUnitAndBarcodeComeBackWithACancelAndAreGoneOnceSaved)
{
    db.execute("update ARTYKUL set ID_JEDNOSTKI_ZAK=(select ID_JEDNOSTKI from JEDNOSTKA where ID_ARTYKULU=2) where ID_ARTYKULU=2");
    change(sample::screws);
    desk.press("Inne jednostki");
    looksCaredFor("inne_jednostki");
    desk.key(Key::Insert);
    desk.type("Skrót", "o p");
    desk.key(Key::F10);
    desk.answer("nie może zawierać znaków Spacji!");
    desk.key(Key::F10);
    desk.answer("Jednostka o wprowadzonym skrócie już istnieje!");
    looksCaredFor("jednostka_artykulu");
    desk.press("Anuluj");
    desk.key(Key::Delete);
    desk.answer("", "Tak");
    desk.key(Key::Esc);
    desk.press("Kody kreskowe");
    desk.choose(sample::screwsBarcode);
    desk.key(Key::Delete);
    desk.answer("", "Tak");
    EXPECT_EQ(desk.rows("", {"Ilość", "Skrót"}), "100,0000 | szt\n");
    desk.key(Key::Esc);
    const auto left = [&] {
        return valueOf(sample::screws, "KOD_KRESKOWY, ID_JEDNOSTKI_ZAK is null, (select count(*) from JEDNOSTKA j where j.ID_ARTYKULU=2),"
                                       " (select count(ID_JEDNOSTKI) from KOD_KRESKOWY k where k.ID_ARTYKULU=2)");
    };
    EXPECT_EQ(left(), "|1|0|1");
    desk.press("Anuluj");
    desk.answer("zostaną cofnięte", "Tak");
    EXPECT_EQ(left(), std::string(sample::screwsBarcode) + "|0|1|1");
}

TEST_F(ArticleSatellites, BarcodeIsUniqueCountsInWholeUnitsAndTheDefaultFollowsIt)
{
    db.execute("update JEDNOSTKA set PODZIELNA=1, PRZELICZNIK=12 where ID_ARTYKULU={}", sample::screws);
    change(sample::screws);
    desk.press("Kody kreskowe");
    looksCaredFor("kody_kreskowe");
    desk.choose(sample::screwsBarcode);
    desk.key(Key::F2);
    desk.fill("Kod kreskowy", sample::cementBarcode);
    desk.key(Key::F10);
    desk.answer("W magazynie istnieje już artykuł o wprowadzonym kodzie kreskowym!");
    EXPECT_EQ(desk.field("Kod kreskowy"), sample::cementBarcode);
    desk.press("Generuj");
    desk.type("Domyślna ilość", "0,1");
    desk.key(Key::F10);
    desk.answer("Domyślna jednostka magazynowania szt jest niepodzielna.");
    desk.press("Jednostka");
    pick("Skrót", "op");
    desk.key(Key::F10);
    desk.answer("nie można wprowadzić ułamkowej ilości");
    desk.type("Domyślna ilość", "0,5");
    looksCaredFor("kod_kreskowy");
    desk.key(Key::F10);
    desk.press("Generuj");
    desk.key(Key::F10);
    desk.answer("Generowanie kodu kreskowego zostało zakończone.");
    EXPECT_EQ(desk.selected("D  Kod kreskowy"), "5900000000022");
    desk.key(Key::Esc);
    desk.key(Key::F10);
    EXPECT_EQ(valueOf(sample::screws, "KOD_KRESKOWY"), "5900000000015");
}

TEST_F(ArticleSatellites, ANewCodeOfAPackStandsForOneAndATypedQuantityIsConverted)
{
    db.execute("update JEDNOSTKA set PODZIELNA=1 where ID_ARTYKULU={}", sample::screws);
    change(sample::screws);
    desk.press("Kody kreskowe");
    for (auto [code, typed, inPacks] : {std::tuple<text, text, text>{"11", "", "1,0000"}, {"12", "250", "2,5000"}}) {
        desk.key(Key::Insert);
        desk.type("Kod kreskowy", code);
        if (!typed.empty()) desk.type("Domyślna ilość", typed);
        desk.press("Jednostka");
        pick("Skrót", "op");
        EXPECT_EQ(desk.field("Domyślna ilość"), inPacks);
        desk.key(Key::F10);
    }
    desk.choose("12");
    desk.key(Key::F2);
    desk.type("Domyślna ilość", "1");
    pick("Skrót", "szt");
    EXPECT_EQ(desk.field("Domyślna ilość"), "100,0000");
    desk.key(Key::F10);
    desk.key(Key::Esc);
    desk.key(Key::F10);
    EXPECT_EQ(show("select KOD_KRESKOWY, DOM_ILOSC from KOD_KRESKOWY where KOD_KRESKOWY in ('11', '12') order by 1"), "11|1; 12|100");
}

TEST_F(ArticleSatellites, SubstitutesAreAdoptedMovedAndDeletedFromTheEnd)
{
    auto listed = [&] { return show("select ID_ZAMIENNIKA, KOLEJNOSC from ZAMIENNIK where ID_ARTYKULU={} order by 2", sample::cement); };
    change(sample::cement);
    desk.press("Lista zamienników");
    desk.key(Key::Insert);
    chooseArticle("Cement portlandzki 25 kg");
    desk.answer("jako własnego zamiennika!");
    desk.key(Key::Insert);
    chooseArticle("Farba akrylowa biała 10 l");
    looksCaredFor("zamiennik");
    desk.key(Key::F10);
    desk.answer("Czy sprawdzić istnienie zamienników", "Tak");
    desk.key(Key::Insert);
    chooseArticle("Transport");
    EXPECT_FALSE(desk.enabled("Utwórz zamiennik wzajemny"));
    desk.type("Kolejność", "7");
    desk.key(Key::F10);
    EXPECT_EQ(listed(), "4|1; 5|2; 6|7");
    looksCaredFor("zamienniki");
    desk.key(Key::Ctrl + Key::Up);
    desk.key(Key::Ctrl + Key::Up);
    desk.key(Key::Ctrl + Key::Up);
    desk.key(Key::Ctrl + 'P');
    EXPECT_EQ(listed(), "6|1; 4|2; 5|3");
    desk.key(Key::Delete);
    desk.answer("Czy usunąć zamiennik artykułu?", "Tak");
    desk.answer("Usuwanie musisz rozpocząć od ostatniego");
    desk.key(Key::Esc);
    EXPECT_EQ(desk.field("Pierwszy zamiennik"), "US-0006");
}

TEST_F(ArticleSatellites, LinkedQuantityIsStoredInTheStorageUnit)
{
    change(sample::cement);
    for (bool again : {false, true}) {
        desk.press("Dodaj");
        chooseArticle("Wkręt do drewna 4x40");
        if (again) {
            for (int field = 0; field < 6; ++field) {
                desk.key(Key::Ctrl + Key::Quote);  // what was saved last
                desk.key(Key::Tab);
            }
        } else {
            pick("Jednostka", "op");
            desk.press("Ilość całkowita");
            desk.type("Ilość", "2");
        }
        EXPECT_EQ(desk.field("Jednostka") + desk.field("Ilość całkowita"), "op1");
        looksCaredFor("artykul_wiazany");
        desk.key(Key::F10);
        if (again) desk.answer("istnieje już artykul powiązany!");
    }
    desk.press("Anuluj");
    EXPECT_EQ(desk.rows("Nazwa art.", {"j.m.", "Ilość powiąz. w j.m.", "Ilość powiąz. w j. mag."}), "op | 2,0000 | 200,0000\n");
}

TEST_F(ArticleSatellites, ProductCostsWhatItsDefaultVariantIsMadeOf)
{
    add("Zestaw murarski");
    desk.pick("Rodzaj artykułu", "Produkt");
    desk.press("Definicja wariantów produktu");
    desk.key(Key::Insert);
    desk.type("Nazwa", "Podstawowy");
    desk.type("Ilość", "2");
    looksCaredFor("wariant");
    desk.key(Key::F10);
    desk.press("Składniki");
    for (auto [component, quantity] : {std::pair{"Cement portlandzki 25 kg", "3"}, {"Cegła pełna", "10"}}) {
        desk.key(Key::Insert);
        chooseArticle(component);
        desk.type("Ilość", quantity);
        looksCaredFor("skladnik");
        desk.key(Key::F10);
    }
    desk.key(Key::Insert);
    chooseArticle("Cegła pełna");
    desk.answer("nie mogą się powtarzać!");
    looksCaredFor("skladniki");
    desk.key(Key::Esc);
    looksCaredFor("warianty");
    desk.key(Key::Esc);
    desk.answer("Czy przeliczyć cenę zakupu produktu", "Tak");
    desk.key(Key::F10);
    const ref product = named("Zestaw murarski");
    EXPECT_EQ(valueOf(product, "CENA_ZAKUPU_NETTO"), "26");

    desk.key(Key::F2);
    desk.press("Definicja wariantów produktu");
    desk.press("Drukuj");
    EXPECT_EQ(desk.opened.size(), 1u);
    desk.key(Key::Insert);
    desk.type("Nazwa", "Zapasowy");
    desk.press("Ustaw domyślny");
    desk.key(Key::F10);
    desk.press("Kopiuj z");
    desk.key(Key::Ctrl + 'W');
    choose("Zapasowy");
    desk.answer("Wariant nie posiada zdefiniowanych składników!");
    choose("Podstawowy");
    EXPECT_EQ(show("select w.NAZWA, DOMYSLNY, count(*) from PRODUKT_WARIANT w join DEFINICJA_PRODUKTU d on d.ID_WARIANTU=w.ID_WARIANTU"
                   " where w.ID_ARTYKULU={} group by 1",
                   product),
              "Podstawowy|0|2; Zapasowy|1|2");
    desk.key(Key::Insert);
    desk.type("Nazwa", "Zbędny");
    desk.key(Key::F10);
    desk.press("Kopiuj z");
    desk.press("Wybierz");
    EXPECT_EQ(show("select count(*) from DEFINICJA_PRODUKTU where ID_ARTYKULU={}", product), "6");
    desk.key(Key::Delete);
    desk.answer("skasowanie wszystkich składników wariantu", "Tak");
    desk.choose("Zapasowy");
    desk.key(Key::Delete);
    desk.answer("skasowanie wszystkich składników wariantu", "Tak");
    desk.answer("Domyślny jest teraz wariant Podstawowy.");
    desk.key(Key::F2);
    desk.press("Ustaw domyślny");
    desk.key(Key::F10);
    desk.answer("więc ten nim pozostaje.");
    EXPECT_EQ(show("select DOMYSLNY from PRODUKT_WARIANT where ID_ARTYKULU={}", product), "1");
    desk.key(Key::Esc);
    desk.answer("Czy przeliczyć cenę zakupu produktu", "Nie");

    desk.pick("Rodzaj artykułu", "Towar");
    desk.type("PLU", "1");
    desk.key(Key::F10);
    desk.answer("PLU");
    EXPECT_EQ(show("select count(*) from DEFINICJA_PRODUKTU where ID_ARTYKULU={}", product), "2") << "a refused save keeps them";
    desk.type("PLU", "0");
    desk.key(Key::F10);
    EXPECT_EQ(show("select count(*) from DEFINICJA_PRODUKTU where ID_ARTYKULU={}", product), "0");
}

TEST_F(ArticleSatellites, GroupChangeWritesTheTickedFieldsOfArticlesThatNobodyEdits)
{
    db.execute("update ARTYKUL set DOSTEPNY_W_AUKCJACH=1, PKWIU='23.51' where ID_ARTYKULU in (1, 4)");
    db.call("HX_KartotekaSemaforUstaw", "artykul", sample::paint, sample::storeman, 2);
    desk.open([] {
        for (ref article : {sample::cement, sample::paint}) ZAZNACZSQL(MarkKind::articles, article);
        GrupowaZmianaArt(MarkKind::articles);
    });
    desk.press("Dodaj do nazwy");
    desk.type("Nowa wartość: PKWiU", "1");
    desk.key(Key::F10);
    desk.answer("Proszę zaznaczyć pola do aktualizacji!");
    desk.type("Nowa wartość: Dodaj do nazwy", "O'Neill {} #1# extra ");
    looksCaredFor("grupowa_zmiana_art");
    desk.press("Dostępny w aukcjach");
    desk.key(Key::F10);
    desk.answer("Pominięto zapisy, które są właśnie poprawiane:");
    EXPECT_EQ(show("select NAZWA, PKWIU, DOSTEPNY_W_AUKCJACH from ARTYKUL where ID_ARTYKULU in (1, 4)"),
              "O'Neill {} #1# extra Cement portlandzki |23.51|0; Farba akrylowa biała 10 l|23.51|1");

    desk.open([] {
        ZAZNACZSQL(MarkKind::articles, sample::paint);
        GrupowaZmianaArt(MarkKind::articles);
    });
    desk.press("Dostępny w aukcjach");
    desk.key(Key::F10);
    desk.answer("Pominięto zapisy, które są właśnie poprawiane:|Farba");
}

}
