// Every price that the database knows for an article and a contractor: to pick one for a position, or to mend it in its own form.
#include "dokument/frame.hpp"
#include "kontrahent/prices.hpp"
#include "platform/kadris/lists.hpp"
#include "platform/kadris/window.hpp"
#include "platform/procedures/prices/prices.hpp"
#include "platform/procedures/rights/fields.hpp"
#include "platform/services/amounts.hpp"
#include "platform/services/articlerights.hpp"
#include "platform/services/command.hpp"
#include "platform/services/documentrights.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/artykul.hpp"
#include "platform/tables/cena.hpp"
#include "platform/tables/cena_artykulu.hpp"
#include "platform/tables/cena_grupy.hpp"
#include "platform/tables/cennik_indywidualny.hpp"
#include "platform/tables/cennik_kontrahenta.hpp"
#include "platform/tables/pozycja_dokumentu_magazynowego.hpp"

namespace {

enum Register : int32 { priceColumn = 1, defaultColumn, promotion, groupByCategory, groupPrice, contractorPrice };
enum Order : int32 { asAdded = 1, byNet, byNetAfterDiscount, byDescription, byMarkup, byMargin, byName };

// Amounts are per unit of the position.
struct Price {
    int32 Lp = 0;
    Decimal<2> net, gross, discount, netAfterDiscount, grossAfterDiscount, markup, margin;
    Text<3> currency;
    Amount listed;  // of a storage unit, as the database knows it
    Decimal<6> rate;
    Text<50> name;
    Text<100> description;
    int32 kind = 0;  // a Register
    ref id;          // the price column; among purchase prices the contractor or group
    Text<1> source;
};

bool precedes(const Price& a, const Price& b, int32 order)
{
    switch (order) {
    case byNet: return a.net < b.net;
    case byNetAfterDiscount: return a.netAfterDiscount < b.netAfterDiscount;
    case byDescription: return compareTexts(a.description, b.description) < 0;
    case byMarkup: return a.markup < b.markup;
    case byMargin: return a.margin < b.margin;
    case byName: return compareTexts(a.name, b.name) < 0;
    default: return a.Lp < b.Lp;
    }
}

struct Question {
    bool viewing;
    ref article, contractor;
    Text<1> side;
    decimal factor, rate;
};

class WybierzCene final : public WINDOWMANAGER {
public:
    WybierzCene(const Question& question, ChosenPrice& answer)
        : WINDOWMANAGER("WybierzCeneArtykulu", "Wybierz cenę sprzedaży"), asked(question), answer(answer)
    {
        help("kar_tow_ceny.htm");
        layout(column(Heading, group(Cost, row(CostNet, CostGross, VatCode, VatRate, stretch())),
                      tabs(Pages, tab(SaleTab, row(Sorting, Direction, stretch(), ShowLast), Sale), tab(PurchaseTab, Purchase)),
                      row(Choose, Correct, stretch(), Close)));
        for (MemoryList* list : {&Sale, &Purchase}) {
            list->chosen = &WybierzCene::takeDoubleClick;
            list->onKey(Key::Enter, &WybierzCene::takeEnter);
            list->Popup.add(Choose);
            list->Popup.add(Correct);
        }
        for (int digit = '1'; digit <= '9'; ++digit) Sale.onKey(Key::Ctrl + digit, &WybierzCene::chooseByNumber);
    }
private:
    bool receipt() const { return asked.side == "P"; }
    bool onPurchaseTab() const { return Pages.front() == 2; }

