// The form of one position, for warehouse documents, commercial documents and their corrections.
//   window.cpp    life of the window, layout, states of the controls
//   quantity.cpp  units, quantities, returns of a correction
//   prices.cpp    typed and chosen prices; their arithmetic stands in amounts.cpp
//   details.cpp   the other tabs, additional fields and tables
//   checks.cpp    what must hold before the position is stored
//   storing.cpp   add, change and delete on the server
//   slots.cpp     extension slots
#pragma once
#include "dokument/warehouse.hpp"
#include "dokument/warehouse/pozycja_dokumentu_magazynowego_upd/amounts.hpp"
#include "platform/common/dictionaries/countries.hpp"
#include "platform/kadris/hooks.hpp"
#include "platform/kadris/window.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/artykul.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include "platform/tables/dokument_magazynowy.hpp"

namespace position_form {

constexpr text table = "Pozycja_dokumentu_magazynowego", keyColumn = "id_poz_dok_mag";

struct Call {
    FormMode TrybDokumentu;
    ref IdCeny;
    Text<50> NazwaCeny;
    bool KorektaDokumentu;
    Text<3> SymbolWaluty;
    decimal KursWaluty;
    bool ZapiszOdRazu;
    Chosen chosen;
};

class Form final : public WINDOWMANAGER {
public:
    explicit Form(const Call&);
private:
    // --- window.cpp
    byte Init() override;
    void Open() override;
    void Reset() override;
    byte TakeWindowEvent() override;
    byte TakeCloseEvent() override;
    byte Kill() override;
    Node basicPage();
    Node otherPage();
    void takeCommercialContext();
    void takeDirection();
    void prepareNew();
    void prepareStored();
    void chooseLayout();
    void switchLayout();
    void arrangeLayout();
    bool adding() const { return Request == insertRecord; }
    bool viewing() const { return Request == viewRecord; }
    static bool documentReceives() { return documentIs("PZ") || documentIs("MP"); }
    static bool documentIssues() { return documentIs("WZ") || documentIs("MW"); }
    static bool isIssue() { return POZDMAG.RODZAJ_POZYCJI == "R"; }
    static bool issuesAtPurchasePrices() { return DOKMAG.ROZCHOD == 1 && DOKMAG.WYCENA == "Z"; }
    static bool isCommercial();
    static bool mayHere(text right);  // in the article's warehouse

    // --- quantity.cpp
    decimal scannedQuantity(text code) const;
    void takeScan(text code);
    void readUnits();
    void showAvailable();
    void arrangeQuantities();
    void touchQuantity() { Quantity.touch(); }
    byte takeQuantity();
    void takeStorageQuantity() { compute(Entered::storageQuantity); }
    byte takeUnit();
    void chooseUnit();
    void changeUnit();
    void askReturnedQuantity();
    void askReturnsToDeliveries();
    static bool hasReturns();
    static void clearReturns();

    // --- prices.cpp
    void compute(Entered);
    void recompute() { compute(Entered::quantity); }
    void prepareMargin();
    void fetchSalePrices();
    void openPrices();
    void arrangePrices();
    void takePrice();
    byte takeOtherPrice();
    void takeStoragePrice();
    byte takeGrossValue();
    void convertDiscount();
    byte takeVatCode();
    void chooseVat();
    void choosePrice() { showPrices(selectRecord); }
    void previewPrices() { showPrices(viewRecord); }
    void showPrices(byte request);
    prices::Deal deal() const;
    static prices::Given articleIn(decimal factor);
    bool standsAtListPrice();  // in its former unit; then `offer` is that price
    std::optional<prices::Terms> takeListPrice();
    void takeSaleNet();
    void takeSaleGross();
    void takeWasteNet();
    void takeWasteGross();
    void forecastMargin();
    void switchMarkupWindow();
    void tellMarkupWindow(decimal purchasePrice);

    // --- details.cpp
    void takeDeliveryDetails();
    void presetDetails();
    void openDetails();
    void offerAdvanceRates();
    void chooseDescription();
    void switchDeclaration();
    bool pickCountry(Entry&);
    void pickCode(Entry&, std::string (*picker)(text));
    void moveBehind(Entry&);
    byte checkDestination() { return acceptCountry(Destination.Value.variable) ? goOn : notifyLevel; }
    byte checkOrigin() { return acceptCountry(Origin.Value.variable) ? goOn : notifyLevel; }
    void chooseDestination();
    void chooseOrigin();
    void chooseDeliveryTerms();
    void chooseTransaction();
    void chooseTransport();
    void chooseCn();
    void editAdditionalFields();
    void editTables();

