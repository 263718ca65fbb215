#include "platform/common/dictionaries/documenttypes.hpp"
#include "platform/common/dictionaries/dictionary.hpp"
#include "platform/common/dictionaries/pickers.hpp"
#include "platform/services/sql.hpp"
#include "platform/services/texts.hpp"
#include "platform/tables/typ_dokumentu_handlowego.hpp"
#include "platform/tables/typ_dokumentu_magazynowego.hpp"
#include <utility>

namespace {
using Look = Dictionary::Look;
constexpr int signature = Dictionary::unique | Dictionary::fixedInUse, fixed = Dictionary::fixedInUse;
constexpr text kinds = "Przychód|Rozchód|Zakup usług|Sprzedaż usług|MW|MP|Opakowanie|Korekta|Inwentaryzacja";
constexpr int32 warehouseClass = 1, commercialClass = 4;

// A new type is numbered like its neighbours: a series for each warehouse and year.
void keepNumbering(byte request, int32 documentClass, ref type, text signature)
{
    if (request == deleteRecord)
        runOrWarn("delete from FORMAT_NUMERACJI where ID_FIRMY={} and RODZAJ={} and ID_TYPU={}", GLO::ID_FIRMY, documentClass, type);
    if (request == insertRecord)
        runOrWarn("insert into FORMAT_NUMERACJI (ID_FIRMY, RODZAJ, ID_TYPU, ID_MAGAZYNU, FORMAT, FLAGA1, TRYB, FLAGA3)"
                  " values ({},{},{},0,{},1,1,1)",
                  GLO::ID_FIRMY, documentClass, type, CLIP(signature) + " ####/RR/MAG");
}

void prepareWarehouseType(byte request)
{
    if (request != insertRecord) return;
    TYPDMAG.RODZAJ = "Rozchód";
    TYPDMAG.WYCENA = "Sprzedaży";
    TYPDMAG.SUMOWANIE = "Netto";
}

std::string warehouseTypeFault()
{
    const bool receipt = TYPDMAG.RODZAJ == "Przychód" || TYPDMAG.RODZAJ == "Zakup usług";
    if (receipt && !startsWith(TYPDMAG.WYCENA, "Z")) return "Przychód musi być wyceniany w cenach zakupu!";
    const bool ordinary = receipt || TYPDMAG.RODZAJ == "Rozchód" || TYPDMAG.RODZAJ == "Sprzedaż usług";
    if (!ordinary && !TYPDMAG.SYSTEMOWY) return "Własny typ może być tylko przychodem, rozchodem, zakupem lub sprzedażą usług!";
    if (!TYPDMAG.ID_TYPU)
        TYPDMAG.KOLEJNOSC = one<int32>("select max(KOLEJNOSC) from TYP_DOKUMENTU_MAGAZYNOWEGO where ID_FIRMY={} and RODZAJ={}",
                                       GLO::ID_FIRMY, TYPDMAG.RODZAJ);
    return "";
}

void storedWarehouseType(byte request)
{
    keepNumbering(request, warehouseClass, TYPDMAG.ID_TYPU, TYPDMAG.SYGNATURA);
    DOKMAG_DRZEWKO_LOADED = 0;
}

void prepareCommercialType(byte request)
{
    if (request != insertRecord) return;
    TYPDH.TYP_DOKUMENTU = "s";
    TYPDH.SUMOWANIE = "Netto";
    TYPDH.AKTYWNY = 1;
}

void storedCommercialType(byte request)
{
    keepNumbering(request, commercialClass, TYPDH.ID_TYPU, TYPDH.SYGNATURA);
    DOKHANDL_DRZEWKO_LOADED = 0;
}

Dictionary warehouseTypes(text condition)
{
    return {.procedure = "Typ_Dokumentu_Magazynowego_Brw",
            .title = "Typy dokumentów magazynowych",
            .formTitle = "Typ dokumentu magazynowego",
            .record = TYPDMAG,
            .columns = {{"Sygnatura", TYPDMAG.SYGNATURA}, {"Nazwa", TYPDMAG.NAZWA, "", 40}, {"Rodzaj", TYPDMAG.RODZAJ}},
            .list = {.sorts = {{"sygnatura", {TYPDMAG.SYGNATURA}}, {"nazwa", {TYPDMAG.NAZWA}}},
                     .range = {{TYPDMAG.ID_FIRMY, GLO::ID_FIRMY}},
                     .filter = std::string(condition)},
            .inputs = {{"&Sygnatura", TYPDMAG.SYGNATURA, signature},
                       {"&Nazwa", TYPDMAG.NAZWA, Dictionary::unique},
                       {"&Rodzaj", TYPDMAG.RODZAJ, fixed, Look::Choice, kinds},
                       {"&Wycena w cenach", TYPDMAG.WYCENA, fixed, Look::Choice, "Zakupu|Sprzedaży"},
                       {"&Liczony od cen", TYPDMAG.SUMOWANIE, Dictionary::optional, Look::Choice, "Netto|Brutto"},
                       {"Może być &fakturowany", TYPDMAG.FAKTURA, Dictionary::optional, Look::Check}},
            .rights = {.add = "DTypDokMag", .change = "Konfig", .remove = "UTypDokMag", .look = "OTypDokMag"},
            .uses = {{"ID_TYPU", "DOKUMENT_MAGAZYNOWY"}},
            .kept = [] { return TYPDMAG.SYSTEMOWY != 0; },
            .prepare = prepareWarehouseType,
            .fault = warehouseTypeFault,
            .stored = storedWarehouseType};
}
}