    // --- Opening and closing
    byte Init() override
    {
        title = receipt() ? "Wybierz cenę zakupu" : asked.viewing ? "Podgląd cen" : title;
        Choose.hidden = asked.viewing;
        if (!asked.viewing) Sale.tip = "Ctrl+1 … Ctrl+9 wybiera cenę o tym numerze";
        PurchaseTab.hidden = !receipt();
        if (!may("ArtykCenOZ", warehouse)) hidePurchasePrices();
        readHeading();
        restoreSettings();
        fill();
        return WINDOWMANAGER::Init();
    }
    void hidePurchasePrices()
    {
        CostNet.hidden = CostGross.hidden = true;
        for (Decimal<2>* secret : {&sale.markup, &sale.margin}) Sale.columnOf(*secret).forbidden = true;
        for (Decimal<2>* secret : {&purchase.net, &purchase.gross, &purchase.netAfterDiscount, &purchase.grossAfterDiscount})
            Purchase.columnOf(*secret).forbidden = true;
    }
    void readHeading()
    {
        for (auto& [net, gross, name, code, percent] : rows<decimal, decimal, std::string, std::string, decimal>(
                 "select a.cena_zakupu_netto,a.cena_zakupu_brutto,a.nazwa,a.vat_zakupu,v.stawka from artykul a with (nolock) "
                 "left outer join stawka_vat v with (nolock) on (a.vat_zakupu=v.kod_vat) where a.id_artykulu={}",
                 asked.article)) {
            costNet = receipt() ? answer.net * asked.rate : net * asked.factor;
            costGross = receipt() ? answer.gross * asked.rate : gross * asked.factor;
            Heading.caption = replaced(name, "&", "&&");
            vatCode = code;
            vatRate = percent;
        }
        for (auto& [name, group] :
             rows<std::string, ref>("select nazwa,id_grupy from kontrahent with (nolock) where id_kontrahenta={}", asked.contractor)) {
            Heading.caption += " (kontrahent: " + replaced(name, "&", "&&") + ")";
            priceGroup = group;
        }
    }
    void restoreSettings()
    {
        bool lastPriceRules = settingIs("u", "OstatCenaDlaKontr") && asked.contractor != GLO::ID_KONTR_SPRZEDAZY;
        showLast = lastPriceRules || settingNumber("u", "PokazOstCenaDlaKontr") == 1;
        int32 signedOrder = settingNumber("u", "SortOstCenaDlaKontr");
        order = std::clamp<int32>(std::abs(signedOrder), asAdded, byName);
        descending = signedOrder < 0;
        bool purchasesFirst = receipt() && settingNumber("u", "WybCeneArtZakladka") == 2;
        Pages.bringForward(purchasesFirst ? PurchaseTab : SaleTab);
        FirstField = purchasesFirst ? &Purchase : &Sale;
    }
    void Reset() override
    {
        Direction.icon = descending ? "malejaco" : "rosnaco";
        const Price* price = highlighted();
        Correct.disabled = !mayCorrect || !price || price->kind == promotion;
    }
    byte Kill() override
    {
        if (Opened) {
            if (receipt()) USTAWPARAMKONF("u", "WybCeneArtZakladka", std::to_string(Pages.front()));
            USTAWPARAMKONF("u", "SortOstCenaDlaKontr", std::to_string(descending ? -order : order));
        }
        return WINDOWMANAGER::Kill();
    }

