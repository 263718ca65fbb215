#include "dokument/payments/zaplaty_wielo_wal_upd.hpp"
#include "dokument/frame.hpp"
#include "dokument/frame/moneyrights.hpp"
#include "dokument/payments/paymentforms.hpp"
#include "dokument/payments/paymentlist.hpp"
#include "platform/common/dialogs/largeamount.hpp"
#include "platform/common/dictionaries/pickers.hpp"
#include "platform/common/printouts/words.hpp"
#include "platform/kadris/keptbuffers.hpp"
#include "platform/kadris/picking.hpp"
#include "platform/procedures/rights/fields.hpp"
#include "platform/procedures/settlements/settlements.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include "platform/tables/forma_platnosci.hpp"
#include "platform/tables/kontrahent.hpp"
#include "platform/tables/waluty.hpp"
#include "platform/tables/zaplata_wielo_wal.hpp"

namespace {
class PaymentForm final : public WINDOWMANAGER {
public:
    PaymentForm(ref document, ref settlement, decimal remaining, bool startsAsCash, date payingDay, bool agentPays)
        : WINDOWMANAGER("Zaplaty_wielo_wal_upd", "Aktualizacja rekordu"), document(document), settlement(settlement),
          startsAsCash(startsAsCash), agentPays(agentPays), payingDay(payingDay),
          POZOSTALO(Request == insertRecord ? remaining : remaining + ZWW.KWOTA)
    {
        help("kar_fin_kas.htm");
        edits(ZWW);
        refusesScans(takingPayment);
        leastWidth = 60;
        layout(column(Subject, Due, form(Means),
                      group(Foreign, form(row(Currency, ClearCurrency, Propose, stretch()), Rate, CurrencyAmount)), Paid, Change, Buttons));
        Paid.Value.onKey(Key::Enter, [this] { Buttons.Ok.press(); });
        for (Entry* field : {&Rate, &CurrencyAmount}) field->onKey(Key::Delete, [this, field] { deleteIn(*field); });
    }
    decimal handedBack = 0;
private:
    static bool inCurrency() { return !ZWW.SYM_WAL.blank(); }
    static bool inCash() { return ZWW.FORMA_PLAT == cashForm; }
    static bool byCard() { return ZWW.FORMA_PLAT == cardForm || ZWW.FORMA_PLAT == "karta"; }

    void PrimeFields() override
    {
        ZWW.clear();
        ZWW.FORMA_PLAT = startsAsCash ? std::string(cashForm) : agreedForm();
        ZWW.ID_DOKUMENTU_HANDLOWEGO = document;
        ZWW.ID_ROZRACHUNKU = settlement;
        ZWW.ID_UZYTKOWNIKA = GLO::ID_UZYTKOWNIKA;
        ZWW.PRZELICZNIK_WAL = 1;
        propose();
    }

    std::string agreedForm() const
    {
        const std::string agreed = document
                                       ? CLIP(DOKH.FORMA_PLATNOSCI)
                                       : one<std::string>("select FORMA_PLATNOSCI from ROZRACHUNEK where ID_ROZRACHUNKU={}", settlement);
        return CLIP(agreed).empty() ? std::string(cashForm) : CLIP(agreed);
    }

    void Ask() override
    {
        title = Request == insertRecord ? "Dodawanie zapłaty" : Request == changeRecord ? "Edycja zapłaty" : "View Record";
        FirstField = &amountField();
    }

    void Reset() override
    {
        Foreign.disabled = byCard() || Request == viewRecord;
        Rate.disabled = CurrencyAmount.disabled = !inCurrency();
        Paid.Value.disabled = inCurrency();
        RESZTA = inCash() || inCurrency() ? std::max(0.0, Paid.typed() - POZOSTALO) : 0;
    }

    Entry& amountField() { return inCurrency() ? CurrencyAmount : Paid.Value; }

    void goToAmount()
    {
        Reset();
        select(amountField());
    }

