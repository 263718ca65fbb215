// The firm itself: people, rights, dictionaries, types of documents.
#include "platform/procedures/numbering/numbering.hpp"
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
    fill(db, "KASA", "ID_FIRMY, NAZWA, SYMBOL", {{company, "Kasa główna", "KG"}});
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
    fill(db, "STAWKA_VAT", "KOD_VAT, STAWKA, AKTYWNY",
         {{"23", 23, 1}, {"8", 8, 1}, {"5", 5, 1}, {"0", 0, 1}, {"ZW", 0, 1}, {"NP", 0, 1}, {"--", 0, 1}, {"22", 22, 0}, {"7", 7, 0}});
    fill(db, "WALUTY", "SYM_WALUTY, NUMER, NAZWA", {{"PLN", 1, "złoty"}, {"EUR", 2, "euro"}, {"USD", 3, "dolar amerykański"}});
    for (int back = 0; back < daysOfRates; ++back) {
        decimal swing = toPlaces(std::sin((back - 1) / 9.0) / 25, 4);
        fill(db, "KURS_WALUTY", "SYM_WALUTY, DATA, KURS", {{"EUR", TODAY() - back, 4.3 + swing}, {"USD", TODAY() - back, 4 - swing}});
    }
    fill(db, "FORMA_PLATNOSCI", "NAZWA, KOD, AKTYWNA, DNI_NALEZNOSCI, DNI_ZOBOWIAZAN, GEN_AUTO_ROZLICZ, TERMINAL",
         {
             {"gotówka", "g", 1, 0, 0, 1, 0},
             {"przelew", "p", 1, 14, 14, 0, 0},
             {"karta kredytowa", "k", 1, 0, 0, 2, 1},
             {"inny wpływ", "i", 1, 0, 0, 2, 0},
             {"pobranie", "b", 1, 7, 7, 0, 0},
         });
    fill(db, "TABELA_ODSETEK", "NAZWA, PROCENT", {{"ustawowe", 11.25}, {"umowne", 15}});
    fill(db, "CENA", "ID_FIRMY, NAZWA, KOLEJNOSC, ZAOKR_CENY_ZAL",
         {{company, "Detaliczna", 1, 2}, {company, "Hurtowa", 2, 2}, {company, "Specjalna", 3, 2}});
}

void addDictionaries(Server& db)
{
    constexpr int black = 0, white = 0xFFFFFF, red = 0x3030C0, yellow = 0xB0F0FF, green = 0xC8F0C8, blue = 0xFFE0C8;  // blue, green, red
    fill(db, "JEDNOSTKA", "ID_FIRMY, SKROT, NAZWA, PODZIELNA, WZORZEC_INNEJ",
         {
             {company, "szt", "sztuka", 0, 0},
             {company, "m", "metr", 1, 0},
             {company, "m2", "metr kwadratowy", 1, 0},
             {company, "kg", "kilogram", 1, 0},
             {company, "l", "litr", 1, 0},
             {company, "godz", "godzina", 1, 0},
             {company, "kpl", "komplet", 0, 0},
             {company, "op", "opakowanie", 0, 1},
             {company, "kart", "karton", 0, 1},
             {company, "rol", "rolka", 0, 1},
         });
    fill(db, "FORMA_DOSTAWY", "ID_FIRMY, NAZWA", {{company, "Odbiór własny"}, {company, "Transport firmowy"}, {company, "Kurier"}});
    fill(db, "KRAJE", "SYMBOL, NAZWA",
         {{"PL", "Polska"},
          {"DE", "Niemcy"},
          {"CZ", "Czechy"},
          {"SK", "Słowacja"},
          {"LT", "Litwa"},
          {"UA", "Ukraina"},
          {"FR", "Francja"},
          {"IT", "Włochy"},
          {"SE", "Szwecja"},
          {"CN", "Chiny"}});
    for (text name : {"dolnośląskie", "kujawsko-pomorskie", "lubelskie", "lubuskie", "łódzkie", "małopolskie", "mazowieckie", "opolskie",
                      "podkarpackie", "podlaskie", "pomorskie", "śląskie", "świętokrzyskie", "warmińsko-mazurskie", "wielkopolskie",
                      "zachodniopomorskie"})
        insertRow(db, "WOJEWODZTWO", {{"NAZWA", name}});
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
    fill(db, "SLOWNIK_STATUSOW", "LITERA, NAZWA, RODZAJ, AKTYWNY, KOLEJNOSC",
         {
             {"N", "niezrealizowane", 1, 1, 1},
             {"C", "częściowo zrealizowane", 1, 1, 2},
             {"Z", "zrealizowane", 1, 1, 3},
             {"P", "potwierdzone", 0, 1, 4},
             {"W", "wstrzymane", 0, 1, 5},
             {"Y", "zamknięte", 0, 1, 6},
             {"A", "anulowane", 0, 1, 7},
         });
    fill(db, "STANOWISKO", "NAZWA", {{"właściciel"}, {"zaopatrzeniowiec"}, {"kierownik budowy"}, {"księgowa"}, {"handlowiec"}});
    fill(db, "INTRA_K_CN", "KOD_CN, NAZWA",
         {{"25232900", "Cement portlandzki"}, {"73181200", "Wkręty do drewna"}, {"32091000", "Farby akrylowe"}});
    fill(db, "INTRA_K_DOSTAWY", "KOD_DOSTAWY, NAZWA", {{"EXW", "z zakładu"}, {"DAP", "dostarczone do miejsca"}});
    fill(db, "INTRA_K_TRANSAKCJI", "KOD_TRANSAKCJI, NAZWA", {{"11", "kupno lub sprzedaż"}, {"21", "zwrot towarów"}});
    fill(db, "INTRA_K_TRANSPORTU", "KOD_TRANSPORTU, NAZWA", {{"2", "kolejowy"}, {"3", "drogowy"}});
}