    // --- The lists
    Price priced(decimal net, decimal gross, text currency, decimal discount, decimal rate) const
    {
        Price price{.net = net * asked.factor,
                    .gross = gross * asked.factor,
                    .discount = discount,
                    .currency = currency,
                    .listed = {net, gross},
                    .rate = rate};
        price.netAfterDiscount = price.net * (1 + price.discount / 100);
        price.grossAfterDiscount = price.gross * (1 + price.discount / 100);
        decimal earned = ROUND(price.netAfterDiscount * price.rate, grosz);
        if (costNet != 0) price.markup = (earned - costNet) / costNet * 100;
        if (earned != 0) price.margin = (earned - costNet) / earned * 100;
        return price;
    }
    void addSalePrices(const std::string& query)
    {
        using S = std::string;
        for (auto& [net, gross, currency, discount, name, description, rate, kind, id, source] :
             rows<decimal, decimal, S, decimal, S, S, decimal, int32, ref, S>(query)) {
            Price& price = salePrices.emplace_back(priced(net, gross, currency, discount, rate));
            std::tie(price.name, price.description, price.kind, price.id, price.source) = std::tie(name, description, kind, id, source);
        }
    }
    // As it was; what is proposed when the user wants it first may leave something out.
    void addLastPrice()
    {
        for (const prices::Offer& last : prices::offers(database(), {.article = asked.article,
                                                                    .contractor = asked.contractor,
                                                                    .day = TODAY(),
                                                                    .lastPriceFirst = true,
                                                                    .document = POZDMAG.ID_DOK_MAGAZYNOWEGO})) {
            if (last.kind != prices::lastPrice) continue;
            Price& price = salePrices.emplace_back(priced(last.price.net, last.price.gross, last.currency, last.discount,
                                                          prices::rateBefore(database(), last.currency, TODAY())));
            price.name = last.name;
            price.description = last.description;
            price.kind = contractorPrice;
            price.source = last.source();
        }
    }
    // Who chose a price unseen would see it on his position.
    bool maySee(const Price& price) const
    {
        const bool ofGroup = price.kind == groupByCategory || price.kind == groupPrice;
        if (ofGroup || price.kind == contractorPrice)
            return may("ArtykCenSprz", warehouse) && may(ofGroup ? "ArtykCenSprzIG" : "ArtykCenSprzIK", warehouse);
        return maySeeSalePrices(warehouse);
    }
    void fillPurchasePrices()
    {
        using S = std::string;
        purchasePrices.clear();
        for (auto& [net, gross, currency, discount, description, rate, kind, id, source] :
             rows<decimal, decimal, S, decimal, S, decimal, int32, ref, S>("call HX_PobierzTop10CenyArtZakupu({},{},{})", asked.article,
                                                                           GLO::ID_FIRMY, TODAY())) {
            Price& price = purchasePrices.emplace_back(priced(net, gross, currency, discount, rate));
            std::tie(price.description, price.kind, price.id, price.source) = std::tie(description, kind, id, source);
            price.name = "Cena zakupu";
        }
        std::ranges::stable_sort(purchasePrices, [](auto& a, auto& b) { return a.net != b.net ? a.net < b.net : a.kind < b.kind; });
        Purchase.reload();
    }
    void fill()
    {
        salePrices.clear();
        addSalePrices(sqlText("call HX_PobierzWszystkieCenyArtKontr({},{},3,{})", asked.article, asked.contractor, TODAY()));
        if (showLast) addLastPrice();
        std::ranges::stable_sort(salePrices, [](auto& a, auto& b) { return a.kind != b.kind ? a.kind < b.kind : precedes(a, b, byName); });
        std::erase_if(salePrices, [this](const Price& price) { return !maySee(price); });
        for (int32 number = 0; Price & price : salePrices) price.Lp = ++number;
        sort();
        if (receipt()) fillPurchasePrices();
    }
    void sort()
    {
        std::ranges::stable_sort(salePrices, [this](auto& a, auto& b) { return precedes(descending ? b : a, descending ? a : b, order); });
        Sale.reload();
    }
    void reverse()
    {
        descending = !descending;
        sort();
    }
    void takeCostNet()
    {
        costGross = OBLICZBRUTTO(costNet, vatCode, grosz);
        fill();
    }
    void takeCostGross()
    {
        costNet = OBLICZNETTO(costGross, vatCode, grosz);
        fill();
    }
    void takeShowLast()
    {
        USTAWPARAMKONF("u", "PokazOstCenaDlaKontr", showLast ? "1" : "0");
        fill();
    }
    void takeTab() { Choose.disabled = receipt() && !onPurchaseTab(); }
    const Price* highlighted()
    {
        int place = (onPurchaseTab() ? Purchase : Sale).selectedRow();
        return place < 0 ? nullptr : &(onPurchaseTab() ? purchasePrices : salePrices).at(std::size_t(place));
    }

    // --- Choosing
    void choose(const Price* price)
    {
        if (asked.viewing) return;
        if (!price) return MSG_OSTRZEZENIE("Brak ceny do wybrania.");
        answer = {price->listed.net, price->listed.gross, price->currency, price->discount, price->name, price->source};
        finish(completed);
    }
    void chooseHighlighted() { choose(highlighted()); }
    void chooseByNumber() { choose(salePrices.find(&Price::Lp, keyCode() - Key::Ctrl - '0')); }
    void takeEnter()
    {
        if (Choose.usable()) chooseHighlighted();
    }
    void takeDoubleClick()
    {
        if (asked.viewing) return;
        if (asked.side == (onPurchaseTab() ? "P" : "R")) chooseHighlighted();
        else if (Correct.usable()) correct();
    }

