// The short tabs: remarks, measures and costs, other systems, excise.
#pragma once
#include "kontrahent/articles/artykul_upd/basicspage.hpp"

namespace article_form {

// A text that may be typed longer than its column, so that the user is asked before it is cut.
class LongText : public Page {
public:
    LongText(Editing& editing, text caption, Field stored, text question, int lines)
        : Page(editing), stored(stored), question(question), Typed(window, caption, typed, {.lines = lines})
    {}
    Node place() override { return Typed; }
    void open() override { typed = stored.asText(); }
    byte check();  // and into the article
private:
    Field stored;
    text question;
    std::string typed;
    Memo Typed;
};

class NotesPage : public Page {
public:
    explicit NotesPage(Editing& editing) : Page(editing) {}
    Node place() override { return tab(Own, column(Remarks, Warning, ShowsWarning)); }
    LongText Remarks{editing, "&Uwagi (1000 znaków)", ART.UWAGI,
                     "Uwagi nie mogą być dłuższe niż 1000 znaków.|Tekst powyżej 1000 znaków zostanie pominięty.|Czy kontynuować?", 8};
    LongText Warning{editing, "&Tekst ostrzeżenia (500 znaków)", ART.OSTRZEZENIE,
                     "Ostrzeżenie nie mogże być dłuższe niż 500 znaków.|Tekst powyżej 500 znaków zostanie pominięty.|Czy kontynuować?", 4};
private:
    Tab Own{window, "&4) Uwagi"};
    Check ShowsWarning{window, "&Pokazuj ostrzeżenie przy wyborze artykułu", ART.POKAZUJ_OSTRZEZENIE};
};

class OtherPage : public Page {
public:
    explicit OtherPage(Editing& editing) : Page(editing) {}
    Node place() override;
    void open() override;
    static bool suitsFund(ref fund);  // else the user was told
    LongText Description{editing, "&Opis (1000 znaków)", ART.OPIS,
                         "Opis nie może być dłuższy niż 1000 znaków.|Tekst powyżej 1000 znaków zostanie pominięty.|Czy kontynuować?", 5};
private:
    void takeWasteNet();
    void takeWasteGross();
    void chooseFund();
    void takeFund(ref);
    std::string fundName;
    Tab Own{window, "&5) Inne"};
    DropList WeightUnit{window, "Jedn. wagi za jedn. mag.", ART.JED_WAGI};
    Entry Weight{window, "&Waga", ART.WAGA, {.picture = "@n12_`3"}};
    DropList LengthUnit{window, "Jedn. wymiaru za jedn. mag.", ART.JED_WYMIARU};
    Entry Height{window, "Wysokość", ART.WYMIAR_W, {.picture = "@n12_`3"}};
    Entry Width{window, "Szerokość", ART.WYMIAR_S, {.picture = "@n12_`3"}};
    Entry Depth{window, "Głębokość", ART.WYMIAR_G, {.picture = "@n12_`3"}};
    Entry WasteNet{window, "Koszt netto", ART.CENA_N_KGO, {.accepted = {this, &OtherPage::takeWasteNet}, .picture = pricePicture}};
    Entry WasteGross{window, "Koszt brutto", ART.CENA_B_KGO, {.accepted = {this, &OtherPage::takeWasteGross}, .picture = pricePicture}};
    Check Loyalty{window, "Udział w programie lojal.", ART.PRG_LOJAL};
    Entry Points{window, "Ilość punktów", ART.PRG_ILOSC, {.picture = "@n10_`2"}};
    PickEntry Fund{window, "Nazwa &funduszu promocji produktów rolnych", fundName, {this, &OtherPage::chooseFund}, shownName(50)};
    Button ClearFund{window, "", [this] { takeFund(0); }, {.icon = "czysc", .skipped = true, .tip = "Usuń przypisanie funduszu"}};
};

class SystemsPage : public Page {
public:
    explicit SystemsPage(Editing& editing) : Page(editing) {}
    Node place() override;
    void open() override;
private:
    Tab Own{window, "&6) Sklep internetowy, inne systemy"};
    Radio Nowhere{window, "niedostępny", ART.DOSTEPNY_W_SKLEPIE_INTER, 0};
    Radio Everywhere{window, "dostępny w B2C i w B2B", ART.DOSTEPNY_W_SKLEPIE_INTER, 1};
    Radio ForFirms{window, "dostępny tylko w B2B", ART.DOSTEPNY_W_SKLEPIE_INTER, 2};
    Radio ForConsumers{window, "dostępny tylko w B2C", ART.DOSTEPNY_W_SKLEPIE_INTER, 3};
    Check Auctions{window, "Dostępny w systemach &aukcyjnych", ART.DOSTEPNY_W_AUKCJACH, {.tip = "Dla modułu aukcyjnego Kelvaro"}};
    Check Active{window, "Artykuł aktywny w systemach &zewnętrznych", ART.AKTYWNY_DLA_SYS_ZEW};
};

// Coal and coke: the duty is a rate for a unit of calorific value.
class ExcisePage : public Page {
public:
    ExcisePage(Editing& editing, Origin& origin) : Page(editing), origin(origin) {}
    Node place() override;
    void open() override;
    void reset() override;
private:
    struct Unit {
        std::string abbreviation = "t", name = "tona";
        decimal factor = 1;  // storage units in one
    };
    const Unit& storageUnit();
    void deriveCalorificValue();
    void takeSwitch();
    void chooseCn();
    void chooseMeasure();
    void chooseCalculatorUnit();
    Origin& origin;
    Unit storage, calculated;
    ref storageRead = -1;
    std::string derivedFor;  // the code and the storage unit
    std::string rateText, valueText, amountText, calculatedText;
    Decimal<2> amount, calculatedAmount;
    Tab Own{window, "&7) Akcyza"};
    Check Excisable{window, "&Artykuł akcyzowy", ART.AKCYZA, {.accepted = {this, &ExcisePage::takeSwitch}}};
    Panel Terms{window};
    Entry Tonnes{window,
                 "Przelicznik &wagowy jednostki magazynowania w tonach",
                 ART.AKCYZA_PRZELICZNIK_JM_JA,
                 {.picture = "@n14_`6", .tip = "Ilości na dokumentach dostawy akcyzowej podaje się w 1000 kg"}};
    PickEntry Cn{window, "Kod &CN", ART.KOD_CN, {this, &ExcisePage::chooseCn}, {.width = 14}};
    PickEntry Measure{window,
                      "&Jednostka miary wartości opałowej",
                      ART.AKCYZA_JM,
                      {this, &ExcisePage::chooseMeasure},
                      {.tip = "Dla węgla GJ", .width = 14}};
    Entry Rate{window, "&Stawka akcyzy za jednostkę miary (opałową)", ART.AKCYZA_STAWKA_ZA_JM, {.picture = "@n14_`4"}};
    Entry Value{window, "Wartość &opałowa za jednostkę magazynowania", ART.AKCYZA_PRZELICZNIK, {.picture = "@n14_`6"}};
    Entry Amount{
        window, "Wyliczona kwota akcyzy za jednostkę magazynowania", amount, {.picture = pricePicture, .readOnly = true, .skipped = true}};
    PickEntry CalculatedUnit{window, "Jednostka", calculated.name, {this, &ExcisePage::chooseCalculatorUnit}, shownName(14)};
    Entry Calculated{window, "Kwota akcyzy", calculatedAmount, {.picture = pricePicture, .readOnly = true, .skipped = true}};
    Label RateText{window, "", rateText, {.width = 36}}, ValueText{window, "", valueText, {.width = 36}};
    Label AmountText{window, "", amountText, {.width = 36}}, CalculatedText{window, "", calculatedText, {.width = 24}};
};

// Only for the edition that one customer has.
class CataloguePage : public Page {
public:
    explicit CataloguePage(Editing& editing) : Page(editing) {}
    Node place() override { return tab(Own, form(Tariff, Catalogue, PageNumber), stretch()); }
private:
    Tab Own{window, "&8) Katalog", {.hidden = GLO::WARIANTDEDYKOWANY != 1}};
    Entry Tariff{window, "Taryfa ex.", ART.TARYFA_EX};
    Entry Catalogue{window, "Katalog", ART.KATALOG};
    Entry PageNumber{window, "Nr strony w katalogu", ART.NR_STR_KATALOG};
};

}
