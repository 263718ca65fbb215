// The company's columns of sale prices.
#include "kontrahent/prices.hpp"
#include "platform/common/dictionaries/dictionary.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/cena.hpp"

namespace {

bool isSource() { return CEN.ID_CENY && one<bool>("select 1 from CENA where ID_CENY_ZAL={}", CEN.ID_CENY); }

// A price is computed from a stored one only.
std::string faultOfColumn()
{
    if (!CEN.ID_CENY_ZAL) return "";
    if (CEN.ID_CENY_ZAL == CEN.ID_CENY || one<bool>("select ID_CENY_ZAL>0 from CENA where ID_CENY={}", CEN.ID_CENY_ZAL))
        return "Cenę można wyliczać tylko z innej ceny, która sama nie jest wyliczana!";
    return isSource() ? "Z tej ceny wyliczana jest inna, więc sama nie może być wyliczana!" : "";
}

void prime(byte request)
{
    constexpr int toTheGrosz = 2;
    if (request != insertRecord) return;
    CEN.KOLEJNOSC = one<int32>("select max(KOLEJNOSC) from CENA where ID_FIRMY={}", GLO::ID_FIRMY) + 1;
    CEN.PROCENT_CENY_ZAL = 100;
    CEN.ZAOKR_CENY_ZAL = toTheGrosz;
}

}

void editPriceColumns()
{
    using enum Dictionary::Look;
    std::string source;
    const std::string sources =
        sqlText("select '(własna cena artykułu)', 0 union all select NAZWA, ID_CENY from CENA where ID_FIRMY={}", GLO::ID_FIRMY);
    DictionaryWindow(
        {.procedure = "Cena_Brw",
         .title = "Rodzaje cen sprzedaży",
         .formTitle = "Rodzaj ceny sprzedaży",
         .record = CEN,
         .columns = {{"Kolejność", CEN.KOLEJNOSC, "@n4"}, {"Nazwa", CEN.NAZWA, "", 30}, {"Wyliczana z ceny", source, "", 24}},
         .list = {.sorts = {{"kolejność", {CEN.KOLEJNOSC}}},
                  .range = {{CEN.ID_FIRMY, GLO::ID_FIRMY}},
                  .row = [&](Row&) { source = one<std::string>("select NAZWA from CENA where ID_CENY={}", CEN.ID_CENY_ZAL); }},
         .inputs = {{"&Nazwa", CEN.NAZWA, Dictionary::unique},
                    {"&Kolejność", CEN.KOLEJNOSC},
                    {"&Wyliczana z ceny", CEN.ID_CENY_ZAL, Dictionary::optional, Choice, sources},
                    {"&Sposób wyliczania", CEN.RODZAJ_ZAL, Dictionary::optional, Choice,
                     "procent tej ceny|#0|ta cena i kwota|#1|po kursie waluty|#2"},
                    {"&Procent", CEN.PROCENT_CENY_ZAL, Dictionary::optional, Entry, "", "@n10_`2"},
                    {"Kw&ota netto", CEN.KWOTA_CENY_ZAL, Dictionary::optional, Entry, "", "@n-12_`2"},
                    {"Zaok&rąglenie", CEN.ZAOKR_CENY_ZAL, Dictionary::optional, Choice, "do 0,01|#2|do 0,10|#1|do 1|#0|do 10|#-1"}},
         .rights = only("Konfig"),
         .uses = {{"ID_CENY"}, {"ID_CENY_DOM", "ARTYKUL"}, {"ID_DOMYSLNEJ_CENY", "KATEGORIA_ARTYKULU"}},
         .kept = isSource,
         .prepare = prime,
         .fault = faultOfColumn})
        .Run();
}
