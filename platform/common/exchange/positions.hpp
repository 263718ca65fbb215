// Positions that come from a file.
#pragma once
#include "platform/values/fields.hpp"

struct ForeignPosition : Group {
    COLUMN(std::string, INDEKS_KATALOGOWY);  // the article is found by this, else by the barcode
    COLUMN(std::string, KOD_KRESKOWY);
    COLUMN(std::string, NAZWA);
    COLUMN(decimal,     ILOSC);          // in JEDNOSTKA
    COLUMN(std::string, JEDNOSTKA);  // empty: the unit of the barcode
    COLUMN(decimal,     CENA_NETTO);     // of one JEDNOSTKA; none: the article's own price
    COLUMN(decimal,     CENA_BRUTTO);
    COLUMN(decimal,     CENA_NETTO_WAL);  // count on an invoice in a currency
    COLUMN(decimal,     CENA_BRUTTO_WAL);
    COLUMN(decimal,     RABAT);
    COLUMN(std::string, NR_SERII);
    COLUMN(date,        DATA_WAZNOSCI);
    COLUMN(std::string, OPIS);
};

// Adds all of them to a document that the user has open, or none: a Refusal names the position and the cause.
void addPositions(ref document, const std::vector<ForeignPosition>&);
void addInvoicePositions(ref invoice, const std::vector<ForeignPosition>&);  // under the warehouse documents that fit
void addOrderPositions(ref order, const std::vector<ForeignPosition>&);
