// The deliveries of an article: to look at, or to choose the one that an issue takes its goods from.
#include "kontrahent/buffer.hpp"
#include "kontrahent/chosen.hpp"
#include "kontrahent/dictionaries.hpp"
#include "kontrahent/dictionaries/deliverycriteria.hpp"
#include "kontrahent/dictionaries/positionfields.hpp"
#include "platform/common/dialogs/daterange.hpp"
#include "platform/common/dialogs/fieldsofrow.hpp"
#include "platform/services/additionalfields.hpp"
#include "platform/services/extensions/tables.hpp"
#include "platform/services/filters.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/session.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/artykul.hpp"

namespace {

constexpr auto positionRegister = DeliveryCriteria::positionRegister, positionKey = "id_poz_dok_mag";
constexpr auto clearAllCaption = "Kasuj wszystkie filtry <Ctrl+F10>", clearCriteriaCaption = "Kasuj filtr dostawy <Ctrl+F8>";
constexpr byte withWindow = 0, silently = 1, loadFilter = 14;
constexpr int32 afterAllDocuments = 99999;
constexpr int byDate = 2, byPrice = 3, subMenu = 2;

DeliveryCriteria lastCriteria;  // from one opening to the next
const OfUser deliveryFilter{lastCriteria};

struct Delivery : Group {
    static constexpr auto table = "DOSTAWY_ARTYKULU";
    static constexpr bool inMemory = true;
    COLUMN(ref,        ID_POZ_DOK_MAG, "key");
    COLUMN(ref,        ID_DOK_MAG);
    COLUMN(Text<50>,   KONTRAHENT);
    COLUMN(Text<70>,   NUMER);
    COLUMN(Text<30>,   NUMERDH);
    COLUMN(date,       DATA);
    COLUMN(Decimal<2>, CENA_NETTO);
    COLUMN(Decimal<2>, CENA_BRUTTO);
    COLUMN(Decimal<4>, BYLO);
    COLUMN(Decimal<4>, DOSTEPNE);
    COLUMN(Decimal<4>, ZAREZERWOWANO);
    COLUMN(Text<50>,   NR_SERII);
    COLUMN(date,       DATA_WAZNOSCI);
    COLUMN(Text<500>,  OPIS);
    COLUMN(Text<100>, POLE1);
    COLUMN(Text<100>, POLE2);
    COLUMN(Text<100>, POLE3);
    COLUMN(Text<100>, POLE4);
    COLUMN(Text<100>, POLE5);
    COLUMN(Text<100>, POLE6);
    COLUMN(Text<100>, POLE7);
    COLUMN(Text<100>, POLE8);
    COLUMN(Text<100>, POLE9);
    COLUMN(Text<100>, POLE10);
};

class DostawyArtykulu final : public WINDOWMANAGER {
public:
    DostawyArtykulu(date asOf, Chosen* chosen)
        : WINDOWMANAGER("DostawyArtykulu", "Dostawy artykułu"), chosen(chosen), day(asOf > 0 ? asOf : TODAY())
    {
        parameters = "Dostawy_artykulu";
        help("kar_tow.htm");
        remember("wszystkie", showAll);
        takesScans(&DostawyArtykulu::takeScan);
        onKey(Key::F5, &DostawyArtykulu::load);
        onKey(Key::Ctrl + Key::F8, &DostawyArtykulu::clearCriteria);
        onKey(Key::Ctrl + Key::F9, &DostawyArtykulu::clearDates);
        Rows.tip = "Lista dostaw.";
        Rows.emptyText = "Brak dostaw";
        Rows.SetSort(byDate);
        Select.standard = true;
        Sort.Search.hidden = Dates.FILTRDROPD.hidden = true;
        Tables.hidden = SPRAWDZTABELEDODATKOWE(positionRegister) == 0;
        layout(column(row(Article, stretch(), Day, All),
                      row(Sort.Order, Sort.Direction, stretch(), Search, Filter, SavedFilters, Dates.FILTRCZASU, Clear, ClearSome), Rows,
                      row(Select, InstanceCodes, Fields, Tables, stretch(), Close)));
    }
private:
    // --- Opening and closing
    void Open() override
    {
        WINDOWMANAGER::Open();
        All.disabled = settingIs("s", "DataZakSprzDostawa", "Blokuj");
        if (All.disabled) showAll = 0;
        if (seesPrices)
            salePrice = one<decimal>("select HX_Func_CenaNettoBazowa(ID_ARTYKULU, ID_CENY_DOM) from ARTYKUL where ID_ARTYKULU={}", article);
        buildMenu();
        load();
    }

