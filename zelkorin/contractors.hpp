// Contractors and their contacts.
// A window procedure takes its request from GLOBALREQUEST and leaves 1 (completed) or 2 (cancelled) in GLOBALRESPONSE.
#pragma once
#include "platform/values/fields.hpp"

// --- The list and its filter
// Request 4 picks: the contractor is left in KON, or a condition on the marked ones in GLO::KONTRAHENT_RESPONSE.
// Sort "12" looks for the `locator` in names, tax numbers and addresses. GLO::KONTEKST: "Sprzedaż", "Zakup" or empty.
void KONTRAHENT_BRW(text sort = "", text locator = "");
// For a caller with room for one: true = he is in KON. A single mark is the choice, more are refused.
bool pickOneContractor();
// The same for extension slots, which pass nothing.
void KONTRAHENT_BRW_SLOTY();
// The window; its condition over alias A counts when the response is 1.
std::string FILTRKONTRAHENTA();
// From the criteria kept in FK; empty = all.
std::string BUDUJFILTRKONTRAHENTA();
// FK as XML.
std::string POBIERZFK();
void USTAWFK(text xml);

// --- One contractor
// The form of KON: request 1 adds, 2 changes, 6 views, 10 completes a copy.
void KONTRAHENT_UPD();
// Trade data of the marked contractors; response 1 = changed.
void GrupowaZmianaKontr(int32 marks);
void COFACETEASER(ref contractor);
// Asks the Union's register whether the VAT number is active, and shows the answer.
void KONTROLANIPUE_VIES(text country, text number, ref contractor);
// The loyalty register, and the form of its entry in PRGL.
void PRGLOJAL_BRW(ref contractor);
void PRGLOJAL_UPD(ref contractor);
// Delivery places; request 4 leaves the chosen one in MIED.
void MIEJSCE_DOSTAWY_BRW(ref company, ref contractor);
// The dictionary of distinguishers; request 4 leaves the chosen one in WYRK.
void WYROZNIK_KONTRAHENTA_BRW();

// --- Contacts
// Whose rights the list of a contractor's contacts asks for; `own` are those of what the contractor is.
enum class ContactRole : byte { own = 0, supplier = 1, customer = 2, both = 3, unchecked = 5 };
constexpr ContactRole contactRoleOf(bool customer, bool supplier) { return ContactRole(2 * customer + supplier); }
enum class ContactAccess : byte { editable = 0, readOnly = 1 };
void KONTAKT_BRW(ref contractor, ContactRole, ContactAccess, text title = "");
// Contractors above their contacts. Response 1 to request 4: the contact is in KNTK and its contractor in KON, or
// GLO::KONTRAHENT_RESPONSE holds a condition on the marked contractors.
void KONTRAHENTKONTAKT_BRW();
// The form of KNTK.
void KONTAKT_KONTRAHENTA_UPD();
// The dictionary of contacts' positions; request 4 leaves the chosen one in STA.
void STANOWISKO_BRW();
// Mailings to the contacts of the objects marked with `marks`; context is the caller's list key.
void SMS_WYSYLKA_BRW(text context, int32 marks = 0, int32 contactMarks = 0);
// Mode 1 adds a mailing and gives back its id, 2 changes it, 11 completes a copy.
void SMS_WYSYLKA_UPD(text context, ref& mailing, int32 marks, byte mode, int32 contactMarks = 0);

// --- Other programs
void handToHost(text address);          // which opens the web page
void openConfiguredPage(text setting);  // or says that the company has not given its address
// 1 = there is no address, told.
byte OTWORZSTRONEWWW(text address);
void WYSLIJEMAIL(text address, text kind, ref id);
void LOKALIZUJNAMAPIE(text street, text postcode, text city, text province, text country);
void GG_RUN(text number);
// Mode 0 starts a chat.
void SKYPE_RUN(text login, byte mode);
