// The dictionaries by which contractors are classed and charged.
#include "platform/common/dictionaries/dictionary.hpp"
#include "platform/common/dictionaries/pickers.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/klasyfikacja_kontrahenta.hpp"
#include "platform/tables/tabela_odsetek.hpp"

namespace {

void keepOneDefaultClass(byte request)
{
    if (request == deleteRecord || !KLA.DOMYSLNA) return;
    runOrWarn("update KLASYFIKACJA_KONTRAHENTA set DOMYSLNA=0 where ID_FIRMY={} and ID_KLASYFIKACJI<>{}", KLA.ID_FIRMY,
              KLA.ID_KLASYFIKACJI);
}

}

void TYP_KONTRAHENTA_BRW(ref company)
{
    DictionaryWindow(
        {.procedure = "Typ_Kontrahenta_Brw",
         .title = "Klasyfikacje kontrahentów",
         .formTitle = "Klasyfikacja",
         .record = KLA,
         .columns = {{"Nazwa", KLA.NAZWA, "", 50}},
         .list = {.sorts = {{"nazwa", {KLA.NAZWA}}}, .range = {{KLA.ID_FIRMY, company}}, .row = [](Row& row) { row.bold = KLA.DOMYSLNA; }},
         .inputs = {{"&Nazwa", KLA.NAZWA, Dictionary::unique}, {"&Domyślna", KLA.DOMYSLNA, Dictionary::optional, Dictionary::Look::Check}},
         .rights = only("Konfig"),
         .uses = {{"ID_KLASYFIKACJI", "KONTRAHENT"}},
         .stored = keepOneDefaultClass})
        .Run();
}

void TABELA_ODSETEK_BRW()
{
    DictionaryWindow({.procedure = "Tabela_Odsetek_Brw",
                      .title = "Tabele odsetek",
                      .formTitle = "Tabela odsetek",
                      .record = TABODS,
                      .columns = {{"Nazwa", TABODS.NAZWA, "", 40}, {"Procent rocznie", TABODS.PROCENT, "@n6`2", 15}},
                      .list = {.sorts = {{"nazwa", {TABODS.NAZWA}}}},
                      .inputs = {{"&Nazwa", TABODS.NAZWA, Dictionary::unique},
                                 {.caption = "&Procent rocznie", .field = TABODS.PROCENT, .picture = "@n6`2"}},
                      .rights = only("Konfig"),
                      .uses = {{"ID_TABELI_ODSETEK"}}})
        .Run();
}
