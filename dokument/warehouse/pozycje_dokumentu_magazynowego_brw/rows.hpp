// What the list of positions shows, and the totals under it.
#pragma once
#include "dokument/frame/positionlist.hpp"
#include "dokument/warehouse/pozycje_dokumentu_magazynowego_brw/document.hpp"

namespace warehouse_form {

class PositionRows {
public:
    std::vector<Column> columns();
    void fill(Row&);
    void fitColumnsToKind(WINDOWMANAGER&, Browse&);
private:
    void computeQuantities();
    void computeValues();
    std::string NRZAM, description;
    Decimal<4> ILOSC, ILOSC_OPAK_W, ILOSC_OPAK_P, POZOSTALO, WAR_NETTO, WAR_BRUTTO;
};

void refreshLastPrices(PositionList&);  // the contractor's, which the first column compares with

class Totals : public Component {
public:
    using Component::Component;
    Node place() override { return group(Whole, row(Title, Net, Vat, Gross)); }
    void prepare() override;
    void sum(PositionList::Kinds shown);  // and the header's
private:
    Decimal<2> WAR_DOK_NETTO, WAR_DOK_VAT, WAR_DOK_BRUTTO;
    Panel Whole{owner};
    Label Title{owner, "RAZEM", {.bold = true}};
    Entry Net{owner, "Netto", WAR_DOK_NETTO, {.bold = true, .picture = money, .readOnly = true, .skipped = true, .width = 13}};
    Entry Vat{owner, "VAT", WAR_DOK_VAT, {.bold = true, .picture = money, .readOnly = true, .skipped = true, .width = 12}};
    Entry Gross{owner, "Brutto", WAR_DOK_BRUTTO, {.bold = true, .picture = money, .readOnly = true, .skipped = true, .width = 13}};
};

void sumHeader();  // into DOKMAG

}
