// Who buys or sells, who pays and who takes the goods, and all that the document takes over from them.
#pragma once
#include "dokument/commercial_form/heading.hpp"
#include "dokument/commercial_form/taxes.hpp"

namespace commercial_form {

class Parties : public Component {
public:
    struct Followers {
        Heading& heading;
        Currency& currency;
        TaxMarks& marks;
        Discount& discount;
        Payment& payment;
        BankAccount& account;
        PositionList& list;
    };
    Parties(Window&, Edit&, FormSlots&, Followers);
    Node place() override { return row(Contractor, Rating, Payer); }
    void open() override;
    void prepare() override;

    bool WybierzKontrahentaDokumentu(text locator = "");  // by the user; false = it stays as it was
    void take(ref contractor);                            // that the caller has named
    void takeRetailContractor();
    bool followDocument();  // the warehouse document may have got another contractor since its invoice was begun
    void showNames();       // after an id was changed from outside
    void showContacts();
    void showSettlements();
    bool valid();
    void rememberReceiver() const;  // of a saved document, as a person of the contractor

    Handler named;   // payer and contractor stand in DOKH, and the header can be made
    Handler chosen;  // by the user, and all has followed
private:
    bool mayChange() const;
    bool pick(text locator);
    bool takeChosen();
    bool sameDayAccepted() const;
    bool numberSuits(ref contractor);
    void takePayer(ref payer, text withoutTaxNumber);
    void choosePayer();
    void proposeReceiver();
    void chooseReceiver();
    byte typed();
    void entered();

    Edit& edit;
    FormSlots& slots;
    Followers follow;
    Text<50> KONTR, PLATNIK;
    ref payerShown;
    std::string contractorName, knownReceiver;
    ContractorRemarks remarks{"PrzenosUwagiKonNaHan", "Czy przenieść uwagi z kartoteki kontrahenta na dokument handlowy?"};
    Button Rating{owner, "", {}, {.hidden = true, .skipped = true, .tip = "Ocena wiarygodności"}};
    PickEntry Payer{owner, "Płatnik", PLATNIK, {this, &Parties::choosePayer}, {.column = DOKH.ID_PLATNIKA, .width = 40}};
public:
    PickEntry Contractor{
        owner,
        "&Kontrahent",
        KONTR,
        [this] { WybierzKontrahentaDokumentu(); },
        {.accepted = {this, &Parties::typed}, .column = DOKH.ID_KONTRAHENTA, .tip = "Wpisz fragment nazwy, nipu lub adresu.", .width = 44}};
    PickEntry Receiver{owner, "&Odebrał", DOKH.ODEBRAL, {this, &Parties::chooseReceiver}, {.width = 24}};
};

}
