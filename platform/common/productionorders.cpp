#include "platform/common/production.hpp"
#include "platform/kadris/browse.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/artykul.hpp"
#include "platform/tables/kontrahent.hpp"
#include "platform/tables/pozycje_zlecenia.hpp"
#include "platform/tables/zlecenie_produkcyjne.hpp"

namespace {
class ProductionOrders final : public WINDOWMANAGER {
public:
    ProductionOrders() : WINDOWMANAGER("Zlecenie_Produkcyjne_Brw", "Zlecenia produkcyjne")
    {
        Orders.emptyText = "Brak zleceń";
        Buttons.needRows({&Done});
        layout(column(row(stretch(), OnlyOpen), Orders, row(Done, Buttons)));
    }
private:
    byte Init() override { return mayOrWarned("ArtykProdukcjaOglad") ? WINDOWMANAGER::Init() : notifyLevel; }

    void Reset() override
    {
        Orders.setFilter(onlyOpen ? "A.STAN=0" : "");
        Done.hidden = !may("ArtykProdukcja");
    }

    void fill(Row&) { state = ZLEC.STAN ? "tak" : ""; }

    void toggleDone()
    {
        if (runOrWarn("update ZLECENIE_PRODUKCYJNE set STAN={} where ID_ZLECENIA={}", !ZLEC.STAN, ZLEC.ID_ZLECENIA)) Orders.reload();
    }

    byte onlyOpen = 1;
    std::string state;
    Browse Orders{*this,
                  ZLEC,
                  {{"Numer", ZLEC.NUMER, "", 12},
                   {"Data", ZLEC.DATA},
                   {"Produkt", ART1.NAZWA},
                   {"Ilość", POZZLEC.ILOSC, "@n14_`3"},
                   {"J.m.", POZZLEC.JEDNOSTKA, "", 5},
                   {"Dla kontrahenta", KON1.NAZWA, "", 24},
                   {"Wykonane", state, "", 9}},
                  {.range = {{ZLEC.ID_MAGAZYNU, GLO::ID_MAGAZYNU}},
                   .joins = {{POZZLEC, "B.ID_ZLECENIA=A.ID_ZLECENIA"},
                             {ART1, "C.ID_ARTYKULU=B.ID_ARTYKULU"},
                             {KON1, "D.ID_KONTRAHENTA=A.ID_KONTRAHENTA"}},
                   .row = &ProductionOrders::fill}};
    Check OnlyOpen{*this, "Tylko &niewykonane", onlyOpen};
    ListButtons Buttons{*this, Orders};
    Button Done{*this,
                "Wy&konane",
                &ProductionOrders::toggleDone,
                {.icon = "wybierz", .key = Key::F4, .tip = "Oznacza zlecenie jako wykonane lub cofa to oznaczenie"}};
};
}

void showProductionOrders() { ProductionOrders().Run(); }
