#include "platform/common/dictionaries/dictionary.hpp"
#include "platform/common/dictionaries/pickers.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/osoba_powiazana.hpp"
#include "platform/tables/pracownik.hpp"

namespace {
void keepOneDefaultPerson(byte request)
{
    if (request == deleteRecord || !OSOP.CZY_DOMYSLNY) return;
    runOrWarn("update OSOBA_POWIAZANA set CZY_DOMYSLNY=0 where ID_KONTRAHENTA={} and FUNKCJA={} and ID_OSOBY<>{}", OSOP.ID_KONTRAHENTA,
              OSOP.FUNKCJA, OSOP.ID_OSOBY);
}
}

void PRACOWNIK_BRW()
{
    DictionaryWindow({.procedure = "Pracownik_Brw",
                      .title = "Pracownicy",
                      .formTitle = "Pracownik",
                      .record = PRA,
                      .columns = {{"Nazwisko", PRA.NAZWISKO, "", 28}, {"Imię", PRA.IMIE_1, "", 20}, {"Telefon", PRA.TELEFON, "", 16}},
                      .list = {.sorts = {{"nazwisko", {PRA.NAZWISKO, PRA.IMIE_1}}}, .range = {{PRA.ID_FIRMY, GLO::ID_FIRMY}}},
                      .inputs = {{"&Nazwisko", PRA.NAZWISKO, Dictionary::required}, {"&Imię", PRA.IMIE_1}, {"&Telefon", PRA.TELEFON}},
                      .rights = only("Konfig"),
                      .uses = {{"ID_PRACOWNIKA"}, {"ID_HANDLOWCA"}}})
        .Run();
}

void OSOBA_POWIAZANA_BRW(ref contractor, text function, int32 document)
{
    std::string role(function), standard, owner;
    if (contractor > 0) owner = sqlText("A.ID_KONTRAHENTA={}", contractor);
    else if (contractor < 0) owner = "A.ID_KONTRAHENTA is null";
    const auto prime = [&](byte request) {
        if (request != insertRecord) return;
        OSOP.ID_KONTRAHENTA = contractor > 0 ? contractor : ref();
        OSOP.DOKUMENT = document;
    };
    OSOP.ID_OSOBY =
        one<ref>("select ID_OSOBY from OSOBA_POWIAZANA where ID_KONTRAHENTA={} and FUNKCJA={} and CZY_DOMYSLNY=1", contractor, role);
    DictionaryWindow({.procedure = "Osoba_Powiazana_Brw",
                      .title = "Osoby odbierające",
                      .formTitle = "Osoba odbierająca",
                      .record = OSOP,
                      .columns = {{"Imię i nazwisko", OSOP.NAZWA}, {"Domyślna", standard, "", 9}},
                      .list = {.sorts = {{"nazwa", {OSOP.NAZWA}}},
                               .range = {{OSOP.FUNKCJA, role}},
                               .filter = owner,
                               .row = [&](Row&) { standard = OSOP.CZY_DOMYSLNY ? "tak" : ""; }},
                      .inputs = {{"&Imię i nazwisko", OSOP.NAZWA, Dictionary::required},
                                 {"&Domyślna", OSOP.CZY_DOMYSLNY, Dictionary::optional, Dictionary::Look::Check}},
                      .rights = forEverybody,
                      .prepare = prime,
                      .stored = keepOneDefaultPerson})
        .Run();
}
