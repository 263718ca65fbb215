// The firm itself: people, rights, and what it has added to the standard dictionaries.
#include "platform/procedures/rights/rights.hpp"
#include "platform/sample/making.hpp"
#include "platform/tables/urzadzenia_symulowane.hpp"

namespace sample {
namespace {
void addWarehouses(Server& db)
{
    const std::string account = "999900050000000012345678";
    insertRow(db, "FIRMA",
              {{"NAZWA", "Hurtownia Jawor"},
               {"NAZWA_PELNA", "Hurtownia Materiałów Budowlanych Jawor Sp. z o.o."},
               {"NIP", taxNumber(0)},
               {"SYM_KRAJU", "PL"},
               {"KOD_POCZTOWY", "61-005"},
               {"MIEJSCOWOSC", "Poznań"},
               {"ULICA_LOKAL", "ul. Składowa 12"},
               {"NR_FK_PULA_OD", 1},
               {"NR_FK_PULA_DO", 99999}});
    fill(db, "MAGAZYN", "ID_FIRMY, NAZWA, SYMBOL, STAN_MAGAZYNU, MIEJSCE_WYSTAWIENIA",
         {
             {company, "Magazyn główny", "MG", "Praca", "Poznań"},
             {company, "Sklep firmowy", "SK", "Praca", "Swarzędz"},
             {company, "Skład budowy", "BU", "Praca", "Luboń"},
         });
    fill(db, "BANKI", "NAZWA", {{"Bank Kupiecki"}, {"Bank Spółdzielczy nad Wartą"}});
    fill(db, "RACHUNEK_FIRMY", "ID_FIRMY, ID_BANKU, LK, NUMER_RACHUNKU, DOMYSLNY", {{company, 1, accountCheckDigits(account), account, 1}});
}

void addPeople(Server& db)
{
    fill(db, "UZYTKOWNIK", "ID_UZYTKOWNIKA, NAZWA, LOGIN, ID_PRACOWNIKA",
         {
             {administrator, "Administrator", "admin", administratorEmployee},
             {storeman, "Marek Wójcik", "magazynier", storemanEmployee},
             {guest, "Gość", "gosc", ref()},
         });
    fill(db, "PRACOWNIK", "ID_FIRMY, ID_UZYTKOWNIKA, NAZWISKO, IMIE_1, TELEFON",
         {
             {company, administrator, "Kowalska", "Anna", "61 555 01 10"},
             {company, storeman, "Wójcik", "Marek", "61 555 01 11"},
             {company, ref(), "Zieliński", "Paweł", "61 555 01 12"},
             {company, ref(), "Dąbrowska", "Łucja", "61 555 01 13"},
         });
    ref storemen = insertRow(db, "GRUPAUZYTKOWNIKOW", {{"NAZWA", "Magazynierzy"}});
    insertRow(db, "UZYTKOWNIKGRUPY", {{"ID_GRUPY", storemen}, {"ID_UZYTKOWNIKA", storeman}});
    insertRow(db, "INTERMAGAZYNGRUPA", {{"ID_MAGAZYNU", mainWarehouse}, {"ID_GRUPY", storemen}});
    for (text code : {"SYS", "ODokMag", "DDokMag", "EDokMag", "DokMagEdytKontr", "DokMagRealZam", "Artyk", "OArtyk", "ArtykOgladStanow",
                      "ArtykDostawy", "ArtykCenSprzKP", "CenyDokMagOglCenSpr", "ArtykCenESDok", "KorDokMag", "KorDokHandlIlosc"})
        insertRow(db, "UPRAWNIENIE", {{"ID_GRUPY", storemen}, {"KOD", code}, {"ID_MIEJSCA", mainWarehouse}});
    for (text code : {"DokMag", "PodglCen", "Kontr", "OKontr", "OKontrD", "OKontrO", "Zam", "OZam"})
        insertRow(db, "UPRAWNIENIE", {{"ID_GRUPY", storemen}, {"KOD", code}});
}

void addMoney(Server& db)
{
    constexpr int daysOfRates = 100;
    for (int back = 0; back < daysOfRates; ++back) {
        decimal swing = toPlaces(std::sin((back - 1) / 9.0) / 25, 4);
        fill(db, "KURS_WALUTY", "SYM_WALUTY, DATA, KURS", {{"EUR", TODAY() - back, 4.3 + swing}, {"USD", TODAY() - back, 4 - swing}});
    }
    fill(db, "TABELA_ODSETEK", "NAZWA, PROCENT", {{"ustawowe", 11.25}, {"umowne", 15}});
    fill(db, "CENA", "ID_FIRMY, NAZWA, KOLEJNOSC, ZAOKR_CENY_ZAL", {{company, "Hurtowa", 2, 2}, {company, "Specjalna", 3, 2}});
}

void addDictionaries(Server& db)
{
    constexpr int black = 0, white = 0xFFFFFF, red = 0x3030C0, yellow = 0xB0F0FF, green = 0xC8F0C8, blue = 0xFFE0C8;  // blue, green, red
    fill(db, "ETYKIETA_DOKUMENTU", "RODZAJ, NAZWA, KOLOR_NAPISU, KOLOR_TLA",
         {
             {"1", "Pilne", white, red},
             {"1", "Do wyjaśnienia", black, yellow},
             {"2", "Ekspres", white, red},
             {"3", "Wysłana", black, green},
             {"7", "Nowość", black, green},
             {"7", "Wyprzedaż", black, yellow},
             {"8", "Kluczowy klient", black, blue},
             {"8", "Dłużnik", white, red},
         });
    fill(db, "STANOWISKO", "NAZWA", {{"właściciel"}, {"zaopatrzeniowiec"}, {"kierownik budowy"}, {"księgowa"}, {"handlowiec"}});
    fill(db, "INTRA_K_CN", "KOD_CN, NAZWA",
         {{"25232900", "Cement portlandzki"}, {"73181200", "Wkręty do drewna"}, {"32091000", "Farby akrylowe"}});
}

}

void makeFirm(Server& db)
{
    addWarehouses(db);
    makeStandards(db);
    addPeople(db);
    addMoney(db);
    addDictionaries(db);
}
}

void makeSampleCompany(Server& db)
{
    const WorkingAs asAdministrator{sample::administrator};  // before anybody can log in
    db.atomic([&] {
        if (anyRow(db, "from FIRMA")) throw DatabaseError("Firmę przykładową można założyć tylko w pustej bazie danych.");
        sample::makeFirm(db);
        sample::makeContractors(db);
        using Devices = UrzadzeniaSymulowane;
        insertRow(db, Devices::table,
                  {{"ID_FIRMY", sample::company}, {"DRUKARKA", byte(Devices::receiptsAndInvoices)}, {"TERMINAL", byte(Devices::asks)}});
        sample::makeArticles(db);
        sample::makeDocuments(db);
    });
}
