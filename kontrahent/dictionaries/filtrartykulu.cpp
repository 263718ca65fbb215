// The window of the article filter.
#include "kontrahent/articles.hpp"
#include "kontrahent/dictionaries.hpp"
#include "kontrahent/dictionaries/articlecriteria.hpp"
#include "kontrahent/prices.hpp"
#include "platform/common/dialogs/filterwindow.hpp"
#include "platform/common/dictionaries/countries.hpp"
#include "platform/common/dictionaries/pickers.hpp"
#include "platform/kadris/picking.hpp"
#include "platform/services/documentrights.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/jednostka_podstawowa.hpp"
#include "platform/tables/kategoria_artykulu.hpp"
#include "platform/tables/kategoria_artykulu_tree.hpp"
#include "platform/tables/kontrahent.hpp"
#include "platform/tables/lokalizacja.hpp"
#include "platform/tables/waluty.hpp"
#include "platform/values/pictures.hpp"

namespace {

constexpr auto typedPrice = "@n14_`2", typedQuantity = "@n-15_`4";
constexpr auto wrongPrices = "Niepoprawny zakres cen!", wrongQuantities = "Niepoprawny zakres ilości!";
constexpr int wide = 30, narrow = 12;
enum FundOption : byte { allFunds, withoutFund, withFund, chosenFund };

std::vector<Choice> rates()
{
    std::vector<Choice> choices{{ArticleCriteria::anyRate, ArticleCriteria::anyRate}};
    for (const VatRate& rate : VATQ) choices.push_back({CLIP(rate.KOD) + " (" + textOf(toValue(rate.STAWKA)) + "%)", rate.KOD});
    return choices;
}

// A weight or a dimension with its sign of comparison.
struct Measure {
    Measure(Window& window, text caption, Field sign, Field value)
        : Sign(window, caption, sign, "=|#0|<|#1|<=|#2|>|#3|>=|#4"), Amount(window, "", value, {.picture = "@n12_`3", .width = narrow})
    {
        Amount.tip = std::string(caption) + " - wartość";
    }
    Node line() { return row(Sign, Amount, stretch()); }
    void follow(text unit) { Sign.disabled = Amount.disabled = CLIP(unit).empty(); }
    DropList Sign;
    Entry Amount;
};

// One end of the stock range: the article's own minimum or maximum, or a number.
struct StockBound {
    StockBound(Window& window, const std::string& end, byte& kind, Field limit, Field number, Handler left = {})
        : kind(kind), Caption(window, end), ByLimit(window, "stan", kind, +ArticleCriteria::ownLimit), Limit(window, "", limit, "min|max"),
          ByNumber(window, "ilość", kind, +ArticleCriteria::number),
          Number(window, "", number, {.accepted = std::move(left), .picture = typedQuantity, .width = narrow})
    {
        ByLimit.tip = "Granica " + end + ": stan artykułu";
        ByNumber.tip = "Granica " + end + ": podana ilość";
        Limit.tip = "Stan " + end;
        Number.tip = "Ilość " + end;
    }
    Node line() { return row(ByLimit, Limit, ByNumber, Number, stretch()); }
    void follow(bool on)
    {
        Caption.disabled = ByLimit.disabled = ByNumber.disabled = !on;
        Limit.disabled = !on || kind != ArticleCriteria::ownLimit;
        Number.disabled = !on || kind == ArticleCriteria::ownLimit;
    }
    byte& kind;
    Label Caption;
    Radio ByLimit;
    DropList Limit;
    Radio ByNumber;
    Entry Number;
};

class FiltrArtykulu final : public WINDOWMANAGER {
    using W = FiltrArtykulu;
public:
    FiltrArtykulu() : WINDOWMANAGER("FiltrArtykulu", "Filtr artykułów")
    {
        help("kar_tow.htm");
        takesScans(&W::takeBarcode);
        Frame.replaced = &W::takeCriteria;
        Frame.check = &W::check;
        FirstField = &Name;
        SaleRate.setChoices(rates());
        PurchaseRate.setChoices(rates());
        PriceColumn.setChoices(
            choicesOf(sqlText("select NAZWA, ID_CENY from CENA where ID_FIRMY={} and ID_CENY_ZAL=0 order by ID_CENY", GLO::ID_FIRMY)));
        Quantity.setChoices(std::string(may("ArtykOgladStanow", GLO::ID_MAGAZYNU) ? "stan|ilość dostępna|" : "")
                            + "zarezerwowano|odbiorcy odbiorą|dostawcy dostarczą");
        Price.Box.disabled = !may("ArtykCenOZ", GLO::ID_MAGAZYNU);
        Price.Box.accepted = &W::togglePrice;
        Currency.Pick.tip = "Wybierz walutę";
        Contractor.Pick.tip = "Wybierz kontrahenta";
        Fund.Pick.tip = "Wybierz fundusz";
        layout(Frame.around(tabs(Pages, basicPage(), rangesPage(), marksPage(), pricesPage()), row(Fields, Tables)));
    }
private:
    Node basicPage()
    {
        Node identity = group("Identyfikacja", column(form(Name, Continuation, OriginalName, Kind, row(IndexKind, Index, stretch()),
                                                           Barcode, Distinguisher, Serial, Sww, Pkwiu, CnCode),
                                                      stretch()));
        Node classes = group("Klasyfikacja", grid(2, Category.Box, Category.Name, Branch.Box, Branch.Name, Unit.Box, Unit.Name,
                                                  Supplier.Box, Supplier.Name));
        Node origin = group("Pochodzenie i miejsce", form(row(Producer, NoProducer), Country, Location));
        Node taxes = group("VAT", column(row(BySaleRate, SaleRate, ByPurchaseRate, PurchaseRate, stretch()), form(ReverseCharge)));
        return tab(BasicPage, row(identity, column(classes, origin, taxes, stretch())));
    }
    Node rangesPage()
    {
        Node purchase = group("Zakup", grid(2, Price.Box, row(NetOrGross, Price.bounds()), ByCurrency, row(Currency, stretch())));
        Node stock = group("Stany", column(row(ByStock, Quantity, stretch()),
                                           grid(2, Lower.Caption, Lower.line(), Upper.Caption, Upper.line()), WithLimits));
        Node dates = group("Daty", grid(2, ByCertificate, row(CertifiedFrom, CertifiedTo, stretch()), ByPromotion,
                                        row(PromotedOn, stretch()), ExpiryCaption, row(Expiry, stretch())));
        Node trade = group("Obrót", column(ByContractor, Contractor, Side.across(), form(NoDocuments)));
        Node measures = group("Waga i wymiary", form(WeightUnit, Weight.line(), SizeUnit, Height.line(), Width.line(), Depth.line()));
        return tab(RangesPage, row(column(purchase, stock, dates, stretch()), column(trade, measures, stretch())));
    }
    Node marksPage()
    {
        return tab(MarksPage, column(row(Shop, column(Auctions, OtherSystems)), row(Blocked, Picture, Excise), Loyalty, stretch()));
    }
    Node pricesPage()
    {
        return tab(PricesPage, column(group("Ceny sprzedaży",
                                            form(row(PriceColumn, NoPriceColumn, stretch()), row(MarkupSign, Markup, Percent, stretch()))),
                                      group(Funds.Frame, column(Funds.Buttons[allFunds], Funds.Buttons[withoutFund],
                                                                Funds.Buttons[withFund], row(Funds.Buttons[chosenFund], Fund, stretch()))),
                                      stretch()));
    }

