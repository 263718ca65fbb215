// Every receipt and issue of one article.
#include "kontrahent/dictionaries.hpp"
#include "kontrahent/dictionaries/positionfields.hpp"
#include "kontrahent/history/history.hpp"
#include "platform/common/dialogs/daterange.hpp"
#include "platform/procedures/warehouse/costs.hpp"
#include "platform/services/additionalfields.hpp"
#include "platform/services/conditions.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/artykul.hpp"
#include "platform/tables/historia_magazynu.hpp"
#include "platform/values/pictures.hpp"
#include <fmt/format.h>

namespace history {
namespace {

constexpr auto listKey = "Historia_obrotow_magazynowych";
constexpr byte withWindow = 0, silently = 1, ofListedRows = 0;

// The columns of the list and what a movement shows in them.
class MovementRows {
public:
    std::vector<Column> columns()
    {
        const std::string quantity = quantityPicture(), amounts = "PRZYCHODY I ROZCHODY";
        std::vector<Column> all;
        auto add = [&](text group, std::initializer_list<Column> columns) {
            for (const Column& column : columns) all.emplace_back(column).group = group;
        };
        add("DOKUMENT MAGAZYNOWY", {{"Numer dokumentu", HIS.NUMER, "", 16},
                                    {"K", HIS.KOREKTA, Column::iconOnly},
                                    {"Data", HIS.DATA},
                                    {"Kontrahent", HIS.KONTRAHENT, "", 18}});
        add("DOKUMENT HANDLOWY", {{"Numer dokumentu", more.NUMER, "", 16}, {"Data", more.DATA_WYSTAWIENIA}});
        add(amounts, {{"Przychody", HIS.ILOSC, quantity, 11},
                      {"Rozchody", issued, quantity, 11},
                      {"Pozostało", HIS.POZOSTALO, quantity, 11},
                      {"Cena", HIS.CENA, moneyPicture, 9},
                      {"Cena wal.", HIS.CENA_NETTO_WALUTA, moneyPicture, 9},
                      {"Wartość", HIS.WARTOSC, moneyPicture, 10},
                      {"Wartość wal.", HIS.WARTOSC_NETTO_WALUTA, moneyPicture, 11},
                      {"Wartość zakupu", HIS.WARTOSC_ZAKUPU, moneyPicture, 13},
                      {"Wartość zakupu wal.", HIS.WARTOSC_ZAKUPU_WALUTA, moneyPicture, 16},
                      {"Zysk", HIS.ZYSK, moneyPicture, 10}});
        add("Opis pozycji", {{"Data ważności", more.DATA_WAZNOSCI}, {"Nr serii", more.NR_SERII, "", 12}, {"Opis", more.OPIS, "", 24}});
        addAdditionalFields(all);
        return all;
    }

    // An order by what the user may not see would give it away, so it is the order by date for him.
    std::vector<SortOrder> sorts() const
    {
        auto by = [](const char* name, Field field, bool seen = true, bool descending = false) {
            return SortOrder{.name = name, .fields = {seen ? field : Field(HIS.DATA)}, .locator = Locator::Step, .descending = descending};
        };
        return {by("data", HIS.DATA),
                by("numer", HIS.NUMER),
                by("cena", HIS.CENA, seesCosts),
                by("cena wal.", HIS.CENA_NETTO_WALUTA, seesCosts),
                by("wartość", HIS.WARTOSC, seesCosts),
                by("wartość wal.", HIS.WARTOSC_NETTO_WALUTA, seesCosts),
                by("wartość zakupu", HIS.WARTOSC_ZAKUPU, seesCosts),
                by("wartość zakupu wal.", HIS.WARTOSC_ZAKUPU_WALUTA, seesCosts),
                by("zysk", HIS.ZYSK, seesCosts),
                by("data malejąco", HIS.DATA, true, true),
                by("kontrahent", HIS.KONTRAHENT, names.suppliers && names.customers),
                by("przychody/rozchody", HIS.ILOSC),
                by("przychody/rozchody malejąco", HIS.ILOSC, true, true)};
    }

