// Sets chosen trade data of all marked contractors in one statement.
#include "platform/common/dialogs/groupchange.hpp"
#include "platform/common/dictionaries/pickers.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/forma_dostawy.hpp"
#include "platform/tables/kontrahent.hpp"
#include "platform/tables/settingkeys.hpp"
#include "zelkorin/contractors.hpp"
#include "zelkorin/contractors/contractor.hpp"
#include "zelkorin/contractors/formparts.hpp"

namespace {

class GrupowaZmiana final : public WINDOWMANAGER {
public:
    explicit GrupowaZmiana(int32 marks) : WINDOWMANAGER("GrupowaZmianaKontr", "Grupowa zmiana danych handlowych"), marks(marks)
    {
        values.PRIORYTET = 1;
        values.FORMA_PLATNOSCI = "gotówka";
        values.ZGODA_NA_FAKTURY_ELEKTRONICZNE = values.ZGODA_NA_PRZETWARZANIE = refusedConsent;
        Buttons.Cancel.caption = "&Rezygnuj";
        const Node terms = termsPage();
        layout(column(Heading, tabs(Pages, tab(Terms, terms), tab(Flags, flagsPage())), Buttons));
    }
private:
    static constexpr byte refusedConsent = 2;  // 0 would say that nobody has asked

    Node termsPage()
    {
        Fields.choice("&Blokowanie sprzedaży", values.BLOKOWANIE, blockingChoices);
        Fields.entry("&Limit kupiecki", values.LIMIT_KUPIECKI, {.picture = "@n14_`2"});
        Fields.entry("Dni po terminie dla limitu", values.DNI_PO_TERMINIE, {.picture = "@n3"});
        Fields.choice("Prior&ytet zamówień", values.PRIORYTET, priorityChoices);
        Fields.line("Forma płatności", Payment, {values.FORMA_PLATNOSCI});
        Fields.entry("Termin płatności n&ależności", values.TERMIN_NALEZNOSCI, {.picture = "@n4"});
        Fields.entry("Termin płatności &zobowiązań", values.TERMIN_ZOBOWIAZAN, {.picture = "@n4"});
        Fields.entry("Domyślny rabat/narzut [-/+]", values.DOMYSLNY_RABAT, {.picture = "@n-10_`2"});
        Fields.yesNo("Udział w programie lojal.", values.PRG_LOJAL);
        salesmanLine = &Fields.line("Handlowiec", Salesman, {values.ID_HANDLOWCA});
        Fields.line("Forma dostawy", Delivery, {values.ID_FORMY_DOSTAWY_DOM});
        return Fields.page();
    }

    Node flagsPage()
    {
        constexpr text consent = "Tak|#1|Nie|#2";
        Fields.yesNo("Blokowanie obrotu magazyn.", values.ZABLOKOWANY);
        Fields.yesNo("Uczestniczy w promocjach", values.PODLEGA_PROMOCJI);
        Fields.choice("Zwolniony z akcyzy", values.AKCYZA_ZWOLNIONY, exciseChoices);
        Fields.yesNo("Autofiskalizacja", values.AUTOFISKALIZACJA);
        Fields.yesNo("Zbiorcze płatności", values.ZBIORCZE_PLATNOSCI);
        Fields.choice("Zgoda na e-faktury", values.ZGODA_NA_FAKTURY_ELEKTRONICZNE, consent);
        Fields.choice("Zgoda na przetwarzanie danych", values.ZGODA_NA_PRZETWARZANIE, consent);
        Fields.choice("Podlega ewidencji", values.PLATNIK_VAT, "NIP|#1|PESEL|#0");
        Fields.yesNo("Czynny podatnik VAT", values.VAT_CZYNNY);
        Fields.choice("Który e-mail do raportów", values.KTORY_MAIL_DO_RAPORTOW, reportMailChoices);
        GroupChange::Line& shop = Fields.yesNo("Dostępny w Brivel B2B", values.DOSTEPNY_W_B2B);
        shop.assignment = [this] {
            return sqlText("DOSTEPNY_W_B2B=case when NIP<>'' and ADRES_EMAIL<>'' then {} else 0 end", values.DOSTEPNY_W_B2B);
        };
        if (!hasB2bShop()) shop.hide();
        Fields.entry("Wyróżnik", values.WYROZNIK, {.picture = distinguisherPicture().c_str(), .width = 20});
        return Fields.page();
    }

    byte Init() override
    {
        if (!mayInCompany("EKontr", "Brak uprawnień na edycję kontrahentów!")
            || !mayInCompany("EKontrHan", "Brak uprawnień na edycję danych handlowych kontrahentów!"))
            return notifyLevel;
        return ILEZAZNACZONYCH(marks) ? WINDOWMANAGER::Init() : refuse("Proszę zaznaczyć przynajmniej jednego kontrahenta!");
    }

    void Reset() override
    {
        Salesman.Value.disabled = !salesmanLine->ticked;
        if (salesmanLine->ticked) return;
        values.ID_HANDLOWCA = 0;
        salesman.clear();
    }

    void pickPayment()
    {
        Update();
        payment.pick();
    }

    void pickDelivery()
    {
        FORD.ID_FORMY_DOSTAWY = values.ID_FORMY_DOSTAWY_DOM;
        if (!picked(FORMA_DOSTAWY_BRW, GLO::ID_FIRMY)) return;
        values.ID_FORMY_DOSTAWY_DOM = FORD.ID_FORMY_DOSTAWY;
        delivery = FORD.NAZWA;
        moveOnFrom(Delivery);
    }

    byte store()
    {
        const std::string changes = Fields.assignments();
        if (changes.empty()) return refuse(GroupChange::nothingTicked);
        const std::string stamp = sqlText(", KTO_POPRAWIL={} where ", authorStamp());
        if (!runOrWarn("update KONTRAHENT set " + changes + stamp + markedAndFree("ID_KONTRAHENTA", marks))) return notifyLevel;
        tellSkipped("KONTRAHENT", "ID_KONTRAHENTA", marks);
        return goOn;
    }

    const int32 marks;
    Kontrahent values;
    PaymentTerms payment{values};
    std::string salesman, delivery;
    GroupChange Fields{*this, values};
    GroupChange::Line* salesmanLine = nullptr;
    Label Heading{*this, "Dane handlowe kontrahenta", {.bold = true}};
    Sheet Pages{*this};
    Tab Terms{*this, "&1) Dane handlowe"}, Flags{*this, "&2) Znaczniki"};
    PickEntry Payment{
        *this, "", values.FORMA_PLATNOSCI, &GrupowaZmiana::pickPayment, {.accepted = [this] { return payment.typed(); }, .width = 30}};
    PickEntry Salesman{*this, "", salesman, [this] { pickSalesman(values, salesman); }, {.readOnly = true, .width = 30}};
    PickEntry Delivery{*this, "", delivery, &GrupowaZmiana::pickDelivery, {.readOnly = true, .width = 30}};
    FormButtons Buttons{*this, &GrupowaZmiana::store, "Za&twierdź"};
};

}

void GrupowaZmianaKontr(int32 marks) { GrupowaZmiana{marks}.Run(); }
