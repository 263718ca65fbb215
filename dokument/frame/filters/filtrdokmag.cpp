// The window of the warehouse document filter.
#include "dokument/filters.hpp"
#include "dokument/frame/filters/documentfilter.hpp"
#include "platform/common/dictionaries/pickers.hpp"
#include "platform/kadris/picking.hpp"
#include "platform/services/filters.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/forma_dostawy.hpp"
#include "platform/tables/magazyn.hpp"
#include "platform/tables/osoba_powiazana.hpp"
#include "platform/tables/typ_dokumentu_magazynowego.hpp"

using namespace document_filter;

namespace {

class WarehouseFilter final : public DocumentFilter {
public:
    explicit WarehouseFilter(WarehouseCriteria& working)
        : DocumentFilter({.procedure = "FiltrDokMag",
                          .title = "Filtr dokumentów magazynowych",
                          .helpPage = "mag_dok_lis.htm",
                          .article = "asortyment",
                          .category = "kategorię",
                          .treeButton = "Wybierz kategorię asortymentu",
                          .withoutMargin = "nie marżowy",
                          .types = "typ_dokumentu_magazynowego"},
                         GLOFM, working),
          KOPIA(working)
    {
        InvoiceDays.opensEditable = true;
        Target.picksWhenTicked = true;
        layOut(tabs(Pages, basicPage(), rangesPage(), remarksPage(), positionsPage(), tab(ExcisePage, column(Excise, stretch()))));
    }
private:
    Node basicPage()
    {
        Node numbers =
            group("Numery dokumentów powiązanych", column(form(OwnNumber, CustomsNumber, InvoiceNumber, ProductionNumber, OrderNumber),
                                                          row(OfSettlement, OfSettled, stretch()), form(PackagingNumber), stretch()));
        Node goods = column(typeChoice(row(Kind, stretch())), articleChoice("Dokumenty z&awierające wybrany"));
        return tab(BasicPage, column(row(goods, numbers), Invoicing.across(), stretch()));
    }
    Node rangesPage()
    {
        Node invoiceDays = group(InvoiceDays.Frame, form(InvoiceDayKind, InvoiceDays.Name, InvoiceDays.From, InvoiceDays.To));
        return tab(
            RangesPage,
            column(amounts(), row(invoiceDays, VatDays), row(group("Wycena", form(Valuation)), group("Fakturowanie", form(Invoiced))),
                   row(group("Odebrał", row(HasReceiver, Receiver, PickReceiver)), group("Magazyn docelowy (dla MP lub MW)", Target)),
                   LastCorrections, OfAdvances, stretch()));
    }
    Node remarksPage() { return tab(RemarksPage, column(form(Remarks, Distinguisher, DeliveryForm), employee(), stretch())); }
    Node positionsPage()
    {
        Node batch = group("Nr serii/data ważności", row(SerialNumber, Expiry, stretch()));
        return tab(PositionsPage, column(form(Description, InstanceCode), batch, PositionFields, row(Posting, Margin), stretch()));
    }

    void OdswiezOknoFiltra() override
    {
        hasReceiver = !KOPIA.ODEBRAL.blank();
        DocumentFilter::OdswiezOknoFiltra();
    }
    void Reset() override
    {
        DocumentFilter::Reset();
        Kind.enable(KOPIA.WG_TYPU_SYGN == KOPIA.byKind);
        if (!KOPIA.ODEBRAL.blank()) hasReceiver = 1;
        PickReceiver.disabled = !hasReceiver;
    }

    void pickSignature() override
    {
        TYP_DOKUMENTU_MAGAZYNOWEGO_BRW();
        if (GLOBALRESPONSE == completed) KOPIA.SYGN = TYPDMAG.SYGNATURA;
    }
    void findKind(text kind)
    {
        KOPIA.TYP = one<std::string>("select rodzaj from typ_dokumentu_magazynowego where id_firmy={} and rodzaj={}", GLO::ID_FIRMY, kind);
    }
    void pickKind()
    {
        TYP_DOKUMENTU_MAGAZYNOWEGO_BRW();
        if (GLOBALRESPONSE == completed) KOPIA.TYP = TYPDMAG.RODZAJ;
    }
    void toggleReceiver()
    {
        if (hasReceiver) pickReceiver();
        else KOPIA.ODEBRAL.clear();
    }
    void pickReceiver()
    {
        Update();
        if (picked([&] { OSOBA_POWIAZANA_BRW(0); })) KOPIA.ODEBRAL = OSOP.NAZWA;
        select(Target.Box);
    }
    void pickTarget()
    {
        MAGAZYN_BRW(GLO::ID_FIRMY);
        if (GLOBALRESPONSE == completed) KOPIA.ID_MAGAZYNU_DOC = MAG.ID_MAGAZYNU;
    }
    void pickDeliveryForm()
    {
        Update();
        if (picked(FORMA_DOSTAWY_BRW, GLO::ID_FIRMY)) KOPIA.FORMA_DOSTAWY = FORD.NAZWA;
    }

    WarehouseCriteria& KOPIA;
    byte hasReceiver = 0;

