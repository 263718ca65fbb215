// Fifty invented customers and suppliers.
#include "platform/sample/making.hpp"
#include "platform/tables/kontrahent.hpp"
#include <fmt/format.h>

namespace sample {
namespace {
struct Town {
    text name, postcode, province, county, areaCode;
};
constexpr Town towns[] = {
    {"Poznań", "60-179", "wielkopolskie", "Poznań", "61"},
    {"Swarzędz", "62-020", "wielkopolskie", "poznański", "61"},
    {"Opole", "45-005", "opolskie", "Opole", "77"},
    {"Gniezno", "62-200", "wielkopolskie", "gnieźnieński", "61"},
    {"Września", "62-300", "wielkopolskie", "wrzesiński", "61"},
    {"Łódź", "90-004", "łódzkie", "Łódź", "42"},
    {"Śrem", "63-100", "wielkopolskie", "śremski", "61"},
    {"Wrocław", "50-062", "dolnośląskie", "Wrocław", "71"},
    {"Zielona Góra", "65-001", "lubuskie", "Zielona Góra", "68"},
    {"Toruń", "87-100", "kujawsko-pomorskie", "Toruń", "56"},
    {"Żnin", "88-400", "kujawsko-pomorskie", "żniński", "52"},
};
constexpr text streets[] = {"Przemysłowa", "Polna", "Kościuszki", "Ogrodowa", "Dworcowa", "Leśna", "Żeromskiego", "Fabryczna", "Łąkowa"};
constexpr text people[][2] = {{"Jan", "Nowak"},         {"Ewa", "Wiśniewska"},   {"Piotr", "Kamiński"},
                              {"Maria", "Lewandowska"}, {"Tomasz", "Szymański"}, {"Żaneta", "Woźniak"},
                              {"Łukasz", "Kozłowski"},  {"Beata", "Jankowska"},  {"Andrzej", "Mazur"}};
constexpr text suppliers[] = {"Ceramika Wielkopolska", "Chemia Budowlana Kolor", "Elektrohurt Iskra",
                              "Fabryka Śrub Gwint",    "Hydro-Instal",           "Izolacje Termika",
                              "Narzędzia Żuraw",       "Tartak Sosnowiec Mały",  "Zakłady Gipsowe Nida-Bis"};
constexpr text customers[] = {"Adamczyk Usługi Remontowe",
                              "Alfa Deweloper",
                              "Bruk-Pol",
                              "Budownictwo Ćwikliński",
                              "Cieśla i Synowie",
                              "Dach-Serwis",
                              "Dekor Studio",
                              "Domy z Bali Świerk",
                              "Eko-Dom",
                              "Elewacje Górski",
                              "Fundament",
                              "Glazurnik Jabłoński",
                              "Gospodarstwo Rolne Łany",
                              "Hotel pod Lipami",
                              "Instalacje Kaczmarek",
                              "Jurand Konstrukcje",
                              "Kominki Żar",
                              "Krawczyk Ogrodzenia",
                              "Lokum Zarządca",
                              "Łazienki Marzeń",
                              "Malarz Pędzel",
                              "Murator Nowicki",
                              "Nowy Dach",
                              "Ogrody Źródełko",
                              "Okna Pawlak",
                              "Parkiety Dąb",
                              "Posadzki Rutkowski",
                              "Sklep Majster",
                              "Spółdzielnia Mieszkaniowa Zacisze",
                              "Stolarnia Słój",
                              "Szkoła Podstawowa nr 7",
                              "Ślusarstwo Tomczak",
                              "Tynki Maszynowe Urban",
                              "Wodnik Hydraulika",
                              "Zakład Komunalny Zieleń",
                              "Żwirek Roboty Ziemne"};
enum Classification { trade = 1, builders = 2, manufacturers = 3 };

ref add(Server& db, text name, bool supplies)
{
    ref id = Clerk(db).contractor(name);
    std::size_t n = std::size_t(id);
    const Town& town = towns[(n - 1) % std::size(towns)];
    const text* person = people[(n - 2) % std::size(people)];
    std::string telephone = fmt::format("{} 555 {:02} {:02}", town.areaCode, n, 99 - n), account = fmt::format("99990005{:016}", n * 7919);
    updateRow(db, "KONTRAHENT", id,
              {
                  {"NAZWA_PELNA", std::string(name)
                                      + (supplies ? " S.A."
                                         : n % 2  ? ""
                                                  : " Sp. z o.o.")},
                  {"DOSTAWCA", supplies},
                  {"ODBIORCA", !supplies},
                  {"NIP", taxNumber(int(n))},
                  {"VAT_CZYNNY", 1},
                  {"MIEJSCOWOSC", town.name},
                  {"KOD_POCZTOWY", town.postcode},
                  {"POWIAT", town.county},
                  {"WOJEWODZTWO", town.province},
                  {"ULICA_LOKAL", fmt::format("ul. {} {}", streets[n % std::size(streets)], n * 7 % 60 + 1)},
                  {"TELEFON_FIRMOWY", telephone},
                  {"ADRES_EMAIL", fmt::format("biuro@firma{}.example", n)},
                  {"KTO_WPISAL", "Anna Kowalska"},
                  {"ID_KLASYFIKACJI", supplies ? manufacturers
                                      : n % 3  ? builders
                                               : trade},
                  {"ID_HANDLOWCA", n % 2 + 3},
              });
    insertRow(db, "KONTAKT",
              {{"ID_KONTRAHENTA", id},
               {"IMIE", person[0]},
               {"NAZWISKO", person[1]},
               {"DOMYSLNY", 1},
               {"TEL", telephone},
               {"STANOWISKO", supplies ? "handlowiec" : "zaopatrzeniowiec"},
               {"E_MAIL", fmt::format("kontakt@firma{}.example", n)}});
    if (supplies)
        updateRow(db, "KONTRAHENT", id,
                  {{"ID_RACHUNKU", insertRow(db, "RACHUNEK_KONTRAHENTA",
                                             {
                                                 {"ID_KONTRAHENTA", id},
                                                 {"ID_BANKU", 2},
                                                 {"LK", accountCheckDigits(account)},
                                                 {"NUMER_RACHUNKU", account},
                                             })}});
    return id;
}

void addNamedOnes(Server& db)
{
    constexpr int ourTransport = 2;
    add(db, "Budomex", false);
    add(db, "Cementownia Odra", true);
    add(db, "Dom i Ogród", false);
    add(db, "Rembud", false);
    ref site = insertRow(db, "MIEJSCE_DOSTAWY",
                         {
                             {"ID_KONTRAHENTA", regularCustomer},
                             {"SYM_KRAJU", "PL"},
                             {"KOD_POCZTOWY", "62-200"},
                             {"MIEJSCOWOSC", "Gniezno"},
                             {"ULICA_LOKAL", "ul. Magazynowa 3"},
                             {"FIRMA", "Dom i Ogród - plac"},
                             {"ODBIORCA", "Piotr Kamiński"},
                         });
    updateRow(db, "KONTRAHENT", regularCustomer,
              {
                  {"DOMYSLNY_RABAT", -5},
                  {"ID_GRUPY", wholesaleGroup},
                  {"BLOKOWANIE", +Kontrahent::allAboveLimit},
                  {"LIMIT_KUPIECKI", 20000},
                  {"ID_MIEJSCA_DOSTAWY_DOM", site},
                  {"ID_FORMY_DOSTAWY_DOM", ourTransport},
                  {"ID_ETYKIETY", +keyCustomer},
              });
    updateRow(db, "KONTRAHENT", blockedCustomer, {{"ZABLOKOWANY", 1}, {"ID_ETYKIETY", +debtor}, {"UWAGI", "Sprawa u windykatora."}});
}
}

std::string taxNumber(int seed)
{
    constexpr int weights[] = {6, 5, 7, 2, 3, 4, 5, 6, 7};
    for (int base = 777'100'000 + seed * 1373;; ++base) {
        std::string digits = std::to_string(base);
        int sum = 0;
        for (std::size_t i = 0; i < digits.size(); ++i) sum += (digits[i] - '0') * weights[i];
        if (sum % 11 < 10) return digits + std::to_string(sum % 11);
    }
}

void makeContractors(Server& db)
{
    fill(db, "GRUPA_KONTRAHENTA", "ID_FIRMY, NAZWA, DOMYSLNA", {{company, "Hurt", 0}, {company, "Wykonawcy", 0}});
    fill(db, "KLASYFIKACJA_KONTRAHENTA", "ID_FIRMY, NAZWA, DOMYSLNA", {{company, "Firmy budowlane", 0}, {company, "Producenci", 0}});
    for (const Town& town : towns)
        fill(db, "KOD_POCZTOWY", "KOD, MIASTO, WOJEWODZTWO, POWIAT", {{town.postcode, town.name, town.province, town.county}});
    addNamedOnes(db);
    for (text name : suppliers) add(db, name, true);
    for (text name : customers) {
        ref id = add(db, name, false);
        if (id % 5 == 0) updateRow(db, "KONTRAHENT", id, {{"ID_GRUPY", wholesaleGroup}});
        if (id % 7 == 0) updateRow(db, "KONTRAHENT", id, {{"FORMA_PLATNOSCI", "gotówka"}, {"TERMIN_NALEZNOSCI", 0}});
    }
    makeMarketing(db);
}
}