    void fill(Row& row, const Field& sorted)
    {
        readMore();
        const bool receipt = HIS.RODZAJ == "P";
        issued = HIS.ILOSC;
        row[receipt ? Field(issued) : Field(HIS.ILOSC)].shown = "";
        if (!receipt) row[HIS.POZOSTALO].shown = "";
        if (receipt && HIS.KOREKTA <= warehouse::ofQuantity) show(row, {HIS.WARTOSC_ZAKUPU, HIS.WARTOSC_ZAKUPU_WALUTA, HIS.ZYSK}, "");
        if (HIS.KOREKTA != warehouse::movement) markCorrection(row, receipt);
        withhold(row, receipt);
        row[sorted].bold = true;
        row[issued].bold = row[HIS.ILOSC].bold;
    }

private:
    struct More : Group {  // of the position and its invoice
        COLUMN(Text<30>,  NUMER);
        COLUMN(date,      DATA_WYSTAWIENIA);
        COLUMN(date,      DATA_WAZNOSCI);
        COLUMN(Text<50>,  NR_SERII);
        COLUMN(Text<500>, OPIS);
    };

    void addAdditionalFields(std::vector<Column>& all)
    {
        for (std::string& value : additional) all.push_back({.field = value, .width = 10});
        namePositionFields(all);
    }

    // Row by row: as a join it would be read for every movement that a sort looks at.
    void readMore()
    {
        const Rows found = database().query(
            "select p.POLE1, p.POLE2, p.POLE3, p.POLE4, p.POLE5, p.POLE6, p.POLE7, p.POLE8, p.POLE9, p.POLE10, h.NUMER, h.DATA_WYSTAWIENIA,"
            " p.DATA_WAZNOSCI, p.NR_SERII, p.OPIS from (select 1) left join POZYCJA_DOKUMENTU_MAGAZYNOWEGO p on p.ID_POZ_DOK_MAG={}"
            " left join DOKUMENT_HANDLOWY h on h.ID_DOKUMENTU_HANDLOWEGO=p.ID_DOK_HANDLOWEGO",
            HIS.ID_POZYCJI);
        Server::read(found, 0, more);
        for (std::size_t i = 0; i < additional.size(); ++i) additional[i] = textOf(found.rows[0][i]);
    }

    static void show(Row& row, std::initializer_list<Field> fields, text shown)
    {
        for (const Field& field : fields) row[field].shown = shown;
    }

    void markCorrection(Row& row, bool receipt)
    {
        row.colour = rgb(255, 0, 0);
        row[HIS.KOREKTA].icon = "korekta2";
        if (HIS.KOREKTA == warehouse::ofQuantity) {
            if (issued > 0) row[receipt ? Field(HIS.ILOSC) : Field(issued)].shown = "+" + format(toValue(issued), quantityPicture());
            return;
        }
        for (const Field& price : {Field(HIS.CENA), Field(HIS.CENA_NETTO_WALUTA)})
            if (receipt ? price.asNumber() >= 0 : price.asNumber() > 0 && HIS.KOREKTA == warehouse::ofIssuedPrice)
                row[price].shown = "+" + format(price.value(), moneyPicture);
    }

    void withhold(Row& row, bool receipt) const
    {
        if (!(receipt ? names.suppliers : names.customers)) row[HIS.KONTRAHENT].shown = withheld;
        if (seesCosts) return;
        show(row, {HIS.WARTOSC, HIS.WARTOSC_NETTO_WALUTA, HIS.WARTOSC_ZAKUPU, HIS.WARTOSC_ZAKUPU_WALUTA, HIS.ZYSK}, withheld);
        if (receipt || HIS.WYCENA == "Z") show(row, {HIS.CENA, HIS.CENA_NETTO_WALUTA}, withheld);
    }

