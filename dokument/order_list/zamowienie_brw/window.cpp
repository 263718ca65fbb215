// The list of orders of the present warehouse.
#include "dokument/frame.hpp"
#include "dokument/frame/lists/filters.hpp"
#include "dokument/order_list/admission.hpp"
#include "dokument/order_list/dialogs.hpp"
#include "dokument/order_list/zamowienie_brw/commands.hpp"
#include "dokument/order_list/zamowienie_brw/details.hpp"
#include "dokument/order_list/zamowienie_brw/registertree.hpp"
#include "dokument/orders.hpp"
#include "kontrahent/orders.hpp"
#include "platform/kadris/picking.hpp"
#include "platform/procedures/orders/reservations.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/orderrights.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/session.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include <utility>

namespace order_list {
namespace {

using document_list::DocumentRegister, document_list::DueFilter;

constexpr auto listKey = "ZAM_BRW", registerName = "Zamowienie";

DueFilter::Due TrybFiltraRealizacjiZam = DueFilter::Due::any;
const OfUser dueFilter{TrybFiltraRealizacjiZam};

std::vector<Column> orderColumns()
{
    std::vector<Column> all{
        {.field = ZAMV.ID_ZAMOWIENIA, .picture = Column::iconOnly, .fixed = true},
        {"Numer", ZAMV.NUMER, "", 16},
        {.header = "S", .field = ZAMV.STAN_ZAM, .width = 2, .tip = "Stan zamówienia"},
        {"Data", ZAMV.DATA},
        {"Kontrahent", ZAMV.KONTRAHENT, "", 26},
        {"Nr zam. klienta", ZAMV.NR_ZAMOWIENIA_KLIENTA, "", 14},
        {"Termin realizacji", ZAMV.DATA_REALIZACJI},
        {"Priorytet", ZAMV.PRIORYTET},
        {"Zaliczka", ZAMV.ZALICZKA, amountPicture, 10},
        {"Wartość netto", ZAMV.WARTOSC_NETTO, amountPicture},
        {"Wartość brutto", ZAMV.WARTOSC_BRUTTO, amountPicture},
        {"Typ", ZAMV.TYP},
        {"Tryb rezerwacji", ZAMV.TRYB_REZERWACJI},
        {"Uwagi", ZAMV.UWAGI, "@s255", 30},
    };
    document_list::addAdditionalColumns(all, ZAMV.record());
    all.insert(all.end(),
               {
                   {"Wal.", ZAMV.SYM_WAL},
                   {"Wartość netto wal.", ZAMV.WARTOSC_NETTO_WAL, amountPicture},
                   {"Wartość brutto wal.", ZAMV.WARTOSC_BRUTTO_WAL, amountPicture},
                   {.header = "R", .field = ZAMV.STAN_REALIZ, .width = 2, .tip = "Stan realizacji"},
                   {"Kurs wal.", ZAMV.PRZELICZNIK_WAL, "@n12_`4"},
                   {.header = "Zał.", .field = ZAMV.LICZBA_ZALACZNIKOW, .picture = Column::iconOnly, .width = 4, .tip = "Załączniki"},
                   {"Kod kreskowy", ZAMV.KOD_KRESKOWY, "", 16},
                   {"Pracownik", ZAMV.PRACOWNIK, "", 22},
               });
    return all;
}

std::vector<SortOrder> orderSorts()
{
    return {{"data wystawienia", {ZAMV.DATA}},
            {"numer", {ZAMV.NUMER}},
            {"termin realizacji", {ZAMV.DATA_REALIZACJI}},
            {"nr zam. klienta", {ZAMV.NR_ZAMOWIENIA_KLIENTA}},
            {"kontrahent", {ZAMV.KONTRAHENT}},
            {.name = "kwota", .fields = {ZAMV.WARTOSC_NETTO}, .condition = orderPricesVisible()},
            {"kontrahent (intuicja)", {ZAMV.KONTRAHENT}, Locator::Contains},
            {"numer (intuicja)", {ZAMV.NUMER}, Locator::Contains},
            {.name = "kod kreskowy", .fields = {ZAMV.KOD_KRESKOWY}, .locator = Locator::Contains, .marksWhileTyping = true},
            {"pracownik", {ZAMV.PRACOWNIK}}};
}

void fillRow(Row& row)
{
    document_list::colourDocument(row, ZAMV.record(), ZAMV.DOK_ZABLOKOWANY ? document_list::StateColour::blocked : noColour);
    if (ZAMV.LICZBA_ZALACZNIKOW > 0) row[ZAMV.LICZBA_ZALACZNIKOW].icon = "zalaczniki";
}

class Orders final : public WINDOWMANAGER {
public:
    Orders() : WINDOWMANAGER("Zamowienie_Brw", "Zamówienia")
    {
        using namespace Key;
        help("mag_zam.htm");
        registeredAs("Zam");
        Rows.onKey(Ctrl + F2, &Orders::changeAtPresentPrices);
        Rows.onKey(Shift + Insert, &Orders::duplicate);
        Register.refreshing = &Orders::refresh;
        Marked.narrowed = &Orders::widenForMarked;
        Marked.noneMarked = "Brak zaznaczonych zamówień";
        Operations.finished = {&Lower, &Details::show};
        Buttons.View.accepted = &Orders::view;
        Buttons.View.hidden = false;
        Buttons.needRows({&Sum, &Printouts, &FromBuffer, &Register.Attachments});
        layout(column(row(Heading, Sort, stretch(), Filters, Register.ODSWIEZB), beside(VSPLIT, Tree, above(HSPLIT, Rows, Lower)),
                      row(Marked, stretch(), FromBuffer, Generator, Sum, Printouts, Register.Attachments, Operations, Lower.Tables.Edit),
                      Buttons));
    }
private:
    byte Init() override
    {
        LADUJKOLEJKESTATUSOW();
        Operations.Choose.disabled = Generator.disabled = Request == viewRecord;
        Operations.offer(Work.operations(&Orders::changeAtPresentPrices));
        return WINDOWMANAGER::Init();
    }

