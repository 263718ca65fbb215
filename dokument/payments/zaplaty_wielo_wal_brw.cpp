#include "dokument/frame/figures.hpp"
#include "dokument/payments.hpp"
#include "dokument/payments/opensettlements.hpp"
#include "dokument/payments/paymentlist.hpp"
#include "platform/common/dialogs/largeamount.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/zaplata_wielo_wal.hpp"

namespace {

class PaymentsWindow final : public WINDOWMANAGER {
public:
    PaymentsWindow(ref document, ref settlement, decimal due, date payingDay)
        : WINDOWMANAGER("Zaplaty_wielo_wal_brw", "Wpłaty w innych walutach"), Payments(*this, document, settlement, due,
                                                                                       {{"Forma płatności", ZWW.FORMA_PLAT, "", 20},
                                                                                        {"Kwota wal.", ZWW.KWOTA_WAL, "@n-14_`2b", 12},
                                                                                        {"Wal.", ZWW.SYM_WAL, "", 4},
                                                                                        {"Kurs waluty", ZWW.PRZELICZNIK_WAL, "@n12_`6"},
                                                                                        {"Kwota", ZWW.KWOTA, amountPicture}},
                                                                                       {"kolejność", {ZWW.ID_ZAPLATY}, Locator::None})
    {
        help("kar_fin_kas.htm");
        Payments.Rows.before = &PaymentsWindow::allow;
        onKey(Key::F5, &PaymentsWindow::refresh);
        FirstField = &static_cast<Control&>(Payments.Rows);
        Payments.day = day = payingDay;
        Day.Value.hidden = Day.Pick.hidden = settlement == 0;
        about = whatIsPaid(document, settlement);
        if (settlement) describe(settlement);
        if (settlement && paid.SYM_WAL.blank()) title = "Wpłaty";
        About.hidden = about.empty();
        layout(column(About, form(Day), Due, group("Lista wpłat", Payments),
                      group("Wartości w walucie " + CLIP(GLO::WAL_BAZOWA), Paid, Change, SmallChange), Buttons));
    }

    PaymentList Payments;
private:
    void describe(ref settlement)
    {
        const auto found = records<Rozrachunek>("select * from ROZRACHUNEK where ID_ROZRACHUNKU={}", settlement);
        if (found.empty()) return;
        paid = found[0];
        if (!paid.SYM_WAL.blank()) about += ": " + format(paid.POZOSTALO_WAL, "@n14_`2") + " " + currencyOf(paid);
    }

    // A currency is due at the rate of the day.
    byte dayChosen()
    {
        const bool foreign = !paid.SYM_WAL.blank();
        const decimal rate = !payableOn(day) ? 0 : foreign ? rateOn(paid, day) : 1;
        if (rate <= 0) {
            day = Payments.day;
            return notifyLevel;
        }
        if (foreign) Payments.DO_ZAPLATY = paid.POZOSTALO_WAL * rate;
        if (day != Payments.day) Payments.moveTo(day);
        return goOn;
    }

    void refresh()
    {
        Payments.Rows.reload();
        Payments.sum();
    }

    byte allow(byte request)
    {
        if (acceptTyped()) return notifyLevel;  // the day decides what is due
        if (request == changeRecord && !mayOrWarned("OKasy", "Brak uprawnień na oglądanie danych kasy!")) return notifyLevel;
        if (request == deleteRecord && !mayOrWarned("UKasy", "Brak uprawnień na usuwanie kas!")) return notifyLevel;
        return goOn;
    }

    byte check()
    {
        Payments.sum();  // another window of the same user may have booked or removed them
        if (Payments.forms.empty()) return refuse("Nie wprowadzono żadnej wpłaty!", Payments.Rows);
        return Payments.POZOSTALO == 0
                       || confirmed(
                           "Suma wpłat w przeliczeniu na " + CLIP(GLO::WAL_BAZOWA)
                           + " jest mniejsza od kwoty do zapłaty.|Spowoduje to częściowe rozliczenie rozrachunku.|Czy kontynuować?")
                   ? goOn
                   : notifyLevel;
    }

    date day;
    Rozrachunek paid;
    std::string about;
    Label About{*this, "", about, {.bold = true}};
    DateEntry Day{*this, "Data zapłaty", day, {.accepted = &PaymentsWindow::dayChosen, .required = true}};
    LargeAmount Due{*this, "Do zapłaty w walucie", Payments.DO_ZAPLATY, GLO::WAL_BAZOWA};
    LargeAmount Paid{*this, "Suma  wpłat", Payments.WPLATA_RAZEM, GLO::WAL_BAZOWA};
    LargeAmount Change{*this, "Reszta / Kasa wyda", Payments.RESZTA, GLO::WAL_BAZOWA, LargeAmount::changeColour};
    Label SmallChange{*this, PaymentList::aboutSmallChange()};
    FormButtons Buttons{*this, &PaymentsWindow::check, "&Zatwierdź"};
};
}

byte ZAPLATY_WIELO_WAL_BRW(ref document, ref settlement, decimal due, decimal* change, decimal* paid, date* day)
{
    GLOBALREQUEST = 0;
    PaymentsWindow window(document, settlement, due, day ? *day : TODAY());
    if (window.Run() != completed || window.Payments.forms.empty()) {
        window.Payments.removeAll();
        return 0;
    }
    if (change) *change = window.Payments.RESZTA;
    if (paid) *paid = window.Payments.WPLATA_RAZEM;
    if (day) *day = window.Payments.day;
    return 1;
}

void payOpenSettlement(const Rozrachunek& due)
{
    // On a purchase it is our own card.
    const bool ofSale = due.TYP_DOK != "h"
                        || one<bool>("select TYP_DOKUMENTU<>'z' from DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO={}", due.ID_DOKUMENTU);
    const bool foreign = !due.SYM_WAL.blank();
    date day = TODAY();
    decimal rate = foreign ? rateOn(due, day) : 1;
    if (rate <= 0) return;
    const CardBooking booking{.paid = {due.ID_DOKUMENTU, due.TYP_DOK}, .byTerminal = ofSale, .book = [&] {
                                  database().call("HX_RozliczZaplatyRozrachunku", due.ID_ROZRACHUNKU, day, GLO::ID_KASY,
                                                  GLO::ID_UZYTKOWNIKA, GLO::ID_PRACOWNIKA, rate);
                              }};
    while (ZAPLATY_WIELO_WAL_BRW(0, due.ID_ROZRACHUNKU, foreign ? due.POZOSTALO_WAL * rate : +due.POZOSTALO, nullptr, nullptr, &day)) {
        if (foreign) rate = rateOn(due, day);
        if (bookWithCard(booking) != Settling::cardRefused) return;
    }
    voidCardCharge(booking.paid);  // of a program that was cut off before it could book the payment
}
