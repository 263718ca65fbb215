#include "dokument/frame/figures.hpp"
#include "dokument/payments.hpp"
#include "dokument/payments/paymentforms.hpp"
#include "dokument/payments/paymentlist.hpp"
#include "platform/common/dialogs/largeamount.hpp"
#include "platform/procedures/settlements/credit.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include "platform/tables/zaplata_wielo_wal.hpp"
#include <algorithm>

namespace {

// What came before the document: advances of its order, or payments that the user has linked.
decimal paidBefore(ref document)
{
    return one<decimal>("select total(abs(kwota)) from dbo.HX_Func_PodajZaliczkiFaktury('f',{},{},'s')", DOKH.ID_PLATNIKA, document);
}

class Approval final : public WINDOWMANAGER {
public:
    Approval(ref document, decimal due, decimal change, bool advanceInvoice)
        : WINDOWMANAGER("ZatwierdzParagonNew", "Zatwierdzenie dokumentu handlowego"),
          Payments(*this, document, 0, due,
                   {{"Forma płatności", ZWW.FORMA_PLAT, "", 24},
                    {"Kwota wal.", ZWW.KWOTA_WAL, "@n-14_`2b", 12},
                    {"Wal.", ZWW.SYM_WAL, "", 4},
                    {"Kurs wal.", ZWW.PRZELICZNIK_WAL, "@n10_`4"},
                    {"Kwota " + CLIP(GLO::WAL_BAZOWA), ZWW.KWOTA, amountPicture}},
                   {"kwota", {ZWW.KWOTA}, Locator::Step}, advanceInvoice),
          advanceInvoice(advanceInvoice), prepaid(paidBefore(document))
    {
        Prepaid.hidden = prepaid == 0;
        if (agentPays) DOKH.ID_PLATNIKA = credit::payerOf(database(), DOKH.ID_KONTRAHENTA);  // what is paid later is held against his limit
        help("han_det.htm");
        Payments.Rows.before = &Approval::allow;
        Payments.stored = &Approval::follow;
        Payments.agentPays = [this] { return agentPays && prepaid == 0; };
        if (anyBefore && Payments.POZOSTALO == 0) {
            Payments.handedBack = change;
            Payments.sum();
        }
        layout(column(row(Due, stretch(), Prepaid), group("Lista wpłat", Payments),
                      group("Razem wpłacono", row(form(Cash, Card), stretch(), form(Other, Transfer), stretch(), form(Paid))), Remaining,
                      Change, SmallChange, row(Mode, Buttons)));
    }

    // Whoever pays in the form of what stays open, or in the document's where nothing does. An agent pays for the nameless buyer, or where one
    // has paid a part, but not what somebody else has begun to pay.
    void settlePayer()
    {
        const auto open = std::ranges::find_if_not(Payments.forms, settlesAtOnce);
        const std::string form = open == Payments.forms.end() ? CLIP(DOKH.FORMA_PLATNOSCI) : *open;
        // Where the window was left before a sale was paid, its buyer owes the rest.
        if (Payments.POZOSTALO > 0 && !advanceInvoice && settlesAtOnce(form)) agentPays = false;
        const ref agent = payerOfPaymentForm(form);
        if (!anyBefore && Payments.forms.empty()) DOKH.ID_PLATNIKA = payerBefore;
        else if (agent && prepaid == 0 && (agentPays || DOKH.ID_KONTRAHENTA == GLO::ID_KONTR_SPRZEDAZY)) DOKH.ID_PLATNIKA = agent;
        if (DOKH.ID_PLATNIKA != payerBefore || DOKH.FORMA_PLATNOSCI != formBefore)
            DOKH.TERMIN_PLAT =
                DOKH.DATA_WYSTAWIENIA + one<int32>("select TERMIN_NALEZNOSCI from KONTRAHENT where ID_KONTRAHENTA={}", DOKH.ID_PLATNIKA);
    }

    PaymentList Payments;
private:
    // One who is the payer without any payment in his form was chosen by hand.
    bool paidByAgent() const
    {
        const auto his = [](text form) { return DOKH.ID_PLATNIKA && DOKH.ID_PLATNIKA == payerOfPaymentForm(form); };
        return his(DOKH.FORMA_PLATNOSCI) || std::ranges::any_of(Payments.forms, his);
    }

    static bool automatic() { return settingIs("s", "RozDokGot", "automatycznie"); }

    byte Init() override
    {
        if (!settingIs("s", "RozDokGot", "ręcznie")) return WINDOWMANAGER::Init();
        Response = completed;
        return notifyLevel;
    }

