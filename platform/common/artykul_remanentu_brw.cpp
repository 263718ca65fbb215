#include "platform/common/printouts/printouts.hpp"
#include "platform/common/stocktaking.hpp"
#include "platform/kadris/browse.hpp"
#include "platform/services/articlerights.hpp"
#include "platform/services/command.hpp"
#include "platform/services/documentrights.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/dokument_magazynowy.hpp"
#include "platform/tables/rem_artykul_v.hpp"

namespace {
class StockTaking final : public WINDOWMANAGER {
public:
    explicit StockTaking(ref document) : WINDOWMANAGER("Artykul_Remanentu_Brw", "Spis z natury"), document(document)
    {
        layout(column(row(Sort, stretch(), OnlyDifferences), Counted, row(Print, Buttons)));
    }
private:
    byte Init() override
    {
        const auto found = records<DokumentMagazynowy>("select * from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO={}", document);
        if (found.empty()) return refuse("Nie znaleziono dokumentu magazynowego!");
        if (!maySee(found[0])) return refuse(withMissingRight("Brak uprawnień na oglądanie dokumentów magazynowych!", "ODokMag"));
        title += ": " + found[0].NUMER;
        Counted.columnOf(before).forbidden = Counted.columnOf(difference).forbidden = OnlyDifferences.hidden = !maySeeStockBefore(found[0]);
        return WINDOWMANAGER::Init();
    }

    void Reset() override { Counted.setFilter(onlyDifferences ? "A.ILOSC<>A.STAN" : ""); }

    void fill(Row& row)
    {
        const decimal factor = REMAV.PRZELICZNIK != 0 ? decimal(REMAV.PRZELICZNIK) : 1;
        before = REMAV.STAN / factor;
        counted = REMAV.ILOSC / factor;
        difference = counted - before;
        if (difference != 0) row[difference].colour = difference < 0 ? rgb(192, 0, 0) : rgb(0, 120, 0);
    }

    void print() { WYBIERZ_RAPORT("QZ_REM", "", document); }

    ref document;
    byte onlyDifferences = 0;
    Decimal<4> before, counted, difference;
    Browse Counted{*this,
                   REMAV,
                   {{"Artykuł", REMAV.NAZWA},
                    {"Indeks", REMAV.INDEKS_KATALOGOWY, "", 14},
                    {"J.m.", REMAV.JEDNOSTKA, "", 5},
                    {"Stan przed", before, "@n-14_`3"},
                    {"Policzono", counted, "@n-14_`3"},
                    {"Różnica", difference, "@n-14_`3b"}},
                   {.sorts = {{"nazwa", {REMAV.NAZWA}}, {"indeks", {REMAV.INDEKS_KATALOGOWY}}},
                    .range = {{REMAV.ID_DOK_MAGAZYNOWEGO, document}},
                    .row = &StockTaking::fill}};
    SortBox Sort{*this, Counted};
    Check OnlyDifferences{*this, "Tylko &różnice", onlyDifferences};
    Button Print{*this, command::print, &StockTaking::print};
    ListButtons Buttons{*this, Counted};
};
}

void ARTYKUL_REMANENTU_BRW(ref document) { StockTaking(document).Run(); }
