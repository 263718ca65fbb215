// Purchase prices and stock of the main warehouse, and a user who may see those of the second one alone: wherever the lists' menus and
// buttons lead, and the windows' behind them, neither shows, nor a sum of them.
#include "dokument/commercial.hpp"
#include "dokument/orders.hpp"
#include "dokument/warehouse.hpp"
#include "kontrahent/articles.hpp"
#include "platform/common/printouts/files.hpp"
#include "platform/desk/fixture.hpp"
#include "platform/desk/walker.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/session.hpp"
#include "platform/tables/globals.hpp"
#include "zelkorin/contractors.hpp"
#include <cmath>
#include <fmt/format.h>
#include <gtest/gtest.h>

using namespace sample;

namespace {

constexpr decimal secretPrice = 73911.13, secretStock = 41273.57;

// A multiple of a secret, net or with VAT.
bool isSecret(decimal figure)
{
    for (const decimal secret : {secretPrice, toPlaces(secretPrice * 1.23, 2), toPlaces(secretPrice * 1.08, 2), secretStock}) {
        const decimal times = figure / secret;
        if (times > 0.9 && times < 1000 && std::abs(times - std::round(times)) * secret < 0.006) return true;
    }
    return false;
}

// Figures stand as "73 911,13" on the screen and as "73911.13" in files.
bool tellsSecret(const std::string& words)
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

struct WalkedList {
    text name;
    std::function<void()> open;
    ref warehouse;  // where he is at work
};
void PrintTo(const WalkedList& start, std::ostream* out) { *out << start.name; }

class Secrets : public testing::TestWithParam<WalkedList>, public AtDesk {
protected:
    void SetUp() override
    {
        for (const char* hidden :
             {"update ARTYKUL set CENA_ZAKUPU_NETTO={0}, CENA_ZAKUPU_BRUTTO={0}, STAN={1} where ID_MAGAZYNU={2}",
              "update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set CENA_NETTO={0}, CENA_BRUTTO={0}, CENA_DOKLADNA=0 where RODZAJ_POZYCJI='P'"
              " and ID_ARTYKULU in (select ID_ARTYKULU from ARTYKUL where ID_MAGAZYNU={2})",
              "update TABELA_POWIAZAN_POZYCJI set KOSZT_NETTO={0}, KOSZT_BRUTTO={0}",
              "update DOKUMENT_MAGAZYNOWY set WARTOSC_NETTO={0}, WARTOSC_BRUTTO={0} where PRZYCHOD=1 and ID_MAGAZYNU={2}",
              "update DOKUMENT_HANDLOWY set WARTOSC_NETTO={0}, WARTOSC_BRUTTO={0} where TYP_DOKUMENTU<>'s'",
              "update HISTORIA_MAGAZYNU set WARTOSC_ZAKUPU={0}, ZYSK={0}, CENA=iif(RODZAJ='P', {0}, CENA) where ID_ARTYKULU in"
              " (select ID_ARTYKULU from ARTYKUL where ID_MAGAZYNU={2})"})
            db.execute(fmt::format(fmt::runtime(hidden), secretPrice, secretStock, mainWarehouse));
        for (const Right& right : allRights())
            if (right.code != "Uzytk")
                db.execute("insert into UPRAWNIENIE (ID_UZYTKOWNIKA, KOD, ID_MIEJSCA) values ({}, {}, {})", guest, right.code,
                           right.code == "ArtykCenOZ" || right.code == "ArtykOgladStanow" ? secondWarehouse : ref());
        desk.run([] { login(guest, company, GetParam().warehouse); });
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
    void look(const std::string& way)
    {
        for (const std::string& file : desk.opened)
            if (file.ends_with(".csv")) lookAt(readFile(file), way + ": file");
        desk.opened.clear();
        if (!desk.box()) return desk.title().empty() ? void() : lookAtWindow(way);
        lookAt(desk.question(), way);
        constexpr text written = "Zapisano plik ";
        if (desk.question().starts_with(written)) lookAt(readFile(desk.question().substr(written.size())), way + ": file");
    }

    Walker walker{desk};
    std::set<std::string> leaks;
};

TEST_P(Secrets, ShowBehindNoDoor)
{
    walker.open = [&] { desk.open(GetParam().open); };
    walker.look = [&](const std::string& way) { look(way); };
    walker.walk();
    EXPECT_EQ(leaks, std::set<std::string>());
    EXPECT_GT(walker.seen.size(), 10u);
}

INSTANTIATE_TEST_SUITE_P(, Secrets,
                         testing::Values(WalkedList{"Articles", ARTYKUL_BRW, mainWarehouse},
                                         WalkedList{"Contractors", [] { KONTRAHENT_BRW(); }, mainWarehouse},
                                         WalkedList{"WarehouseDocuments", [] { DOKUMENT_MAGAZYNOWY_BRW(); }, secondWarehouse},
                                         WalkedList{"Invoices", DOKUMENT_HANDLOWY_BRW, secondWarehouse},
                                         WalkedList{"Orders", ZAMOWIENIE_BRW, mainWarehouse}),
                         [](const auto& tested) { return std::string(tested.param.name); });

}