    // --- What follows from the values
    void takeCriteria()
    {
        FA1.fillBlanks();
        FA1.keepToRights(GLO::ID_MAGAZYNU);
        FA1.readBranch();
        promoted = FA1.DATA_PROMOCJI > 0;
        fundOption = FA1.ID_FPROM > 0 ? chosenFund : FA1.ID_FPROM == FA1.noFund ? withoutFund : FA1.ID_FPROM ? withFund : allFunds;
        nameFund();
    }
    void Reset() override
    {
        Index.hidden = FA1.TYP_INDEKSU == FA1.noIndex;
        Producer.Value.readOnly = FA1.ID_PRODUCENTA > 0;
        NoProducer.skipped = !FA1.ID_PRODUCENTA;
        NoPriceColumn.skipped = !FA1.ID_CENY;
        SaleRate.disabled = !FA1.CZY_VATS;
        PurchaseRate.disabled = !FA1.CZY_VATZ;
        NetOrGross.disabled = !FA1.CZY_CENAZ;
        Currency.Value.disabled = !FA1.CZY_WALUTA;
        Quantity.disabled = !FA1.CZY_STAN;
        Lower.follow(FA1.CZY_STAN);
        Upper.follow(FA1.CZY_STAN);
        CertifiedFrom.Value.disabled = CertifiedTo.Value.disabled = !FA1.CZY_CERTYFIKAT;
        PromotedOn.Value.disabled = !promoted;
        Contractor.Value.disabled = Side.Frame.disabled = !FA1.CZY_KONTRAHENT;
        Weight.follow(FA1.JED_WAGI);
        for (Measure* dimension : {&Height, &Width, &Depth}) dimension->follow(FA1.JED_WYMIARU);
        MarkupSign.disabled = Markup.disabled = Price.Box.disabled || !seesSalePrices || !FA1.ID_CENY;
        Fund.Value.disabled = fundOption != chosenFund;
    }