    // In a currency it is rounded up, so that it covers what remains.
    void propose()
    {
        if (POZOSTALO <= 0) return;
        if (!inCurrency()) {
            ZWW.KWOTA = POZOSTALO;
            return;
        }
        ZWW.KWOTA_WAL = ZWW.PRZELICZNIK_WAL > 0 ? POZOSTALO / ZWW.PRZELICZNIK_WAL : 0;
        convert();
        if (ZWW.KWOTA >= POZOSTALO || ZWW.PRZELICZNIK_WAL <= 0) return;
        ZWW.KWOTA_WAL += 0.01;
        convert();
    }

    void convert() { ZWW.KWOTA = std::max(0.0, ZWW.KWOTA_WAL * ZWW.PRZELICZNIK_WAL); }

    void proposeByKey()
    {
        if (acceptTyped()) return;
        propose();
        goToAmount();
    }

    void takeRate()
    {
        if (acceptingAll) return;
        convert();
        propose();
    }

    // Only cash gets change.
    byte takeAmount()
    {
        if (acceptingAll || inCash() || ZWW.KWOTA <= POZOSTALO) return goOn;
        ZWW.KWOTA = POZOSTALO;
        return refuse("Przy płatności " + CLIP(ZWW.FORMA_PLAT) + " nie można zapłacić więcej niż " + amountText(POZOSTALO), Paid.Value);
    }

    void pickMeans()
    {
        Update();
        const bool restricted = document && !mayWrite(DOKH, DOKH.FORMA_PLATNOSCI);
        const KeptBuffers kept{KON};
        if (restricted) KON.read(DOKH.ID_KONTRAHENTA);
        FORP.clear();
        FORP.NAZWA = ZWW.FORMA_PLAT;
        if (picked(FORMA_PLATNOSCI_BRW, restricted)) ZWW.FORMA_PLAT = FORP.NAZWA;
        if (byCard() && inCurrency()) clearCurrency();
        goToAmount();
    }

    void pickCurrency()
    {
        Update();
        WAL.SYM_WALUTY = ZWW.SYM_WAL;
        if (!picked(WALUTY_BRW)) return goToAmount();
        if (WAL.SYM_WALUTY == GLO::WAL_BAZOWA) clearCurrency();
        else {
            ZWW.SYM_WAL = WAL.SYM_WALUTY;
            ZWW.PRZELICZNIK_WAL = settlements::rateOn(database(), settlement, ZWW.SYM_WAL, payingDay);
        }
        propose();
        goToAmount();
    }

    void clearCurrency()
    {
        Update();
        ZWW.SYM_WAL = "";
        ZWW.PRZELICZNIK_WAL = 1;
        ZWW.KWOTA_WAL = 0;
        goToAmount();
    }

    // The key clears the currency, but corrects an amount that is being typed.
    void deleteIn(const Entry& field)
    {
        if (field.touched()) pass(Key::Delete);
        else clearCurrency();
    }

    byte checkAmounts()
    {
        if (inCurrency()) convert();
        else if (takeAmount()) return notifyLevel;
        Reset();
        if (inCurrency() && ZWW.KWOTA_WAL <= 0) return refuse("Proszę wpisać kwotę waluty!", CurrencyAmount);
        if (ZWW.KWOTA <= 0) return refuse("Kwota bazowa nie może być równa 0!", inCurrency() ? Rate : Paid.Value);
        if (RESZTA > mostChange) return refuse(implausibleAmount, amountField());
        if (!inCurrency() && POZOSTALO > 0 && Decimal<2>(ZWW.KWOTA - RESZTA) > POZOSTALO)
            return refuse("Dla zapłat w walucie bazowej kwota wpłaty nie może być większa niż pozostało!", Paid.Value);
        if (Request == insertRecord && inCurrency() && POZOSTALO == 0
            && !confirmed("Kwota bazowa pozostało jest równa 0.|Zatwierdzenie wpłaty walutowej spowoduje wygenerowanie zaliczki w "
                          "rozrachunkach|i rozliczenie  jej dokumentem KW.|Czy kontynuować?"))
            return notifyLevel;
        return goOn;
    }

