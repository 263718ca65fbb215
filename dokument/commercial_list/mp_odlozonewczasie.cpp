// Brings in the goods of receipts that were saved as deferred: warehouse documents, or purchases with all their receipts.
#include "dokument/commercial.hpp"
#include "dokument/commercial_list/admission.hpp"
#include "dokument/frame.hpp"
#include "dokument/frame/lists/filters.hpp"
#include "dokument/warehouse.hpp"
#include "dokument/warehouse/admission.hpp"
#include "dokument/warehouse/documentstate.hpp"
#include "platform/kadris/browse.hpp"
#include "platform/procedures/rights/fields.hpp"
#include "platform/services/dates.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/session.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include "platform/values/pictures.hpp"
#include <fmt/format.h>
#include <map>
#include <utility>

namespace {

constexpr byte fullRange = 1;

struct Waiting {
    ref id, warehouse, type;
    date day;
    std::string number;
    bool returned = false;  // the goods of a transfer are back at their sender
    bool transferred = false;
};

// Asked at most once for all that is approved together.
struct PriceAnswers {
    std::optional<PricesFollowing> purchases, transfers;
    bool givenUp = false;  // instead of an answer
    PricesFollowing of(const Waiting& document)
    {
        auto& answer = document.transferred ? transfers : purchases;
        if (answer) return *answer;
        answer = document.transferred ? pricesAfterTransfer() : USTALPRZELICZANIECEN();
        givenUp = GLOBALRESPONSE == cancelled;
        return *answer;
    }
};

// The bare term lets the partial key serve.
std::string stillDeferred() { return sqlText("A.TRYBREJESTRACJI and A.TRYBREJESTRACJI={}", Registration::deferred); }

class OdlozoneWCzasie final : public WINDOWMANAGER {
public:
    explicit OdlozoneWCzasie(WarehouseOrCommercial kind)
        : WINDOWMANAGER("MP_OdlozoneWCzasie", kind == WarehouseOrCommercial::commercial
                                                  ? "Zatwierdzanie dokumentów handlowych zakupu"
                                                  : "Zatwierdzanie dokumentów magazynowych przychodu"),
          family(kind)
    {
        help("dok_mag.htm");
        Approve.standard = true;
        listed().onKey(Key::DoubleClick, &OdlozoneWCzasie::view);  // booking goods takes a deliberate key
        FirstField = &listed();
        listed().emptyText = "Nic nie czeka na zatwierdzenie";
        listed().setFilter(document_list::permittedContractors(), "permitted contractors");
        DATA_ZATW.Value.forbidden =
            ofPurchases() ? lackingEverywhere("DOKUMENT_HANDLOWY", "DATA_WPLYWU") : lackingEverywhere("DOKUMENT_MAGAZYNOWY", "DATA");
        ReceiptsTab.hidden = ofPurchases();
        PurchasesTab.hidden = CZY_MAGAZYN.hidden = !ofPurchases();
        Pages.bringForward(ofPurchases() ? 2 : 1);
        layout(column(row(Heading, stretch(), CZY_MAGAZYN, FILTRCZASU, FILTRCZASUD), row(DATA_ZATW, CZY_DATA, CZY_PRACOWNIK, stretch()),
                      tabs(Pages, tab(ReceiptsTab, Receipts), tab(PurchasesTab, Purchases)),
                      row(Approve, ApproveAll, Change, View, stretch(), Close)));
    }
private:
    bool ofPurchases() const { return family == WarehouseOrCommercial::commercial; }
    Browse& listed() { return ofPurchases() ? Purchases : Receipts; }

    void Open() override
    {
        WINDOWMANAGER::Open();
        seen = goods();
        // Enter approves: it is to be the document that was chosen in the list, or the receipt of the chosen transfer.
        if (ofPurchases()) Purchases.locate(DOKH.ID_DOKUMENTU_HANDLOWEGO);
        else if (!Receipts.locate(DOKMAG.ID_DOK_MAGAZYNOWEGO)) Receipts.locate(DOKMAG.ID_MM);
    }

    void Reset() override { Approve.disabled = ApproveAll.disabled = Change.disabled = View.disabled = listed().empty(); }

    byte TakeAccepted() override
    {
        if (field() && field()->look == screen::Look::Button && field() != &DATA_ZATW.Pick) select(listed());
        return WINDOWMANAGER::TakeAccepted();
    }

