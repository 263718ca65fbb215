#include "dokument/invoicelinks.hpp"
#include "dokument/orders.hpp"
#include "dokument/warehouse/admission.hpp"
#include "platform/common/dialogs/daterange.hpp"
#include "platform/common/dictionaries/pickers.hpp"
#include "platform/kadris/browse.hpp"
#include "platform/kadris/keptbuffers.hpp"
#include "platform/kadris/picking.hpp"
#include "platform/procedures/commercial/invoices.hpp"
#include "platform/services/dates.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include "platform/tables/dokument_magazynowy.hpp"
#include "platform/tables/kontrahent.hpp"
#include "platform/tables/magazyn.hpp"
#include "platform/tables/typ_dokumentu_handlowego.hpp"
#include <set>

namespace {

bool typeSells() { return TYPDH.TYP_DOKUMENTU == "s"; }

// Which warehouse documents are offered for the document in DOKH.
class Offer : public Component {
public:
    Offer(Window& window, Browse& list) : Component(window), list(list)
    {
        Orders.setChoices(
            std::string("Wszystkie dokumenty|#1|Zrealizowane z zamówienia o numerze|#2|")
            + (DOKH.TRYBREJESTRACJI != invoices::advance && DOKH.ID_FZAL_ORG ? "Zrealizowane z zamówień faktury zaliczkowej|#3|" : "")
            + "Oczekujące na fakturę zaliczkową końcową|#4|Nie związane z zamówieniami faktur zaliczkowych|#5");
        OrderNumber.Pick.tip = "F8 Wybór zamówień zrealizowanych na dokumenty magazynowe";
        OrderNumber.Value.onKey(Key::F8, {this, &Offer::pickOrder});
        list.setFilter(invoiceable(), "invoiceable");
        list.setFilter(FILTRYDOSTEPU.DOKUMENTY_MAGAZYNOWE, "access");
        list.validate = mayBeSeen;
        follow();
    }
    Node place() override { return row(Warehouse, PickWarehouse, AllWarehouses, Dates, Corrections, Orders, OrderNumber, stretch()); }
    Node contractorChoice() { return row(OfContractor, OfPayer, OfPayersContractors, stretch()); }

    static bool mayBeSeen() { return may("ODokMag", DOKMAG1.ID_MAGAZYNU, DOKMAG1.ID_TYPU) && may("SYS", DOKMAG1.ID_MAGAZYNU); }

    void follow()
    {
        renewDateRanges();
        const bool dated = GLO::ZAKRESPOS_LOC > 1;
        Dates.icon = dated ? "filtrdatyyes" : "filtrdaty";
        OrderNumber.Value.hidden = orders != byOrderNumber;
        list.setFilter(dated ? sqlText("+A.DATA between {} and {}", GLO::DATA_OD_LOC, GLO::DATA_DO_LOC) : "", "dates");
        list.setFilter(warehouse ? sqlText("+A.ID_MAGAZYNU={}", warehouse) : "", "warehouse");
        list.setFilter(ofContractors(), "contractor");
        list.setFilter(ofCorrections(), "corrections");
        list.setFilter(ofOrders(), "orders");
    }
private:
    enum Whose : byte { contractor, payer, payersContractors };
    enum OfOrders : byte { anyOrder = 1, byOrderNumber, ofThisAdvance, awaitingFinalInvoice, withoutAdvance };

    // Only the contractor and "not invoiced" may choose the key: nothing else keeps the years out. A correction goes by its original's type.
    static std::string invoiceable()
    {
        const bool uncorrectedOnly = DOKH.DOK_WAL && typeSells();
        return sqlText(
                   "A.ID_DOKUMENTU_HANDLOWEGO is null and +A.ID_FZAL_ORG is null and +A.MARZOWY=0 and +A.SEMAFOR is null and A.ROZCHOD={}"
                   " and +A.TRYBREJESTRACJI={}"
                   " and (select o.ID_TYPU from DOKUMENT_MAGAZYNOWY o where o.ID_DOK_MAGAZYNOWEGO=A.ID_DOK_ORYGINALNEGO)"
                   " in (select ID_TYPU from TYP_DOKUMENTU_MAGAZYNOWEGO where ID_FIRMY={} and FAKTURA=1)",
                   typeSells(), DOKH.TRYBREJESTRACJI, GLO::ID_FIRMY)
               + (uncorrectedOnly ? " and A.ID_OST_KOREKTY=+A.ID_DOK_ORYGINALNEGO"
                                  : " and +A.ID_DOK_MAGAZYNOWEGO in (A.ID_OST_KOREKTY, A.ID_DOK_ORYGINALNEGO)");
    }