    void Open() override
    {
        WINDOWMANAGER::Open();
        buildMenu();
        Tree.open();
        followTree();
        if (settingIs("u", "NaOstatZapisu")) document_list::showNewest(Rows);
        Lower.show();
        GLO::BRWOPENING = 0;
    }

    void Reset() override { followTree(); }

    byte TakeEvent() override
    {
        Register.takeEvent();
        return WINDOWMANAGER::TakeEvent();
    }

    void buildMenu()
    {
        POPUPCLASS& menu = Rows.Popup;
        menu.clear();
        for (Button* button : {&Buttons.Select, &Buttons.Insert, &Buttons.Change, &Buttons.Delete, &Buttons.View}) menu.add(*button);
        if (Request != viewRecord) menu.add("Powiel <Shift+Ins>", &Orders::duplicate, "powiel");
        menu.separator();
        menu.add(Sum);
        Register.addContacts(menu);
        menu.add(Printouts);
        menu.separator();
        Marked.addItems(menu);
        menu.separator();
        Filters.addTo(menu);
        Register.addTools(menu, Operations, Labels);
        menu.separator();
        Register.addChangeLog(menu);
    }

    // --- The tree

    // "+0" gives up the keys of the sort orders for that of a few rows.
    void followTree()
    {
        const bool few = Marked.showsOnly() || Filters.Contractor.contractor();
        Rows.setFilter(sqlText(few ? "A.ID_MAGAZYNU+0={}" : "A.ID_MAGAZYNU={}", GLO::ID_MAGAZYNU), "warehouse");
        Rows.setFilter(Tree.filter(!few && !Due.narrows()), "node");
        FromBuffer.hidden = !Tree.inBuffer() || Request == viewRecord;
    }

    void showRegister(bool buffer)
    {
        Tree.selectRegister(buffer);
        followTree();
    }

    void widenForMarked()
    {
        Filters.clearAll();
        showRegister(Tree.inBuffer());
    }