void TYP_DOKUMENTU_MAGAZYNOWEGO_BRW(text condition)
{
    const bool issues = std::exchange(GLO::KONTEKST, "") == "Rozchody";
    DictionaryWindow(
        warehouseTypes(DODAJKOMPONENTFILTRA(issues ? "A.RODZAJ='Rozchód'" : "A.RODZAJ not in ('Zamówienie','Zlecenie')", condition)))
        .Run();
}

void TYP_DOKUMENTU_MAGAZYNOWEGO_UPD() { runForm(warehouseTypes("")); }

void TYP_DOKUMENTU_HANDLOWEGO_BRW(text condition)
{
    DictionaryWindow(
        {.procedure = "Typ_Dokumentu_Handlowego_Brw",
         .title = "Typy dokumentów handlowych",
         .formTitle = "Typ dokumentu handlowego",
         .record = TYPDH,
         .columns = {{"Sygnatura", TYPDH.SYGNATURA}, {"Nazwa", TYPDH.NAZWA}},
         .list = {.sorts = {{"sygnatura", {TYPDH.SYGNATURA}}, {"nazwa", {TYPDH.NAZWA}}},
                  .range = {{TYPDH.ID_FIRMY, GLO::ID_FIRMY}},
                  .filter = std::string(condition)},
         .inputs = {{"&Sygnatura", TYPDH.SYGNATURA, signature},
                    {"&Nazwa", TYPDH.NAZWA, Dictionary::unique},
                    {"&Rodzaj", TYPDH.TYP_DOKUMENTU, fixed, Look::Choice, "sprzedaż|#s|zakup|#z|korekta sprzedaży|#ks|korekta zakupu|#kz"},
                    {"&Liczony od cen", TYPDH.SUMOWANIE, Dictionary::optional, Look::Choice, "Netto|Brutto"},
                    {"A&ktywny", TYPDH.AKTYWNY, Dictionary::optional, Look::Check}},
         .rights = {.add = "Konfig", .change = "Konfig", .remove = "UTypDokHandl", .look = "OTypDokHandl"},
         .uses = {{"ID_TYPU", "DOKUMENT_HANDLOWY"}},
         .kept = [] { return TYPDH.SYSTEMOWY != 0; },
         .prepare = prepareCommercialType,
         .stored = storedCommercialType})
        .Run();
}