void addTypes(Server& db)
{
    const char* purchase = "Zakupu";
    const char* sale = "Sprzedaży";
    fill(db, "TYP_DOKUMENTU_MAGAZYNOWEGO", "SYGNATURA, NAZWA, RODZAJ, WYCENA, FAKTURA, KOLEJNOSC",
         {
             {"PZ", "Przychód zewnętrzny", "Przychód", purchase, 1, 1},
             {"WZ", "Wydanie na zewnątrz", "Rozchód", sale, 1, 3},
             {"MW", "Przesunięcie - wydanie", "MW", purchase, 0, 3},
             {"MP", "Przesunięcie - przyjęcie", "MP", purchase, 0, 1},
             {"RO", "Rozliczenie opakowań", "Opakowanie", sale, 0, 0},
             {"PW", "Przychód wewnętrzny", "Przychód", purchase, 0, 1},
             {"RW", "Rozchód wewnętrzny", "Rozchód", purchase, 0, 3},
             {"SU", "Sprzedaż usług", "Sprzedaż usług", sale, 1, 3},
             {"ZU", "Zakup usług", "Zakup usług", purchase, 1, 1},
             {"ZO", "Zamówienie od odbiorcy", "Zamówienie", sale, 0, 0},
             {"ZD", "Zamówienie do dostawcy", "Zamówienie", purchase, 0, 0},
             {"PZk", "Korekta przychodu", "Korekta", purchase, 0, 2},
             {"WZk", "Korekta wydania", "Korekta", sale, 0, 4},
             {"REM", "Remanent", "Inwentaryzacja", purchase, 0, 5},
             {"BO", "Bilans otwarcia", "Inwentaryzacja", purchase, 0, 5},
         });
    db.execute("update TYP_DOKUMENTU_MAGAZYNOWEGO set ID_FIRMY = {}, SUMOWANIE = 'Netto', SYSTEMOWY = 1", company);
    fill(db, "TYP_DOKUMENTU_HANDLOWEGO", "SYGNATURA, NAZWA, TYP_DOKUMENTU, SUMOWANIE, KOLEJNOSC",
         {
             {"FV", "Faktura sprzedaży", "s", "Netto", 1},
             {"FZ", "Faktura zakupu", "z", "Netto", 3},
             {"PR", "Paragon", "s", "Brutto", 1},
             {"RZ", "Rachunek", "s", "Brutto", 1},
             {"FW", "Faktura eksportowa", "s", "Netto", 1},
             {"FUE", "Faktura dostawy do UE", "s", "Netto", 1},
             {"FZUE", "Faktura nabycia z UE", "z", "Netto", 3},
             {"FVk", "Korekta sprzedaży", "ks", "Netto", 2},
             {"FZk", "Korekta zakupu", "kz", "Netto", 4},
             {"FN", "Faktura do paragonów", "s", "Brutto", 101},
             {"FM", "Faktura VAT marża", "s", "Brutto", 1},
             {"FR", "Faktura VAT RR", "z", "Netto", 3},
             {"PRk", "Korekta paragonu", "ks", "Brutto", 2},
             {"FMk", "Korekta faktury VAT marża", "ks", "Brutto", 2},
             {"FRk", "Korekta faktury VAT RR", "kz", "Netto", 4},
         });
    db.execute("update TYP_DOKUMENTU_HANDLOWEGO set ID_FIRMY = {}, AKTYWNY = 1, SYSTEMOWY = 1", company);
    fill(db, "TYP_DOKUMENTU_FINANSOWEGO", "ID_FIRMY, SYGNATURA, NAZWA, RODZAJ_OPERACJI",
         {
             {company, "KP", "Kasa przyjmie", "k"},
             {company, "KW", "Kasa wyda", "k"},
             {company, "IW", "Inny wpływ", "i"},
             {company, "IY", "Inny wypływ", "i"},
         });
    const std::string formats = "insert into FORMAT_NUMERACJI (ID_FIRMY, RODZAJ, ID_TYPU, FORMAT, FLAGA1, TRYB, FLAGA3) select ID_FIRMY, ";
    db.execute(formats
                   + "case RODZAJ when 'Zamówienie' then {} else {} end, ID_TYPU, SYGNATURA + ' ####/RR/MAG', 1, {}, {}"
                     " from TYP_DOKUMENTU_MAGAZYNOWEGO",
               +numbering::order, +numbering::warehouseDocument, +numbering::automatic, +numbering::yearly);
    db.execute(formats + "{}, ID_TYPU, SYGNATURA + ' ####/RR', 0, {}, {} from TYP_DOKUMENTU_HANDLOWEGO", +numbering::commercialDocument,
               +numbering::automatic, +numbering::yearly);
}
}

void fill(Server& db, text table, text columns, std::initializer_list<std::initializer_list<Cell>> rows)
{
    for (const auto& row : rows) {
        std::string values;
        for (const Cell& cell : row) values += (values.empty() ? "" : ", ") + literalOf(cell.value);
        db.run("insert into " + std::string(table) + " (" + std::string(columns) + ") values (" + values + ")");
    }
}

void makeFirm(Server& db)
{
    addWarehouses(db);
    addPeople(db);
    addMoney(db);
    addDictionaries(db);
    addTypes(db);
}
}

void makeSampleCompany(Server& db)
{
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
