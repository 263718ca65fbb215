#include "platform/common/dictionaries/firm.hpp"
#include "platform/common/dictionaries/dictionary.hpp"
#include "platform/services/session.hpp"
#include "platform/services/sql.hpp"
#include "platform/services/texts.hpp"
#include "platform/tables/firma.hpp"
#include "platform/tables/stawka_vat.hpp"
#include "platform/values/pictures.hpp"
#include <array>

namespace {
using Look = Dictionary::Look;
constexpr int optional = Dictionary::optional, required = Dictionary::required;

Dictionary::Fault firmFault()
{
    if (FIR.NAZWA_PELNA.blank()) FIR.NAZWA_PELNA = FIR.NAZWA;
    if (FIR.METODA_KASOWA) FIR.MP = 1;  // it is open to nobody else
    if (FIR.SYM_KRAJU != "PL") return "";
    constexpr std::size_t digitsOfPostcode = 5;
    if (CLIP(FIR.KOD_POCZTOWY).size() == digitsOfPostcode) FIR.KOD_POCZTOWY = format(toValue(CLIP(FIR.KOD_POCZTOWY)), "@k##-###k");
    if (!NIPOK(FIR.NIP)) return {"Niepoprawny numer NIP!", FIR.NIP};
    return "";
}

// Until yesterday: what was issued today with a typing slip is printed anew as it should be. A new firm is named for the first time.
void keepFormer(const Firma& f)
{
    const auto identity = [](const Firma& one) {
        return std::array<std::string, 7>{one.NAZWA,        one.NAZWA_PELNA, one.NIP,        one.SYM_KRAJU,
                                          one.KOD_POCZTOWY, one.MIEJSCOWOSC, one.ULICA_LOKAL};
    };
    if (identity(f) == identity(FIR) || f.NIP.blank()) return;
    runOrWarn(
        "insert or ignore into DAWNA_FIRMA (ID_FIRMY, DATA_DO, NAZWA, NAZWA_PELNA, NIP, SYM_KRAJU, KOD_POCZTOWY, MIEJSCOWOSC, ULICA_LOKAL)"
        " select {},{},{},{},{},{},{},{},{} where exists (select 1 from DOKUMENT_MAGAZYNOWY where DATA<{})"
        " or exists (select 1 from DOKUMENT_HANDLOWY where DATA_WYSTAWIENIA<{}) or exists (select 1 from DOKUMENT_FINANSOWY where DATA<{})",
        f.ID_FIRMY, TODAY() - 1, f.NAZWA, f.NAZWA_PELNA, f.NIP, f.SYM_KRAJU, f.KOD_POCZTOWY, f.MIEJSCOWOSC, f.ULICA_LOKAL, TODAY(), TODAY(),
        TODAY());
}

void storedFirm()
{
    GLO::TORVAN_MIEJSCE_WYSTAWIENIA = "";
    refreshSession();
    post(Event::Reload, GLO::WATEKAPP);  // its title has the name
}

// Some rules take the rate from the code itself.
std::string vatFault()
{
    constexpr int highestRate = 99;
    VAT.KOD_VAT = UPPER(VAT.KOD_VAT);
    if (VAT.STAWKA > highestRate) return "Stawka VAT musi być mniejsza niż 100%!";
    if (VAT.STAWKA != numberOf(std::string(VAT.KOD_VAT))) return "Kod stawki musi być jej wysokością, a kod literowy oznacza stawkę 0%!";
    return "";
}
}

void editFirm()
{
    Firma before;
    DictionaryWindow({.procedure = "Firma_Brw",
                      .title = "Dane firmy",
                      .formTitle = "Firma",
                      .record = FIR,
                      .columns = {{"Nazwa", FIR.NAZWA},
                                  {"NIP", FIR.NIP, "", 14},
                                  {"Miejscowość", FIR.MIEJSCOWOSC, "", 18},
                                  {"Ulica", FIR.ULICA_LOKAL, "", 22}},
                      .list = {.filter = sqlText("A.ID_FIRMY={}", GLO::ID_FIRMY)},
                      .inputs = {{"&Nazwa", FIR.NAZWA, Dictionary::unique},
                                 {"Nazwa &pełna", FIR.NAZWA_PELNA},
                                 {"N&IP", FIR.NIP},
                                 {"&Ulica i numer", FIR.ULICA_LOKAL},
                                 {"&Kod pocztowy", FIR.KOD_POCZTOWY},
                                 {"&Miejscowość", FIR.MIEJSCOWOSC},
                                 {"K&raj", FIR.SYM_KRAJU, optional, Look::Choice, "select NAZWA, SYMBOL from KRAJE order by NAZWA"},
                                 {"Mały p&odatnik VAT", FIR.MP, optional, Look::Check},
                                 {"M&etoda kasowa", FIR.METODA_KASOWA, optional, Look::Check}},
                      .rights = only("Konfig"),
                      .prepare = [&](byte) { before = FIR; },
                      .fault = firmFault,
                      .stored =
                          [&](byte) {
                              keepFormer(before);
                              storedFirm();
                          },
                      .fixedRows = true})
        .Run();
}

void editVatRates()
{
    std::string active;
    DictionaryWindow({.procedure = "Stawka_Vat_Brw",
                      .title = "Stawki VAT",
                      .formTitle = "Stawka VAT",
                      .record = VAT,
                      .columns = {{"Kod", VAT.KOD_VAT, "", 6}, {"Stawka %", VAT.STAWKA, "@n6_`2", 10}, {"Aktywna", active, "", 16}},
                      .list = {.sorts = {{.name = "stawka", .fields = {VAT.STAWKA}, .descending = true}},
                               .row = [&](Row&) { active = VAT.AKTYWNY ? "tak" : ""; }},
                      .inputs = {{"&Kod", VAT.KOD_VAT, Dictionary::unique | Dictionary::fixedInUse},
                                 {"&Stawka %", VAT.STAWKA, Dictionary::fixedInUse, Look::Entry, "", "@n6_`2"},
                                 {"Ak&tywna", VAT.AKTYWNY, optional, Look::Check}},
                      .rights = only("Konfig"),
                      .key = VAT.KOD_VAT,
                      .uses = {{"VAT_SPRZEDAZY"}, {"VAT_ZAKUPU"}, {"KOD_VAT_ZAK"}, {"KOD_VAT"}},
                      .kept = [] { return VAT.STAWKA == 0; },
                      .prepare = [](byte request) { VAT.AKTYWNY = VAT.AKTYWNY || request == insertRecord; },
                      .fault = vatFault,
                      .stored = [](byte) { refreshSession(); }})
        .Run();
}
