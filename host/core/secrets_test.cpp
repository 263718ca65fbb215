// Figures that a user has no right to see: whatever he opens from the host's menu, looks at, prints and exports, none of them is among it.
#include "host/core/fixture.hpp"
#include "host/core/menu.hpp"
#include "platform/common/printouts/files.hpp"
#include "platform/desk/walker.hpp"
#include "platform/procedures/rights/codes.hpp"
#include "platform/sample/invoices.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/session.hpp"
#include <algorithm>
#include <cmath>
#include <dlfcn.h>
#include <fmt/format.h>
#include <gtest/gtest.h>

using namespace sample;

namespace {
std::string onPaper;  // since somebody looked at it
}

// Stands before the library's own: every printout sets its words by it, before they are glyphs in a packed file.
extern "C" __attribute__((visibility("default"))) void pango_layout_set_text(void* layout, const char* words, int length)
{
    static const auto own = reinterpret_cast<void (*)(void*, const char*, int)>(dlsym(RTLD_NEXT, "pango_layout_set_text"));
    onPaper += (length < 0 ? std::string(words) : std::string(words, std::size_t(length))) + "\n";
    own(layout, words, length);
}

namespace {

constexpr decimal cost = 73911.13, salePrice = 58307.19, stock = 41273.57, debt = 62419.37;

// What one user may not see, and the company in which it can be nothing else.
struct Hidden {
    text name;
    std::vector<decimal> figures;
    text list;  // shows them to who may see them
    text rights;
    std::vector<std::string> updates;
};

const Hidden hidden[] = {
    {"CostsAndStock",
     {cost, stock},
     "&Artykuły",
     "ArtykCenOZ ArtykOgladStanow",
     {"update ARTYKUL set CENA_ZAKUPU_NETTO={cost}, CENA_ZAKUPU_BRUTTO={cost}, STAN={stock} where ID_MAGAZYNU={here}",
      "update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set CENA_NETTO={cost}, CENA_BRUTTO={cost}, CENA_DOKLADNA=0 where RODZAJ_POZYCJI='P'"
      " and ID_ARTYKULU in (select ID_ARTYKULU from ARTYKUL where ID_MAGAZYNU={here})",
      "update TABELA_POWIAZAN_POZYCJI set KOSZT_NETTO={cost}, KOSZT_BRUTTO={cost}",
      "update DOKUMENT_MAGAZYNOWY set WARTOSC_NETTO={cost}, WARTOSC_BRUTTO={cost} where PRZYCHOD=1 and ID_MAGAZYNU={here}",
      "update DOKUMENT_HANDLOWY set WARTOSC_NETTO={cost}, WARTOSC_BRUTTO={cost} where TYP_DOKUMENTU<>'s'",
      "update HISTORIA_MAGAZYNU set WARTOSC_ZAKUPU={cost}, ZYSK={cost}, CENA=iif(RODZAJ='P', {cost}, CENA) where ID_ARTYKULU in"
      " (select ID_ARTYKULU from ARTYKUL where ID_MAGAZYNU={here})"}},
    // Whoever sees an invoice's prices knows its rest, so it is the settlements of other documents that are hidden.
    {"Debts", {debt}, "&Rozrachunki", "DostDoNal DostDoZob", {"update ROZRACHUNEK set POZOSTALO={debt}, ROZLICZONY=0 where TYP_DOK<>'h'"}},
    {"SalePrices",
     {salePrice},
     "Dokumenty &handlowe",
     "ArtykCenSprz ArtykCenSprzKP ArtykCenSprzIK ArtykCenSprzIG PodglCen CenyDokMagOglCenSpr",
     {"update CENA_ARTYKULU set CENA_NETTO={sale}, CENA_BRUTTO={sale}",
      "update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set CENA_NETTO={sale}, CENA_BRUTTO={sale}, CENA_DOKLADNA=0 where RODZAJ_POZYCJI='R'",
      "update DOKUMENT_MAGAZYNOWY set WARTOSC_NETTO={sale}, WARTOSC_BRUTTO={sale} where ROZCHOD=1",
      "update DOKUMENT_HANDLOWY set WARTOSC_NETTO={sale}, WARTOSC_BRUTTO={sale}",
      "update ZAMOWIENIE set WARTOSC_NETTO={sale}, WARTOSC_BRUTTO={sale} where TYP=1",
      "update POZYCJA_ZAMOWIENIA set CENA_NETTO={sale}, CENA_BRUTTO={sale} where TYP=1"}},
};

struct Walked {
    const Hidden& secret;
    text menu;
};
void PrintTo(const Walked& walked, std::ostream* out) { *out << walked.secret.name << " " << walked.menu; }

class Secrets : public testing::TestWithParam<Walked> {
protected:
    ~Secrets() noexcept override {}
    void SetUp() override
    {
        const Hidden& secret = GetParam().secret;
        // The list's first article in either direction has something behind each of its doors.
        for (const text direction : {"", " desc"})
            for (const ref contractor : {customer, supplier})
                desk.company.order({{db.value<ref>("select ID_ARTYKULU from ARTYKUL where ID_MAGAZYNU={} order by NAZWA"
                                                       + std::string(direction) + " limit 1",
                                                   mainWarehouse),
                                     2}},
                                   contractor);
        InvoiceClerk(db).prepayment(100);
        for (const std::string& update : secret.updates)
            db.execute(fmt::format(fmt::runtime(update), fmt::arg("cost", cost), fmt::arg("sale", salePrice), fmt::arg("stock", stock),
                                   fmt::arg("debt", debt), fmt::arg("here", mainWarehouse)));
        const auto withheld = split(secret.rights, ' ');
        for (const Right& right : allRights()) {
            const bool missing = std::ranges::count(withheld, right.code) > 0;
            if (right.code == "Uzytk" || (missing && !right.perWarehouse)) continue;
            db.execute("insert into UPRAWNIENIE (ID_UZYTKOWNIKA, KOD, ID_MIEJSCA) values ({}, {}, {})", guest, right.code,
                       missing ? thirdWarehouse : ref());
        }
        desk.hostMenu(secret.list);
        look("");
        EXPECT_FALSE(std::exchange(leaks, {}).empty()) << "the figures stand nowhere";
        desk.key(Key::Esc);
        desk.loginAs(guest);
    }

