#include "dokument/payments/opensettlements.hpp"
#include "dokument/frame/moneyrights.hpp"
#include "dokument/payments.hpp"
#include "dokument/payments/paymentforms.hpp"
#include "platform/common/printouts/words.hpp"
#include "platform/kadris/window.hpp"
#include "platform/procedures/settlements/settlements.hpp"
#include "platform/services/documentrights.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include "platform/tables/globals.hpp"
#include "platform/tables/wydruk_fiskalny.hpp"
#include "platform/values/pictures.hpp"

std::string titleOf(const Rozrachunek& settlement)
{
    return CLIP(settlement.NUMER) + ", " + one<std::string>("select NAZWA from KONTRAHENT where ID_KONTRAHENTA={}", settlement.ID_PLATNIKA);
}

std::string currencyOf(const Rozrachunek& settlement) { return CLIP(settlement.SYM_WAL.blank() ? GLO::WAL_BAZOWA : settlement.SYM_WAL); }

decimal leftToPay(ref document)
{
    return one<decimal>("select case when SYM_WAL='' then POZOSTALO else POZOSTALO_WAL end from ROZRACHUNEK"
                        " where TYP_DOK='h' and ID_DOKUMENTU={} and ID_POZYCJI=0",
                        document);
}

void tellOfDifference(ref document, decimal leftBefore, bool paidAtOnce)
{
    const decimal left = leftToPay(document);
    if (left == leftBefore) return;
    const std::string amount = format(std::fabs(left), "@n14_`2") + " "
                               + one<std::string>("select case DOK_WAL when 1 then rtrim(SYM_WAL) else {} end from DOKUMENT_HANDLOWY"
                                                  " where ID_DOKUMENTU_HANDLOWEGO={}",
                                                  GLO::WAL_BAZOWA, document);
    if (left < 0)
        MSG_INFORMACJA("Po zmianie dokumentu powstała nadpłata " + amount
                       + ".|Zwrot nie został zaksięgowany. Można to zrobić w rozrachunkach.");
    else if (left > 0 && leftBefore <= 0 && paidAtOnce)
        MSG_INFORMACJA("Po zmianie dokumentu pozostaje do zapłaty " + amount + ".|Dopłata nie została zaksięgowana.");
}

void tellWhatStands(bool paidAtOnce)
{
    const bool secret = !maySeePrices(DOKH);
    const auto worth = [&](decimal amount) {
        return secret ? "" : " " + amountText(amount) + (DOKH.DOK_WAL ? " " + CLIP(DOKH.SYM_WAL) : "");
    };
    std::string paid, told;
    for (const auto& [form, amount, numbers] : rows<std::string, decimal, std::string>(
             "select iif(f.UWAGI='', {}, f.UWAGI) as FORM, round(total(iif(r.SYM_WAL='', i.KWOTA, i.KWOTA_WAL)), 2) as AMOUNT,"
             " group_concat(rtrim(f.NUMER), ', ') from ROZRACHUNEK r cross join INTER_FIN_ROZRACH i on i.ID_ROZRACHUNKU=r.ID_ROZRACHUNKU"
             " cross join DOKUMENT_FINANSOWY f on f.ID_DOKUMENTU_FINANSOWEGO=i.ID_DOKUMENTU_FINANSOWEGO where r.TYP_DOK='h'"
             " and r.ID_DOKUMENTU={} and r.ID_POZYCJI=0 and +i.ID_FAKTURY=0 group by FORM having AMOUNT>0 order by 3",
             cashForm, DOKH.ID_DOKUMENTU_HANDLOWEGO))
        paid += (paid.empty() ? "" : ", ") + CLIP(form) + worth(amount) + " (" + numbers + ")";
    const decimal left = leftToPay(DOKH.ID_DOKUMENTU_HANDLOWEGO);
    if (!paid.empty()) told = "Dokument jest już " + std::string(left > 0 ? "częściowo " : "") + "zapłacony: " + paid + ".";
    // An advance invoice is worth what was paid for it.
    if (!paid.empty() && DOKH.TRYBREJESTRACJI != Registration::advance) told += " Płatność można cofnąć w rozrachunkach.";
    if (left > 0 && paidAtOnce)
        told += (told.empty() ? "Zapłata" : "|Reszta") + worth(left) + " nie została zaksięgowana. Można ją wprowadzić w rozrachunkach.";
    if (!told.empty()) MSG_INFORMACJA(told);
}

decimal overpaid(const Rozrachunek& settlement)
{
    const decimal left = settlement.SYM_WAL.blank() ? settlement.POZOSTALO : settlement.POZOSTALO_WAL;
    return std::max(0.0, settlement.TYP_DOK == "f" ? left : -left);
}

bool payableOn(date day)
{
    if (day > 0 && day <= TODAY()) return true;
    MSG_OSTRZEZENIE("Data zapłaty nie może być późniejsza niż dzisiejsza!");
    return false;
}

