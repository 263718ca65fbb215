// The window of the commercial document filter.
#include "dokument/filters.hpp"
#include "dokument/frame/filters/documentfilter.hpp"
#include "platform/common/dictionaries/pickers.hpp"
#include "platform/kadris/picking.hpp"
#include "platform/services/filters.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/session.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/forma_platnosci.hpp"
#include "platform/tables/magazyn.hpp"
#include "platform/tables/typ_dokumentu_handlowego.hpp"

using namespace document_filter;

namespace {

constexpr int choice = 19;  // the width that lets drop lists end where numbers do
constexpr text advanceKinds =
    "wszystkie|#0|niezaliczkowe|#1|zaliczkowe nie końcowe|#2|zaliczkowe końcowe|#3|zaliczkowe cząstkowe z wystawionymi już końcowymi|#4|"
    "zaliczkowe i ich końcowe|#5|korekty zaliczek|#6|zaliczkowe na 100% bez skojarzonych WZ|#7|"
    "zaliczkowe na 100% posiadające skojarzone WZ|#8|zaliczkowe na 100%|#9|niezaliczkowe oraz końcowe|#10|"
    "zaliczkowe bez wystawionych końcowych|#11";

class CommercialFilter final : public DocumentFilter {
public:
    CommercialFilter(CommercialCriteria& kept, CommercialCriteria& working)
        : DocumentFilter({.procedure = "FiltrDokHandl",
                          .title = "Filtr dokumentów handlowych",
                          .helpPage = "han_dok.htm",
                          .article = "wybrany artykuł",
                          .category = "wybraną kategorię",
                          .treeButton = "Wybierz kategorię wielopoziomową",
                          .withoutMargin = "niemarżowy",
                          .types = "typ_dokumentu_handlowego"},
                         kept, working),
          KOPIA(working)
    {
        for (Period* period : {&SaleDays, &WarehouseDays, &VatDays, &ReceiptDays}) period->followsDays = true;
        for (DropList* list : {&Fiscal, &Summing, &Settlement}) list->width = choice;
        Confirmed.width = Trilateral.width = choice;
        layOut(tabs(Pages, basicPage(), rangesPage(), positionsPage(), seriesPage()));
    }
private:
    Node basicPage()
    {
        Node goods = column(typeChoice(row(Kind, stretch())), articleChoice("Dokumenty z&awierające asortyment"),
                            group("Dokumenty związane z magazynem", row(OfWarehouse, Warehouse)));
        Node terms = column(
            group("Transakcja", form(Fiscal, Payment, Summing, Settlement)),
            group("Numery", column(form(OwnNumber, ReceiptNumber, OrderNumber), row(CustomersOrder, FromCustoms, stretch()), stretch())));
        return tab(BasicPage, column(row(goods, terms), stretch()));
    }
    Node rangesPage()
    {
        return tab(RangesPage, column(row(amounts(), employee()), row(SaleDays, WarehouseDays), row(VatDays, ReceiptDays),
                                      row(group("Unia Europejska", form(Confirmed, Trilateral)),
                                          group("Dokumenty handlowe zaliczkowe", form(Deferred, Advances))),
                                      stretch()));
    }
    Node positionsPage() { return tab(PositionsPage, column(form(Description, SerialNumber, InstanceCode), PositionFields, stretch())); }
    Node seriesPage()
    {
        auto& series = Series.Buttons;
        Node choices = column(series[KOPIA.anySeries], series[KOPIA.serial], row(series[KOPIA.ofTemplate], Template, stretch()),
                              series[KOPIA.corrected], stretch());
        return tab(SeriesPage, column(row(group(Series.Frame, choices), Posting), row(Margin, Simplified, Reversed, Locked),
                                      form(Distinguisher, Remarks), WithCosts, stretch()));
    }

