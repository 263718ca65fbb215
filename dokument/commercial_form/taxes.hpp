// What decides when and by whom the VAT is owed: the dates with their tax points, and the marks of the document.
#pragma once
#include "dokument/commercial_form/currency.hpp"

namespace commercial_form {

class Dates : public Component {
public:
    Dates(Window&, Edit&, PositionList&, Payment&, Currency&);
    void open() override { reachFromAnyTab(TaxPoints); }
    void prepare() override;
    void followIssueDay();
    bool valid();
    bool documentsAgree();   // the days of the attached ones, or the user accepts them
    bool settleTaxPoints();  // false = the user has not confirmed them
private:
    void issueDayTyped();
    void receivedDayTyped();
    void saleDayTyped();
    void goodsDayTyped();
    bool holds();
    bool editTaxPoints();
    void UstawDateSprzedazy(date latest);
    bool monthsAgree() const;
    Edit& edit;
    PositionList& list;
    Payment& payment;
    Currency& currency;
public:
    DateEntry IssueDay{owner, "Data wystaw.", DOKH.DATA_WYSTAWIENIA, {.accepted = {this, &Dates::issueDayTyped}}};
    DateEntry ReceivedDay{owner, "Data otrzymania", DOKH.DATA_OTRZYMANIA, {.accepted = {this, &Dates::receivedDayTyped}}};
    DateEntry SaleDay{owner, "Data sprzedaży", DOKH.DATA_SPRZEDAZY, {.accepted = {this, &Dates::saleDayTyped}}};
    DateEntry GoodsDay{owner, "Data przyjęcia towaru", DOKH.DATA_WPLYWU, {.accepted = {this, &Dates::goodsDayTyped}}};
    Button TaxPoints{
        owner, "Data VAT", [this] { editTaxPoints(); }, {.key = Key::Ctrl + 'U', .skipped = true, .tip = "Ctrl+U Ustaw moment podatkowy."}};
};

class TaxMarks : public Component {
public:
    TaxMarks(Window&, Edit&, PositionList&, Totals&, Currency&);
    Node place() override;
    Node boxes() { return row(Reverse, Internal, Simplified); }
    Node ofUnion() { return group(Union, row(Confirmed, Triangular)); }
    void prepare() override;
    void followType();                 // of a document that is not stored yet
    void followContractor();           // the one in KON
    bool SprawdzOdwrotneObciazenie();  // true = they were wrongly taxed, and the approval stops
    void endReverseCharge();           // of a document that no longer bears it
    void taxGoodsAs(text signature);   // under a warehouse document; empty = no invoice
private:
    void followTaxpayer();
    void reverseToggled();
    void triangularToggled();
    void cashMethodToggled();
    bool chargeInReverse();
    void toggleBack();
    Edit& edit;
    PositionList& list;
    Totals& totals;
    Currency& currency;
    bool simplifiedForNameless = false;  // the contractor is known only by his tax number
    byte reverseBefore = 0;              // the trade became triangular
    std::optional<byte> smallBefore;     // the cash method was marked, which only small taxpayers have
    Text<5> goodsTaxedAs;
    Check Reverse{owner, "Odwrotny", DOKH.ODWROTNY, {.accepted = {this, &TaxMarks::reverseToggled}, .tip = "Odwrotne obciążenie"}};
    Check Internal{owner, "Wewnętrzny", DOKH.WEWNETRZNY, {.disabled = true}};
    Check Simplified{owner, "Uproszczony", DOKH.UPROSZCZONY};
    Check SmallTaxpayer{owner, "Mały podatnik", DOKH.MP};
    Check CashMethod{owner, "Metoda kasowa", DOKH.METODA_KASOWA, {.accepted = {this, &TaxMarks::cashMethodToggled}}};
    Panel Union{owner, "Znaczniki VAT UE"};
    Check Confirmed{owner, "Potwierdzony", DOKH.POTWIERDZONY_UE};
    Check Triangular{owner, "Trójstronny", DOKH.TROJSTRONNY_UE, {.accepted = {this, &TaxMarks::triangularToggled}}};
    Entry MarginText{owner, "Opis marży", DOKH.MARZOWY_OPIS, {.width = 24}};
};

}