    std::string ofContractors() const
    {
        if (whose != payersContractors) return sqlText("A.ID_KONTRAHENTA={}", whose == payer ? DOKH.ID_PLATNIKA : DOKH.ID_KONTRAHENTA);
        return sqlText("A.ID_KONTRAHENTA in (select ID_KONTRAHENTA from KONTRAHENT where ID_PLATNIKA={})", DOKH.ID_PLATNIKA);
    }

    // The header of a correction holds the difference.
    std::string ofCorrections() const
    {
        static constexpr const char* conditions[] = {"", "A.DOK_KOREKTY is null", "A.DOK_KOREKTY=1",
                                                     "A.ID_OST_KOREKTY=+A.ID_DOK_MAGAZYNOWEGO", "A.DOK_KOREKTY=1 and A.WARTOSC_NETTO<>0"};
        return conditions[corrections - 1];
    }

    std::string ofOrders() const
    {
        const std::string position = "exists (select 1 from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p cross join ",
                          own = " where p.ID_DOK_MAGAZYNOWEGO=A.ID_DOK_MAGAZYNOWEGO and p.TRYBREJESTRACJI="
                                + literalOf(toValue(Registration::ordinary)) + " and ",
                          advanced = position + "POZYCJA_DOKUMENTU_MAGAZYNOWEGO z on z.ID_POZ_ZAM_ZAL=p.ID_POZ_ZAM";
        switch (orders) {
        case byOrderNumber:
            if (orderNumber.blank()) return "";
            return position
                   + "POZYCJA_ZAMOWIENIA o on o.ID_POZYCJI_ZAMOWIENIA=p.ID_POZ_ZAM cross join ZAMOWIENIE z on z.ID_ZAMOWIENIA=o.ID_ZAMOWIENIA"
                   + own + sqlText("z.NUMER like {})", likeEscaped(CLIP(orderNumber)) + "%");
        case ofThisAdvance: return advanced + own + sqlText("+z.ID_DOK_HANDLOWEGO={})", DOKH.ID_FZAL_ORG);
        case awaitingFinalInvoice:
            return advanced + " cross join DOKUMENT_HANDLOWY h on h.ID_DOKUMENTU_HANDLOWEGO=z.ID_DOK_HANDLOWEGO" + own
                   + "h.ID_FZAL_ORG=h.ID_DOKUMENTU_HANDLOWEGO)";
        case withoutAdvance: return "not " + advanced + own + sqlText("z.TRYBREJESTRACJI={})", Registration::advance);
        default: return "";
        }
    }

    void pickWarehouse()
    {
        const KeptBuffers kept{MAG};
        if (pickWorkingWarehouse("Sprzedaż zabroniona.")) takeWarehouse(MAG.ID_MAGAZYNU, MAG.NAZWA);
    }

    void takeWarehouse(ref id, text name)
    {
        warehouse = id;
        warehouseName = name;
    }

    void pickOrder()
    {
        const auto offered = typeSells() ? OrdersOffered::uninvoicedFromCustomers : OrdersOffered::uninvoicedToSuppliers;
        const std::string number = Zamowienie_wybierz(offered, DOKH.ID_KONTRAHENTA, warehouse);
        if (!CLIP(number).empty()) orderNumber = number;
    }

