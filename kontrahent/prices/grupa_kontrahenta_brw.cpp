#include "kontrahent/prices.hpp"
#include "platform/services/vestran/messages.hpp"
#include "platform/services/vestran/rights.hpp"
#include "platform/services/vestran/sql.hpp"
#include "platform/siblings/mirsalo/dictionary.hpp"
#include "platform/tables/grupa_kontrahenta.hpp"

namespace {

void afterStoring(byte request)
{
    KONTR_DRZEWKO_LOADED = 0;  // the contractors' tree has a node for each group
    if (request != deleteRecord && GRU.DOMYSLNA)
        runOrWarn("update GRUPA_KONTRAHENTA set DOMYSLNA=0 where ID_FIRMY={} and ID_GRUPY<>{}", GRU.ID_FIRMY, GRU.ID_GRUPY);
}

}

void GRUPA_KONTRAHENTA_BRW(ref company)
{
    if (!POBIERZUPRAWNIENIE("GrupCen")) {
        MSG_OSTRZEZENIE("Brak uprawnień na dostęp do grup cenowych!");
        GLOBALREQUEST = 0;
        GLOBALRESPONSE = cancelled;
        return;
    }
    if (company < 1) company = GLO::ID_FIRMY;
    DictionaryWindow(
        {.procedure = "Grupa_Kontrahenta_Brw",
         .title = "Grupy cenowe kontrahentów",
         .formTitle = "Grupa cenowa",
         .record = GRU,
         .columns = {{"Nazwa", GRU.NAZWA, "", 50}},
         .list = {.sorts = {{"nazwa", {GRU.NAZWA}}}, .range = {{GRU.ID_FIRMY, company}}, .row = [](Row& row) { row.bold = GRU.DOMYSLNA; }},
         .inputs = {{"&Nazwa", GRU.NAZWA, Dictionary::unique}, {"&Domyślna", GRU.DOMYSLNA, Dictionary::optional, Dictionary::Look::Check}},
         .uses = {{"ID_GRUPY", "KONTRAHENT"}, {"ID_GRUPY", "CENA_GRUPY"}, {"ID_GRUPY", "CENNIK_INDYWIDUALNY"}},
         .stored = afterStoring})
        .Run();
}