    std::vector<Column> columns()
    {
        const std::string quantity = same(GLO::ILOSCARTBEZPRZECINKA, "Tak") ? "@n-14_" : "@n-14_`4", money = "@n-14_`2";
        const std::string received = "Ilość pierwotna z dostawy";
        std::vector<Column> all{
            {"Nazwa dostawcy", DOST.KONTRAHENT, "", 17},
            {"Dok.magazynowy", DOST.NUMER, "", 15},
            {"Dok. handlowy", DOST.NUMERDH, "", 12},
            {"Data", DOST.DATA},
            {.header = "Cena netto", .field = DOST.CENA_NETTO, .picture = money, .width = 9, .forbidden = !seesPrices},
            {.header = "Marża [%]",
             .field = margin,
             .picture = money,
             .width = 8,
             .forbidden = !seesPrices,
             .tip = "Marża liczona w stosunku do domyślnej ceny sprzedaży"},
            {.header = "Cena brutto", .field = DOST.CENA_BRUTTO, .picture = money, .width = 10, .forbidden = !seesPrices},
            {.header = received, .field = DOST.BYLO, .picture = quantity, .width = 12, .tip = received},
            {"Ilość dostępna", DOST.DOSTEPNE, quantity, 12},
            {"Zarezerwowano", DOST.ZAREZERWOWANO, quantity, 13},
            {"Nr serii", DOST.NR_SERII, "", 11},
            {"Data ważności", DOST.DATA_WAZNOSCI},
            {"Opis", DOST.OPIS, "", 20},
        };
        for (std::size_t number = 1; number <= std::tuple_size_v<Texts10>; ++number)
            all.push_back({.field = DOST.record().field("POLE" + std::to_string(number)), .width = 15});
        namePositionFields(all);
        return all;
    }

    std::vector<SortOrder> sorts()
    {
        auto by = [this](const char* name, Field field) { return SortOrder{name, {field, DOST.ID_DOK_MAG}, Locator::None}; };
        return {by("dostawca", DOST.KONTRAHENT),
                by("data", DOST.DATA),
                by("cena", DOST.CENA_NETTO),
                by("ilość", DOST.BYLO),
                by("nr serii", DOST.NR_SERII),
                by("data ważności", DOST.DATA_WAZNOSCI),
                by("opis", DOST.OPIS)};
    }

    void buildMenu()
    {
        POPUPCLASS& menu = Rows.Popup;
        menu.add(Select);
        if (choosing) takeAllItem = &menu.add("Rozchoduj ilość dostępną z dostawy", &DostawyArtykulu::chooseAllAvailable, "wybierz");
        menu.add(InstanceCodes);
        menu.separator();
        menu.add(Filter, "Filtr dostawy");
        menu.add("Kasuj filtr", {}, "kasuj_filtry");
        addResets(menu, subMenu);
        menu.separator();
        menu.add("Eksport do Excela", &DostawyArtykulu::exportRows, "export");
    }

    void addResets(POPUPCLASS& menu, int level)
    {
        menu.add(clearAllCaption, &DostawyArtykulu::clearCriteria, "", level);
        menu.separator(level);
        menu.add(clearCriteriaCaption, &DostawyArtykulu::clearCriteria, "", level);
    }

    void Reset() override
    {
        InstanceCodes.disabled = Fields.disabled = Tables.disabled = Rows.empty();
        Select.disabled = !choosing || Rows.empty() || !Rows.finds();
        if (takeAllItem) takeAllItem->disabled = Select.disabled;
    }

    byte TakeWindowEvent() override
    {
        if (event() == Event::Reload) load();
        return WINDOWMANAGER::TakeWindowEvent();
    }

    byte Kill() override
    {
        lastCriteria = criteria;
        return WINDOWMANAGER::Kill();
    }