    void OdswiezOknoFiltra() override
    {
        if (KOPIA.WG_TYPU_SYGN == KOPIA.byKind && KOPIA.TYP.blank()) KOPIA.WG_TYPU_SYGN = KOPIA.anyType;
        ofWarehouse = KOPIA.ID_MAGAZYNU != 0;
        DocumentFilter::OdswiezOknoFiltra();
    }
    void Reset() override
    {
        DocumentFilter::Reset();
        Kind.disabled = KOPIA.WG_TYPU_SYGN != KOPIA.byKind;
        Warehouse.enable(ofWarehouse);
        Template.hidden = KOPIA.DOKSER != KOPIA.ofTemplate;
        if (Template.hidden) KOPIA.NRSZABLONU.clear();
    }
    ref warehouseOfNames() const override { return KOPIA.ID_MAGAZYNU > 0 ? KOPIA.ID_MAGAZYNU : GLO::ID_MAGAZYNU; }

    void pickSignature() override
    {
        TYP_DOKUMENTU_HANDLOWEGO_BRW();
        if (GLOBALRESPONSE == completed) KOPIA.SYGN = TYPDH.SYGNATURA;
    }
    void pickPayment()
    {
        Update();
        FORP.clear();
        FORP.NAZWA = KOPIA.FORMA_PLAT;
        FORP.fetch(FORP.NAZWA);
        if (!picked([&] { FORMA_PLATNOSCI_BRW(); })) return;
        KOPIA.FORMA_PLAT = FORP.NAZWA;
        select(Summing);
    }
    void toggleWarehouse()
    {
        if (ofWarehouse) Warehouse.pick();
        else KOPIA.ID_MAGAZYNU = 0;
    }
    void findWarehouse(text name)
    {
        KOPIA.ID_MAGAZYNU = one<ref>("select id_magazynu from magazyn where id_firmy={} and nazwa={}", GLO::ID_FIRMY, name);
    }
    void pickWarehouse()
    {
        const MarkSet chosen(MarkKind::warehouses);
        GLO::KONTEKST = "FILTRDOKHANDL";
        MAGAZYN_BRW(GLO::ID_FIRMY);
        if (GLOBALRESPONSE != completed) return;
        KOPIA.ID_MAGAZYNU = ILEZAZNACZONYCH(MarkKind::warehouses) > 0 ? rowsMarkedNow(MarkKind::warehouses) : MAG.ID_MAGAZYNU;
    }

    CommercialCriteria& KOPIA;
    byte ofWarehouse = 0;

    Tab BasicPage{*this, "&1) Dane podstawowe"};
    DropList Kind{*this, "", KOPIA.TYP, "zakup|#z|korekta zakupu|#kz|sprzedaż|#s|korekta sprzedaży|#ks", {.tip = "Rodzaj"}};
    Check OfWarehouse{*this, "&Magazyn", ofWarehouse, {.accepted = &CommercialFilter::toggleWarehouse}};
    Lookup Warehouse{*this,
                     "Nazwa magazynu",
                     "Wybierz magazyn",
                     KOPIA.ID_MAGAZYNU,
                     {&CommercialFilter::findWarehouse, &CommercialFilter::pickWarehouse, "select nazwa from magazyn where id_magazynu={}",
                      "Zaznaczone magazyny"}};
    DropList Fiscal{*this, "Typ f&iskalny", KOPIA.FISKALNY, "dowolny|#0|tylko fiskalny|#1|tylko niefiskalny|#2"};
    PickEntry Payment{*this, "&Forma płatności", KOPIA.FORMA_PLAT, &CommercialFilter::pickPayment, {.width = numberWidth}};
    DropList Summing{*this, "Tryb s&umowania", KOPIA.TRYB_SUMOWANIA, "dowolny|#0|netto|#1|brutto|#2"};
    DropList Settlement{*this, "&Stan transakcji", KOPIA.STAN_TRANSAKCJI,
                        "dowolny|#0|rozliczone|#1|rozliczone częściowo|#2|nierozliczone|#3"};
    Entry OwnNumber{*this, "Nr dok. &handlowego", KOPIA.NUMER_DOK, {.width = numberWidth}};
    Entry ReceiptNumber{*this, "&Nr paragonu/podstawy", KOPIA.NUMER_PARAGONU, {.width = numberWidth}};
    Entry OrderNumber{*this, "Nr &zamówienia", KOPIA.NUMER_ZAM, {.width = numberWidth}};
    Check CustomersOrder{*this, "Zam. &klienta", KOPIA.ZAM_KLIENTA};
    Check FromCustoms{*this, "Na podst.dok. SAD", KOPIA.Z_SADU};