    // Every payment of a settlement becomes a financial document.
    bool mayTakeMoney() const
    {
        if (ZWW.FORMA_PLAT == otherIncomeForm || (settlement && !inCash()))
            return mayOrWarned("DDokFinPoz", "Brak uprawnień na dodawanie pozostałych dokumentów finansowych!");
        const bool outgoing = settlement && one<bool>("select RODZAJ='Z' from ROZRACHUNEK where ID_ROZRACHUNKU={}", settlement);
        return !inCash() || mayAddCashDocument(GLO::ID_KASY, !outgoing);
    }

    // A sale that was to be paid at once has not been held against the credit limit.
    bool withinCreditLimit() const
    {
        if (!document || DOKH.TYP_DOKUMENTU != "s" || startsAsCash || settlesAtOnce(ZWW.FORMA_PLAT) || !settlesAtOnce(DOKH.FORMA_PLATNOSCI))
            return true;
        if (agentPays && payerOfPaymentForm(ZWW.FORMA_PLAT)) return true;
        byte lifted = 0;
        return KontrolaLimituDokHandl(DocumentFamily::commercial, ZWW.KWOTA, false, lifted);
    }

    byte check()
    {
        if (checkAmounts() || !mayTakeMoney() || !withinCreditLimit()) return notifyLevel;
        if (inCurrency() || RESZTA == 0) return goOn;
        if (ZWW.KWOTA == RESZTA) return refuse("Nie można zatwierdzić wpłaty z kwotą 0!", Paid.Value);
        ZWW.KWOTA -= RESZTA;
        handedBack = RESZTA;
        return goOn;
    }

    const ref document, settlement;
    const bool startsAsCash, agentPays;
    const date payingDay;
    Decimal<2> POZOSTALO, RESZTA;
    std::string subject = whatIsPaid(document, settlement);
    Label Subject{*this, "", subject, {.bold = true}};
    LargeAmount Due{*this, "Do zapłaty", POZOSTALO, GLO::WAL_BAZOWA};
    PickEntry Means{*this,
                    "Forma płatności <F6>",
                    ZWW.FORMA_PLAT,
                    &PaymentForm::pickMeans,
                    {.key = Key::F6, .readOnly = true, .skipped = true, .tip = "<F6> Wybór formy płatności.", .width = 26}};
    Panel Foreign{*this, "Wpłata w innej walucie"};
    PickEntry Currency{*this,
                       "Waluta <F7>",
                       ZWW.SYM_WAL,
                       &PaymentForm::pickCurrency,
                       {.key = Key::F7, .readOnly = true, .skipped = true, .tip = "<F7> Wybór waluty.", .width = 5}};
    Button ClearCurrency{
        *this, "", &PaymentForm::clearCurrency, {.icon = "cut", .key = Key::Delete, .skipped = true, .tip = "<Del> Kasowanie waluty."}};
    Button Propose{
        *this,
        "Zaproponuj",
        &PaymentForm::proposeByKey,
        {.key = Key::F8, .skipped = true, .tip = "<F8> Zaproponuj kwoty wpłat na podstawie kursu\nwaluty i kwoty bazowej pozostało."}};
    Entry Rate{*this, "Kurs waluty", ZWW.PRZELICZNIK_WAL, {.accepted = &PaymentForm::takeRate, .picture = "@n14_`6"}};
    Entry CurrencyAmount{*this, "Wpłata w walucie", ZWW.KWOTA_WAL, {.accepted = &PaymentForm::convert, .picture = "@n14_`2"}};
    LargeAmountEntry Paid{*this, "Wpłacono", ZWW.KWOTA, GLO::WAL_BAZOWA, &PaymentForm::takeAmount};
    LargeAmount Change{*this, "Reszta", RESZTA, GLO::WAL_BAZOWA, LargeAmount::changeColour};
    FormButtons Buttons{*this, &PaymentForm::check, "&Zatwierdź"};
};
}

decimal Zaplaty_wielo_wal_upd(ref document, ref settlement, decimal remaining, bool startsAsCash, date day, bool agentPays)
{
    PaymentForm form(document, settlement, remaining, startsAsCash, day, agentPays);
    return form.Run() == completed ? form.handedBack : 0;
}