    // --- Checks
    byte check()
    {
        if (FA1.TYP_INDEKSU != FA1.noIndex && FA1.POLE_INDEKSU.blank()) return refuse("Musisz wpisać szukaną wartość!", Index);
        if (FA1.CZY_CENAZ && FA1.CENAZDO < FA1.CENAZOD) return refuse(wrongPrices, Price.To);
        if (checkQuantities()) return notifyLevel;
        if (FA1.CZY_KONTRAHENT && FA1.NAZWA_KONTRAHENTA.blank()) return refuse("Musisz wybrać kontrahenta!", Contractor.Pick);
        dropLeftovers();
        return goOn;
    }
    byte checkQuantities()
    {
        bool numbers = FA1.CZY_STAN && FA1.STANOD == FA1.number && FA1.STANDO == FA1.number;
        return numbers && FA1.DOILOSC < FA1.ODILOSC ? refuse(wrongQuantities, Upper.Number) : goOn;
    }
    // The other halves of criteria that were taken away.
    void dropLeftovers()
    {
        if (FA1.PRODUCENT.blank()) FA1.ID_PRODUCENTA = 0;
        if (FA1.KATEGORIANAZ.blank()) FA1.KATEGORIAID = 0;
        FA1.CZY_JEDNOSTKA = FA1.JEDNOSTKAID > 0;
        if (!FA1.CZY_JEDNOSTKA) FA1.JEDNOSTKANAZ = "";
        if (FA1.TREE_ID_KATEGORII) return;
        for (Field part : {Field(FA1.TREE_NAZWA_KATEGORII), Field(FA1.TREE_POZIOM), Field(FA1.TREE_KOD)}) part.clear();
    }

