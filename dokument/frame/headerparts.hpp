// What the headers of all document forms have in common.
#pragma once
#include "dokument/frame/formslots.hpp"
#include "platform/kadris/window.hpp"
#include "platform/tables/format_numeracji.hpp"
#include "platform/tables/numeracja.hpp"
#include "platform/values/family.hpp"

// A setting of the company that is "Tak", "Nie" or "Pytaj".
bool settingOrAnswer(text key, text question);

// For TakeCloseEvent of a form with unsaved changes. True = they are given up; else the form stays, and Tak has pressed Zapisz, or has
// told why it cannot.
bool givesUpChanges(Window&, const Button& save, text question);

// One contractor who may be dealt with, into KON. `purpose` is "Sprzedaż", "Zakup" or "Opakowania".
bool pickContractorFor(text purpose, text locator = "");
// The same questions for one that was not picked there, as that of a filtered list. False = blocked, or given up after his warning.
bool admitsContractor(ref);
void openSettlementsOf(ref contractor);  // in their own window
// Before an open document goes to another contractor: what hangs on the present one stays his, and the person is asked. False = he stays.
bool mayLeaveContractor(DocumentFamily, ref document);
// The typed header of the commercial document in DOKH holds at once, and DOKH takes up what follows from it. False = told.
bool storeCommercialHeader();
// Whoever is to collect the orders that the document realizes becomes its receiver, as the setting says.
void offerOrderingPerson(text setting, ref document, DocumentFamily, Text<50>& receiver);

// Of the currency, else the warehouse's, else the company's; an empty currency is the base one.
ref usualCompanyAccount(text currency);
std::string companyAccountText(ref account);  // bank and number

std::string placeOfIssue();  // for a new commercial document
// Into FORP, for the document in DOKH; a user without the right is warned and offered only the safe forms.
bool pickPaymentFormOfInvoice();
// A document's form of payment, picked or typed (takeTypedPaymentForm).
class PaymentFormEntry : public PickEntry {
public:
    // `taken` finds the chosen one in FORP, where `pick` leaves it; without that any may be chosen.
    PaymentFormEntry(Window&, text caption, Field name, Handler taken, int width = 0, std::function<bool()> pick = {});
private:
    void choose();
    byte typed();
    const Handler taken;
    const std::function<bool()> pick;
};

constexpr text autoNumber = "<auto>";

// How a type of documents is numbered in a warehouse.
struct Numbering {
    using Of = Numeracja::Kind;
    static Numbering read(Of, ref type, ref warehouse);
    bool automatic() const { return mode == FormatNumeracji::automatic; }
    template <int N> void prepare(Text<N>& number) const  // of a new document
    {
        if (automatic()) number = autoNumber;
        else if (number == autoNumber) number.clear();
    }
    std::string format;
    byte perWarehouse = 0, mode = FormatNumeracji::automatic, restart = 0;
};

// What was typed into the header but reaches its row only with the next storing. The row gets it at once, without waiting for another program,
// and so a form that resumes the edit after a breakdown has it.
class TypedHeader {
public:
    void keep(std::string update);
private:
    std::string kept;
};

// The remarks of the contractor in KON take the place of those that came with the one before.
class ContractorRemarks {
public:
    ContractorRemarks(text setting, text question) : setting(setting), question(question) {}
    void recognizeIn(const Text<1000>& remarks);  // of a document that has been opened, by the contractor in KON
    void carryInto(Text<1000>& remarks);
private:
    text setting, question;
    std::string carried;
};

// A customer who buys by gross prices brings this way of summing along, and the next one gets the former way back.
class BroughtCalculation {
public:
    template <int N> bool follow(Text<N>& calculation, bool customerWantsGross)  // true = it has changed
    {
        const std::string present = CLIP(calculation);
        calculation = next(present, customerWantsGross);
        return calculation != present;
    }
private:
    std::string next(const std::string& present, bool customerWantsGross);
    std::string before;
};

// The document's employee: a box, the name and its picker between the slots WPR1 and WPR2. Where the company fixes employees, one is named
// only for a document that has none and `needsOne`.
class EmployeeField : public Component {
public:
    EmployeeField(Window&, ref& employee, FormSlots&, bool (*needsOne)());
    Node place() override { return row(Has, Name); }
    void open() override { show(); }
    void prepare() override;
    void show();  // after the id was changed from outside
    void choose();
    bool named() const { return !name.blank(); }
    bool changed = false;  // by the user
    Check Has;             // disabled: so is the picker
    PickEntry Name;
private:
    void toggled();
    bool fixed() const;  // true = told
    ref& employee;
    FormSlots& slots;
    bool (*const needsOne)();
    byte has = 0;
    Text<50> name;
};

std::string pickedEmployeeName();  // of the one in PRA
inline bool warehouseDocumentsNeedEmployee() { return true; }
inline bool ordersNeedEmployee() { return false; }
bool invoicesNeedEmployee();  // and receipts, by a setting