    Tab RangesPage{*this, "&2) Zakresy, inne"};
    Period SaleDays{Frame, "Daty sprzedaży/zakupu", "Daty od", KOPIA.ZAKRESOKRES, KOPIA.ZAKRESDATAOD, KOPIA.ZAKRESDATADO};
    Period WarehouseDays{Frame, "Daty PZ / WZ", "Daty PZ / WZ od", KOPIA.WPLYWOKRES, KOPIA.WPLYWDATAOD, KOPIA.WPLYWDATADO};
    Period VatDays{Frame, "Daty VAT", "Daty VAT od", KOPIA.DATAVATOKRES, KOPIA.DATAVATOD, KOPIA.DATAVATDO};
    Period ReceiptDays{
        Frame, "Daty otrzymania", "Daty otrzymania od", KOPIA.DATA_OTRZYMANIA_OKRES, KOPIA.DATA_OTRZYMANIA_OD, KOPIA.DATA_OTRZYMANIA_DO};
    DropList Confirmed{*this, "Potwierdzony UE", KOPIA.POTWIERDZONYUE, "wszystkie|#0|potwierdzony|#1|niepotwierdzony|#2"};
    DropList Trilateral{*this, "Trójstronny UE", KOPIA.TROJSTRONNYUE, "wszystkie|#0|trójstronny|#1|nietrójstronny|#2"};
    DropList Deferred{*this,
                      "Zaliczka",
                      KOPIA.ZALICZKA_ODROCZONA,
                      "wszystkie|#0|zaliczka odroczona|#1|faktury do zaliczki|#2",
                      {.tip = "Faktury zaliczkowe wystawione przed przyjęciem płatności (zaliczka odroczona)\n"
                              "nie tworzą momentu podatkowego VAT aż do chwili rozliczenia rozrachunku \nfaktury."}};
    DropList Advances{*this, "Faktury", KOPIA.ZALICZKOWY, advanceKinds};

    Tab PositionsPage{*this, "&3) Pozycje"};

    Tab SeriesPage{*this, "&4) Dokumenty seryjne, wyróżnik, marża"};
    Options Series{*this, "Dokumenty handlowe", KOPIA.DOKSER, "wszystkie|seryjne|seryjne wg szablonu o numerze|posiadające korekty"};
    Entry Template{*this, "", KOPIA.NRSZABLONU, {.tip = "Numer szablonu", .width = numberWidth}};
    Options Simplified{*this, "Dokumenty uproszczone", KOPIA.UPROSZCZONY, "wszystkie|uproszczone|nieuproszczone"};
    Options Reversed{*this, "Dokumenty odwrotne", KOPIA.ODWROTNY, "wszystkie|odwrotne|nieodwrotne"};
    Options Locked{*this, "Dokumenty zablokowane", KOPIA.DOK_ZABLOKOWANE, "wszystkie|zablokowane|niezablokowane"};
    Check WithCosts{*this, "dokumenty WNT posiadające koszty dodatkowe", KOPIA.KOSZTYDODATKOWE};
};

CommercialCriteria ofTotals;
const OfUser totalsFilter{ofTotals};

std::string conditionOf(CommercialCriteria& kept)
{
    Period::renewAll(kept);
    return BudujFiltrDokHandl(kept);
}

std::string askedInto(CommercialCriteria& kept)
{
    Period::renewAll(kept);
    CommercialCriteria working;
    GLOBALREQUEST = 0;
    return CommercialFilter{kept, working}.Run() == completed ? conditionOf(kept) : "";  // midnight may have passed
}

}

std::string FiltrDokHandl(byte silent) { return silent == 1 ? conditionOf(GLOFH) : askedInto(GLOFH); }
std::string filterOfCommercialTotals() { return askedInto(ofTotals); }

void clearCommercialCriteria() { GLOFH = {}; }

bool chooseSavedCommercialCriteria() { return picked(LISTAFILTROWAPLIKACJI_BRW, CommercialCriteria::listKey, GLOFH); }