    // --- Switches
    void takeIndexKind()
    {
        Reset();
        if (!Index.hidden) select(Index);
    }
    void toggleRates()
    {
        if (!FA1.CZY_VATS) FA1.VATS = FA1.anyRate;
        if (!FA1.CZY_VATZ) FA1.VATZ = FA1.anyRate;
    }
    void togglePrice()
    {
        FA1.CENA_NB = "netto";
        if (!FA1.CZY_CENAZ) FA1.CENAZOD = FA1.CENAZDO = 0;
    }
    void toggleCurrency()
    {
        if (!FA1.CZY_WALUTA) FA1.SYM_WAL = "";
    }
    void toggleCertificate() { FA1.DATACERTYFIKATUOD = FA1.DATACERTYFIKATUDO = FA1.CZY_CERTYFIKAT ? TODAY() : date(); }
    void togglePromotion()
    {
        if (!promoted) FA1.DATA_PROMOCJI = 0;
    }
    void toggleContractor()
    {
        if (FA1.CZY_KONTRAHENT) return;
        FA1.PRZY_ROZ_KONTRAHENTA = FA1.everything;
        FA1.NAZWA_KONTRAHENTA = "";
        FA1.KONTRAHENT_RESPONSE = "";
        FA1.ID_KONTRAHENTA = 0;
    }
    void dropProducer()
    {
        FA1.PRODUCENT = "";
        FA1.ID_PRODUCENTA = 0;
    }
    void dropPriceColumn()
    {
        FA1.ID_CENY = 0;
        FA1.NARZUT_CENY = 0;
        FA1.ZNAK_CENY = 0;
    }
    void takeFundOption()
    {
        if (fundOption == chosenFund && FA1.ID_FPROM > 0) return;
        FA1.ID_FPROM = fundOption == withoutFund ? FA1.noFund : fundOption == withFund ? FA1.anyFund : 0;
        nameFund();
    }
    void nameFund()
    {
        fundName = one<std::string>("select nazwa from FUNDUSZ_PROMOCJI_ART_ROLNYCH with (nolock) where ID_FPROM={}", FA1.ID_FPROM);
    }
    void takeBarcode(text code)
    {
        Update();
        FA1.KOD_KRESKOWY = code;
        select(Barcode);
        display().beep(0, 0);
    }

    // --- Pickers. What was typed reaches its field first, or it would later overwrite the choice.
    void pickLocation()
    {
        Update();
        if (picked(LOKALIZACJA_BRW, GLO::ID_MAGAZYNU)) FA1.LOKALIZACJA = LOK.LOKALIZACJA;
    }
    void pickCnCode()
    {
        Update();
        if (const auto code = pickedValue(INTRA_K_CN_BRW, FA1.KODCN)) FA1.KODCN = CLIP(*code);
    }
    void pickCategory()
    {
        if (!picked(KATEGORIA_ARTYKULOW_BRW, GLO::ID_MAGAZYNU, "")) return;
        FA1.KATEGORIAID = KATART.ID_KATEGORII;
        FA1.KATEGORIANAZ = KATART.NAZWA;
    }
    void pickBranch()
    {
        KATTREE.ID_KATEGORII_TREE = FA1.TREE_ID_KATEGORII;
        if (!picked(KATEGORIA_ARTYKULOW_TREE_BRW, GLO::ID_MAGAZYNU)) return;
        FA1.TREE_ID_KATEGORII = KATTREE.ID_KATEGORII_TREE;
        FA1.readBranch();
    }
    void pickUnit()
    {
        if (!picked(JEDNOSTKI_BRW, "0")) return;
        FA1.JEDNOSTKAID = JEDPOD.ID_JEDNOSTKI;
        FA1.JEDNOSTKANAZ = JEDPOD.NAZWA;
    }
    void pickProducer()
    {
        Update();
        if (!picked(KONTRAHENT1_BRW, FA1.ID_PRODUCENTA)) return;
        FA1.PRODUCENT = KON1.NAZWA;
        FA1.ID_PRODUCENTA = KON1.ID_KONTRAHENTA;
    }
    void pickCountry()
    {
        Update();
        pickCountryFor(FA1.KRAJ_POCHODZENIA);
    }
    void pickSupplier()
    {
        if (picked(KONTRAHENT1_BRW, FA1.ID_DOSTAWCY_PREFEROWANEGO)) FA1.ID_DOSTAWCY_PREFEROWANEGO = KON1.ID_KONTRAHENTA;
    }
    void pickCurrency()
    {
        constexpr int32 baseCurrency = 1;
        if (!picked(WALUTY_BRW)) return;
        if (WAL.NUMER == baseCurrency) MSG_OSTRZEZENIE("Waluty bazowej nie można wybrać jako waluty obcej!");
        else FA1.SYM_WAL = WAL.SYM_WALUTY;
    }
    // Saved filters and the generator of orders outlive the marks.
    static std::string markedByIds(const std::string& marked)
    {
        std::string ids;
        for (const auto& [contractor] : rows<ref>("select ID_KONTRAHENTA from KONTRAHENT where ID_KONTRAHENTA" + marked))
            ids += (ids.empty() ? "" : ",") + std::to_string(contractor);
        const std::string chosen = " in (" + ids + ")";
        return chosen.size() <= decltype(ArticleCriteria::KONTRAHENT_RESPONSE)::maximum ? chosen : marked;
    }
    void pickContractor()
    {
        GLO::KONTRAHENT_RESPONSE = "";  // an earlier choice of marked contractors, in another window, is not this one
        if (!picked(KONTRAHENT1_BRW, FA1.ID_KONTRAHENTA)) return;
        bool marked = !GLO::KONTRAHENT_RESPONSE.blank();
        FA1.KONTRAHENT_RESPONSE = marked ? markedByIds(GLO::KONTRAHENT_RESPONSE) : "";
        FA1.ID_KONTRAHENTA = marked ? ref() : KON1.ID_KONTRAHENTA;
        FA1.NAZWA_KONTRAHENTA = marked ? text(FA1.markedContractors) : text(KON1.NAZWA);
    }
    void pickFund()
    {
        const auto fund = pickedValue(FUNDUSZ_PROMOCJI_ROLNEJ, 0);
        if (!fund) return;
        FA1.ID_FPROM = int32(*fund);
        nameFund();
    }

