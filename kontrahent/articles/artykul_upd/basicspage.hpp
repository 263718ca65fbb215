// Names, kind, categories, origin, VAT and codes.
#pragma once
#include "kontrahent/articles/artykul_upd/editing.hpp"
#include "kontrahent/articles/artykul_upd/numbers.hpp"
#include "kontrahent/articles/artykul_upd/saleprices.hpp"
#include <optional>

namespace article_form {

// Who makes and who delivers the article, and how customs know it.
class Origin : public Page {
public:
    explicit Origin(Editing& editing) : Page(editing) {}
    void open() override;
    void linkProducer() const;     // a typed name to the contractor who bears it
    bool chooseCn(PickEntry& at);  // true = chosen

    PickEntry Producer{
        window, "Producent", ART.PRODUCENT, {this, &Origin::chooseProducer}, {.accepted = {this, &Origin::typedProducer}, .width = 30}};
    PickEntry Country{window, "Kraj", ART.KRAJ_POCHODZENIA, {this, &Origin::chooseCountry}, {.accepted = {this, &Origin::typedCountry}}};
    PickEntry Supplier{window, "Preferowany dostawca", supplier, {this, &Origin::chooseSupplier}, shownName(26)};
    Button ClearSupplier{
        window, "", {this, &Origin::clearSupplier}, {.icon = "czysc", .skipped = true, .tip = "Usuń przypisanie preferowanego dostawcy"}};
    Entry Description{window, "Opis towaru", ART.NAZWA_INTRASTAT, {.tip = "Opis towaru (poz. 10 w deklaracji Intrastat)", .width = 36}};
    PickEntry Cn{window, "Kod &CN", ART.KOD_CN, [this] { chooseCn(Cn); }, {.width = 12}};
    Button ClearCn{window, "", [] { ART.KOD_CN.clear(); }, {.icon = "czysc", .skipped = true, .tip = "Usuń kod CN"}};
private:
    void chooseProducer();
    void typedProducer();
    void chooseCountry();
    byte typedCountry();
    void chooseSupplier();
    void clearSupplier();
    std::string supplier, producersCountry;  // the latter as far as it came with him
};

class Categories : public Page {
public:
    Categories(Editing& editing, SalePrices& prices, TakenNumbers& numbers) : Page(editing), prices(prices), numbers(numbers) {}
    void open() override;
    void takeFromList();    // a new article starts in the category that the list of articles shows
    bool branchObjected();  // and the user was told, or gave the branch up

    PickEntry Flat{window, "Kategoria &asortymentowa", flatName, {this, &Categories::chooseFlat}, shownName(30)};
    PickEntry Branch{window, "Kategoria wielopoziomowa", branchName, {this, &Categories::chooseBranch}, shownName(30)};
private:
    void chooseFlat();
    void takeFlat();  // the one in KATART
    void chooseBranch();
    void showBranch();
    SalePrices& prices;
    TakenNumbers& numbers;
    std::string flatName, branchName;
};

class BasicsPage : public Page {
public:
    BasicsPage(Editing& editing, SalePrices& prices, TakenNumbers& numbers) : Page(editing), prices(prices), numbers(numbers) {}
    Node place() override;
    void open() override;
    void reset() override;
    void offerKinds();         // an article that documents use keeps its way of being stocked
    void changeKind(text to);  // refuses one that is not offered
    byte checkLevels();
private:
    void takeName();
    void takeKind();
    void pack();
    void unpack();
    void takeMarginScheme();
    void takePurchaseVat();
    void wasteCostFollows();
    void takeCertificate();
    void chooseLocation();
    void nextPlu();
    // What a kind or a mark has put in the place of the ordinary terms, so that taking it back leaves no trace.
    struct Exemption {
        SalePrices::Terms before, put;
    };
    bool takenBack(std::optional<Exemption>&);  // false: they were typed on since, or stored so
    SalePrices& prices;
    TakenNumbers& numbers;
    std::optional<Exemption> packed, onMargin;
    bool isPacked = false;
    std::string givenName;
public:
    Handler pricesToShow;  // the sale prices were computed anew at the user's wish
    Tab Own{window, "&1) Informacje podstawowe"};
    Entry Name{window, "&Nazwa artykułu", ART.NAZWA, {.accepted = {this, &BasicsPage::takeName}, .width = 34}};
    Entry Name2{window, "Nazwa artykułu cd.", ART.NAZWA2, {.width = 34}};
    DropList Kind{
        window, "&Rodzaj artykułu", ART.RODZAJ, "Towar|Usługa|Produkt|Opakowanie|Materiał", {.accepted = {this, &BasicsPage::takeKind}}};
    Categories Category{editing, prices, numbers};
    Entry CatalogueIndex{window, "Indeks &katalogowy", ART.INDEKS_KATALOGOWY};
    Entry TradeIndex{window, "Indeks &handlowy", ART.INDEKS_HANDLOWY};
    PickEntry Location{window, "Lokalizacja", ART.LOKALIZACJA, {this, &BasicsPage::chooseLocation}};
    Entry Distinguisher{window, "Wyróżnik", ART.WYROZNIK, {.width = 34}};
    Origin From{editing};
    Entry OriginalName{window, "Nazwa oryginalna", ART.NAZWA_ORYG, {.width = 34}};
    Check Blocked{window, "Blokuj obrót magazynowy", ART.ZABLOKOWANY};
    Check OnMargin{window, "Artykuł podlegający VAT-marża", ART.MARZOWY, {.accepted = {this, &BasicsPage::takeMarginScheme}}};
    DropList PurchaseVat{window, "VAT &zakupu", ART.VAT_ZAKUPU, "", {.accepted = {this, &BasicsPage::takePurchaseVat}}};
    DropList SaleVat{window, "VAT &sprzedaży", ART.VAT_SPRZEDAZY, "", {.accepted = [this] { prices.saleVatChanged(); }}};
    Check DomesticRate{window, "Domyślnie stosuj krajową stawkę w transakcjach sprzedaży UE", ART.DOMYSLNY_VAT_ZA_GRANICA};
    DropList ReverseCharge{window, "Podlega odwrotnemu obciążeniu VAT", ART.ODWROTNY};
    Entry Sww{window, "S&WW/KU", ART.SWWKU};
    Entry Pkwiu{window, "&PKWiU", ART.PKWIU};
    Entry Plu{window, "P&LU", ART.PLU, {.picture = "@n9", .width = 10}};
    Button NextPlu{window, "Nadaj kolejny PLU", {this, &BasicsPage::nextPlu}};
    PickEntry Barcode{window, "Domyślny k&od kreskowy", ART.KOD_KRESKOWY, {}, {.icon = "kod_egzemplarzowy", .readOnly = true, .width = 20}};
    Entry Least{window, "Stan minimalny", ART.STAN_MINIMALNY, {.picture = "@n14_`4", .width = 11}};
    Entry Most{
        window, "Stan maksymalny", ART.STAN_MAKSYMALNY, {.accepted = {this, &BasicsPage::checkLevels}, .picture = "@n14_`4", .width = 11}};
    Check Certified{window, "Artykuł &ma certyfikat", ART.CERTYFIKAT, {.accepted = {this, &BasicsPage::takeCertificate}}};
    Entry Certificate{window, "Nazwa c&ertyfikatu", ART.NAZWA_CERTYFIKATU, {.width = 30}};
    DateEntry ValidUntil{window, "&Data ważności", ART.DATA_CERTYFIKATU};
};

}
