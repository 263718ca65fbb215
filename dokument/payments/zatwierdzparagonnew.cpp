#include "dokument/frame/figures.hpp"
#include "dokument/payments.hpp"
#include "dokument/payments/paymentforms.hpp"
#include "dokument/payments/paymentlist.hpp"
#include "platform/common/dialogs/largeamount.hpp"
#include "platform/procedures/settlements/credit.hpp"
#include "platform/procedures/settlements/settlements.hpp"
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

// Who pays the document in DOKH.
class Payer {
public:
    Payer(const PaymentList& payments, decimal prepaid, bool advanceInvoice, ref replaced)
        : payments(payments), prepaid(prepaid > 0), advanceInvoice(advanceInvoice), agentPays(replaced), own(replaced ? replaced : before)
    {
        findAgent();
    }

    void takeForm(text form)
    {
        DOKH.FORMA_PLATNOSCI = form;
        formChanged = true;
        agentPays = payerOfPaymentForm(form);
    }

    // No agent pays what somebody else has begun to pay.
    ref by(text form) const
    {
        return prepaid ? own : settlements::payerBy(database(), GLO::ID_FIRMY, form, DOKH.ID_KONTRAHENTA, own, agentPays);
    }

    // By the form of what stays open, and by the document's where nothing does. Answers whom an agent has replaced.
    ref settle()
    {
        findAgent();
        const std::string open = formOfRest();
        if (open.empty() && leftUnpaid()) agentPays = false;
        if (anyBefore || payments.count) DOKH.ID_PLATNIKA = by(open.empty() ? CLIP(DOKH.FORMA_PLATNOSCI) : open);
        if (formChanged || DOKH.ID_PLATNIKA != before)
            DOKH.TERMIN_PLAT =
                DOKH.DATA_WYSTAWIENIA + one<int32>("select TERMIN_NALEZNOSCI from KONTRAHENT where ID_KONTRAHENTA={}", DOKH.ID_PLATNIKA);
        return DOKH.ID_PLATNIKA == own ? ref() : own;
    }
private:
    // One who pays by a form that is not his was chosen by hand.
    void findAgent()
    {
        const auto paysBy = [this](text form) { return own && own == payerOfPaymentForm(form); };
        if (!paysBy(DOKH.FORMA_PLATNOSCI) && std::ranges::none_of(payments.forms, paysBy)) return;
        agentPays = true;
        own = credit::payerOf(database(), DOKH.ID_KONTRAHENTA);
    }

    // What the buyer owes himself comes before what an agent does. On an advance all has come.
    std::string formOfRest() const
    {
        std::string open;
        for (const std::string& form : payments.forms)
            if (!advanceInvoice && !settlesAtOnce(form) && (open.empty() || !payerOfPaymentForm(form))) open = form;
        return open;
    }

    // The window was left with less than is due, for which no card was charged.
    bool leftUnpaid() const { return payments.POZOSTALO > 0 && !advanceInvoice && settlesAtOnce(DOKH.FORMA_PLATNOSCI); }

    const PaymentList& payments;
    const bool prepaid, advanceInvoice, anyBefore = payments.count > 0;
    const ref before = DOKH.ID_PLATNIKA;
    bool agentPays, formChanged = false;
    ref own;
};

class Approval final : public WINDOWMANAGER {
public:
    Approval(ref document, decimal due, decimal change, bool advanceInvoice, ref replacedPayer)
        : WINDOWMANAGER("ZatwierdzParagonNew", "Zatwierdzenie dokumentu handlowego"),
          Payments(*this, document, 0, due,
                   {{"Forma płatności", ZWW.FORMA_PLAT, "", 24},
                    {"Kwota wal.", ZWW.KWOTA_WAL, "@n-14_`2b", 12},
                    {"Wal.", ZWW.SYM_WAL, "", 4},
                    {"Kurs wal.", ZWW.PRZELICZNIK_WAL, "@n10_`4"},
                    {"Kwota " + CLIP(GLO::WAL_BAZOWA), ZWW.KWOTA, amountPicture}},
                   {"kwota", {ZWW.KWOTA}, Locator::Step}, advanceInvoice),
          advanceInvoice(advanceInvoice), prepaid(paidBefore(document)), DocumentPayer(Payments, prepaid, advanceInvoice, replacedPayer)
    {
        Prepaid.hidden = prepaid == 0;
        help("han_det.htm");
        Payments.Rows.before = &Approval::allow;
        Payments.stored = &Approval::follow;
        Payments.payerBy = [this](text form) { return DocumentPayer.by(form); };
        if (Payments.count && Payments.POZOSTALO == 0) {
            Payments.handedBack = change;
            Payments.sum();
        }
        layout(column(row(Due, stretch(), Prepaid), group("Lista wpłat", Payments),
                      group("Razem wpłacono", row(form(Cash, Card), stretch(), form(Other, Transfer), stretch(), form(Paid))), Remaining,
                      Change, SmallChange, row(Mode, Buttons)));
    }

    ref settlePayer() { return DocumentPayer.settle(); }

    PaymentList Payments;
private:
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
        if (Payments.count == 1) {  // it stands behind the question
            Payments.Rows.reload();
            std::ignore = Payments.Rows.empty();  // reads it now
        }
        Reset();
        show();
        if (Payments.count == 1 && !same(form, otherIncomeForm) && DOKH.FORMA_PLATNOSCI != form
            && confirmed("Forma płatności zapłaty jest inna niż dokumentu handlowego.|Czy zmienić formę płatności dokumentu handlowego na "
                         + form + "?"))
            DocumentPayer.takeForm(form);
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
    Payer DocumentPayer;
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

PaymentsEntered ZatwierdzParagonNew(ref document, decimal due, decimal& paid, decimal& change, bool advanceInvoice, ref* replacedPayer)
{
    GLOBALREQUEST = 0;
    Approval window(document, due, change, advanceInvoice, replacedPayer ? *replacedPayer : ref());
    const bool approved = window.Run() == completed;
    const ref replaced = window.settlePayer();
    if (replacedPayer) *replacedPayer = replaced;
    paid = window.Payments.WPLATA_RAZEM;
    change = window.Payments.RESZTA;
    return approved ? PaymentsEntered::confirmed : window.Payments.count ? PaymentsEntered::leftUnconfirmed : PaymentsEntered::none;
}
