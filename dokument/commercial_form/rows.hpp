// What the list of positions shows.
#pragma once
#include "dokument/commercial_form/edit.hpp"
#include "dokument/frame/positionlist.hpp"

namespace commercial_form {

class PositionRows {
public:
    std::vector<Column> columns();
    void fill(Row&);
    void fitColumnsToType(WINDOWMANAGER&, Browse&);
private:
    void computeValues();
    std::string NrZam, description;
    Decimal<4> ilosc, c_netto, c_brutto, c_netto_z_rab, c_brutto_z_rab, w_netto, kwota_vat, w_brutto;
};

void WypelnijOstatnieCeny(PositionList&);  // the contractor's, which the first column compares with
// For the calculation mode in DOKH. `rates`: "0" makes them 0 %, the kind's letter gives the articles' own back.
void PrzeliczPozycjeAlgorytmem(PositionList&, text rates = "");

}
