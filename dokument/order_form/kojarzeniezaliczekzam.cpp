#include "dokument/order_form/order.hpp"
#include "dokument/payments/prepayments.hpp"

namespace order_form {
namespace {

class Linking final : public WINDOWMANAGER {
public:
    Linking(bool viewOnly, decimal gross) : WINDOWMANAGER("KojarzenieZaliczekZam", "Płatności"), viewOnly(viewOnly), SUMAZAM(gross)
    {
        help("mag_zam.htm");
        Payments.whose = payer == ZAM.ID_KONTRAHENTA ? "k" : "p";
        FirstField = &Payments.Free;
        layout(column(row(Number, stretch(), Name), Payments, row(Total, Ordered, Paid, stretch(), Close)));
    }
private:
    void Reset() override { ZAM.ZALICZKA = decimal(Payments.linkedSum); }

    decimal howMuch(const Prepayment& payment) const
    {
        const bool fits = Decimal<2>(payment.amount + Payments.linkedSum) <= SUMAZAM;
        return fits || confirmed("Suma zaliczek będzie większa niż wartość zamówienia! Kontynuować?") ? +payment.amount : 0;
    }

    const bool viewOnly;
    Decimal<2> SUMAZAM;
    const ref payer = one<ref>("select coalesce(ID_PLATNIKA, ID_KONTRAHENTA) from KONTRAHENT where ID_KONTRAHENTA={}", ZAM.ID_KONTRAHENTA);
    Label Number{*this, "Kojarzenie płatności z zamówieniem " + CLIP(ZAM.NUMER), {.bold = true}};
    Label Name{*this, one<std::string>("select NAZWA from KONTRAHENT where ID_KONTRAHENTA={}", ZAM.ID_KONTRAHENTA)};
    Prepayments Payments{*this,
                         {.isOrder = true,
                          .id = orderId(),
                          .contractor = ZAM.ID_KONTRAHENTA,
                          .payer = payer,
                          .sale = fromCustomer(),
                          .currency = CLIP(ZAM.SYM_WAL),
                          .viewOnly = viewOnly},
                         [this](const Prepayment& payment) { return howMuch(payment); }};
    Label Total{*this, "RAZEM", {.bold = true}};
    Label Ordered{*this, "Zamówienie brutto", SUMAZAM, {.bold = true, .picture = money}};
    Label Paid{*this, "Płatności", Payments.linkedSum, {.bold = true, .picture = money}};
    Button Close{*this, command::close, &Linking::closes};
};

}

void KojarzenieZaliczekZam(byte request, decimal gross)
{
    GLOBALREQUEST = 0;
    Linking{request == viewRecord, gross}.Run();
}

}