    Tab BasicPage{*this, "&1) Dane podstawowe"};
    Lookup Kind{*this,
                "Rodzaj",
                "Wybierz rodzaj dokumentu",
                KOPIA.TYP,
                {.find = &WarehouseFilter::findKind, .pick = &WarehouseFilter::pickKind, .width = 20}};
    Entry OwnNumber{*this, "&Magazynowego", KOPIA.NUMER_DOK, {.width = numberWidth}};
    Entry CustomsNumber{*this, "&SAD-u", KOPIA.NUMER_SAD, {.width = numberWidth}};
    Entry InvoiceNumber{*this, "&Handlowego", KOPIA.NUMER_DOK_HAN, {.width = numberWidth}};
    Entry ProductionNumber{*this, "Z&lecenia prod.", KOPIA.NUMER_ZLE, {.width = numberWidth}};
    Entry OrderNumber{*this, "&Zamówienia", KOPIA.NUMER_ZAM, {.width = numberWidth}};
    Radio OfSettlement{*this, "RO", KOPIA.RO_DM, 0, {.tip = "Znajduje dokumenty magazynowe, dla których wystawiono RO o podanym numerze"}};
    Radio OfSettled{*this, "WZ/PZ", KOPIA.RO_DM, 1, {.tip = "Znajduje RO skojarzone z podanymi numerami dokumentów magazynowych"}};
    Entry PackagingNumber{*this, "o numerze", KOPIA.NUMER_WZ_RO, {.tip = "Numer RO lub WZ/PZ", .width = numberWidth}};
    Options Invoicing{*this, "Dokumenty &fakturowane", KOPIA.DO_ZAFAKTUROWANIA,
                      "wszystkie|zafakturowane|do zafakturowania|przeterminowane"};

    Tab RangesPage{*this, "&2) Zakresy"};
    DropList InvoiceDayKind{*this, "Data", KOPIA.DHTYP_DATY, "sprzedaży|#0|wystawienia|#1"};
    Period InvoiceDays{Frame,
                       "Daty sprzedaży/wystawienia dokumentu handlowego",
                       "Daty od",
                       KOPIA.DHZAKRESOKRES,
                       KOPIA.DHZAKRESDATAOD,
                       KOPIA.DHZAKRESDATADO};
    Period VatDays{Frame, "Daty VAT", "Daty VAT od", KOPIA.DATAVATOKRES, KOPIA.DATA_VAT_OD, KOPIA.DATA_VAT_DO};
    DropList Valuation{*this, "Dokumenty wy&ceniane", KOPIA.WYCENA, "dowolne|#0|wg cen zakupu|#1|wg cen sprzedaży|#2"};
    DropList Invoiced{*this, "&Dokumenty", KOPIA.FAKTUROWANE, "dowolne|#0|tylko fakturowane|#1|tylko niefakturowane|#2"};
    Check HasReceiver{*this, "&Odebrał", hasReceiver, {.accepted = &WarehouseFilter::toggleReceiver}};
    Entry Receiver{*this, "", KOPIA.ODEBRAL, {.tip = "Osoba odbierająca", .width = 30}};
    Button PickReceiver{*this, "", &WarehouseFilter::pickReceiver, {.icon = "szukaj", .tip = "Wybierz osobę odbierającą"}};
    ChosenCriterion Target{Frame, "Ma&gazyn", KOPIA.ID_MAGAZYNU_DOC, &WarehouseFilter::pickTarget,
                           "select nazwa from magazyn where id_magazynu={}"};
    Check LastCorrections{*this, "Pokazuj ostatnią korektę WZk/PZk,SUk,ZUk oraz pomiń WZ/PZ/SU/ZU jeśli mają korekty", KOPIA.WZ_WZK};
    Check OfAdvances{*this, "Dokumenty magazynowe do faktur zaliczkowych na 100% wartości towarów lub usług", KOPIA.DM_FZAL};

    Tab RemarksPage{*this, "&3) Uwagi, wyróżnik, dostawa"};
    PickEntry DeliveryForm{*this, "Forma dostawy", KOPIA.FORMA_DOSTAWY, &WarehouseFilter::pickDeliveryForm, {.width = 30}};

    Tab PositionsPage{*this, "&4) Pozycje, inne"};
    DateEntry Expiry{*this, "Data ważności", KOPIA.DATA_WAZNOSCI};

    Tab ExcisePage{*this, "&5) Akcyza"};
    Options Excise{*this, "Dokumenty podlegające dostawom akcyzowym", KOPIA.AKCYZA,
                   "wszystkie|nie podlegające|podlegające z wystawionymi dostawami|podlegające bez wystawionych dostaw"};
};

}

std::string FiltrDokMag(byte silent)
{
    Period::renewAll(GLOFM);
    if (silent == 1) return BudujFiltrDokMag(GLOFM);
    WarehouseCriteria working;
    GLOBALREQUEST = 0;
    return WarehouseFilter{working}.Run() == completed ? FiltrDokMag(1) : "";  // midnight may have passed
}

void clearWarehouseCriteria() { GLOFM = {}; }

bool chooseSavedWarehouseCriteria() { return picked(LISTAFILTROWAPLIKACJI_BRW, WarehouseCriteria::listKey, GLOFM); }
