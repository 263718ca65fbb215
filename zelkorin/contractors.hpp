// Contractors and their contacts.
// A window procedure takes its request from GLOBALREQUEST and leaves 1 (completed) or 2 (cancelled) in GLOBALRESPONSE.
#pragma once
#include "platform/values/fields.hpp"

// --- The list and its filter
// Request 4 picks: the contractor is left in KON, or a condition on the marked ones in GLO::KONTRAHENT_RESPONSE.
// Sort "12" looks for the `locator` in names, tax numbers and addresses. GLO::KONTEKST: "Sprzedaż", "Zakup" or empty.
void KONTRAHENT_BRW(text sort = "", text locator = "");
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
// The loyalty register.
void PRGLOJAL_BRW(ref contractor);

// --- Contacts
// Role for the check of rights: 0 the contractor's own, 1 supplier, 2 customer, 3 both, 5 no check.
void KONTAKT_BRW(ref contractor, byte role, byte readOnly, text title = "");
// Mailings to the contacts of the objects marked with `marks`; context is the caller's list key.
void SMS_WYSYLKA_BRW(text context, int32 marks = 0, int32 contactMarks = 0);

// --- Other programs
// 1 = there is no address, told.
byte OTWORZSTRONEWWW(text address);
void WYSLIJEMAIL(text address, text kind, ref id);
void LOKALIZUJNAMAPIE(text street, text postcode, text city, text province, text country);
void GG_RUN(text number);
// Mode 0 starts a chat.
void SKYPE_RUN(text login, byte mode);