    // --- Correcting
    // 0 = not even a look.
    byte requestForSalePrice() const
    {
        if (may("ArtykCenES", warehouse)) return changeRecord;
        if (may("ArtykCenOZ", warehouse))
            return confirmed("Brak uprawnień na edycję cen sprzedaży w kartotece.|Czy chcesz podejrzeć ceny sprzedaży?") ? viewRecord : 0;
        MSG_OSTRZEZENIE(
            withMissingRight("Brak uprawnień na edycję cen sprzedaży w kartotece oraz oglądanie narzutów i marż!", "ArtykCenES"));
        return 0;
    }
    void correct()
    {
        if (!highlighted()) return;
        const Price price = *highlighted();
        byte request = onPurchaseTab() ? changeRecord : requestForSalePrice();
        if (request == 0) return;
        short callersArticle = ART.saveBuffer();
        GLOBALRESPONSE = cancelled;
        if (ART.read(asked.article) == 0) openForm(price, request);
        ART.restoreBuffer(callersArticle);
        if (GLOBALRESPONSE == completed) fill();
    }
    void openForm(const Price& price, byte request)
    {
        auto open = [request](byte missing, void (*form)()) {
            if (missing) return;
            GLOBALREQUEST = request;
            form();
        };
        if (price.kind == priceColumn || price.kind == defaultColumn) openColumnForm(price.id, request);
        else if (price.kind == groupByCategory) {
            CENGR.ID_KATEGORII = ART.ID_KATEGORII;
            CENGR.ID_GRUPY = priceGroup;
            open(CENGR.fetch(CENGR.ID_KATEGORII, CENGR.ID_GRUPY), CENA_GRUPY_UPD);
        } else if (price.kind == groupPrice) {
            CENIND.ID_ARTYKULU = asked.article;
            CENIND.ID_GRUPY = onPurchaseTab() ? price.id : priceGroup;
            CENIND.SPRZEDAZ_ZAKUP = onPurchaseTab();
            open(CENIND.fetch(CENIND.ID_ARTYKULU, CENIND.ID_GRUPY, CENIND.SPRZEDAZ_ZAKUP), INDEKSY_ARTYKULU_UPD);
        } else if (price.kind == contractorPrice) {
            CENKON.ID_ARTYKULU = asked.article;
            CENKON.ID_KONTRAHENTA = onPurchaseTab() ? price.id : asked.contractor;
            CENKON.SPRZEDAZ_ZAKUP = onPurchaseTab();
            open(CENKON.fetch(CENKON.ID_ARTYKULU, CENKON.ID_KONTRAHENTA, CENKON.SPRZEDAZ_ZAKUP), CENNIK_KONTRAHENTA_UPD);
        }
    }
    // The form reckons its markup against the purchase price of this window, not the one stored with the article.
    void openColumnForm(ref column, byte request)
    {
        CEN.read(column);
        CENART.clear();
        CENART.ID_ARTYKULU = asked.article;
        CENART.ID_CENY = column;
        bool missing = CENART.fetch(CENART.ID_CENY, CENART.ID_ARTYKULU) != 0;
        if (missing && request == viewRecord) return;
        ART.CENA_ZAKUPU_NETTO = ROUND(costNet / asked.factor, grosz);
        ART.CENA_ZAKUPU_BRUTTO = ROUND(costGross / asked.factor, grosz);
        if (receipt() && asked.rate != 1) {
            ART.C_ZAKUPU_NETTO_WAL = answer.net / asked.factor;
            ART.C_ZAKUPU_BRUTTO_WAL = answer.gross / asked.factor;
            ART.SYM_WAL = answer.currency;
        }
        GLOBALREQUEST = missing ? insertRecord : request;
        CENAWAL_ARTYKULU_UPD();
    }