    // --- checks.cpp
    byte validate();
    byte checkQuantityAndPrice();
    byte checkMargin();
    void reviewInstanceCodes();
    bool sendsNoMore() const;  // a correction of prices or a return: the goods are gone, whatever they cost and whoever owes them
    bool salePriceAllowed();
    bool sellsBelowPurchasePrice();
    bool stockLimitsAllow() const;
    decimal owed() const;
    bool creditLimitAllows();
    byte checkReceiptOrService();

    // --- storing.cpp
    void save();
    bool store();
    bool add();
    bool change(text action);
    bool takeRefusal();
    void orderProduction();
    void keepUntouchedPrices();
    void writeDetails();
    void offerSalePriceChange();
    void useCreditLimit(decimal amount) const;
    bool remove();

    // --- slots.cpp
    bool runSlots(text event);
    void publish(SlotVariables&);
    void publishAmounts(SlotVariables&);
    void publishDocument(SlotVariables&) const;
    void lend(SlotVariables&, text name, text sqlType, Field) const;
    void editSlots();

    Call call;
    PositionContext context = KontekstPozycjiDokumentu;
    // Of a farmer's invoice or its correction, which name the class of the goods.
    const ref invoiceType =
        context.family == DocumentFamily::commercial
            ? ref(DOKH.ID_TYPU)
            : one<ref>("select ID_TYPU from DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO={}", DOKMAG.ID_DOKUMENTU_HANDLOWEGO);
    const bool ofFarmer = one<bool>("select SYGNATURA in ('FR','FRk') from TYP_DOKUMENTU_HANDLOWEGO where ID_TYPU={}", invoiceType);
    Amounts amounts{POZDMAG};
    PozycjaDokumentuMagazynowego opened;  // as the form got it
    Hooks Slots;
    std::string runningSlot;

    Decimal<4> ILOSC_DOSTEPNA, PoprzedniaIlosc;
    decimal orderedFromProduction = 0;
    Decimal<2> WartoscPrzed;  // owed for it
    Text<10> JED_SKROT_ART;
    Text<3> WAL_CENY;
    std::optional<prices::Offer> offer;  // that somebody has chosen, now or before
    Texts10 PozycjaPole;
    std::vector<Value> undeclared;  // what stood in the declaration before its tick was taken away
    bool JednostkaPodzielna = true, JednMagPodzielna = true;
    bool PozycjaIntrastat = false, MPOdlozony = false, PozycjaZapisana = false, ZmianaCenySprzedazy = false;
    bool ZwrotyDoWycofania = false, agreedBelowCost = false, returnsSetQuantity = false, compact = false, mayPreview = false;
    byte BlokujZmianeRabatuNaForm = 0, DOM_CEN_SPRZ = 0;
    text missingDiscount;  // the right that locks the discount
    int markupThread = 0;

    static constexpr int amountWidth = 14;
    static constexpr auto money = "@n-14_`2";

    Entry Name{*this, "Nazwa artykułu", ART.NAZWA, {.bold = true, .readOnly = true, .width = 66}};
    Entry Index{*this, "Indeks katalog.", ART.INDEKS_KATALOGOWY, {.readOnly = true}};
    Entry Available{*this, "Ilość dostępna", ILOSC_DOSTEPNA, {.picture = "@n-16_`4", .readOnly = true, .width = amountWidth}};
    Sheet Pages{*this};

    Tab Basic{*this, "&1) Dane podstawowe"};
    Entry Quantity{*this,
                   "&Ilość",
                   amounts.ILOSC,
                   {.accepted = &Form::takeQuantity, .bold = true, .selected = &Form::touchQuantity, .width = amountWidth}};
    Button PRZELICZ_ZWROT{*this,
                          "",
                          &Form::askReturnedQuantity,
                          {.icon = "przelicz_zwrot", .key = Key::F4, .skipped = true, .tip = "<F4> Wprowadź ilość zwracaną"}};
    Button ZWROT_DO_DOSTAW{
        *this, "", &Form::askReturnsToDeliveries, {.icon = "storno2", .key = Key::F6, .skipped = true, .tip = "<F6> Zwrot do dostaw"}};
    Entry Unit{*this, "&Jedn.miary", POZDMAG.JEDNOSTKA, {.accepted = &Form::takeUnit, .skipped = true, .width = 8}};
    Button ChooseUnit{*this,
                      "",
                      &Form::chooseUnit,
                      {.icon = "folder", .key = Key::Alt + 'J', .skipped = true, .tip = "Wybierz lub przelicz jednostkę Alt+J"}};
    Entry StorageQuantity{*this, "Ilość w jedn.mag.", POZDMAG.ILOSC, {.accepted = &Form::takeStorageQuantity, .width = amountWidth}};
    Entry StorageUnit{*this, "Jedn.mag.", JED_SKROT_ART, {.readOnly = true, .width = 8}};

