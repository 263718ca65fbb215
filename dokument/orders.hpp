// Orders and their realization into documents.
#pragma once
#include "platform/values/family.hpp"
#include "platform/values/fields.hpp"

// A realization that the order list started and the form of a new document carries on.
struct Realization : Group {
    COLUMN(byte,      WYSTAWDM);    // 1 = into a warehouse document
    COLUMN(byte,      WYSTAWDH);    // 1 = into a commercial document
    COLUMN(ref,       ID_TYPU_DMH);  // type of that document
    COLUMN(ref,       ID_ZAM_REALIZ);
    COLUMN(ref,       ID_KONTRAHENTA);
    COLUMN(byte,      FZAL);         // 1 = advance invoice
    COLUMN(Text<1000>, UWAGI);  // to be added to the document's remarks
    COLUMN(ref,       ID_RACHUNKU);
    COLUMN(byte,      FWAL_KRAJOWA);
    COLUMN(byte,      ODWROTNY);
};
extern thread_local Realization RELZAM;
// 1 = the user wants to see what is left of the order once the document is saved.
extern constinit thread_local byte PokazNiezrealizowanePozycje;
// The document being filled (1 warehouse, 2 commercial), for the two windows of a realization. The second leaves how
// many positions the user took, 0 = none.
extern constinit thread_local byte RealizowanyRodzajDokumentu;
extern constinit thread_local ref RealizowanyIdDokumentu;
extern constinit thread_local int32 LiczbaPozycjiDoRealizacji;

// The list. GLO::KONTEKST may hold a condition on the contractor.
void ZAMOWIENIE_BRW();
// The first two have warehouse documents without an invoice; their values are the orders' TYPNUM.
enum class OrdersOffered : byte { uninvoicedFromCustomers = 1, uninvoicedToSuppliers = 2, openOfCustomer = 3 };
// Answers the number chosen, or nothing.
std::string Zamowienie_wybierz(OrdersOffered, ref contractor, ref warehouse);
void ZAMOWIENIE_WYBIERZ_SRC();  // the open ones of the contractor and warehouse in ZAMV; response 1 = the order chosen is there
// The form of an order for a window that only names it; a change asks the rights.
void openOrder(ref order, bool toChange);
// Orders of the web shop that wait to be accepted, and the one in INZ.
void INT_ZAMOWIENIE_BRW();
void INT_ZAMOWIENIE_UPD();
// Proposes orders to suppliers; response 1 = some were made, in the buffer.
void GENZAM();
// Open the new document of the realization in RELZAM. Kind 1 is a supplier's order, 2 a customer's; `direct` 1 takes the usual type.
void Wybierz_typ_dokumentu_magazynowego_brw(byte orderKind, byte direct, text orderNumber);
void Wybierz_typ_dokumentu_handlowego_brw(byte orderKind, byte direct, text orderNumber);

// An issue realizes a customer's order, a receipt one to a supplier: the numbers are those of the order's type.
enum class RealizedAs : byte { issue = 1, receipt = 2 };
enum class RealizationMode : byte { chosen = 0, allOpen = 1, chosenWithoutSlots = 3 };  // which positions; an advance takes all
// Realizes an order of the contractor into a document. Answers the order, 0 = nothing realized. For a commercial document it only
// marks the positions, and the caller adds them.
ref REALIZACJAZAMOWIEN(ref document, date day, WarehouseOrCommercial, ref contractor, RealizedAs,
                       RealizationMode = RealizationMode::chosen);
// Those positions onto DOKH. A refusal is told and frees the order; so is what was left out, and `PokazNiezrealizowanePozycje` set.
bool addRealizedPositions(ref order);
// Picks an order of the contractor and locks it for realization; 0 = none.
ref Zamowienie_Select(RealizedAs, RealizationMode, WarehouseOrCommercial, ref contractor);
enum class ChoiceOfPositions : byte { toRealize = 0, leftUnrealized = 1 };
// Positions of the order in ZAM, or of the marked orders when its id is not above 0.
void WYBOR_POZ_ZAM_DO_REALIZACJI(ChoiceOfPositions);
void IloscDoRealizacji(text picture, decimal& quantity);  // response 1 = given
// 1 the user chose other terms, or the same; 2 the document's orders agree with it; 0 cancelled.
byte ZAMOWIENIA_KONTROLAFORMYPATNOSCI(ref document, ref payer, date day, std::string& form, int32& days);

// The form of the order in ZAM, of which only the id counts: request 1 adds, 2 changes or resumes, 3 deletes, 6 views.
void ZAMOWIENIE_UPD();
// For its next change, which takes them: the positions get the present prices; the order has just been made as a copy.
extern constinit thread_local byte ZmianaCenNaAktualneZam, DokumentPowielony;
void TYP_ZAMOWIENIA_BRW();

// The user's clipboard. Of a "DM", "DH" or "ZAM": "C" copies the marked positions, "X" cuts them, "V" pastes; response 1 = added.
// Document -1 copies all positions of the marked ones; 0 only shows the clipboard.
void SCHOWEKPOZYCJI(text mode, ref document, text kind, bool whole = false);  // whole: all its positions, marked or not
// Moves reservations between the position and those of other orders.
void PrzenoszenieRezerwacji(ref position, ref article);
void PrognozaMarzyZamowienia(ref order, ref position, text filter);

// Puts a customer's order, given by its number or picked, onto the receipt in DOKH, and leaves its remarks in RELZAM. 1 = done.
byte RealizacjaZamowieniaONumerze();
extern constinit thread_local ref IdZamowieniaONumerze;  // the order that was given by its number