    // --- Rows
    // What the user may not see is never read, so neither an order nor an export gives it away.
    std::string source(const std::string& condition) const
    {
        const bool names = may("ArtykNazwyKontr", warehouse), stock = may("ArtykOgladStanow", warehouse);
        return sqlText("(select p.ID_POZ_DOK_MAG, t.id_dok_mag as ID_DOK_MAG,"
                       " iif({}, dm.KONTRAHENT, '**********') collate polish as KONTRAHENT,"
                       " dm.NUMER || iif(t.numer_ost_kor = '', '', ' (kor. ' || t.numer_ost_kor || ')') as NUMER, dm.NUMERDH, p.DATA,"
                       " iif({}, t.cena_netto, 0) as CENA_NETTO, iif({}, t.cena_brutto, 0) as CENA_BRUTTO, iif({}, t.bylo, 0) as BYLO,"
                       " iif({}, t.bylo - t.wydano - t.zarezerwowano, 0) as DOSTEPNE, t.zarezerwowano as ZAREZERWOWANO,"
                       " p.NR_SERII, p.DATA_WAZNOSCI, p.OPIS, p.POLE1, p.POLE2, p.POLE3, p.POLE4, p.POLE5, p.POLE6, p.POLE7, p.POLE8,"
                       " p.POLE9, p.POLE10 from dbo.HX_Func_RozchodyDostaw({}, {}) t"
                       " cross join DOKUMENT_MAGAZYNOWY_V dm on dm.ID_DOK_MAGAZYNOWEGO = t.id_dok_mag"
                       " cross join POZYCJA_DOKUMENTU_MAGAZYNOWEGO p on p.ID_POZ_DOK_MAG = t.id_ost_korekty where p.POZ_PRZYCHODU_OK = 1",
                       names, seesPrices, seesPrices, stock, stock, article, showAll ? date(afterAllDocuments) : day)
               + (condition.empty() ? "" : " and " + condition) + ")";
    }

    void load()
    {
        const std::string condition = FILTRDOSTAW(criteria, silently);
        Filter.on = !condition.empty();
        Filter.icon = Filter.on ? "filtryes" : "filtrno";
        Rows.setSource(source(condition));
        backToFirst();
    }

    void backToFirst()
    {
        Rows.first();
        select(Rows);
    }

    void fill(Row& row)
    {
        margin = salePrice == 0 ? 0 : (salePrice - DOST.CENA_NETTO) / salePrice * 100;
        row[Rows.sorts[std::size_t(Rows.sortNumber() - 1)].fields[0]].bold = true;
        row[DOST.CENA_BRUTTO].bold = Rows.sortNumber() == byPrice;
    }

    void exportRows() { EXPORTBROWSERTOEXCEL(Rows); }

    // --- Choosing
    void choose() { answer(0); }

    void chooseAllAvailable()
    {
        Rows.UpdateViewRecord();
        answer(DOST.DOSTEPNE);
    }

    void answer(decimal quantity, text instanceCode = "")
    {
        if (!choosing || Rows.empty()) return;
        Rows.UpdateViewRecord();
        chosen->delivery = DOST.ID_POZ_DOK_MAG;
        chosen->instanceCode = instanceCode;
        if (quantity > 0) {
            chosen->quantity = Quantity::inStorageUnits(quantity);
            chosen->toPay = 0;  // a label tells it for its own quantity only
        }
        finish(completed);
    }

    bool chooseSerial(const std::string& serial)
    {
        const bool found = Rows.locateWhere(sqlText("A.NR_SERII={}", serial));
        if (found) choose();
        else MSG_OSTRZEZENIE("Dostawa o wprowadzonym nr serii " + serial + " nie została znaleziona!");
        return found;
    }

    static bool askForSerial(std::string& serial) { return OKNOKODUEGZSERII(serial, serial.empty(), "Nr serii") == 1 && !serial.empty(); }

    void search()
    {
        select(Rows);
        if (std::string serial; askForSerial(serial)) chooseSerial(serial);
    }

    void takeScan(text scanned)
    {
        for (std::string serial = CLIP(scanned); !serial.empty() && !chooseSerial(serial);)
            if (!askForSerial(serial)) return;
    }

    // --- Filters
    void editCriteria()
    {
        select(Rows);
        FILTRDOSTAW(criteria, withWindow);
        if (GLOBALRESPONSE == completed) load();
    }

    void chooseSavedCriteria()
    {
        select(Rows);
        GLOBALREQUEST = loadFilter;
        LISTAFILTROWAPLIKACJI_BRW(criteria.listKey, criteria);
        if (GLOBALRESPONSE == completed) load();
    }

    void clearCriteria()
    {
        criteria = {};
        load();
    }

    void clearDates() { Dates.clear(); }