    // --- Filters

    void followWarehouse() { Purchases.setFilter(thisWarehouse ? sqlText("A.ID_MAGAZYNU={}", GLO::ID_MAGAZYNU) : "", "warehouse"); }

    // The range is the window's own: that of the other lists must not hide goods that still wait.
    void chooseDates()
    {
        if (PYTAJOZAKRESDAT()) narrowDates(GLO::ZAKRESPOS_LOC > fullRange);
    }

    void clearDates() { narrowDates(false); }

    void narrowDates(bool narrowed)
    {
        const std::string day = ofPurchases() ? "A.DATA_WYSTAWIENIA" : "A.DATA";
        listed().setFilter(narrowed ? day + sqlText(" between {} and {}", GLO::DATA_OD_LOC, GLO::DATA_DO_LOC) : "", "dates");
        FILTRCZASU.on = narrowed;
        FILTRCZASU.icon = narrowed ? "filtrdatyyes" : "filtrdaty";
    }

    // --- The forms

    bool readHighlighted()
    {
        const ref id = listed().id();
        return id && (ofPurchases() ? DOKH.read(id) : DOKMAG.read(id)) == 0;
    }

    void view()
    {
        if (!readHighlighted()) return listed().reload();
        const ref id = listed().id();
        if (ofPurchases()) viewCommercialDocument();
        else viewWarehouseDocument();
        seen[id] = goodsOf(id);
    }

    void change()
    {
        if (readHighlighted() && mayChange()) {
            GLOBALREQUEST = changeRecord;
            if (ofPurchases()) DOKUMENT_HANDLOWY_UPD_PRE();
            else DOKUMENT_MAGAZYNOWY_UPD_PRE();
            seen = goods();
        }
        listed().reload();
    }

    bool mayChange() const
    {
        if (ofPurchases()) return DOKH.TRYBREJESTRACJI == Registration::deferred && KontrolaEdycjiDokHandl();
        return DOKMAG.TRYBREJESTRACJI == Registration::deferred && mayChangeWarehouseDocument();
    }

    // --- Approving

    // What waits on each document. Its sender may change it until it is approved.
    std::map<std::int64_t, std::string> goods(const std::string& condition = "") const
    {
        const text table = ofPurchases() ? "DOKUMENT_HANDLOWY" : "DOKUMENT_MAGAZYNOWY";
        const text key = ofPurchases() ? "ID_DOKUMENTU_HANDLOWEGO" : "ID_DOK_MAGAZYNOWEGO";
        const text link = ofPurchases() ? "ID_DOK_HANDLOWEGO" : "ID_DOK_MAGAZYNOWEGO";
        std::map<std::int64_t, std::string> listed;
        for (const auto& [document, article, quantity] : rows<ref, std::string, std::string>(
                 fmt::format("select p.{2}, b.NAZWA, format('%g', sum(p.ILOSC)) from {0} A cross join POZYCJA_DOKUMENTU_MAGAZYNOWEGO p"
                             " on p.{2}=A.{1} join ARTYKUL b on b.ID_ARTYKULU=p.ID_ARTYKULU where {3} group by 1, b.ID_ARTYKULU"
                             " order by 1, b.NAZWA",
                             table, key, link, stillDeferred() + condition)))
            listed[document] += "|" + CLIP(article) + ": " + quantity;
        return listed;
    }

    std::string goodsOf(ref document) const
    {
        return goods(sqlText(ofPurchases() ? " and A.ID_DOKUMENTU_HANDLOWEGO={}" : " and A.ID_DOK_MAGAZYNOWEGO={}", document))[document];
    }

    // One that has come since shows what it brings as any other: nobody has seen it otherwise.
    bool areGoodsAsSeen(const Waiting& document)
    {
        const bool isNew = !seen.contains(document.id);
        const std::string present = goodsOf(document.id), before = std::exchange(seen[document.id], present);
        return isNew || before == present
               || confirmed("Dokument " + document.number + " zmienił się, odkąd go tu widzisz.||Było:" + before + "||Jest:" + present
                            + "||Czy go zatwierdzić?");
    }