    Browse& list;
    ref warehouse;
    Text<50> warehouseName = "Wszystkie";
    Text<20> orderNumber;
    byte whose = contractor, corrections = 1, orders = anyOrder;
    Entry Warehouse{owner, "Magazyn", warehouseName, {.readOnly = true, .skipped = true, .width = 18}};
    Button PickWarehouse{
        owner, "", {this, &Offer::pickWarehouse}, {.icon = "folder", .key = Key::F8, .skipped = true, .tip = "F8 Wybór magazynu."}};
    Button AllWarehouses{owner,
                         "",
                         [this] { takeWarehouse(0, "Wszystkie"); },
                         {.icon = "cut", .key = Key::Ctrl + Key::F8, .skipped = true, .tip = "Ctrl+F8 Skasuj filtr magazynu."}};
    Button Dates{
        owner, "", [] { PYTAJOZAKRESDAT(0); }, {.icon = "filtrdaty", .key = Key::F9, .skipped = true, .tip = "F9 Filtr zakresu dat."}};
    DropList Corrections{owner,
                         "",
                         corrections,
                         "Wszystkie|#1|Pierwotne|#2|Korekty|#3|Pierwotne gdy brak korekt|#4|Korekty niezerowe|#5",
                         {.tip = "Filtr korekt"}};
    DropList Orders{owner, "", orders, "", {.key = Key::F7, .tip = "F7 Filtr dokumentów utworzonych z zamówień"}};
    PickEntry OrderNumber{owner, "Nr zam.", orderNumber, {this, &Offer::pickOrder}, {.hidden = true, .width = 16}};
    Radio OfContractor{owner, "k&ontrahenta", whose, +contractor}, OfPayer{owner, "&płatnika", whose, +payer};
    Radio OfPayersContractors{owner, "kon&trahentów płatnika", whose, +payersContractors};
};

std::vector<Column> columnsOf(DokumentMagazynowyV& d, bool withRemarks)
{
    std::vector<Column> columns{{"Numer dokumentu", d.NUMER, "", 30},
                                {"Data", d.DATA},
                                {"Data VAT", d.DATA_VAT},
                                {"Wal.", d.SYM_WAL_VAT, "", 4},
                                {"Data kursu", d.DATA_KURS_WAL_VAT},
                                {"Kurs", d.PRZELICZNIK_WAL_VAT, "@n8_`4b"},
                                {"Magazyn", d.MAGAZYN, "", 16},
                                {"Kontrahent", d.KONTRAHENT, "", 20}};
    if (withRemarks) columns.push_back({"Uwagi", d.UWAGI, "", 18});
    return columns;
}

void nameCorrection(DokumentMagazynowyV& d, Row& row)
{
    if (!d.DOK_KOREKTY) return;
    row[d.NUMER].shown = CLIP(d.NUMER) + " ("
                         + one<std::string>("select NUMER from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO={}", d.ID_DOK_ORYGINALNEGO)
                         + ")";
}

class Attaching final : public WINDOWMANAGER {
public:
    explicit Attaching(byte mode)
        : WINDOWMANAGER("DokumentyMagDokHandl", "Dokumenty magazynowe dokumentu handlowego"),
          mode(DOKH.TRYBREJESTRACJI == invoices::advance ? viewRecord : mode)
    {
        help("han_dok.htm");
        Available.dragIdentifier = Linked.dropIdentifiers = "dodaj";
        Linked.dropped = &Attaching::attachDropped;
        Available.emptyText = "Brak dokumentów do podłączenia";
        Linked.tip = "Dokumenty związane";
        Linked.emptyText = "Brak podłączonych dokumentów";
        static_cast<Control&>(Available).lines = 8;
        static_cast<Control&>(Linked).lines = 5;
        onKey(Key::F5, &Attaching::reload);
        FirstField = &Available;
        layout(column(Heading, Offered, group("Dokumenty dostępne", Offered.contractorChoice(), Available),
                      row(Add, AddAll, Remove, stretch(), View), group("Dokumenty związane z dokumentem handlowym", Linked),
                      row(Remind, stretch(), Close)));
    }

    std::set<std::int64_t> attachedNow;  // a chain of corrections goes whole, under its first document
private:
    void Reset() override
    {
        Offered.follow();
        if (Available.hasFocus() || Linked.hasFocus()) active = Linked.hasFocus() ? &Linked : &Available;
        Add.disabled = AddAll.disabled = mode == viewRecord || Available.empty();
        Remove.disabled = mode == viewRecord || Linked.empty();
        View.disabled = active->empty();
    }

    void reload()
    {
        Available.reload();
        Linked.reload();
    }

    bool attach(const DokumentMagazynowy& d)
    {
        if (!mayOrWarned("DolaczDokMag", "Brak uprawnień na dołączanie dokumentów magazynowych z tego magazynu!", d.ID_MAGAZYNU))
            return false;
        if (d.ID_OST_KOREKTY != d.ID_DOK_MAGAZYNOWEGO
            && !confirmed("Do dokumentu, który zamierzasz podłączyć istnieją korekty.|Czy chcesz kontynuować"))
            return false;
        if (!runOrWarn("call QZ_DolaczWZdoDokumentuHandlowego({},{},{})", invoice, d.ID_DOK_MAGAZYNOWEGO, GLO::ID_UZYTKOWNIKA))
            return false;
        attachedNow.insert(d.ID_DOK_ORYGINALNEGO);
        return true;
    }

