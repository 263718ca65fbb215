// How and when the document is paid, and onto which account.
#pragma once
#include "dokument/commercial_form/totals.hpp"
#include "platform/procedures/settlements/settlements.hpp"

namespace commercial_form {

// The company's on a sale, the payer's on a purchase.
class BankAccount : public Component {
public:
    BankAccount(Window&, const Edit&);
    Node place() override { return Number; }
    void open() override { propose(); }
    void prepare() override;
    void propose();  // unless there is one
    void proposeAnew();
    bool suits();  // or the user accepts that it does not

    ref ofSlot;  // an extension has named it
private:
    void choose();
    void read();
    const Edit& edit;
    std::optional<std::pair<ref, bool>> readFor;
    Text<100> NUMER_KONTA;
    Text<3> currency;
    PickEntry Number{owner, "Rachunek bankowy", NUMER_KONTA, {this, &BankAccount::choose}, {.width = 32}};
};

// The current payment lives only here until the approval books it.
class Payment : public Component {
public:
    Payment(Window&, Edit&, FormSlots&, PositionList&, Totals&, BankAccount&);
    Node place() override;
    void open() override;
    void prepare() override;
    void publish(SlotVariables&);

    void OdswiezPlatnosci();  // due day and current payment follow the terms and the sums
    void followSum();
    void termsChanged();      // the same for a user's change, with the credit limit
    void takeAdvances();      // of the orders that the document has taken
    void offerContractors();  // the terms of the one in KON; a new document keeps those that a person has chosen
    void takeContractors();
    void SprawdzFormePlatnosciZamowien();
    bool owesNoMoreThanBefore() const;
    bool SprawdzLimitKupiecki();  // true = it allows the document
    void followVatCheck(decimal dueBefore);
    bool valid();
    bool suitsKind();  // an advance needs a payment, an internal sale takes none
    bool linkedFit();
    bool otherFormsFit();                                    // or the user has confirmed them anew
    void tellOfThreshold(decimal announced);                 // when it has changed what is paid at once
    bool approveWith(const std::function<void()>& approve);  // and books the payment; both or neither
    void tellOfDifference() const;                           // that an approved change leaves against what was paid
    void resumeWith(decimal paid) { WPLATA_BIEZACA = paid; }

    bool paidOnTheSpot() const;                         // by its terms
    decimal current() const { return WPLATA_BIEZACA; }  // in the document's currency
    decimal currentInBase() const;
    decimal typed() const { return wasAutomatic ? 0 : current(); }
    bool cardRefused() const { return refusedCard; }
    ref cashRegister() const { return till > 0 ? till : GLO::ID_KASY; }
private:
    using Means = settlements::Means;
    Means means() const;
    bool takesPayment() const;
    bool automatic() const;
    bool linksPayments() const;
    void countAdvances();
    decimal stillDue() const { return totals.DO_ZAPLATY - DOKH.ZALICZKA - deposits; }
    date termBase() const;
    static std::pair<std::string, int32> contractors();
    std::pair<std::string, int32> terms() const { return {CLIP(DOKH.FORMA_PLATNOSCI), TERMIN_PLAT}; }
    void UstawFormePlatnosci(text name);
    void takeForm();
    void chooseContractors();
    void formChosen();
    void dueDayTyped();
    void paymentTyped();
    void linkPayments();
    void PlatnosciWInnychFormach();
    void showChange();
    bool mayBookPayment() const;
    std::string inWords() const;

    Edit& edit;
    FormSlots& slots;
    PositionList& list;
    Totals& totals;
    BankAccount& account;
    int32 TERMIN_PLAT = 0;
    std::pair<std::string, int32> proposed;  // form and days that nobody has chosen
    Decimal<2> WPLATA_BIEZACA;
    Decimal<2> notTaken;       // for an advance, as its present customer belongs to the firm
    decimal unpaidBefore = 0;  // a change began
    Text<50> formBefore;       // likewise
    Decimal<2> linkedFor;      // the sum that the orders' advances were last linked for
    decimal booked = 0;        // for it before the change
    decimal deposits = 0;      // that pay it too, and advances that are linked only when it is stored
    ref till = GLO::ID_KASY;
    byte controlsLimit = 1;
    std::optional<Decimal<2>> dueInOtherForms;  // when the user last confirmed them
    bool otherForms = false, refusedCard = false, wasAutomatic = false;
    std::string summary;

    PaymentFormEntry PaymentForm{owner, "&Forma płatności", DOKH.FORMA_PLATNOSCI, {this, &Payment::takeForm}, 20, pickPaymentFormOfInvoice};
    Button Usual{owner,
                 "Domyślna",
                 {this, &Payment::chooseContractors},
                 {.skipped = true, .tip = "Ustaw domyślne warunki płatności dla kontrahenta"}};
    Entry Days{owner,
               "Termin płatności [dni]",
               TERMIN_PLAT,
               {.accepted = {this, &Payment::termsChanged}, .column = DOKH.TERMIN_PLAT, .picture = "@n4", .width = 5}};
    DateEntry DueDay{owner, "Data płatności", DOKH.TERMIN_PLAT, {.accepted = {this, &Payment::dueDayTyped}}};
    Entry Due{owner, "Do zapłaty", totals.DO_ZAPLATY, {.bold = true, .picture = money, .readOnly = true, .skipped = true, .width = 14}};
    Entry Linked{owner, "Suma skojarzonych płatności", DOKH.ZALICZKA, {.picture = money, .readOnly = true, .skipped = true, .width = 14}};
    Button Link{owner,
                "Skojarz",
                {this, &Payment::linkPayments},
                {.key = Key::Ctrl + 'L', .tip = "Ctrl+L Skojarzenie płatności z dokumentem handlowym"}};
    Entry Current{
        owner, "Wpłata &bieżąca", WPLATA_BIEZACA, {.accepted = {this, &Payment::paymentTyped}, .picture = "@n17_`2", .width = 14}};
    Button Change{
        owner, "Reszta", {this, &Payment::showChange}, {.key = Key::Ctrl + 'E', .skipped = true, .tip = "Ctrl+E wydawanie reszty."}};
    Button Others{owner,
                  "Inne",
                  {this, &Payment::PlatnosciWInnychFormach},
                  {.key = Key::Ctrl + 'I', .skipped = true, .tip = "Ctrl+I wpłaty w innych walutach i formach płatności"}};
    Check Deferred{owner, "zaliczka odroczona", DOKH.ZALICZKA_ODROCZONA};
public:
    Label Summary{owner, "", summary, {.tip = "Warunki płatności zmienisz na zakładce „Informacje nagłówkowe”."}};
};

}