    Waiting inBuffer() const
    {
        if (ofPurchases()) return {DOKH1.ID_DOKUMENTU_HANDLOWEGO, DOKH1.ID_MAGAZYNU, DOKH1.ID_TYPU, DOKH1.DATA_WPLYWU, CLIP(DOKH1.NUMER)};
        return {DOKMAG1.ID_DOK_MAGAZYNOWEGO,
                DOKMAG1.ID_MAGAZYNU,
                DOKMAG1.ID_TYPU,
                DOKMAG1.DATA,
                CLIP(DOKMAG1.NUMER),
                hasLostItsSender(DOKMAG1),
                DOKMAG1.RODZAJ_DOKUMENTU == "MP"};
    }

    void approveHighlighted()
    {
        if (listed().empty()) return;
        listed().UpdateViewRecord();
        PriceAnswers prices;
        approve(inBuffer(), prices);
        listed().reload();
    }

    // All are read first: each approval takes a row out of the set, and a warning lets the list use the buffer.
    void approveAll()
    {
        if (listed().empty() || !confirmed("Czy zatwierdzić grupowo wszystkie dokumenty z listy?")) return;
        std::vector<Waiting> documents;
        listed().each([&] {
            documents.push_back(inBuffer());
            return true;
        });
        PriceAnswers prices;
        for (const Waiting& document : documents)
            if (!prices.givenUp) approve(document, prices);
        listed().reload();
    }

    void approve(const Waiting& document, PriceAnswers& prices)
    {
        if (!(ofPurchases()
                  ? mayOrWarned("DDokHandl", "Brak uprawnień na dodawanie dokumentów handlowych!", document.warehouse, document.type)
                  : mayOrWarned("DDokMag", "Brak uprawnień na dodawanie dokumentów magazynowych!", document.warehouse, document.type)))
            return;
        if (withDay && approvalDay < document.day)
            return MSG_OSTRZEZENIE("Dokument " + document.number + ":|Data dokumentu przychodu nie może być wcześniejsza niż "
                                   + format(toValue(document.day), "@d17"));
        if (document.returned
            && !confirmed("Dokument MW, którym wysłano towar z dokumentu " + document.number
                          + ", został usunięty, a towar wrócił do magazynu wysyłającego.|Czy mimo to przyjąć towar?"))
            return;
        if (!areGoodsAsSeen(document)) return;
        const PricesFollowing follow = prices.of(document);
        if (!prices.givenUp
            && !runSql(sqlText("call HX_ZatwierdzOdlozonyMP({},{},{},{},{},{},{})", GLO::ID_FIRMY, document.id, GLO::ID_UZYTKOWNIKA,
                               withEmployee ? GLO::ID_PRACOWNIKA : ref(), withDay ? approvalDay : date(), family, int32(follow))))
            MSG_OSTRZEZENIE("Dokument " + document.number + ":|" + FILEERRORMSG());
    }

    const WarehouseOrCommercial family;
    date approvalDay = TODAY();
    byte withDay = 0, withEmployee = 0, thisWarehouse = 0;
    std::map<std::int64_t, std::string> seen;  // goods by document

    Label Heading{*this, ofPurchases() ? "Zakup odłożony  w czasie" : "Przychód odłożony w czasie", {.bold = true}};
    DateEntry DATA_ZATW{*this, "&Data zatwierdzenia", approvalDay};
    Check CZY_DATA{*this,
                   "&Uwzględniaj datę zatwierdzenia",
                   withDay,
                   {.tip = "Parametr powoduje zatwierdzenie przychodu odłożonego w czasie z podaną datą lub datą dokumentu oryginalnego."}};
    Check CZY_PRACOWNIK{*this,
                        "Uwzględniaj p&racownika",
                        withEmployee,
                        {.tip = "Parametr powoduje zatwierdzenie przychodu odłożonego w czasie "
                                "z modyfikacją zapisu o pracowniku przypisanym do dokumentu."}};
    Check CZY_MAGAZYN{*this,
                      "&Bieżący magazyn",
                      thisWarehouse,
                      {.accepted = &OdlozoneWCzasie::followWarehouse, .tip = "Pokazuj dokumenty z bieżącego magazynu."}};
    Button FILTRCZASU{
        *this, "", &OdlozoneWCzasie::chooseDates, {.icon = "filtrdaty", .key = Key::F9, .skipped = true, .tip = "F9 Filtr zakresu dat."}};
    Button FILTRCZASUD{*this,
                       "",
                       &OdlozoneWCzasie::clearDates,
                       {.icon = "czysc", .key = Key::Ctrl + Key::F9, .skipped = true, .tip = "Ctrl+F9 Kasuj filtr dat."}};