    Panel Prices{*this, "Cena i wartość"};
    Entry PriceName{*this, "&Cena", call.NazwaCeny, {.readOnly = true, .width = 24}};
    Button ChoosePrice{
        *this, "", &Form::choosePrice, {.icon = "folder", .key = Key::Alt + 'C', .skipped = true, .tip = "Wybierz cenę Alt+C"}};
    Label PriceCurrency{*this, "", WAL_CENY};
    Label PriceSource{*this, ""};
    Check ShowMarkup{*this,
                     "",
                     DOM_CEN_SPRZ,
                     {.accepted = &Form::switchMarkupWindow,
                      .icon = "marza",
                      .skipped = true,
                      .tip = "Pokaż przewidywany narzut i marżę względem\ndomyślnej ceny sprzedaży."}};
    Entry Price{*this, "Cena &netto", amounts.CENANB, {.accepted = &Form::takePrice, .bold = true, .width = amountWidth}};
    Label Currency{*this, "", call.SymbolWaluty};
    Entry StoragePrice{*this, "Cena w jedn. mag.", amounts.CENANBMAG, {.accepted = &Form::takeStoragePrice, .width = amountWidth}};
    Entry DiscountedPrice{*this, "Cena &z rabatem", amounts.CENAZRABATEM, {.readOnly = true, .skipped = true, .width = amountWidth}};
    Entry VatCode{*this, "&Stawka VAT [kod]", POZDMAG.KOD_VAT, {.accepted = &Form::takeVatCode, .skipped = true, .width = 8}};
    Button ChooseVat{*this, "", &Form::chooseVat, {.icon = "folder", .skipped = true, .tip = "Wybierz stawkę VAT"}};
    Entry OtherPrice{*this, "Cena &brutto", amounts.CENANB2, {.accepted = &Form::takeOtherPrice, .width = amountWidth}};
    Entry NetValue{*this, "W&artość netto", amounts.WAR_NETTO, {.bold = true, .picture = money, .readOnly = true, .width = amountWidth}};
    Spin Discount{*this, "Rabat/Narz&ut [-/+]", POZDMAG.RABAT, {.accepted = &Form::recompute, .picture = "@n-7_`2", .width = 8}};
    Label Percent{*this, "%"};
    Button ConvertDiscount{
        *this,
        "",
        &Form::convertDiscount,
        {.icon = "rozlicz2", .key = Key::Alt + 'R', .skipped = true, .tip = "Alt+R Kwotowe przeliczanie rabatu/narzutu dla pozycji."}};
    Entry GrossValue{*this,
                     "War&tość brutto",
                     amounts.WAR_BRUTTO,
                     {.accepted = &Form::takeGrossValue, .bold = true, .picture = money, .width = amountWidth}};
    Entry PurchasePrice{*this, "Cena zakupu", POZDMAG.CZB_MARZA, {.accepted = &Form::recompute, .picture = money, .width = amountWidth}};
    Entry Margin{*this, "Marża", amounts.MARZAZ_VAT, {.picture = money, .readOnly = true, .width = amountWidth}};
    Entry Parcel{*this, "Nr paczki", POZDMAG.NR_PACZKI};
    DropList AdvanceRate{*this,
                         "Poprzedni kod &VAT",
                         POZDMAG.NR_PACZKI,
                         "22|7|0",
                         {.hidden = true,
                          .tip = "Możesz użyć wartości tego artykułu do rozliczenia wcześniej pobranych zaliczek.\n"
                                 "Wybierz stawkę wykorzystaną do rozliczenia zaliczek jeśli były opodatkowane \n"
                                 "inną stawką niż ten artykuł.\n"
                                 "Dzięki temu poprawnie zostanie rozliczona transkacja zaliczkowa po zmianie \n"
                                 "stawek VAT nawet jeśli specyfikacja faktury końcowej różni się od wcześniejszych faktur. "}};