    const bool seesCosts = may("ArtykCenOZ", ART.ID_MAGAZYNU);
    const SeenNames names = seenNames();
    More more;
    Texts10 additional;
    Decimal<6> issued;
};

class HistoriaArtykulu final : public WINDOWMANAGER {
public:
    explicit HistoriaArtykulu(ref contractor)
        : WINDOWMANAGER("Historia_Artykulu_Brw", "Historia obrotów magazynowych"), contractor(contractor)
    {
        parameters = listKey;
        help("kar_tow.htm");
        onKey(Key::F5, [this] { Dates.follow(); });
        onKey(Key::F2, [this] { openDocument(changing); });
        onKey(Key::Shift + Key::F2, [this] { openDocument(viewing); });
        onKey(Key::Shift + Key::F7, &HistoriaArtykulu::narrowToContractor);
        onKey(Key::Ctrl + Key::F7, &HistoriaArtykulu::clearContractor);
        onKey(Key::Ctrl + Key::F8, &HistoriaArtykulu::clearCriteria);
        onKey(Key::Ctrl + Key::F9, [this] { Dates.clear(); });
        Rows.emptyText = "Brak obrotów";
        Sort.Search.hidden = Sort.Direction.hidden = Dates.FILTRDROPD.hidden = true;
        FirstField = &Rows;
        buildMenu();
        layout(column(Article, row(Sort.Order, stretch(), Filter, Dates.FILTRCZASU, Clear, ClearSome), Rows,
                      row(Sum, Linked, stretch(), Close)));
    }
private:
    enum Request { viewing, changing };

    void buildMenu()
    {
        constexpr int subMenu = 2;
        POPUPCLASS& menu = Rows.Popup;
        menu.add(Sum);
        menu.add(Linked);
        menu.separator();
        menu.add(Filter, "Filtr dokumentu");
        if (contractor > 0) contractorItem = &menu.add("Filtr kontrahenta <Shift+F7>", &HistoriaArtykulu::narrowToContractor);
        menu.add(Dates.FILTRCZASU, "Filtr zakresu dat");
        menu.add("Kasuj filtr", {}, "kasuj_filtry");
        menu.add(Clear, "Kasuj wszystkie filtry", subMenu);
        menu.separator(subMenu);
        menu.add("Kasuj filtr dokumentu <Ctrl+F8>", &HistoriaArtykulu::clearCriteria, "", subMenu);
        if (contractor > 0) menu.add("Kasuj filtr kontrahenta <Ctrl+F7>", &HistoriaArtykulu::clearContractor, "", subMenu);
        menu.add(
            "Kasuj filtr zakresu dat <Ctrl+F9>", [this] { Dates.clear(); }, "", subMenu);
        menu.separator();
        menu.add(
            "Popraw dok. magazynowy <F2>", [this] { openDocument(changing); }, "popraw2");
        menu.add(
            "Pokaż dok. magazynowy <Shift+F2>", [this] { openDocument(viewing); }, "pokaz2");
        menu.add(
            "Eksport do Excela", [this] { EXPORTBROWSERTOEXCEL(Rows); }, "export");
    }

    void Reset() override
    {
        Dates.FILTRCZASU.on = GLO::ZAKRESPOS > 1;
        Dates.FILTRCZASU.icon = Dates.FILTRCZASU.on ? "filtrdatyyes" : "filtrdaty";
        Filter.on = !criteria.empty();
        Filter.icon = Filter.on ? "filtryes" : "filtrno";
        if (contractorItem) contractorItem->icon = ofContractor ? "filtrkontr" : "filtr_kontrah";
        // Every movement has a date. Naming it has the order by contractor read them as they lie, which takes half as long.
        const std::string condition = Conditions()
                                          .add("A.DATA>=0")
                                          .when(Dates.FILTRCZASU.on, "A.DATA " + withinGlobalDates())
                                          .add(overMovements(criteria))
                                          .add(movementsOf(ofContractor ? contractor : ref()))
                                          .when(!permitted.empty(), "((" + permitted + ") or A.id_kontrahenta is null)")
                                          .sql();
        if (const std::string added = "+" + condition; added != Rows.sqlFilter()) {
            Rows.setSqlFilter(added);
            Rows.first();
        }
        Sum.disabled = Linked.disabled = Rows.empty();
    }

    byte TakeWindowEvent() override
    {
        if (event() == Event::Reload) Rows.reload();
        return WINDOWMANAGER::TakeWindowEvent();
    }