    void attachHighlighted()
    {
        if (Add.disabled) return;
        if (!attach(DokumentMagazynowy(DOKMAG1))) return select(Available);
        reload();
        select(Linked);
    }

    void attachDropped()
    {
        if (!Add.disabled && confirmed("Czy dodać wybrany dokument magazynowy do dokumentu handlowego?")) attachHighlighted();
    }

    void attachAll()
    {
        if (!confirmed("Czy podłączyć wszystkie dostępne dokumenty magazynowe?")) return;
        std::vector<DokumentMagazynowy> offered;
        Available.each([&] {
            if (Offer::mayBeSeen()) offered.push_back(DOKMAG1);
            return true;
        });
        std::set<std::int64_t> tried;
        for (const DokumentMagazynowy& document : offered)
            if (tried.insert(document.ID_DOK_ORYGINALNEGO).second) attach(document);
        reload();
    }

    void detach()
    {
        const ref chain = DOKMAG.ID_DOK_ORYGINALNEGO;
        if (!attachedNow.contains(chain)) MSG_OSTRZEZENIE("Możesz odłączyć tylko dokument, który został  podłączony przed chwilą!");
        else if (runOrWarn("call QZ_OdlaczWZdoDokumentuHandlowego({},{},{})", invoice, DOKMAG.ID_DOK_MAGAZYNOWEGO, mode))
            attachedNow.erase(chain);
        reload();
        select(Available);
    }

    // The document's form uses the buffers of the invoice's.
    void view()
    {
        if (DOKMAG.read(active->id())) return;
        const KeptBuffers kept{DOKH, TYPDH, KON};
        viewWarehouseDocument();
    }

    const byte mode;
    ref invoice = DOKH.ID_DOKUMENTU_HANDLOWEGO;
    byte reminds = byte(settingNumber("u", "SprNFDokMagKon"));
    Label Heading{*this, "Powiązania dokumentów magazynowych", {.bold = true}};
    Browse Available{*this,
                     DOKMAG1,
                     columnsOf(DOKMAG1, true),
                     {.sorts = {{"dokument", {DOKMAG1.ID_DOK_ORYGINALNEGO, DOKMAG1.DATA}, Locator::None}},
                      .row = [](Row& row) { nameCorrection(DOKMAG1, row); },
                      .chosen = &Attaching::attachHighlighted}};
    Browse Linked{*this,
                  DOKMAG,
                  columnsOf(DOKMAG, false),
                  {.sorts = {{"data", {DOKMAG.DATA}, Locator::None}},
                   .range = {{DOKMAG.ID_DOKUMENTU_HANDLOWEGO, invoice}},
                   .filter = "A.FLAGA_STANU<>EditState::detached",
                   .row = [](Row& row) { nameCorrection(DOKMAG, row); }}};
    Browse* active = &Available;
    Offer Offered{*this, Available};
    Button Add{*this, "&Dodaj  >>", &Attaching::attachHighlighted, {.icon = "dodaj2", .key = Key::Insert}};
    Button AddAll{*this, "&Wszystkie", &Attaching::attachAll, {.key = Key::Shift + Key::Insert}};
    Button Remove{*this, "<<  &Usuń", &Attaching::detach, {.icon = "usun2", .key = Key::Delete}};
    Button View{*this, "Podgląd", &Attaching::view, {.icon = "pokaz2", .key = Key::Shift + Key::F2}};
    Check Remind{*this, "sprawdzaj czy są niezwiązane dokumenty magazynowe podczas wyboru &kontrahenta", reminds, {.accepted = [this] {
                     USTAWPARAMKONF("u", "SprNFDokMagKon", std::to_string(reminds));
                 }}};
    Button Close{*this, command::close, &Attaching::closes};
};
}

byte DOKUMENTYMAGDOKHANDL(byte request)
{
    const KeptBuffers kept{DOKMAG};
    GLOBALREQUEST = 0;
    Attaching window(request);
    window.Run();
    return !window.attachedNow.empty();
}