    void offerResets()
    {
        POPUPCLASS menu{*this};
        addResets(menu, 1);
        menu.ASK(&ClearSome);
        select(Rows);
    }

    // --- What hangs on the delivery's position
    void openInstanceCodes()
    {
        select(Rows);
        const std::string code = KODY_EGZEMPLARZOWE_BRW(Rows.id(), CodesOf::warehousePosition, choosing ? selectRecord : viewRecord);
        if (!code.empty()) answer(1, code);
    }

    // The form of an open document would write its own values back.
    bool mayChange(ref position) const
    {
        const ref type = one<ref>("select d.ID_TYPU from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p join DOKUMENT_MAGAZYNOWY d"
                                  " on d.ID_DOK_MAGAZYNOWEGO=p.ID_DOK_MAGAZYNOWEGO"
                                  " where p.ID_POZ_DOK_MAG={} and d.SEMAFOR is null",
                                  position);
        return type && may("EDokMag", warehouse, type);
    }

    void editFields()
    {
        select(Rows);
        const ref position = Rows.id();
        editFieldsOfRow(positionRegister, position, mayChange(position) ? changeRecord : viewRecord);
        Rows.reload();
    }

    void editTables()
    {
        select(Rows);
        TABELE_DODATKOWE(positionRegister, Rows.id());
    }

    const ref article = ART.ID_ARTYKULU, warehouse = ART.ID_MAGAZYNU;
    Chosen* const chosen;
    const bool choosing = chosen != nullptr, seesPrices = may("ArtykCenOZ", warehouse);
    std::string name = ART.NAZWA;
    date day;
    byte showAll = 0;
    decimal salePrice = 0;
    Decimal<2> margin;
    DeliveryCriteria criteria = lastCriteria;
    Buffer<Delivery> DOST{"DOST"};
    POPUPCLASS::Item* takeAllItem = nullptr;

    Label Article{*this, "", name, {.bold = true}};
    Label Day{*this, "Na dzień", day};
    Check All{*this,
              "&Wszystkie",
              showAll,
              {.accepted = &DostawyArtykulu::load,
               .skipped = true,
               .tip = "Pokaż wszystkie dostawy (z uwzględnieniem dostaw po dacie Na dzień)."}};
    Browse Rows{
        *this, DOST, columns(), {.sorts = sorts(), .row = &DostawyArtykulu::fill, .chosen = &DostawyArtykulu::choose, .whole = true}};
    SortBox Sort{*this, Rows, &DostawyArtykulu::backToFirst};
    DateRangeFilter Dates{*this, Rows, ""};  // goods of an old delivery must not vanish from the choice
    Button Search{*this, "", &DostawyArtykulu::search, {.icon = "szukaj", .tip = "Szukaj numeru serii."}};
    Button Filter{*this, command::filter, &DostawyArtykulu::editCriteria, {.tip = "Filtr dostaw."}};
    Button SavedFilters{*this, command::savedFilters, &DostawyArtykulu::chooseSavedCriteria, {.tip = "Lista zapisanych filtrów artykułów"}};
    Button Clear{*this, command::clearFilters, &DostawyArtykulu::clearCriteria};
    Button ClearSome{*this, "", &DostawyArtykulu::offerResets, {.icon = "rozwin2", .skipped = true, .tip = "Kasuj filtry wariantowo."}};
    Button Select{*this, "Wybierz", &DostawyArtykulu::choose, {.icon = "wybierz", .key = Key::Enter}};
    Button InstanceCodes{
        *this, "Kody egzemplarzowe", &DostawyArtykulu::openInstanceCodes, {.icon = "kod_egzemplarzowy", .key = Key::Ctrl + 'E'}};
    Button Fields{*this, command::additionalFields, &DostawyArtykulu::editFields};
    Button Tables{*this, command::additionalTables, &DostawyArtykulu::editTables, {.tip = "Tabele dodatkowe."}};
    Button Close{*this, command::close, &WINDOWMANAGER::closes};
};

}

void DOSTAWYARTYKULU(date day) { DostawyArtykulu{day, nullptr}.Run(); }

bool chooseDelivery(Chosen& chosen, date day)
{
    Chosen withDelivery = chosen;
    withDelivery.delivery = 0;
    DostawyArtykulu{day, &withDelivery}.Run();
    if (!withDelivery.delivery) return false;
    chosen = withDelivery;
    return true;
}