    static constexpr auto amount = "@n-14_`2", narrowAmount = "@n-10_`2", percent = "@n-7_`2", rate = "@n9_`4";
    const Question asked;
    ChosenPrice& answer;
    const ref warehouse = warehouseOfArticle(asked.article);
    const bool mayCorrect = missingForPrice({warehouse, receipt() ? "PZ" : "WZ", receipt() ? "Z" : "S"}).empty();
    ref priceGroup;
    Decimal<2> costNet, costGross, vatRate;
    Text<3> vatCode;
    int32 order = asAdded;
    bool descending = false;
    byte showLast = 0;
    Queue<Price> salePrices, purchasePrices;
    Price sale, purchase;

    Label Heading{*this, "", {.bold = true}};
    Panel Cost{*this, "Zakup"};
    Entry CostNet{*this, "Cena zakupu &netto", costNet, {.accepted = &WybierzCene::takeCostNet, .picture = amount}};
    Entry CostGross{*this, "&brutto", costGross, {.accepted = &WybierzCene::takeCostGross, .picture = amount}};
    Label VatCode{*this, "Kod VAT:", vatCode}, VatRate{*this, "Stawka [%]:", vatRate, {.picture = "@n5_`2"}};
    Sheet Pages{*this, {.changed = &WybierzCene::takeTab}};
    Tab SaleTab{*this, "&1) Ceny sprzedaży"};
    Tab PurchaseTab{*this, "&2) Najniższe ceny zakupu innych kontrahentów i grup cenowych kontrahentów"};
    DropList Sorting{*this,
                     "&Sortuj",
                     order,
                     "wg porządku dodawania|wg ceny netto|wg ceny netto z rabatem|wg opisu|wg narzutu|wg marży|wg nazwy",
                     {.accepted = &WybierzCene::sort, .key = Key::F6}};
    Button Direction{*this, "", &WybierzCene::reverse, {.key = Key::Ctrl + Key::Up, .skipped = true, .tip = "Kierunek sortowania"}};
    Check ShowLast{*this, "Pokaż &ostatnią cenę sprzedaży dla kontrahenta", showLast, {.accepted = &WybierzCene::takeShowLast}};
    MemoryList Sale{*this,
                    salePrices,
                    sale,
                    {{"Lp", sale.Lp, "", 3},
                     {"Cena netto", sale.net, narrowAmount},
                     {"Cena brutto", sale.gross, narrowAmount},
                     {"Wal.", sale.currency},
                     {"Rab./Narz.", sale.discount, percent},
                     {"C. netto z rab.", sale.netAfterDiscount, narrowAmount},
                     {"C. brutto z rab.", sale.grossAfterDiscount, narrowAmount},
                     {"Opis", sale.description, "", 14},
                     {"Narzut", sale.markup, percent},
                     {"Marża", sale.margin, percent},
                     {"Nazwa ceny", sale.name, "", 16},
                     {"Przelicznik wal.", sale.rate, rate}}};
    MemoryList Purchase{*this,
                        purchasePrices,
                        purchase,
                        {{"Cena netto", purchase.net, narrowAmount},
                         {"Cena brutto", purchase.gross, narrowAmount},
                         {"Wal.", purchase.currency},
                         {"Rab./Narz.", purchase.discount, percent},
                         {"C. netto z rab.", purchase.netAfterDiscount, narrowAmount},
                         {"C. brutto z rab.", purchase.grossAfterDiscount, narrowAmount},
                         {"Opis", purchase.description, "", 40},
                         {"Przelicznik", purchase.rate, rate}}};
    Button Choose{*this, command::choose, &WybierzCene::chooseHighlighted};
    Button Correct{*this, command::change, &WybierzCene::correct};
    Button Close{*this, command::close, &WybierzCene::cancels};
};

}

void WYBIERZCENEARTYKULU(byte request, ref article, ref contractor, ChosenPrice& price, text side, decimal factor, decimal rate)
{
    WybierzCene{{request == viewRecord, article, contractor, side, factor != 0 ? factor : 1, rate != 0 ? rate : 1}, price}.Run();
}
