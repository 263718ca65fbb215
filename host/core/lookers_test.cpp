// A user who may look at everything and change nothing: whatever he opens from the host's menu, types, saves and agrees to, the
// company's records stay as they are.
#include "host/core/fixture.hpp"
#include "host/core/menu.hpp"
#include "platform/desk/walker.hpp"
#include "platform/services/rights.hpp"
#include <fmt/format.h>
#include <gtest/gtest.h>

using namespace sample;
using screen::Look;

namespace {

constexpr text rightsToLook =
    "SYS DokMag ODokMag ODokHandl SumDokMag SumDokHandl Zam OZam SumZam OWartZamRealiz Artyk OArtyk ArtykOgladStanow ArtykDostawy ArtykHist"
    " RapObrStanMag ArtykStanWMag ArtykStanWMagFir ArtykProdukcjaOglad ArtykNazwyKontr ArtykCenOZ ArtykCenSprz ArtykCenSprzKP ArtykCenSprzIK"
    " ArtykCenSprzIG PodglCen CenyDokMagOglCenZak CenyDokMagOglCenSpr Kontr OKontr OKontrD OKontrO ProgLojal JedMiar OJedMiar KatAsortTree"
    " OKatAsortTree OTypDokMag OTypDokHandl TypDokZam GrupCen StawkiVAT Rozr ORozr ORozrK DostDoNal DostDoZob DostDoRozrBezMag OKasy Mag";

// Not his own affairs, as settings, marks, saved filters and the positions' clipboard are.
constexpr text watchedTables =
    "ARTYKUL CENA CENA_ARTYKULU CENA_GRUPY CENA_KATEGORII CENNIK_INDYWIDUALNY CENNIK_KONTRAHENTA DOKUMENT_FINANSOWY DOKUMENT_HANDLOWY"
    " DOKUMENT_MAGAZYNOWY FIRMA FORMA_PLATNOSCI HISTORIA_MAGAZYNU JEDNOSTKA KATEGORIA_ARTYKULU KOD_KRESKOWY KONTAKT KONTRAHENT LOKALIZACJA"
    " MAGAZYN MIEJSCE_DOSTAWY POZYCJA_DOKUMENTU_MAGAZYNOWEGO POZYCJA_ZAMOWIENIA PRACOWNIK PROGRAM_LOJAL ROZRACHUNEK STAWKA_VAT"
    " TABELA_ODSETEK TYP_DOKUMENTU_HANDLOWEGO TYP_DOKUMENTU_MAGAZYNOWEGO UPRAWNIENIE UZYTKOWNIK WALUTY ZAMIENNIK ZAMOWIENIE";

class Lookers : public testing::TestWithParam<text> {
protected:
    ~Lookers() noexcept override {}
    void SetUp() override
    {
        for (text right : split(rightsToLook, ' '))
            db.execute("insert into UPRAWNIENIE (ID_UZYTKOWNIKA, KOD) values ({}, {})", guest, right);
        desk.loginAs(guest);
        db.execute("create table ZMIANY (CO text)");
        for (text table : split(watchedTables, ' ')) {
            std::string differs;
            for (auto& [column] : db.select<std::string>("select name from pragma_table_info({})", table))
                if (column != "SEMAFOR"
                    && column != "FISKALNY_OK")  // a look locks nothing for long, and may print what was not yet printed
                    differs += fmt::format("{}old.{} is not new.{}", differs.empty() ? "" : " or ", column, column);
            for (const auto& [what, when] :
                 {std::pair<std::string, std::string>("insert", ""), {"delete", ""}, {"update", " when " + differs}})
                db.execute(fmt::format("create trigger ZMIANY_{0}_{1} after {0} on {1}{2} begin insert into ZMIANY values ('{0} {1}'); end",
                                       what, table, when));
        }
    }
    void noteChanges(const std::string& way)
    {
        for (auto& [what] : db.select<std::string>("select distinct CO from ZMIANY")) changes.insert(what + " by " + way);
        db.execute("delete from ZMIANY");
    }
    void typeAndSave()
    {
        const int window = desk.window().id;
        const auto stays = [&] { return !desk.box() && !desk.title().empty() && desk.window().id == window; };
        for (std::size_t i = 0; stays() && i < desk.window().controls.size(); ++i) {
            const auto control = desk.window().controls[i];
            if (control->look != Look::Entry || control->readOnly || control->disabled || !desk.inSight(*control)) continue;
            desk.send({.gesture = screen::Gesture::Focus, .control = control->number});
            if (stays() && desk.window().focus == control->number) desk.keys("7");
        }
        if (stays()) desk.key(Key::F10);
    }

    Program desk;
    Server& db = desk.company.db;
    std::set<std::string> changes;
};

TEST_P(Lookers, ChangeNothingFromTheMenu)
{
    std::string menu;
    for (const MenuEntry& entry : windowMenus()) {
        if (!entry.open) menu = entry.shown == text("-") ? menu : std::string(entry.shown);
        if (!entry.open || menu != GetParam()) continue;
        Walker walker(desk);
        walker.agrees = true;
        walker.open = [&] { desk.hostMenu(entry.shown); };
        walker.look = [&](const std::string& way) { noteChanges(std::string(entry.shown) + way); };
        walker.use = [&] { typeAndSave(); };
        walker.walk();
    }
    EXPECT_EQ(changes, std::set<std::string>());
}

INSTANTIATE_TEST_SUITE_P(, Lookers, testing::Values("&Dokumenty", "&Kartoteki", "&Słowniki", "&Administracja"),
                         [](const auto& tested) { return "Menu" + std::to_string(tested.index + 1); });

}