    Tab Other{*this, "&2) Inne"};
    Memo Description{*this, "Opis", POZDMAG.OPIS, {.lines = 2}};
    Button ChooseDescription{*this, "", &Form::chooseDescription, {.icon = "folder", .skipped = true, .tip = "Wybierz gotowy opis"}};
    Entry Serial{*this, "&Nr serii", POZDMAG.NR_SERII, {.width = 20}};
    DateEntry Expiry{*this, "Data &ważności", POZDMAG.DATA_WAZNOSCI};
    Check UpdatesPrices{*this, "&Modyfikacja cen przy dostawie", POZDMAG.AKT_CEN_PRZY_DOSTAWIE};
    Panel SalePrices{*this, "Domyślne ceny &sprzedaży"};
    Entry SaleNet{*this, "Netto", POZDMAG.CN_SPRZ_PZ, {.accepted = &Form::takeSaleNet, .picture = money, .width = amountWidth}};
    Entry SaleGross{*this, "Brutto", POZDMAG.CB_SPRZ_PZ, {.accepted = &Form::takeSaleGross, .picture = money, .width = amountWidth}};
    Panel Waste{*this, "Koszt &gospodarowania odpadami"};
    Entry WasteNet{*this, "Netto", POZDMAG.CENA_N_KGO, {.accepted = &Form::takeWasteNet, .picture = money, .width = amountWidth}};
    Entry WasteGross{*this, "Brutto", POZDMAG.CENA_B_KGO, {.accepted = &Form::takeWasteGross, .picture = money, .width = amountWidth}};
    Entry PriceNote{*this, "Opis ceny", POZDMAG.OPIS_CENY};

    Tab Intrastat{*this, "&3) Intrastat"};
    Check Declared{*this, "&Podlega deklaracji intrastat", POZDMAG.I_PODLEGA_DEKLARACJI, {.accepted = &Form::switchDeclaration}};
    Panel Declaration{*this};
    PickEntry Destination{*this,
                          "Kod &kraju przez/wys (11)",
                          POZDMAG.I_KOD_KRAJU_PRZEZ_WYS,
                          &Form::chooseDestination,
                          {.accepted = &Form::checkDestination, .width = 10}};
    PickEntry DeliveryTerms{*this, "Kod &dostawy (12)", POZDMAG.I_KOD_DOSTAWY, &Form::chooseDeliveryTerms, {.width = 10}};
    PickEntry Transaction{*this, "Kod &transakcji (13)", POZDMAG.I_KOD_TRANSAKCJI, &Form::chooseTransaction, {.width = 10}};
    PickEntry DeclaredCn{*this, "Kod &CN (14)", POZDMAG.I_KOD_CN, &Form::chooseCn, {.width = 10}};
    PickEntry Transport{*this, "Kod transp&ortu (15)", POZDMAG.I_KOD_TRANSPORTU, &Form::chooseTransport, {.width = 10}};
    PickEntry Origin{
        *this, "Kod kraju poc&hodzenia (16)", POZDMAG.I_KOD_KRAJU_POCH, &Form::chooseOrigin, {.accepted = &Form::checkOrigin, .width = 10}};
    Entry Mass{*this, "&Masa netto w kg (17)", POZDMAG.I_MASA_NETTO, {.picture = "@n14_`3", .width = 10}};

    Tab Excise{*this, "&4) Akcyza"};
    Check Exempt{*this,
                 "&Asortyment zwolniony z akcyzy",
                 POZDMAG.AKCYZA,
                 {.tip = "W przypadku handlu asortymentem akcyzowym np. węglem,\ndla kontrahentów zwolnionych z akcyzy proszę wypełnić\n"
                         "pole Opis. Opis ten zostanie automatycznie przeniesiony\nna pozycję dokumentu dostawy wyrobów węglowych."}};
    PickEntry ExciseCn{*this, "Kod &CN", POZDMAG.I_KOD_CN, &Form::chooseCn, {.width = 10}};

    Button SwitchLayout{*this,
                        "Zwiń",
                        &Form::switchLayout,
                        {.key = Key::F3, .skipped = true, .tip = "Zmiana rozmiaru okna wprowadzania\npozycji dokumentu"}};
    Button PreviewPrices{*this, "Podgląd cen", &Form::previewPrices, {.key = Key::Ctrl + Key::Alt + 'C', .skipped = true}};
    Button POLADODATKOWE{*this, command::additionalFields, &Form::editAdditionalFields, {.skipped = true}};
    Button TABELE{*this, command::additionalTables, &Form::editTables, {.skipped = true, .tip = "Tabele dodatkowe."}};
    Button Forecast{*this,
                    "",
                    &Form::forecastMargin,
                    {.icon = "marza", .key = Key::Ctrl + 'M', .skipped = true, .tip = "Ctrl+M  Przewidywana marża i narzut dla pozycji"}};
    Button Save{*this, command::save, &Form::save};
    Button Cancel{*this, command::cancel, &Form::cancels};
};

}