    void fill(Row& row) { shown.fill(row, Rows.sorts[std::size_t(Rows.sortNumber() - 1)].fields[0]); }

    // --- Filters
    void editCriteria()
    {
        select(Rows);
        criteria = FiltrHistorii(withWindow);
    }
    void narrowToContractor() { ofContractor = contractor > 0; }
    void clearContractor() { ofContractor = false; }
    void clearCriteria()
    {
        FG1 = {};
        criteria.clear();
    }
    void clearAll()
    {
        clearCriteria();
        clearContractor();
        Dates.clear();
    }
    void offerResets()
    {
        POPUPCLASS menu{*this};
        menu.add("Ctrl+F10 Kasuj wszystkie filtry", &HistoriaArtykulu::clearAll);
        menu.separator();
        menu.add("Ctrl+F8 Kasuj filtr dokumentu", &HistoriaArtykulu::clearCriteria);
        menu.ASK(&ClearSome);
        select(Rows);
    }

    // --- Other windows
    void sum()
    {
        select(Rows);
        PARAMETRYRPORTUG = {};
        PARAMETRYRPORTUG.WARUNEK = Rows.filterText();
        PARAMETRYRPORTUG.FILTR = Rows.sqlFilter();
        SUMAOBRART(ofListedRows);
    }
    void showLinked()
    {
        select(Rows);
        if (HIS.ID_POZYCJI > 0) POWIAZANEPOZYCJE(std::string(HIS.RODZAJ), HIS.ID_POZYCJI);
    }
    void openDocument(Request request)
    {
        constexpr int warehouseDocument = 1;
        if (Rows.empty() || HIS.ID_DOKUMENTU <= 0) return;
        GLO::KONTEKST = fmt::format("{},{},{}", int(request), warehouseDocument, std::int64_t(HIS.ID_DOKUMENTU));
        ::post(Event::OpenDocument, GLO::WATEKAPP);
        GLO::KONTEKST = "";
    }

    const ref contractor;
    ref article = ART.ID_ARTYKULU;
    std::string heading =
        fmt::format("Artykuł: {}, nr katalogowy: {}, stan: {}", CLIP(ART.NAZWA), CLIP(ART.INDEKS_KATALOGOWY),
                    may("ArtykOgladStanow", ART.ID_MAGAZYNU) ? format(toValue(ART.STAN), quantityPicture()) : std::string(withheld));
    const std::string permitted = FILTRUPRAWTYLKOWGLISTZAZN("OKontr", 1);
    std::string criteria = FiltrHistorii(silently);
    bool ofContractor = false;
    POPUPCLASS::Item* contractorItem = nullptr;
    MovementRows shown;

    Label Article{*this, "", heading, {.bold = true}};
    Browse Rows{*this,
                HIS,
                shown.columns(),
                {.sorts = shown.sorts(), .range = {{HIS.ID_ARTYKULU, article}}, .row = &HistoriaArtykulu::fill, .layoutKey = listKey}};
    SortBox Sort{*this, Rows};
    DateRangeFilter Dates{*this, Rows, ""};  // the company's cut-off of old documents would leave movements out of the sums
    Button Filter{*this, command::filter, &HistoriaArtykulu::editCriteria, {.tip = "Filtr dokumentu."}};
    Button Clear{*this, command::clearFilters, &HistoriaArtykulu::clearAll};
    Button ClearSome{*this, "", &HistoriaArtykulu::offerResets, {.icon = "rozwin2", .skipped = true, .tip = "Kasuj filtry wariantowo."}};
    Button Sum{*this, command::sum, &HistoriaArtykulu::sum};
    Button Linked{*this, "Powiązane pozycje", &HistoriaArtykulu::showLinked, {.icon = "powiazane_pozycje", .key = Key::Ctrl + 'P'}};
    Button Close{*this, command::close, &HistoriaArtykulu::closes};
};

}
}

void HISTORIA_ARTYKULU_BRW(ref contractor) { history::HistoriaArtykulu{contractor}.Run(); }
