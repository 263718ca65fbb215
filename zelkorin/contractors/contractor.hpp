// What all windows over contractors share: the lock under which one is changed or deleted, rights and choices.
#pragma once
#include "platform/values/fields.hpp"
#include "platform/values/texts.hpp"

struct Kontrahent;

constexpr text retailContractor = "Sprzedaż detaliczna";
constexpr byte copyRecord = 10;  // request of the form
struct NewContractor {
    bool customer = false, supplier = false;
    ref classification, priceGroup;  // 0 = the company's usual one
};
extern NewContractor ofNewContractor;  // what the list shows; its form takes it

void tellHeldContractor(ref contractor);  // whose form somebody has open
// false = failed, and the user was told.
bool lockContractor(ref contractor);
void unlockContractor(ref contractor);
bool deleteContractor(ref contractor);
void logContractor(const Kontrahent&, byte request);

bool mayInCompany(text right, text refusal);  // in this company
bool mayViewContractors();
bool mayAddContractors();
bool mayEditContractors();
bool mayOpenLoyalty();
void showLoyaltyRegister(ref contractor);  // to who may see it

bool hasB2bShop();
std::string authorStamp();  // the user, the day and the time

// The choices of KTORY_MAIL_DO_RAPORTOW, PRIORYTET and AKCYZA_ZWOLNIONY.
constexpr text reportMailChoices = "kontrahenta|#0|domyślnego kontaktu|#1|wszystkich kontaktów|#2|kontrahenta i domyślnego kontaktu|#3|"
                                   "kontrahenta i wszystkich kontaktów|#4";
constexpr text priorityChoices = "niski|#3|średni|#2|wysoki|#1";
constexpr text exciseChoices = "Finalny odbiorca niezwolniony|#0|Finalny odbiorca zwolniony|#1|Pośredniczący podmiot węglowy|#2";
constexpr int16 usualPriority = 2;
