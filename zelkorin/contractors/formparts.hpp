// Small parts that the forms around a contractor share.
#pragma once
#include "kontrahent/dictionaries/distinguisher.hpp"
#include "platform/kadris/browse.hpp"
#include "platform/kadris/fieldhistory.hpp"
#include "platform/kadris/picking.hpp"

struct Kontrahent;

// Dodaj, Popraw and Usuń of a list that stands among others. Their keys work while the list has the focus.
class RowButtons : public Component {
public:
    RowButtons(Window&, Browse&, text noun, int deleteKey = Key::Delete);  // "kontakt"
    Node place() override { return row(Insert, Change, Delete); }
    void prepare() override;

    bool readOnly = false;
    Button Insert, Change, Delete;
private:
    void ask(byte request);
    Browse& list;
};

// For a field that is only picked, where Tab stops at the button.
void clearsWithDelete(PickEntry&, Button& clear);
void moveOnFrom(PickEntry&);  // else the next Enter would open its picker again

// A contractor's payment form brings its days, whether it is picked or typed, once: what is typed over them stays.
class PaymentTerms {
public:
    explicit PaymentTerms(Kontrahent& contractor) : contractor(contractor) {}
    void open();  // the present form stays, though the dictionary may lack it
    void pick();
    byte typed();  // see takeTypedPaymentForm
private:
    bool choose();
    void take();
    Kontrahent& contractor;
    std::string known;
};
void pickSalesman(Kontrahent&, std::string& name);

std::string titleFor(byte request, text adding, text changing, text viewing);
// A question whose "Nie" stops a save and leads back to the field.
byte askOrStay(text question, Control& field);
bool emailPasses(text address);  // else the user was told why not

std::string emptyDistinguisher();
void explainDistinguisherMask();
