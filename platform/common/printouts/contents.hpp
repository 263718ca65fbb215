// Documents read from the database as they go onto paper. What is missing or hidden from the user throws a Refusal.
#pragma once
#include "platform/common/printouts/paper.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include "platform/tables/dokument_magazynowy.hpp"

struct ZamowienieV;

struct Address : Group {
    COLUMN(std::string, NAZWA);
    COLUMN(std::string, NAZWA_PELNA);
    COLUMN(std::string, NIP);
    COLUMN(std::string, ULICA_LOKAL);
    COLUMN(std::string, KOD_POCZTOWY);
    COLUMN(std::string, MIEJSCOWOSC);
    COLUMN(std::string, SYM_KRAJU);

    std::string name() const;
    std::string lines() const;  // street, town and a foreign country
    Paper::Party as(text role) const;
};
Address companyAddress(ref company);
Address companyAddress(ref company, date day);  // as it was on the day of a document
// All are empty for none. The second is who he was on the day of a document, by his dated history; the third is the buyer or payer of an
// invoice, whatever became of him later on its day.
Address contractorAddress(ref contractor);
Address contractorAddress(ref contractor, date day);
Address contractorAddress(ref contractor, const DokumentHandlowy&);
Address deliveryAddress(ref document, text keyColumn = "ID_DOK_MAGAZYNOWEGO");

// As they were last saved, also while a colleague has them open (openedits.hpp).
DokumentMagazynowyV warehouseDocument(ref id);
DokumentHandlowyV commercialDocument(ref id);
ZamowienieV orderDocument(ref id);

// A position in its own unit. Price and value are on the side, net or gross, that the document is computed from.
struct Item {
    ref article;
    std::string name, index, details, unit, vatCode;
    bool packaging = false, service = false;
    decimal factor = 1;                          // storage units in the unit
    decimal quantity = 0;                        // negative when it runs against the document
    decimal issued = 0, received = 0;            // packaging
    decimal price = 0, discount = 0, value = 0;  // discount in percent, negative = less
    int ordinal = 0;                             // on its document; 0 = its place in the table
};
struct Items {
    bool gross = false;
    std::vector<Item> present, corrected;  // corrected: what a correction found
};
Items itemsOf(const DokumentMagazynowy&);
Items itemsOf(const DokumentHandlowy&);
Items itemsOf(const ZamowienieV&);

// What anybody pays today, gross and in the base currency: a promotion, else the default price. 0 when the user may not see it.
decimal shelfPrice(ref article, ref warehouse, decimal factor = 1);

struct VatLine {
    std::string code;
    decimal net = 0, vat = 0;
};
std::vector<VatLine> vatOf(const Items&);                           // of a correction: the change
std::vector<VatLine> vatOf(const DokumentHandlowy&, const Items&);  // the stored table, which the user may have changed
decimal netOf(const std::vector<VatLine>&);
decimal grossOf(const std::vector<VatLine>&);
std::string vatText(text code);  // "23%", "ZW"
