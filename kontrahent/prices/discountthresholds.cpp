// From which value of a sale its customer gets a discount on top of his usual one, or in place of it.
#include "kontrahent/prices.hpp"
#include "kontrahent/prices/pricefields.hpp"
#include "platform/common/dictionaries/dictionary.hpp"
#include "platform/tables/progi_rabatowe.hpp"

void editDiscountThresholds()
{
    using enum Dictionary::Look;
    DictionaryWindow({.procedure = "Progi_Rabatowe_Brw",
                      .title = "Progi rabatowe",
                      .formTitle = "Próg rabatowy",
                      .record = PROGI,
                      .columns = {{"Wartość brutto od", PROGI.WARTOSC_OD, "@n14_`2", 20},
                                  {"Rabat (-) lub narzut [%]", PROGI.RABAT, pricing::percentPicture, 24}},
                      .list = {.sorts = {{"wartość", {PROGI.WARTOSC_OD}}}, .range = {{PROGI.ID_FIRMY, GLO::ID_FIRMY}}},
                      .inputs = {{"&Wartość brutto od", PROGI.WARTOSC_OD, Dictionary::unique, Entry, "", "@n14_`2"},
                                 {"&Rabat (-) lub narzut [%]", PROGI.RABAT, Dictionary::optional, Entry, "", pricing::percentPicture}},
                      .rights = only("Konfig"),
                      .fault = []() -> Dictionary::Fault {
                          if (PROGI.RABAT < -100) return {"Rabat nie może przekraczać 100%!", PROGI.RABAT};
                          return "";
                      }})
        .Run();
}
