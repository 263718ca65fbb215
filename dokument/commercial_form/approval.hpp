// Zapisz. Whatever stops it leaves the window open and the document unapproved.
#pragma once
#include "dokument/commercial_form/parties.hpp"
#include "dokument/commercial_form/printing.hpp"
#include "dokument/commercial_form/sources.hpp"
#include "dokument/frame.hpp"

namespace commercial_form {

// The parts of the form that have a say in it.
struct Parts {
    Edit& edit;
    FormSlots& slots;
    PositionList& list;
    Heading& heading;
    Parties& parties;
    Dates& dates;
    TaxMarks& marks;
    Currency& currency;
    Totals& totals;
    Discount& discount;
    Payment& payment;
    BankAccount& account;
    Advances& advances;
    Printing& printing;
    EmployeeField& employee;
    Button& additionalFields;
};

// Stops at the first fault, which the user is told.
bool WalidujDokumentHandlowy(const Parts&);

class Approval : private Parts {
public:
    explicit Approval(const Parts& parts) : Parts(parts) {}
    bool approve();   // true = the server holds the document, and nothing may take it back
    void followUp();  // numbers, extensions and printouts
private:
    bool addedLinkedArticles();
    bool purchaseAgrees();
    bool ObliczVAT();
    template <class Call> Call headerFor() const;
    template <class Call> Call withTerms(Call) const;
    template <class Call> Call numbered(Call) const;
    bool approveNew();
    bool addOverDocument();
    bool approveChange();
    bool linkedArticlesAdded = false;
    PricesFollowing pricesFollow = PricesFollowing::none;
};

}
