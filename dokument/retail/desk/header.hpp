// The head of the receipt: number, day, buyer, employee, discount, remarks and additional fields.
#pragma once
#include "dokument/retail/desk/lines.hpp"
#include "dokument/retail/desk/receipt.hpp"
#include "dokument/retail/desk/terms.hpp"

namespace retail_desk {

class Header : public Component {
public:
    Header(WINDOWMANAGER&, Receipt&, FormSlots&, Lines&, Terms&, const Bill&, const Options&);
    Node identity() { return row(Number, Day, Mode); }
    Node parties() { return row(Buyer, Employee, Discount, DiscountByAmount, Remarks); }
    void follow();  // for the window's Reset
    void begin();   // of each receipt
    void show();    // after DOKH was changed from outside

    bool chooseBuyer(bool forInvoice);  // true = chosen
    void giveTo(ref contractor);        // whoever calls has asked the person
    void carryRemarks();
    void editFields();
private:
    bool takeBuyer();
    void dayTyped();
    void convertDiscount();
    void editRemarks();

    Receipt& receipt;
    FormSlots& slots;
    Lines& lines;
    Terms& terms;
    const Bill& bill;
    const Options& options;
    Text<50> buyer;
    std::optional<ContractorRemarks> remarks;
    std::optional<std::pair<std::string, int32>> givenTerms;  // by the cashier, on this receipt
    std::optional<Decimal<2>> givenDiscount;
public:
    Entry Number{owner, "Numer", DOKH.NUMER, {.width = 14}};
    DateEntry Day{owner, "Data", DOKH.DATA_WYSTAWIENIA, {.accepted = {this, &Header::dayTyped}}};
    DropList Mode{owner,
                  "",
                  DOKH.OBLICZANIE_WG_CEN,
                  "Netto|Brutto",
                  {.accepted = {&lines, &Lines::recalculate},
                   .skipped = true,
                   .tip = "Ctrl+N Algorytm obliczania wartości dokumentu (netto/brutto)"}};
    EmployeeField Employee{owner, DOKH.ID_PRACOWNIKA, slots, invoicesNeedEmployee};
    Button Fields{owner,
                  "Pola",
                  {this, &Header::editFields},
                  {.icon = "pola_dodat", .key = Key::Ctrl + 'P', .tip = "Pola dodatkowe dokumentu handlowego."}};
private:
    PickEntry Buyer{owner,
                    "Kontrahent (F7)",
                    buyer,
                    [this] { chooseBuyer(false); },
                    {.key = Key::F7, .skipped = true, .tip = "F7 Wybór kontrahenta.", .width = 24}};
    Entry Discount{
        owner, "Ra&bat/Narzut [-/+]", DOKH.NARZUT_RABAT, {.accepted = {&lines, &Lines::applyDiscount}, .picture = "@n-7_`2", .width = 7}};
    Button DiscountByAmount{owner,
                            "",
                            {this, &Header::convertDiscount},
                            {.icon = "progi_rab",
                             .key = Key::Alt + 'R',
                             .skipped = true,
                             .tip = "Alt+R Kwotowe przeliczanie rabatu/narzutu dla całego dokumentu."}};
    Button Remarks{
        owner, "Uwagi", {this, &Header::editRemarks}, {.key = Key::Ctrl + 'U', .skipped = true, .tip = "Ctrl+U Uwagi dokumentu."}};
};

}
