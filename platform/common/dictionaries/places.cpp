#include "platform/common/dictionaries/countries.hpp"
#include "platform/common/dictionaries/dictionary.hpp"
#include "platform/common/dictionaries/pickers.hpp"
#include "platform/kadris/picking.hpp"
#include "platform/tables/forma_dostawy.hpp"
#include "platform/tables/kraje.hpp"
#include "platform/tables/wojewodztwo.hpp"

void KRAJ_BRW()
{
    DictionaryWindow({.procedure = "Kraj_Brw",
                      .title = "Kraje",
                      .formTitle = "Kraj",
                      .record = KRA,
                      .columns = {{"Symbol", KRA.SYMBOL}, {"Nazwa", KRA.NAZWA}},
                      .list = {.sorts = {{"nazwa", {KRA.NAZWA}}, {"symbol", {KRA.SYMBOL}}}},
                      .inputs = {{"&Symbol", KRA.SYMBOL, Dictionary::naturalKey}, {"&Nazwa", KRA.NAZWA, Dictionary::unique}},
                      .rights = only("Konfig"),
                      .key = KRA.SYMBOL,
                      .uses = {{"SYM_KRAJU"}, {"SYM_KRAJU_KOR"}, {"KRAJ_POCHODZENIA"}, {"I_KOD_KRAJU_POCH"}, {"I_KOD_KRAJU_PRZEZ_WYS"}}})
        .Run();
}

bool pickCountryFor(const Field& symbol)
{
    KRA.SYMBOL = symbol.asText();
    if (!picked(KRAJ_BRW)) return false;
    symbol.set(toValue(KRA.SYMBOL));
    return true;
}

bool acceptCountry(const Field& symbol)
{
    KRA.SYMBOL = symbol.asText();
    if (KRA.SYMBOL.blank()) return true;
    if (KRA.fetch(KRA.SYMBOL)) return pickCountryFor(symbol);
    symbol.set(toValue(KRA.SYMBOL));
    return true;
}

void WOJEWODZTWO_BRW()
{
    DictionaryWindow({.procedure = "Wojewodztwo_Brw",
                      .title = "Województwa",
                      .formTitle = "Województwo",
                      .record = WOJ,
                      .columns = {{"Nazwa", WOJ.NAZWA}},
                      .list = {.sorts = {{"nazwa", {WOJ.NAZWA}}}},
                      .inputs = {{"&Nazwa", WOJ.NAZWA, Dictionary::naturalKey}},
                      .rights = only("Konfig"),
                      .key = WOJ.NAZWA,
                      .uses = {{"WOJEWODZTWO"}, {"WOJEWODZTWO_KOR"}}})
        .Run();
}

void FORMA_DOSTAWY_BRW(ref company)
{
    DictionaryWindow({.procedure = "Forma_Dostawy_Brw",
                      .title = "Formy dostawy",
                      .formTitle = "Forma dostawy",
                      .record = FORD,
                      .columns = {{"Nazwa", FORD.NAZWA, "", 50}},
                      .list = {.sorts = {{"nazwa", {FORD.NAZWA}}}, .range = {{FORD.ID_FIRMY, company}}},
                      .inputs = {{"&Nazwa", FORD.NAZWA, Dictionary::unique}},
                      .rights = only("Konfig"),
                      .uses = {{"ID_FORMY_DOSTAWY"}, {"ID_FORMY_DOSTAWY_DOM"}}})
        .Run();
}
