// The terms on which the company trades with the contractor: the form's other tabs.
#pragma once
#include "zelkorin/contractors/formparts.hpp"

namespace contractor_form {

class Credit : public Component {
public:
    Credit(WINDOWMANAGER&, byte mode);
    Node place() override;
    void open() override;
    void prepare() override;
    void addVirtualAccount() const;  // to a new contractor that is stored, when it was asked for
private:
    byte interestTyped();
    bool pickInterest();
    void pickPayer();
    void salesmanSwitched();

    const byte mode;
    ref virtualScheme, payerShown;
    byte CZY_HANDL = 0, GEN_RACH_WIRT = 0;
    std::string interest, PLATNIK, HANDLOWIEC;
    Panel Frame;
    DropList Blocking;
    Entry Limit, Overdue;
    Label OverdueUnit;
    PickEntry Interest, Payer;
    Check Virtual;
public:
    Check HasSalesman;
    PickEntry Salesman;
    Button Accounts;
};

class DocumentDefaults : public Component {
public:
    explicit DocumentDefaults(WINDOWMANAGER&);
    Node place() override;
    void open() override;
    void prepare() override { Currency.Value.disabled = !CZY_WAL; }
private:
    void currencySwitched();
    void pickCurrency();
    void pickReceiver();
    void readReceiver();

    byte CZY_WAL = 0;
    std::string ODBIORCA;
    PaymentTerms payment;
    Panel Frame;
    PickEntry Payment;
    Entry Receivables, Liabilities, Discount;
    Label Percent;
    Check HasCurrency;
    PickEntry Currency, Receiver;
public:
    DropList Priority;
};

class Codes : public Component {
public:
    explicit Codes(Window&);
    Node place() override { return group("Inne", form(row(Account, Barcode), row(Web, OpenWeb))); }
    void takeScanned(text code);

    Entry Account, Barcode, Web;
    Button OpenWeb;
};

class PersonalData : public Component {
public:
    explicit PersonalData(Window&);
    Node place() override;
private:
    Entry Document, Number, Issuer;
    DateEntry Issued;
    DropList Invoices, Processing, Excise;
};

class Loyalty : public Component {
public:
    explicit Loyalty(Window&);
    Node place() override;
private:
    static void recount();

    Panel Frame;
    Check Member;
    Entry Threshold, Points, Value;
    Button Recount, Register;
    Check Blocked, Fiscal, Collective, Promotions, Internal;
};

class Remarks : public Component {
public:
    explicit Remarks(Window&);
    Node place() override;
    void open() override;
    void storeProfile() const;  // of the stored contractor
private:
    void pickProfile();

    ref profile, profileAtOpening;
    std::string PROFIL_USTAWIEN_XML;
    Memo Notes, Warning;
    Check Warns;
    PickEntry Profile;
    Button ClearProfile;
};

}