    const bool seesSalePrices = maySeeSalePrices(GLO::ID_MAGAZYNU);
    ArticleCriteria FA1;
    byte promoted = 0, fundOption = allFunds;
    std::string fundName;
    FilterFrame Frame{*this, articleFilterKey, FA, FA1};
    FieldsCriterion Fields{*this, articleRegister, FA1.TAB_USE, FA1.TAB_OPER};
    TablesCriterion Tables{*this, articleRegister, FA1.ID_TABELI, FA1.FILTRTABELI};
    Sheet Pages{*this};

    Tab BasicPage{*this, "&1) Dane podstawowe"};
    Entry Name{*this, "&Nazwa", FA1.NAZWA, {.width = wide}};
    Entry Continuation{*this, "Nazwa c.&d.", FA1.NAZWACD, {.width = wide}};
    Entry OriginalName{*this, "Nazwa &oryg.", FA1.NAZWAORYG, {.width = wide}};
    DropList IndexKind{*this, "&Identyfikator", FA1.TYP_INDEKSU, "brak|katalogowy|handlowy", {.accepted = &W::takeIndexKind}};
    Entry Index{*this, "", FA1.POLE_INDEKSU, {.tip = "Początek indeksu", .width = 16}};
    Entry Barcode{*this, "Kod kreskow&y", FA1.KOD_KRESKOWY};
    Entry Distinguisher{*this, "&Wyróżnik", FA1.WYROZNIK, {.width = wide}};
    Entry Serial{*this, "Nr &serii", FA1.NR_SERII, {.width = wide}};
    PickEntry Location{*this, "&Lokalizacja", FA1.LOKALIZACJA, &W::pickLocation, {.width = wide}};
    Entry Sww{*this, "SWW/KU", FA1.SWWKW};
    Entry Pkwiu{*this, "PKWiU", FA1.PKWIU};
    PickEntry CnCode{*this, "Kod CN", FA1.KODCN, &W::pickCnCode};
    DropList Kind{*this, "&Rodzaj", FA1.RODZAJ, "Wszystko|Towar|Usługa|Produkt|Opakowanie|Materiał"};
    ChosenCriterion Category{Frame, "&Kategoria", FA1.KATEGORIANAZ, &W::pickCategory};
    ChosenCriterion Branch{Frame, "Kategoria wielopozio&mowa", FA1.TREE_ID_KATEGORII, &W::pickBranch,
                           "select NAZWA from KATEGORIA_ARTYKULU_TREE where ID_KATEGORII_TREE={}"};
    ChosenCriterion Unit{Frame, "&Jedn. miary", FA1.JEDNOSTKAID, &W::pickUnit, "select NAZWA from JEDNOSTKA where ID_JEDNOSTKI={}"};
    PickEntry Producer{*this, "&Producent", FA1.PRODUCENT, &W::pickProducer, {.width = wide}};
    Button NoProducer{*this, "", &W::dropProducer, {.icon = "cut", .tip = "Usuń producenta z filtra."}};
    PickEntry Country{*this, "Kraj poc&hodzenia", FA1.KRAJ_POCHODZENIA, &W::pickCountry};
    ChosenCriterion Supplier{Frame, "Dostawca pre&ferowany", FA1.ID_DOSTAWCY_PREFEROWANEGO, &W::pickSupplier,
                             "select nazwa from KONTRAHENT with (nolock) where id_kontrahenta={}"};
    Check BySaleRate{*this, "&VAT sprzedaży", FA1.CZY_VATS, {.accepted = &W::toggleRates}};
    DropList SaleRate{*this, "", FA1.VATS, "", {.tip = "Stawka VAT sprzedaży"}};
    Check ByPurchaseRate{*this, "VAT &zakupu", FA1.CZY_VATZ, {.accepted = &W::toggleRates}};
    DropList PurchaseRate{*this, "", FA1.VATZ, "", {.tip = "Stawka VAT zakupu"}};
    DropList ReverseCharge{*this, "Odwrotne obciążenie", FA1.ODWROTNY, "brak|#0|nie|#3|odwrotny bez limitu|#1|z limitem|#2"};

