// Dictionaries of articles, their history, and small dialogs that all three libraries use.
#pragma once
#include "platform/values/fields.hpp"

struct Chosen;

// --- Categories
// Fills ART_DRZEWKO (what 1), ART_DRZEWKOTREE (2) or both (0), unless ART_DRZEWKO_LOADED is set and they hold that warehouse.
void LADUJKOLEJKEDRZEWKA(ref warehouse, byte what);
constexpr int expandedBranch = 1, collapsedBranch = -1;  // ROZWIN_ZWIN

// --- Pickers: request 4, response 1, the row in its table's buffer
void KATEGORIA_ARTYKULOW_TREE_BRW(ref warehouse);
// Kind "0" opens on the basic units, any other on the patterns of additional ones.
void JEDNOSTKI_BRW(text kind);
void LOKALIZACJA_BRW(ref warehouse);
// Leaves the contractor in KON1, so KON stays free for the caller.
void KONTRAHENT1_BRW(ref start = 0);
// These start on the code given and answer the one chosen.
std::string INTRA_K_CN_BRW(text code);
std::string INTRA_K_DOSTAWY_BRW(text code);
std::string INTRA_K_TRANSAKCJI_BRW(text code);
std::string INTRA_K_TRANSPORTU_BRW(text code);
ref FUNDUSZ_PROMOCJI_ROLNEJ(ref fund);
// Only says that funds are not edited here; response 2.
void FUNDUSZ_PROMOCJI_ROLNEJ_UPD();
// The flat categories of the current warehouse.
void KATEGORIA_ARTYKULOW_SRC_BRW();

// --- For the article in ART
// Its deliveries up to a day, 0 = today.
void DOSTAWYARTYKULU(date day = 0);
// The same to choose one from, with all that is left of it or with one of its instances. False = given up, and `chosen` stays as it was.
bool chooseDelivery(Chosen& chosen, date day = 0);
// Its turnover, with one contractor or (0) all.
void HISTORIA_ARTYKULU_BRW(ref contractor);
// The summary of the turnover in the common range of dates: mode 0 of the rows that PARAMETRYRPORTUG describes, 1 of the articles
// marked for it, 2 of this one.
void SUMAOBRART(byte mode);
// Its orders, in view 1 or 2.
void HISTORIAZAMOWIENASORT(byte kind = 0);
// Its stock in all warehouses; answers the article chosen there, 0 = none.
ref STANYWMAGAZYNACH();
void DRANVIKO_SKL_CEL();
// Variants of a product; mode of the calling form. 1 = something changed.
byte DEFINICJAWARIANTOWPRODUKTU(byte mode, ref product);
// Prints the report "HX_DefProduktu"; the parameter is the id of the variant.
void WYKONAJRAPORTCRYSTALA(text parameter, text report);

// --- For the article list
// Trade data of the marked articles; response 1 = changed.
void GrupowaZmianaArt(int32 marks);
// Settings of the stock filter and of the rows' colours; 1 = stored.
byte KONFFILTRSTANOW0();
byte KONFIGURACJA_KOLOROW(text window);
// Asks for a text to look for: 1 = confirmed, else `searched` is emptied.
byte SZUKAJGDZIEKOLWIEK(std::string& searched, text title = "");
// Message about a change of VAT rates; answers the button pressed, 0 = closed.
int32 Message_VAT(text message, text caption, text icon, text buttons, int32 preselected);

// --- Named filters of a user and a window, in FILTR_F8. Request 4 picks into FIL, 6 only shows.
void FILTR_BRW(ref user, ref window);
void FILTR_UPD();

// --- For documents
// Deliveries and issues tied to a position of kind "P" or "R", or to that of an order: "REZ", "REALIZ_ZD", "REALIZ_ZO".
void POWIAZANEPOZYCJE(text kind, ref position);
void SUMAPOWIAZANYCHPOZYCJI(ref position, text kind);
// Edits the remarks of a document (kind 1 = warehouse document); 1 = saved.
byte UWAGIDOKUMENTU(byte kind, ref documentType, ref document);

// Shows the warning kept with an article (kind 1), contractor (2) or order (3). 0 = do not use it, 1 = use it,
// 2 = use the order and copy its remark.
byte OSTRZEZENIE(byte kind, ref id);
// Adds the description that a barcode carried to a position of a document (kind "d") or of an order.
void OPISPOZZKODUKRES(ref position, text kind, text description);
// Renames a folder; 0 = done, else the system's error number.
byte RENAMEDIR(text from, text to);