    Sheet Pages{*this};
    Tab ReceiptsTab{*this, "Dokumenty magazynowe"}, PurchasesTab{*this, "Dokumenty handlowe"};
    Browse Receipts{*this,
                    DOKMAG1,
                    {{"Numer", DOKMAG1.NUMER, "", 16},
                     {"Data", DOKMAG1.DATA},
                     {"Kontrahent", DOKMAG1.KONTRAHENT, "", 28},
                     {"Magazyn", DOKMAG1.MAGAZYN, "", 20},
                     {"Uwagi", DOKMAG1.UWAGI, "@s255", 30}},
                    {.sorts = {{"data", {DOKMAG1.DATA}, Locator::None}},
                     .range = {{DOKMAG1.ID_MAGAZYNU, GLO::ID_MAGAZYNU}},
                     .filter = stillDeferred(),
                     .chosen = &OdlozoneWCzasie::approveHighlighted}};
    Browse Purchases{*this,
                     DOKH1,
                     {{"Numer", DOKH1.NUMER, "", 16},
                      {"Data wystaw.", DOKH1.DATA_WYSTAWIENIA},
                      {"Data wpływu", DOKH1.DATA_WPLYWU},
                      {"Kontrahent", DOKH1.KONTRAHENT, "", 28},
                      {"Uwagi", DOKH1.UWAGI, "@s255", 30}},
                     {.sorts = {{"data", {DOKH1.DATA_WYSTAWIENIA}, Locator::None}},
                      .filter = sqlText("A.ID_FIRMY+0={} and ", GLO::ID_FIRMY) + stillDeferred() + " and " + DokumentHandlowy::unusual,
                      .chosen = &OdlozoneWCzasie::approveHighlighted}};

    Button Approve{*this, "Zatwierdź", &OdlozoneWCzasie::approveHighlighted, {.icon = "wybierz", .key = Key::Enter}};
    Button ApproveAll{*this, "Zatwierdź wszystkie", &OdlozoneWCzasie::approveAll, {.icon = "wybierz", .key = Key::Ctrl + 'W'}};
    Button Change{*this, "&Popraw", &OdlozoneWCzasie::change, {.icon = "popraw2"}};
    Button View{*this, command::view, &OdlozoneWCzasie::view};
    Button Close{*this, command::close, &WINDOWMANAGER::closes};
};

}

void MP_OdlozoneWCzasie(WarehouseOrCommercial kind) { OdlozoneWCzasie{kind}.Run(); }

// The form proposes what was ticked last, perhaps for another kind of document. Who transfers goods knows that they are on their way.
void tellOfWaitingGoods(WarehouseOrCommercial kind, ref document)
{
    const auto receipts = rows<std::string, std::string, bool>(
        kind == WarehouseOrCommercial::commercial
            ? "select A.NUMER, m.NAZWA, 0 from DOKUMENT_MAGAZYNOWY A join MAGAZYN m on m.ID_MAGAZYNU=A.ID_MAGAZYNU"
              " where A.ID_DOKUMENTU_HANDLOWEGO={} and A.TRYBREJESTRACJI+0={}"
            : "select A.NUMER, m.NAZWA, d.ID_MM > 0 from DOKUMENT_MAGAZYNOWY d join DOKUMENT_MAGAZYNOWY A on A.ID_DOK_MAGAZYNOWEGO in"
              " (d.ID_DOK_MAGAZYNOWEGO, d.ID_MM) join MAGAZYN m on m.ID_MAGAZYNU=A.ID_MAGAZYNU where d.ID_DOK_MAGAZYNOWEGO={} and A.TRYBREJESTRACJI+0={}",
        document, Registration::deferred);
    static bool transferTold = false;
    static const OfUser onceALogin{transferTold};
    if (receipts.empty() || (std::get<bool>(receipts[0]) && std::exchange(transferTold, true))) return;
    std::string waiting;
    for (const auto& [number, warehouse, transferred] : receipts) waiting += "|" + CLIP(number) + ", " + CLIP(warehouse);
    MSG_INFORMACJA("Przychód odłożony w czasie. Tego towaru nie ma jeszcze na stanie:" + waiting
                   + "||Przyjmie go opcja Operacje->Zatwierdzanie " + (kind == WarehouseOrCommercial::commercial ? "zakupu" : "MM")
                   + " odłożonego w czasie.");
}
