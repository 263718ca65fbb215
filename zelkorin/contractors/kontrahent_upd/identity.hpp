// Who the contractor is and how it is reached: the fields of the form's first tab. All parts of the form edit KON.
#pragma once
#include "zelkorin/addresses/addressfields.hpp"

namespace contractor_form {

class Names : public Component {
public:
    explicit Names(WINDOWMANAGER&);
    Node place() override;
    void open() override;
private:
    void nameTyped();
    void pickClassification();
    void pickGroup();
    void pickDistinguisher();
    void readDictionaries();

    std::string classification, group;
public:
    Entry Name, FullName;
    Check Customer, Supplier, PaymentOperator;
    PickEntry Classification, Group, Distinguisher;
    Button ClearGroup, MaskHint;
};

class TaxNumbers : public Component {
public:
    TaxNumbers(WINDOWMANAGER&, byte mode, Handler fromRegister);
    Node place() override;
    void open() override;
    void prepare() override;
    void followCountry();
    void nipGiven();
private:
    void kindChosen();
    void askVies();

    WINDOWMANAGER& manager;
    bool awaitsFirstNip;
    struct Marks {
        byte small, active;
    };
    std::optional<Marks> underNip;  // before PESEL was chosen
    byte kind = 0;                  // that is shown
    Text<4> NIP_PRE;
    Label Kind;
    Radio ByNip, ByPesel;
    Check Small, Active, Union;
    Entry Prefix;
public:
    Entry Nip, Pesel, Regon;
    Button Vies, Gus;
};

class Communication : public Component {
public:
    Communication(WINDOWMANAGER&, Entry& nip);
    Node place() override;
    void prepare() override;

    static constexpr text shopNeedsNip = "NIP musi być wypełniony w przypadku kontrahenta, którego dane będą dostępne w Brivel B2B!";
    static constexpr text shopNeedsEmail =
        "Adres e-mail musi być wypełniony! Na ten adres zostaną przesłane kontrahentowi dane do logowania w Brivel B2B.";
    Entry Email;
    Button Send, Dial;
private:
    byte emailTyped();
    void shopSwitched();

    WINDOWMANAGER& manager;
    Entry& Nip;
    DropList ReportMail;
    Entry Phone, Allegro;
    Check FromShop, InShop;
    Button ShopPage;
};

// Lets the user find the firm in the state's register, and takes its data into KON. false = nothing has changed.
bool takeFromRegister();

}