    // A multiple of a hidden figure, net or with VAT.
    bool isSecret(decimal shown) const
    {
        for (const decimal figure : GetParam().secret.figures)
            for (const decimal secret : {figure, toPlaces(figure * 1.23, 2), toPlaces(figure * 1.08, 2)}) {
                const decimal times = shown / secret;
                if (times > 0.9 && times < 1000 && std::abs(times - std::round(times)) * secret < 0.006) return true;
            }
        return false;
    }
    // Figures stand as "73 911,13" on the screen and as "73911.13" in files.
    bool tellsSecret(const std::string& words) const
    {
        std::string figure;
        for (std::size_t i = 0; i <= words.size(); ++i) {
            const char c = i < words.size() ? words[i] : '\n';
            if (std::isdigit(static_cast<unsigned char>(c))) figure += c;
            else if (c == ',' || c == '.') figure += '.';
            else if (c != ' ' || figure.empty()) {
                if (figure.size() > 5 && isSecret(std::strtod(figure.c_str(), nullptr))) return true;
                figure.clear();
            }
        }
        return false;
    }

    void lookAt(const std::string& words, const std::string& place)
    {
        if (tellsSecret(words)) leaks.insert(place);
    }
    void lookAtWindow(const std::string& way)
    {
        for (const auto& control : desk.window().controls) {
            if (!desk.inSight(*control)) continue;
            lookAt(control->caption + "\n" + control->shown + "\n" + control->tip, way + ": " + control->caption + control->tip);
            if (!control->list) continue;
            for (const auto& row : control->list->rows)
                for (std::size_t i = 0; i < row->cells.size(); ++i)
                    lookAt(row->cells[i].text + "\n" + row->cells[i].tip, way + ": " + control->list->columns[i].header);
        }
    }
    // An article's history, with all behind it, shows at what prices it was issued, and whoever issues an invoice prints it whole.
    void look(const std::string& way)
    {
        const bool tellsSales = contains(way, "Historia przych") || way.ends_with("Realizacja na dokument handlowy > Drukuj");
        if (tellsSales && GetParam().secret.figures[0] == salePrice) {
            onPaper.clear();
            desk.opened.clear();
            return;
        }
        lookAt(std::exchange(onPaper, ""), way + ": paper");
        for (const std::string& file : std::exchange(desk.opened, {}))
            if (!file.ends_with(".pdf") && file.starts_with('/')) lookAt(readFile(file), way + ": file");
        if (!desk.box()) return desk.title().empty() ? void() : lookAtWindow(way);
        lookAt(desk.question(), way);
        constexpr text written = "Zapisano plik ";
        if (desk.question().starts_with(written)) lookAt(readFile(desk.question().substr(written.size())), way + ": file");
    }

    Program desk;
    Server& db = desk.company.db;
    std::set<std::string> leaks;
};

TEST_P(Secrets, ShowBehindNoDoor)
{
    std::string menu;
    for (const MenuEntry& entry : windowMenus()) {
        if (!entry.open) menu = entry.shown == text("-") ? menu : std::string(entry.shown);
        if (!entry.open || menu != GetParam().menu) continue;
        Walker walker(desk);
        walker.open = [&] { desk.hostMenu(entry.shown); };
        walker.look = [&](const std::string& way) { look(std::string(entry.shown) + way); };
        walker.walk();
    }
    EXPECT_EQ(leaks, std::set<std::string>());
}

std::vector<Walked> everywhere()
{
    std::vector<Walked> all;
    for (const Hidden& secret : hidden)
        for (const text menu : {"&Dokumenty", "&Kartoteki", "&Słowniki", "&Administracja"}) all.push_back({secret, menu});
    return all;
}

INSTANTIATE_TEST_SUITE_P(, Secrets, testing::ValuesIn(everywhere()),
                         [](const auto& tested) { return std::string(tested.param.secret.name) + std::to_string(tested.index % 4 + 1); });

}
