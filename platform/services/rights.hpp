// What the user may do. The built-in administrator may do everything; others what UPRAWNIENIE gives them or their groups.
#pragma once
#include "platform/values/numbers.hpp"
#include "platform/values/texts.hpp"
#include <span>

constexpr ref builtInAdministrator = 5204718;

// `place` is a warehouse, a cash desk for DDokFinKas, a company for EKontr; 0 = any. Codes ignore letter case, and one
// that `allRights` lacks throws. Answered from memory, so a list may ask for each row.
bool may(text code, ref place = 0, ref documentType = 0);
bool mayOnlyOwn(text code, ref place = 0, ref documentType = 0);                 // the right covers only own documents
bool mayOrWarned(text code, ref place = 0, ref documentType = 0);                // a refusal names the missing right
bool mayOrWarned(text code, text refusal, ref place = 0, ref documentType = 0);  // and begins with these words
// Condition over alias A for a right that covers only lists of contractors; empty = all. Lists of documents pass 1.
std::string FILTRUPRAWTYLKOWGLISTZAZN(text code, byte documentList = 0);
std::string contractorAccess();  // condition over alias A on the contractors that the user may see; empty = all
// Condition over alias A on the documents that a right covers by warehouse, type and author; empty = all.
std::string documentAccess(text code, text typeColumn = "");
std::string nameOfRight(text code);  // "Artykuły: Poprawianie", as the user finds it in Uprawnienia
void forgetRights();                 // the next question reads the database again

struct Right {
    text code, subject, caption;
    bool perWarehouse = false;  // may be granted for one warehouse
};
std::span<const Right> allRights();

// Asks for the password of "LIMIT_KUPIECKI", "BLOKADA_CENY" or "KDGBR_LKKEKY"; refuses with a message when none is set.
bool HASLOFUNKCJI(text function);

// Until all branches have landed: the former names.
#define POBIERZUPRAWNIENIE may
#define permitted(...) mayOrWarned(__VA_ARGS__)
#define allowedOrWarned mayOrWarned
#define DOSTEPDOWLASNYCHDOKUMENTOW mayOnlyOwn
