// The sums of the document, and the discount that lowers them all.
#pragma once
#include "dokument/commercial_form/edit.hpp"
#include "dokument/frame/positionlist.hpp"

namespace commercial_form {

// The server adds up. Under the list stand the kinds of positions that it shows; the header gets what the whole document is worth,
// which for a member of a chain of advances is not the sum of its positions.
class Totals : public Component {
public:
    Totals(Window&, const Edit&, PositionList&);
    Node place() override { return group(Whole, row(Title, Net, Vat, Gross)); }
    void prepare() override;
    void SumujDokument();
    void KwotaDoZaplaty();
    void takeFromVatTable();
    bool vatMoved() const { return firstVat && *firstVat != WAR_DOK_VAT; }

    Decimal<2> DO_ZAPLATY;
    Handler summed;
private:
    struct Sums;
    std::optional<Sums> ofPositions(int kinds) const;
    bool setByCustoms() const;
    const Edit& edit;
    PositionList& list;
    std::optional<decimal> firstVat;
    Decimal<2> WAR_DOK_NETTO, WAR_DOK_VAT, WAR_DOK_BRUTTO;
    Panel Whole{owner};
    Label Title{owner, "RAZEM", {.bold = true}};
    Entry Net{owner, "Netto", WAR_DOK_NETTO, {.bold = true, .picture = money, .readOnly = true, .skipped = true, .width = 13}};
    Entry Vat{owner, "VAT", WAR_DOK_VAT, {.bold = true, .picture = money, .readOnly = true, .skipped = true, .width = 12}};
    Entry Gross{owner, "Brutto", WAR_DOK_BRUTTO, {.bold = true, .picture = money, .readOnly = true, .skipped = true, .width = 13}};
};

// NARZUT_RABAT, which positions bear as their second discount, unless an order has given it already.
class Discount : public Component {
public:
    Discount(Window& window, Edit& edit, PositionList& list, Totals& totals) : Component(window), edit(edit), list(list), totals(totals) {}
    Node place() override { return row(Percent, ByAmount); }
    void open() override;
    void prepare() override;
    bool offerContractors();  // the one in KON has; true = taken, and still to be put on the positions
    void RabatDokumentuNaPozycje();
    void coverNewPositions();
    void takeOverAttached();              // that of warehouse documents, by an invoice without one
    void warnOfAttached() const;          // of corrected ones, which do not get the invoice's
    void takeBack(decimal former) const;  // from the warehouse document, when the invoice over it is given up
    void ZastosujProgiRabatowe();
    void PokazProgiRabatowe();
    decimal threshold = 0;  // that the approval has found
private:
    bool fixed() const;
    bool write(decimal percent, ref from = {}, decimal more = 0) const;  // true = a position has changed
    void sumAnew();
    void warnOfCorrections() const;
    void convertAmount();
    Edit& edit;
    PositionList& list;
    Totals& totals;
    bool thresholdGiven = false;
    ref firstNew;  // of the positions that this form adds
    Entry Percent{owner,
                  "Rabat/Narzut [-/+]",
                  DOKH.NARZUT_RABAT,
                  {.accepted = {this, &Discount::RabatDokumentuNaPozycje}, .picture = "@n-7`2", .width = 8}};
    Button ByAmount{owner,
                    "Kwotowo",
                    {this, &Discount::convertAmount},
                    {.key = Key::Alt + 'R', .skipped = true, .tip = "Alt+R Kwotowe przeliczanie rabatu/narzutu dla całego dokumentu."}};
};

// After all prices have changed at once: a rise is held against what is left of the credit limit.
void chargeCreditLimit(PositionList&, decimal grossBefore);

}
