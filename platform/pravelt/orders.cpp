#include "platform/kadris/browse.hpp"
#include "platform/kadris/tables/artykul.hpp"
#include "platform/kadris/tables/kontrahent.hpp"
#include "platform/kadris/tables/pozycje_zlecenia.hpp"
#include "platform/kadris/tables/zlecenie_produkcyjne.hpp"
#include "platform/pravelt/production.hpp"
#include "platform/vestran/rights.hpp"
#include "platform/vestran/sql.hpp"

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
    byte Init() override { return allowedOrWarned("ArtykProdukcjaOglad") ? WINDOWMANAGER::Init() : notifyLevel; }

    void Reset() override
    {
        Orders.setFilter(onlyOpen ? "A.STAN=0" : "");
        Done.hidden = !POBIERZUPRAWNIENIE("ArtykProdukcja");
    }

    void fill(Row&) { state = order.STAN ? "tak" : ""; }

    void toggleDone()
    {
        if (runOrWarn("update ZLECENIE_PRODUKCYJNE set STAN={} where ID_ZLECENIA={}", !order.STAN, order.ID_ZLECENIA)) Orders.reload();
    }

    Buffer<ZlecenieProdukcyjne> order{"ZLEC"};
    Buffer<PozycjeZlecenia> product{"POZZLEC"};
    byte onlyOpen = 1;
    std::string state;
    Browse Orders{*this, order,
                  {{"Numer", order.NUMER, "", 12}, {"Data", order.DATA}, {"Produkt", ART1.NAZWA}, {"Ilość", product.ILOSC, "@n14_`3"},
                   {"J.m.", product.JEDNOSTKA, "", 5}, {"Dla kontrahenta", KON1.NAZWA, "", 24}, {"Wykonane", state, "", 9}},
                  {.range = {{order.ID_MAGAZYNU, GLO::ID_MAGAZYNU}},
                   .joins = {{product, "B.ID_ZLECENIA=A.ID_ZLECENIA"}, {ART1, "C.ID_ARTYKULU=B.ID_ARTYKULU"},
                             {KON1, "D.ID_KONTRAHENTA=A.ID_KONTRAHENTA"}},
                   .row = &ProductionOrders::fill}};
    Check OnlyOpen{*this, "Tylko &niewykonane", onlyOpen};
    ListButtons Buttons{*this, Orders};
    Button Done{*this, "Wy&konane", &ProductionOrders::toggleDone,
                {.key = Key::F4, .tip = "Oznacza zlecenie jako wykonane lub cofa to oznaczenie"}};
};
}

void showProductionOrders() { ProductionOrders().Run(); }