    // Payments that were entered before an approval failed only need to be confirmed again.
    void Ask() override
    {
        if (Payments.POZOSTALO == 0) FirstField = &Buttons.Ok;
        if (automatic() && Payments.POZOSTALO > 0)
            post([this] {
                show();
                Payments.Buttons.Insert.press();
            });
    }

    void Reset() override
    {
        SmallChange.hidden = Payments.RESZTA == 0;
        Remaining.Value.style.colour = Payments.POZOSTALO > 0 ? LargeAmount::missingColour : noColour;
    }

    byte allow(byte request)
    {
        return request == insertRecord && Payments.POZOSTALO == 0 ? refuse("Kwota pozostało wynosi 0.|Brak możliwości dodania wpłaty.")
                                                                  : goOn;
    }

    // The only payment may give the document its form.
    void follow(byte)
    {
        const std::string form = CLIP(ZWW.FORMA_PLAT);
        if (Payments.forms.size() == 1) {  // so that the list shows it while the person is asked about it
            Payments.Rows.reload();
            std::ignore = Payments.Rows.empty();  // reads the rows now
        }
        Reset();
        show();
        if (Payments.forms.size() == 1 && !same(form, otherIncomeForm) && DOKH.FORMA_PLATNOSCI != form
            && confirmed("Forma płatności zapłaty jest inna niż dokumentu handlowego.|Czy zmienić formę płatności dokumentu handlowego na "
                         + form + "?"))
            agentPays = payerOfPaymentForm(DOKH.FORMA_PLATNOSCI = form);
        if (Payments.POZOSTALO == 0) select(Buttons.Ok);
    }

    byte check()
    {
        if (Payments.overpaidWithoutCash)
            return refuse("Wpłaty przekraczają kwotę do zapłaty, a resztę można wydać tylko z gotówki.|Proszę poprawić lub usunąć wpłatę.",
                          Payments.Rows);
        if (Payments.POZOSTALO == 0 || !automatic() || advanceInvoice) return goOn;
        return refuse("Proszę wprowadzić kwotę większą lub równą od kwoty do zapłaty!", Payments.Rows);
    }

    const bool advanceInvoice;
    Decimal<2> prepaid;
    const ref payerBefore = DOKH.ID_PLATNIKA;
    const std::string formBefore = CLIP(DOKH.FORMA_PLATNOSCI);
    const bool anyBefore = !Payments.forms.empty();
    bool agentPays = paidByAgent();
    std::string ROZDOKGOT = POBIERZPARAMKONF("s", "RozDokGot");
    LargeAmount Due{*this, "Do zaplaty", Payments.DO_ZAPLATY, GLO::WAL_BAZOWA};
    Label Prepaid{*this, "Zapłacono wcześniej", prepaid, {.picture = amountPicture}};
    Label Cash{*this, "Gotówką", Payments.WPLATA_GOT, {.picture = amountPicture}};
    Label Card{*this, "Kartą", Payments.WPLATA_KART, {.picture = amountPicture}};
    Label Other{*this, "Inna", Payments.WPLATA_INNA, {.picture = amountPicture}};
    Label Transfer{*this, "Przelew", Payments.WPLATA_PRZELEW, {.picture = amountPicture}};
    Label Paid{*this, "Wpłacono", Payments.WPLATA_RAZEM, {.bold = true, .picture = amountPicture}};
    LargeAmount Remaining{*this, "Pozostało", Payments.POZOSTALO, GLO::WAL_BAZOWA};
    LargeAmount Change{*this, "Reszta - Kasa wyda", Payments.RESZTA, GLO::WAL_BAZOWA, LargeAmount::changeColour};
    Label SmallChange{*this, PaymentList::aboutSmallChange()};
    Label Mode{*this, "Rozliczanie dokumentów gotówkowych:", ROZDOKGOT};
    FormButtons Buttons{*this, &Approval::check, "&Zatwierdź"};
};
}

PaymentsEntered ZatwierdzParagonNew(ref document, decimal due, decimal& paid, decimal& change, bool advanceInvoice)
{
    GLOBALREQUEST = 0;
    Approval window(document, due, change, advanceInvoice);
    const bool approved = window.Run() == completed;
    window.settlePayer();
    paid = window.Payments.WPLATA_RAZEM;
    change = window.Payments.RESZTA;
    return approved ? PaymentsEntered::confirmed : window.Payments.forms.empty() ? PaymentsEntered::none : PaymentsEntered::leftUnconfirmed;
}
