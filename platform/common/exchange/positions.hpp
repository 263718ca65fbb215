// Positions that come from a file.
#pragma once
#include "platform/values/fields.hpp"

// The company's own fields, which headers and positions of all kinds have.
struct ForeignFields : Group {
    COLUMN(Text<100>, POLE1);
    COLUMN(Text<100>, POLE2);
    COLUMN(Text<100>, POLE3);
    COLUMN(Text<100>, POLE4);
    COLUMN(Text<100>, POLE5);
    COLUMN(Text<100>, POLE6);
    COLUMN(Text<100>, POLE7);
    COLUMN(Text<100>, POLE8);
    COLUMN(Text<100>, POLE9);
    COLUMN(Text<100>, POLE10);
};

struct ForeignPosition : ForeignFields {
    COLUMN(std::string, INDEKS_KATALOGOWY);
    COLUMN(std::string, KOD_KRESKOWY);  // the article is found by this, else by the index
    COLUMN(std::string, NAZWA);
    COLUMN(decimal,     ILOSC);          // in JEDNOSTKA
    COLUMN(std::string, JEDNOSTKA);  // empty: the unit of the barcode
    COLUMN(decimal,     CENA_NETTO);     // of one JEDNOSTKA; none: the article's own price
    COLUMN(decimal,     CENA_BRUTTO);
    COLUMN(byte,        BEZPLATNA);          // given for nothing, which no price would not say
    COLUMN(decimal,     CENA_DOKLADNA);   // of transferred goods: CENA_NETTO before its rounding
    COLUMN(decimal,     CENA_NETTO_WAL);  // count on an invoice in a currency
    COLUMN(decimal,     CENA_BRUTTO_WAL);
    COLUMN(decimal,     CZB_MARZA);  // what goods taxed by their margin were bought for, gross; none: as the article says
    COLUMN(decimal,     RABAT);
    COLUMN(std::string, NR_SERII);
    COLUMN(date,        DATA_WAZNOSCI);
    COLUMN(std::string, OPIS);

    // What copies take over (`copyDetails`), so far as it means something to whoever reads the file.
    COLUMN(decimal,     CN_SPRZ_PZ);
    COLUMN(decimal,     CB_SPRZ_PZ);
    COLUMN(decimal,     CENA_N_KGO);
    COLUMN(decimal,     CENA_B_KGO);
    COLUMN(byte,        I_PODLEGA_DEKLARACJI);
    COLUMN(Text<3>,     I_KOD_KRAJU_PRZEZ_WYS);
    COLUMN(Text<10>,    I_KOD_DOSTAWY);
    COLUMN(Text<10>,    I_KOD_TRANSAKCJI);
    COLUMN(Text<10>,    I_KOD_CN);
    COLUMN(Text<10>,    I_KOD_TRANSPORTU);
    COLUMN(Text<3>,     I_KOD_KRAJU_POCH);
    COLUMN(decimal,     I_MASA_NETTO);
};

struct Imported {
    int arrived = 0;
    std::string leftOut;  // the refused positions, a line each
    std::string doubts;   // where the file contradicts the articles here
    ref document;         // onto which they came
    std::string told() const;
};
// Onto a document that the user has open. A file with a value that cannot be right, or without any position that fits, is refused whole.
Imported addPositions(ref document, const std::vector<ForeignPosition>&);
Imported addInvoicePositions(ref invoice, const std::vector<ForeignPosition>&);  // under the warehouse documents that fit
Imported addOrderPositions(ref order, const std::vector<ForeignPosition>&);
// What the file says of a row in the columns that copies take over; where it says nothing the presets stand.
void takeDetails(text table, ref row, const Record& given, text leftOut = {});
inline std::string withLeftOut(const std::string& message, const std::string& leftOut, const std::string& doubts = {})
{
    return message + (leftOut.empty() ? "" : "|Pominięto:|" + leftOut) + (doubts.empty() ? "" : "|Sprawdź:|" + doubts);
}
