// Deletes a contractor that was never traded with, with all that describes it.
#include "platform/procedures/common/locks.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/tables/settingkeys.hpp"

namespace {

void requireUnused(Server& db, ref contractor)
{
    if (anyRow(db, "from KONTRAHENT where ID_KONTRAHENTA = {} and NAZWA = 'Sprzedaż detaliczna'", contractor))
        throw Refusal("Nie można usunąć kontrahenta sprzedaży detalicznej!");
    for (text use : {"from DOKUMENT_MAGAZYNOWY where ID_KONTRAHENTA = {}", "from DOKUMENT_HANDLOWY where ID_KONTRAHENTA = {}",
                     "from DOKUMENT_HANDLOWY where ID_PLATNIKA = {}", "from ZAMOWIENIE where ID_KONTRAHENTA = {}",
                     "from ROZRACHUNEK where ID_PLATNIKA = {}", "from DOKUMENT_MAGAZYNOWY where ID_KONTRAHENTA2 = {}",
                     "from DOKUMENT_FINANSOWY where ID_KONTRAHENTA = {}", "from KOSZT_DOK_HANDL where ID_PLATNIKA = {}",
                     "from INT_ZAMOWIENIE where ID_KONTRAHENTA = {}", "from ZLECENIE_PRODUKCYJNE where ID_KONTRAHENTA = {}",
                     "from SERWIS_ZLECENIE where ID_KONTRAHENTA = {}"})
        if (anyRow(db, use, contractor)) throw Refusal("Nie można usunąć kontrahenta, ponieważ ma dokumenty, zamówienia lub rozrachunki!");
    if (anyRow(db, "from KONTRAHENT where ID_PLATNIKA = {} and ID_KONTRAHENTA <> {}", contractor, contractor))
        throw Refusal("Nie można usunąć kontrahenta, ponieważ jest płatnikiem innego kontrahenta!");
    for (const Setting& setting : allSettings())
        if (setting.form == Setting::Contractor
            && anyRow(db, "from PARAMETR_KONFIGURACJI where KLUCZ = {} and WARTOSC = {}", setting.key,
                      std::to_string(std::int64_t(contractor))))
            throw Refusal("Nie można usunąć kontrahenta, ponieważ wskazuje go ustawienie firmy:|" + std::string(setting.caption));
}

Rows removeContractor(Server& db, const RowCall& a)
{
    contractorLocks.requireFree(db, a);
    requireUnused(db, a.row);
    for (text statement : {"update ARTYKUL set ID_PRODUCENTA = null where ID_PRODUCENTA = {}",
                           "update ARTYKUL set ID_DOSTAWCY_PREFEROWANEGO = null where ID_DOSTAWCY_PREFEROWANEGO = {}",
                           "update NOSTREL_ZADANIE set ID_KONTRAHENTA = null where ID_KONTRAHENTA = {}"})
        db.execute(statement, a.row);
    for (int32 kind : {MarkKind::contractors, MarkKind::generatorContractors}) forgetObject(db, kind, a.row);
    for (std::string table : {"KONTAKT", "MIEJSCE_DOSTAWY", "ADRESY_KONTRAHENTA", "RACHUNEK_KONTRAHENTA", "OSOBA_POWIAZANA",
                              "CENNIK_KONTRAHENTA", "PROGRAM_LOJAL", "HASLO_SKLEPU", "OCENA_WIARYGODNOSCI",
                              "KONTRAHENT_WIARYGODNOSC_ZAMOWIENIA", "TORVAN_PROFIL_USTAWIEN_KONTRAHENTA", "KONTRAHENT"})
        db.execute("delete from " + table + " where ID_KONTRAHENTA = {}", a.row);
    db.call("HX_ZapomnijNiezapisane", "KONTRAHENT", a.row);
    return {};
}
const Procedure registered{"HXW_KartotekaZapisSkasuj", removeContractor};

}
