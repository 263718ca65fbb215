#include "dokument/frame/figures.hpp"
#include "dokument/payments.hpp"
#include "dokument/payments/prepayments.hpp"
#include "platform/common/printouts/words.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/dokument_handlowy.hpp"

namespace {

class ModyfikacjaKwoty final : public WINDOWMANAGER {
public:
    explicit ModyfikacjaKwoty(const Prepayment& payment)
        : WINDOWMANAGER("ModyfikacjaKwoty", "Modyfikacja kwoty rozliczającej"), payment(payment), amount(payment.amount)
    {
        help("han_dok.htm");
        layout(column(form(Number, Amount), Buttons));
    }
private:
    byte store()
    {
        if (amount > payment.amount) return refuse("Nie można zwiększyć kwoty rozliczenia ponad kwotę rozrachunku płatności!", Amount);
        if (amount <= 0) return refuse("Kwota rozliczenia musi być większa od zera!", Amount);
        return runOrWarn("update DOK_ROZLICZ_TMP set KWOTA={} where ID_DOKUMENTU_HANDLOWEGO={} and ID_ROZRACHUNKU={}", amount,
                         DOKH.ID_DOKUMENTU_HANDLOWEGO, payment.settlement)
                   ? goOn
                   : notifyLevel;
    }

    Prepayment payment;
    Decimal<2> amount;
    Label Number{*this, "Numer płatności", payment.number, {.bold = true}};
    Entry Amount{*this, "&Kwota", amount, {.picture = amountPicture}};
    FormButtons Buttons{*this, &ModyfikacjaKwoty::store, "&Zatwierdź"};
};

class Linking final : public WINDOWMANAGER {
public:
    Linking(bool viewOnly, decimal toSettle)
        : WINDOWMANAGER("KojarzenieRozliczen", "Zaliczki i płatności nierozliczone"), viewOnly(viewOnly), SUMAZAM(toSettle)
    {
        help("han_dok.htm");
        Payments.furtherButtons = {ChangeAmount};
        Payments.Linked.chosen = [this] {
            if (ChangeAmount.enabled()) changeAmount();
        };
        FirstField = &Payments.Free;
        layout(column(Number, Payments, row(Total, ToSettle, Settled, stretch(), Close)));
    }
private:
    void Reset() override
    {
        DOKH.ZALICZKA = decimal(Payments.linkedSum);
        const Prepayment* link = Payments.highlightedLink();
        ChangeAmount.disabled = viewOnly || !link || link->kind == Prepayment::Kind::advance;
    }

    decimal howMuch(const Prepayment& payment) const
    {
        const Decimal<2> left = SUMAZAM - Payments.linkedSum;
        if (payment.amount <= left) return payment.amount;
        if (payment.kind == Prepayment::Kind::other || left <= 0) {
            MSG_OSTRZEZENIE("Kwota pozostała do rozliczenia wynosi " + amountText(left) + " !");
            return 0;
        }
        return confirmed("Finansowy dokument rozliczający jest na większą kwotę niż dokument handlowy.|"
                         "Czy automatycznie wygenerować pozycję zaliczki na kwotę nadwyżki?")
                   ? decimal(left)
                   : 0;
    }

    void changeAmount()
    {
        GLOBALREQUEST = changeRecord;
        if (ModyfikacjaKwoty(*Payments.highlightedLink()).Run() == completed) Payments.readLinked();
    }

    const bool viewOnly;
    Decimal<2> SUMAZAM;
    Label Number{*this, "Kojarzenie płatności z dokumentem " + CLIP(DOKH.NUMER), {.bold = true}};
    Prepayments Payments{*this,
                         {.id = DOKH.ID_DOKUMENTU_HANDLOWEGO,
                          .contractor = DOKH.ID_KONTRAHENTA,
                          .payer = DOKH.ID_PLATNIKA,
                          .sale = DOKH.TYP_DOKUMENTU != "z",
                          .currency = DOKH.DOK_WAL ? CLIP(DOKH.SYM_WAL) : "",
                          .viewOnly = viewOnly},
                         [this](const Prepayment& payment) { return howMuch(payment); }};
    Button ChangeAmount{*this, "Popraw kwotę", &Linking::changeAmount, {.icon = "popraw2", .key = Key::F2}};
    Label Total{*this, "RAZEM", {.bold = true}};
    Label ToSettle{*this, "Do rozliczenia", SUMAZAM, {.bold = true, .picture = amountPicture}};
    Label Settled{*this, "Rozliczono", Payments.linkedSum, {.bold = true, .picture = amountPicture}};
    Button Close{*this, command::close, &Linking::closes};
};
}

void KojarzenieRozliczen(byte request, decimal toSettle)
{
    GLOBALREQUEST = 0;
    Linking(request == viewRecord, toSettle).Run();
}
