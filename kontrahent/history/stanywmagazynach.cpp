// The stock of an article in every warehouse that has one of its catalogue index.
#include "kontrahent/dictionaries.hpp"
#include "platform/kadris/browse.hpp"
#include "platform/kadris/lists.hpp"
#include "platform/kadris/withheld.hpp"
#include "platform/services/conditions.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/artykul.hpp"

namespace {

constexpr auto stockPicture = "@n-19_`4";

struct Stock : Group {
    COLUMN(std::string, MAGAZYN);
    COLUMN(Decimal<4>,  STAN);
    COLUMN(Decimal<4>,  ILOSCDOST);
    COLUMN(Decimal<4>,  REZERWACJA);
    COLUMN(Decimal<4>,  OD_DOSTAWCOW);
    COLUMN(Decimal<4>,  DO_ODBIORCOW);
    COLUMN(Text<20>,    JM);
    COLUMN(Text<50>,    NAZFIR);
    COLUMN(ref,         IDFIR);
    COLUMN(ref,         IDMAG);
    COLUMN(ref,         IDART);
    bool seen = true;
};

class StanyWMagazynach final : public WINDOWMANAGER {
public:
    StanyWMagazynach() : WINDOWMANAGER("StanyWMagazynach", "Stany artykułu w magazynach")
    {
        help("kar_tow.htm");
        Select.hidden = Request != selectRecord;
        Select.standard = !Select.hidden;
        Rows.chosen = &StanyWMagazynach::choose;
        Rows.Popup.add(
            "Eksport do Excela", [this] { EXPORTBROWSERTOEXCEL(Rows); }, "export");
        layout(column(row(Article, stretch(), OnlyAvailable), Rows,
                      group("Razem w magazynach", formOf(3, InStock, Available, Reserved, Expected, Promised)),
                      row(Select, stretch(), Close)));
    }
    ref chosen;
private:
    byte Init() override
    {
        if (!mayOrWarned("ArtykStanWMag", "Brak uprawnień na podgląd stanów magazynowych asortymentu w innych magazynach!"))
            return notifyLevel;
        load();
        return WINDOWMANAGER::Init();
    }

    // Articles without a catalogue index are told apart by their names, as a transfer does.
    std::string condition() const
    {
        const bool reservedCounts = numberOf(POBIERZPARAMKONF("u", "NiePokazujRezStan0")) != 0;
        return Conditions()
            .add("a.INDEKS_KATALOGOWY={}", CLIP(index))
            .when(CLIP(index).empty(), "a.NAZWA_CALA={}", wholeName)
            .equals("m.ID_FIRMY", seesOtherCompanies ? ref() : GLO::ID_FIRMY)
            .when(onlyAvailable,
                  reservedCounts ? "round(a.STAN-a.ILOSC_EDYTOWANA, 6)>0" : "round(a.STAN-a.ILOSC_EDYTOWANA-a.ZAREZERWOWANO, 6)>0")
            .sql();
    }

    void load()
    {
        const auto found = tryRecords<Stock>(
            "select rtrim(m.NAZWA) || ' (' || rtrim(m.SYMBOL) || ')' as MAGAZYN, a.STAN, a.STAN-a.ILOSC_EDYTOWANA-a.ZAREZERWOWANO as ILOSCDOST,"
            " a.ZAREZERWOWANO as REZERWACJA, a.OD_DOSTAWCOW, a.DO_ODBIORCOW, j.SKROT as JM, f.NAZWA as NAZFIR, m.ID_FIRMY as IDFIR,"
            " m.ID_MAGAZYNU as IDMAG, a.ID_ARTYKULU as IDART from MAGAZYN m cross join FIRMA f on f.ID_FIRMY=m.ID_FIRMY"
            " cross join ARTYKUL a on a.ID_MAGAZYNU=m.ID_MAGAZYNU cross join JEDNOSTKA j on j.ID_JEDNOSTKI=a.ID_JEDNOSTKI where "
            + condition() + " order by m.NAZWA");
        if (found.failed) STOP(FILEERRORMSG());
        stocks.clear();
        total = {};
        for (Stock stock : found) {
            if (stock.IDFIR == GLO::ID_FIRMY && !may("SYS", stock.IDMAG)) continue;
            stock.seen = may("ArtykOgladStanow", stock.IDMAG);
            total.seen &= stock.seen;
            if (!stock.seen) stock.STAN = stock.ILOSCDOST = 0;
            for (auto part : {&Stock::STAN, &Stock::ILOSCDOST, &Stock::REZERWACJA, &Stock::OD_DOSTAWCOW, &Stock::DO_ODBIORCOW})
                total.*part += stock.*part;
            stocks.push_back(stock);
        }
        InStock.hidden = Available.hidden = !total.seen;
        Select.disabled = stocks.empty();
        Rows.reload();
    }

    void fill(Row& row)
    {
        if (!MQ.seen) withhold(row, {MQ.STAN, MQ.ILOSCDOST});
    }

    void choose()
    {
        if (Select.hidden || stocks.empty()) return;
        if (MQ.IDFIR != GLO::ID_FIRMY) return MSG_OSTRZEZENIE("Nie można wybierać artykułów z innej firmy!");
        chosen = MQ.IDART;
        finish(completed);
    }

    static Setup sum() { return {.picture = stockPicture, .readOnly = true, .skipped = true, .width = 14}; }

    const std::string index = ART.INDEKS_KATALOGOWY, wholeName = ART.NAZWA_CALA;
    const bool seesOtherCompanies = may("ArtykStanWMagFir");
    std::string OPISARTYKULU = CLIP(ART.NAZWA) + " (" + CLIP(index) + ")";
    byte onlyAvailable = 0;
    std::vector<Stock> stocks;
    Stock MQ, total;

    Label Article{*this, "", OPISARTYKULU, {.bold = true}};
    Check OnlyAvailable{
        *this,
        "Tylko dostępne",
        onlyAvailable,
        {.accepted = &StanyWMagazynach::load, .key = Key::F7, .skipped = true, .tip = "F7 Ilość dostępna większe od zera."}};
    MemoryList Rows{*this,
                    stocks,
                    MQ,
                    {{"Magazyn", MQ.MAGAZYN, "", 24},
                     {"Stan", MQ.STAN, stockPicture, 13},
                     {"Ilość dostępna", MQ.ILOSCDOST, stockPicture, 13},
                     {"Zarezerwowano", MQ.REZERWACJA, stockPicture, 13},
                     {"Dostawcy dostarczą", MQ.OD_DOSTAWCOW, stockPicture, 16},
                     {"Odbiorcy odbiorą", MQ.DO_ODBIORCOW, stockPicture, 15},
                     {"j.m.", MQ.JM, "", 5},
                     {"Firma", MQ.NAZFIR, "", 20}},
                    &StanyWMagazynach::fill};
    Entry InStock{*this, "Stan", total.STAN, sum()}, Available{*this, "Ilość dostępna", total.ILOSCDOST, sum()};
    Entry Reserved{*this, "Zarezerwowano", total.REZERWACJA, sum()};
    Entry Expected{*this, "Dostawcy dostarczą", total.OD_DOSTAWCOW, sum()}, Promised{*this, "Odbiorcy odbiorą", total.DO_ODBIORCOW, sum()};
    Button Select{*this, command::choose, &StanyWMagazynach::choose};
    Button Close{*this, command::close, &StanyWMagazynach::closes};
};

}

ref STANYWMAGAZYNACH()
{
    StanyWMagazynach window;
    window.Run();
    return window.chosen;
}