decimal rateOn(const Rozrachunek& settlement, date day)
{
    const decimal rate = settlements::rateOn(database(), settlement.ID_ROZRACHUNKU, settlement.SYM_WAL, day);
    if (rate <= 0) MSG_OSTRZEZENIE("Nie znaleziono kursu waluty " + currencyOf(settlement) + ".|Proszę go najpierw wprowadzić.");
    return rate;
}

namespace {
class Refund final : public WINDOWMANAGER {
public:
    explicit Refund(const Rozrachunek& settlement)
        : WINDOWMANAGER("ZwrotNadplaty", "Zwrot nadpłaty"), settlement(settlement), amount(overpaid(settlement))
    {
        FirstField = &Amount;
        layout(column(About, form(row(Amount, Currency), Form, Day), row(stretch(), Buttons)));
        offerForms();
    }
private:
    // It goes back by the way that most of it came. What a form has brought later came to the bank, which not every cashier may book.
    void offerForms()
    {
        std::string forms = std::string(cashForm) + "|" + std::string(transferForm);
        std::vector<std::string> came;
        if (settlement.TYP_DOK == "f")
            came = {one<std::string>("select iif(UWAGI='', {}, UWAGI) from DOKUMENT_FINANSOWY where ID_DOKUMENTU_FINANSOWEGO={}", cashForm,
                                     settlement.ID_DOKUMENTU)};
        else
            for (const settlements::Way& known :
                 settlements::waysOfMoney(database(), settlement.ID_ROZRACHUNKU, settlement.KIERUNEK_ZAPLATY))
                came.push_back(known.form);
        for (const std::string& form : came)
            if (settlesAtOnce(form) && !same(form, cashForm)) forms += "|" + form;
        Form.setChoices(forms);
        if (came.empty()) return;
        if (settlesAtOnce(came[0])) way = came[0];
        else if (may("DDokFinPoz", 0, financialType(outgoing() ? "IY" : "IW"))) way = transferForm;
    }

    bool outgoing() const { return (settlement.TYP_DOK == "f") == (settlement.RODZAJ == "Z"); }

    byte check()
    {
        if (amount <= 0 || amount > Decimal<2>(overpaid(settlement))) return refuse("Można zwrócić najwyżej kwotę nadpłaty!", Amount);
        if (!payableOn(day)) return notifyLevel;
        if (!(way == cashForm ? mayAddCashDocument(GLO::ID_KASY, !outgoing()) : mayAddOtherFinancialDocument(!outgoing())))
            return notifyLevel;
        const decimal rate = settlement.SYM_WAL.blank() ? 1 : rateOn(settlement, day);
        if (rate <= 0) return notifyLevel;
        const Settling outcome = bookWithCard({.paid = {settlement.ID_DOKUMENTU, settlement.TYP_DOK},
                                               .byTerminal = outgoing(),  // what comes back to us does so on our own card
                                               .book = [&] {
                                                   database().call("HX_ZwrocNadplate", settlement.ID_ROZRACHUNKU, amount, rate, way, day,
                                                                   GLO::ID_KASY, GLO::ID_UZYTKOWNIKA);
                                               }});
        if (outcome == Settling::cardRefused) return refuse("Terminal odrzucił zwrot na kartę. Nic nie zostało zaksięgowane.", Form);
        return outcome == Settling::done ? goOn : notifyLevel;
    }

    const Rozrachunek settlement;
    Decimal<2> amount;
    date day = TODAY();
    Text<50> way = cashForm;
    Label About{*this, titleOf(settlement), {.bold = true}};
    Entry Amount{*this, "&Kwota zwrotu", amount, {.picture = "@n14_`2"}};
    Label Currency{*this, currencyOf(settlement)};
    DropList Form{*this, "&Forma", way};
    DateEntry Day{*this, "&Data", day, {.required = true}};
    FormButtons Buttons{*this, &Refund::check, "&Zatwierdź"};
};
}

bool returnOverpayment(const Rozrachunek& settlement)
{
    GLOBALREQUEST = 0;
    return Refund(settlement).Run() == completed;
}

bool takeBackPayment(const Rozrachunek& settlement, ref payment)
{
    // Only a card that the terminal has charged gets its money back there. What has outlived its document was charged for that.
    const bool charged =
        (settlement.TYP_DOK == "f" && settlement.RODZAJ == "Z")
        || (settlement.TYP_DOK == "h"
            && one<bool>("select round(total(BRUTTO), 2)>0 from WYDRUK_FISKALNY where ID_DOKUMENTU_HANDLOWEGO={} and RODZAJ={} and STAN={}",
                         settlement.ID_DOKUMENTU, byte(WydrukFiskalny::card), byte(WydrukFiskalny::finished)));
    return bookWithCard({.paid = {settlement.ID_DOKUMENTU, settlement.TYP_DOK},
                         .byTerminal = charged,
                         .book = [&] { database().call("HX_CofnijPlatnosc", payment, GLO::ID_UZYTKOWNIKA, settlement.ID_ROZRACHUNKU); }})
           == Settling::done;
}