    Tab RangesPage{*this, "&2) Zakresy, daty"};
    RangeCriterion Price{*this, "&Cena zakupu", FA1.CZY_CENAZ, FA1.CENAZOD, FA1.CENAZDO, typedPrice, wrongPrices};
    DropList NetOrGross{*this, "", FA1.CENA_NB, "netto|brutto", {.tip = "Cena netto lub brutto"}};
    Check ByCurrency{*this, "Waluta ceny zakupu", FA1.CZY_WALUTA, {.accepted = &W::toggleCurrency}};
    PickEntry Currency{*this, "", FA1.SYM_WAL, &W::pickCurrency, {.readOnly = true, .skipped = true, .tip = "Wybrana waluta"}};
    Check ByStock{*this, "&Stan lub ilość", FA1.CZY_STAN};
    DropList Quantity{*this, "", FA1.STAN_ILOSC, "", {.tip = "Badana ilość"}};
    StockBound Lower{*this, "od", FA1.STANOD, FA1.ODMINMAX, FA1.ODILOSC};
    StockBound Upper{*this, "do", FA1.STANDO, FA1.DOMINMAX, FA1.DOILOSC, &W::checkQuantities};
    Check WithLimits{*this, "stan min lub max > 0", FA1.MIN_MAX_0};
    Check ByCertificate{*this, "&Data certyfikatu od", FA1.CZY_CERTYFIKAT, {.accepted = &W::toggleCertificate}};
    DateEntry CertifiedFrom{*this, "", FA1.DATACERTYFIKATUOD, {.tip = "Certyfikat od"}};
    DateEntry CertifiedTo{*this, "do", FA1.DATACERTYFIKATUDO, {.tip = "Certyfikat do"}};
    Check ByPromotion{*this, "W promocji", promoted, {.accepted = &W::togglePromotion}};
    DateEntry PromotedOn{*this, "", FA1.DATA_PROMOCJI, {.tip = "Dzień promocji"}};
    Label ExpiryCaption{*this, "Data ważności przed"};
    DateEntry Expiry{*this, "", FA1.DATA_WAZNOSCI, {.tip = "Ważność upływa przed tym dniem"}};
    Check ByContractor{*this, "&Asortyment na dokumentach kontrahenta", FA1.CZY_KONTRAHENT, {.accepted = &W::toggleContractor}};
    PickEntry Contractor{*this,
                         "",
                         FA1.NAZWA_KONTRAHENTA,
                         &W::pickContractor,
                         {.readOnly = true, .skipped = true, .tip = "Wybrany kontrahent", .width = wide}};
    Options Side{*this, "", FA1.PRZY_ROZ_KONTRAHENTA, {{"Wszystko", "Wszystko"}, {"Przychód", "Przychód"}, {"Rozchód", "Rozchód"}}};
    DropList NoDocuments{*this,
                         "&Bez dokumentów",
                         FA1.BEZ_DOKUMENTOW,
                         "wszystkie|#0|magazynowych|#1|zamówień|#2|handlowych|#3",
                         {.tip = "Liczą się dokumenty z zakresu dat ustawionego w programie."}};
    DropList WeightUnit{*this, "Jednostka &wagi", FA1.JED_WAGI, " |g|dkg|kg|t"};
    Measure Weight{*this, "Waga", FA1.WAGA_ZNAK, FA1.WAGA};
    DropList SizeUnit{*this, "Jednostka wy&miaru", FA1.JED_WYMIARU, " |mm|cm|dm|m"};
    Measure Height{*this, "Wysokość", FA1.WYMIAR_W_ZNAK, FA1.WYMIAR_W};
    Measure Width{*this, "Szerokość", FA1.WYMIAR_S_ZNAK, FA1.WYMIAR_S};
    Measure Depth{*this, "Głębokość", FA1.WYMIAR_G_ZNAK, FA1.WYMIAR_G};