    void refresh()
    {
        Tree.load();
        Filters.refresh();
    }

    // --- The form

    void runRequest()
    {
        const byte request = std::exchange(GLOBALREQUEST, 0);
        if (!Register.takesRequests()) return;
        if (request == insertRecord) add();
        else if (request == changeRecord) change();
        else remove();
    }

    void add()
    {
        if (!mayOrWarned("DZam", "Brak uprawnień na dodawanie zamówień!")) return;
        const NewOrder added{
            .side = Tree.side(), .contractor = Filters.Contractor.contractor(), .inBuffer = Tree.level() > 1 && Tree.inBuffer()};
        ZAM.clear();
        if (completes(insertRecord, ZAMOWIENIE_UPD, OrderChange{.added = added})) showSaved(ZAM.ID_ZAMOWIENIA);
    }

    void change()
    {
        const ref order = duplicated ? duplicated : ref(ZAMV.ID_ZAMOWIENIA);
        if (duplicated) openDuplicate(order);
        else if (mayChange()) openOrderForm(ZAMV, changeRecord, {.atPresentPrices = atPresentPrices});
        if (GLOBALRESPONSE == completed) showSaved(order);
    }

    bool mayChange() const
    {
        if (!atPresentPrices) return mayChangeOrder(ZAMV);
        return ZAMV.TYPNUM == orders::fromCustomer && mayChangeOrder(ZAMV) && mayTakePresentPrices(ZAMV);
    }

    // The form may have put the order into the other register.
    void showSaved(ref order)
    {
        Register.requested = order;
        const bool buffer = one<int>("select TRYBREJESTRACJI from ZAMOWIENIE where ID_ZAMOWIENIA={}", order) == orders::buffer;
        if (buffer != Tree.inBuffer()) showRegister(buffer);
        Rows.locate(order);
        ZAMV.read(order);
        GLOBALRESPONSE = completed;
    }

    void remove()
    {
        if (!mayDeleteOrder(ZAMV)) return;
        const ZamowienieV order = ZAMV;
        if (Marked.count() > 0 && may("UGrupZam")) {
            const bool deleted = Work.deleteMarked();
            GLOBALRESPONSE = deleted ? completed : cancelled;
            return;
        }
        const std::string onlyThis = "Brak uprawnień na grupowe usuwanie zamówień!|Czy usunąć zamówienie nr " + CLIP(order.NUMER) + "?";
        if (Marked.count() == 0
            || MESSAGE(onlyThis, "TORVAN: Pytanie", ICON::QUESTION, BUTTON::YES + BUTTON::NO, BUTTON::NO) == BUTTON::YES)
            openOrderForm(order, deleteRecord);
        if (GLOBALRESPONSE == completed && Marked.count() > 1) Marked.clear();
    }

    void changeAtPresentPrices()
    {
        if (!Buttons.Change.usable()) return;
        atPresentPrices = true;
        Rows.Ask(changeRecord);
        atPresentPrices = false;
    }

    void view()
    {
        if (Register.readHighlighted()) document_list::viewOrder(Rows.id());
    }

    // A copy that a slot or the form has not taken up would stay locked.
    void duplicate()
    {
        if (!Register.takesRequests() || !Register.may(Action::add)) return;
        if ((duplicated = Work.duplicate())) {
            if (Rows.showSaved(toValue(duplicated))) Rows.Ask(changeRecord);
            if (ZAM.read(std::exchange(duplicated, 0)) == 0 && ZAM.FLAGA_STANU == orders::added)
                runOrWarn("call WU_KasujZamowienie({},{},{},{},{},{},{})", ZAM.ID_ZAMOWIENIA, ZAM.ID_FIRMY, ZAM.ID_MAGAZYNU, ZAM.DATA,
                          ZAM.TYP, ZAM.AUTONUMER, GLO::ID_UZYTKOWNIKA);
        }
        Register.refresh();
    }

    // --- Other windows

    void sum()
    {
        if (mayOrWarned("SumZam", "Brak uprawnień na sumowanie zamówień!")) SumaZamowien(Rows.condition(), Marked.count() > 0);
    }