    Tab MarksPage{*this, "&3) Sklep internetowy, inne systemy, znaczniki"};
    Options Shop{*this, "Sklep internetowy", FA1.SKLEPINTERNETOWY,
                 "wszystkie|niedostępny ani w B2C ani w B2B|dostępny w sklepie internetowym B2C i jednocześnie w B2B|dostępny tylko w B2B|"
                 "dostępny tylko w sklepie internetowym B2C|dostępny w B2C lub w B2B"};
    Options Auctions{*this, "Aukcje internetowe", FA1.DOSTEPNY_W_AUKCJACH, "wszystkie|dostępne w aukcjach|niedostępne w aukcjach"};
    Options OtherSystems{*this, "Systemy zewnętrzne", FA1.AKTYWNY_DLA_SYS_ZEW, "wszystkie|aktywne|nieaktywne"};
    Options Blocked{*this, "Blokada obrotu", FA1.ZABLOKOWANY, "wszystkie|zablokowane|niezablokowane"};
    Options Picture{*this, "Zdjęcie", FA1.ZDJECIE, "wszystkie|ze zdjęciem|bez zdjęcia"};
    Options Excise{*this, "Akcyza", FA1.AKCYZA, "wszystkie|z akcyzą|bez akcyzy"};
    Check Loyalty{*this, "Tylko artykuły w programie &lojalnościowym", FA1.PRG_LOJAL};

    Tab PricesPage{*this, "&4) Ceny, narzut, fundusze rolne"};
    DropList PriceColumn{*this, "Ma &cenę", FA1.ID_CENY, "", {.width = wide}};
    Button NoPriceColumn{*this, "", &W::dropPriceColumn, {.icon = "cut", .tip = "Usuń cenę z filtra."}};
    DropList MarkupSign{*this, "Z &narzutem", FA1.ZNAK_CENY, "mniejszym|#0|równym|#1|większym|#2"};
    Entry Markup{*this, "", FA1.NARZUT_CENY, {.picture = "@n-10_`2", .tip = "Narzut na cenę zakupu; 0 = dowolny"}};
    Label Percent{*this, "%"};
    Options Funds{*this,
                  "Fundusz promocji artykułów rolnych",
                  fundOption,
                  "wszystkie|bez funduszu|z przypisanym|wybrany",
                  {.accepted = &W::takeFundOption}};
    PickEntry Fund{*this, "", fundName, &W::pickFund, {.readOnly = true, .skipped = true, .tip = "Wybrany fundusz", .width = 40}};
};

}

std::string FILTRARTYKULU()
{
    if (FA.RODZAJ.blank()) USTAWFA("");
    GLOBALREQUEST = 0;
    return FiltrArtykulu{}.Run() == completed ? BUDUJFILTRARTYKULU() : "";
}