    void print()
    {
        Register.print([] { return ZAMV.TYPNUM == orders::fromCustomer ? "WU_Zamowienia1" : "WU_Zamowienia2"; }, "WU_ZEST_ZAM");
    }

    void generate()
    {
        if (!mayOrWarned("DZam", "Brak uprawnień na dodawanie zamówień do dostawców !", 0, typeOfOrders(orders::toSupplier))
            || !mayOrWarned("GenZamDost", "Brak uprawnień na generowanie zamówień do dostawców !"))
            return;
        if (completes(0, [] { GENZAM(); })) showRegister(true);
        Register.refresh();
    }

    void leaveBuffer()
    {
        Work.leaveBuffer();
        Register.refresh();
    }

    bool atPresentPrices = false;  // for the change in hand
    ref duplicated;                // likewise: it is of this copy, which the filters may hide

    Browse Rows{*this,
                ZAMV,
                orderColumns(),
                {.sorts = orderSorts(),
                 .row = [](Row& row) { fillRow(row); },
                 .form = {askedByWindow, &Orders::runRequest},
                 .layoutKey = "Zamowienie_Brw"}};
    ListButtons Buttons{*this, Rows};
    SortBox Sort{*this, Rows};
    Marks Marked{*this, Rows, MarkKind::orders, "zamówień"};
    RegisterTree Tree{*this};
    Details Lower{*this, Rows};
    ListLabels Labels{*this, Rows, Marked, {registerName, "2", "DEtykietyZam", "UEtykietyZam", "dokumentów zamówień"}};
    ListOperations Operations{*this, Rows, Marked, listKey, "XGZL"};
    DueFilter Due{*this,
                  Rows,
                  TrybFiltraRealizacjiZam,
                  {"A.NIETYPOWE and A.NIETYPOWE=1 and A.STAN_REALIZ in ('N','C') and A.STATUS_ZAM not in ('Y','A')", "A.DATA_REALIZACJI",
                   "Zamówienia niezrealizowane z terminem realizacji na dziś.", "Zamówienia niezrealizowane po terminie realizacji."}};
    document_list::DocumentFilters Filters{*this,
                                           Rows,
                                           Labels,
                                           {"A.DATA",
                                            {[](byte silent) { return FiltrZamowien(silent); }, chooseSavedOrderCriteria,
                                             clearOrderCriteria, "Shift+F8 Lista zapisanych filtrów zamówień"},
                                            FILTRYDOSTEPU.ZAMOWIENIA,
                                            "zamówień"},
                                           &Due};
    DocumentRegister Register{*this,
                              Rows,
                              Marked,
                              Lower,
                              {.table = registerName,
                               .listKey = listKey,
                               .slotPrefix = "XGZLY",
                               .noun = "Zamówienie",
                               .linked = DocumentRegister::Linked::order,
                               .exportKey = "DOK_ZAM",
                               .columnsRight = "KonfKolZam",
                               .family = DocumentFamily::order}};
    Commands Work{*this, Rows, Marked, Register};
    Splitter VSPLIT{*this, 210, "split"}, HSPLIT{*this, 620, "hsplit"};

    Label Heading{*this, "Zamówienia", {.bold = true}};
    Button Sum{*this, command::sum, &Orders::sum};
    Button Printouts{*this, command::printouts, &Orders::print};
    Button Generator{
        *this, "Gen. zamówień", &Orders::generate, {.icon = "druk_zam", .key = Key::Ctrl + Key::Alt + 'G', .tip = "Generator zamówień."}};
    Button FromBuffer{*this,
                      "Z bufora",
                      &Orders::leaveBuffer,
                      {.icon = "wybierz",
                       .key = Key::Ctrl + 'B',
                       .tip = "Zaakceptuj zaznaczone zamówienia i przenieś\nz bufora do głównego rejestru zamówień"}};
};

}
}

void ZAMOWIENIE_BRW() { order_list::Orders{}.Run(); }
