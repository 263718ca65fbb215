// What every company starts with: dictionaries, types of documents and their numbering.
#include "platform/procedures/contractors/accounts.hpp"
#include "platform/procedures/numbering/numbering.hpp"
#include "platform/procedures/prices/deliveries.hpp"
#include "platform/procedures/settlements/settlements.hpp"
#include "platform/procedures/sms/sms.hpp"
#include "platform/procedures/warehouse/stock.hpp"
#include "platform/sample/empty.hpp"
#include "platform/sample/making.hpp"

namespace sample {
namespace {
const std::string numberingFormats =
    "insert into FORMAT_NUMERACJI (ID_FIRMY, RODZAJ, ID_TYPU, FORMAT, FLAGA1, TRYB, FLAGA3) select ID_FIRMY, ";

constexpr struct {
    text signature, name, side, basis;
    int order;
} commercialTypes[] = {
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
};

void addMoney(Server& db)
{
    fill(db, "STAWKA_VAT", "KOD_VAT, STAWKA, AKTYWNY",
         {{"23", 23, 1}, {"8", 8, 1}, {"5", 5, 1}, {"0", 0, 1}, {"ZW", 0, 1}, {"NP", 0, 1}, {"--", 0, 1}, {"22", 22, 0}, {"7", 7, 0}});
    fill(db, "WALUTY", "SYM_WALUTY, NUMER, NAZWA", {{"PLN", 1, "złoty"}, {"EUR", 2, "euro"}, {"USD", 3, "dolar amerykański"}});
    fill(db, "FORMA_PLATNOSCI", "NAZWA, KOD, AKTYWNA, DNI_NALEZNOSCI, DNI_ZOBOWIAZAN, GEN_AUTO_ROZLICZ, TERMINAL",
         {
             {"gotówka", "g", 1, 0, 0, 1, 0},
             {"przelew", "p", 1, 14, 14, 0, 0},
             {"karta kredytowa", "k", 1, 0, 0, 2, 1},
             {"inny wpływ", "i", 1, 0, 0, 2, 0},
             {"pobranie", "b", 1, 7, 7, 0, 0},
         });
    fill(db, "KASA", "ID_FIRMY, NAZWA, SYMBOL", {{company, "Kasa główna", "KG"}});
    fill(db, "CENA", "ID_FIRMY, NAZWA, KOLEJNOSC, ZAOKR_CENY_ZAL", {{company, "Detaliczna", 1, 2}});
}

void addRetailCustomer(Server& db)
{
    fill(db, "GRUPA_KONTRAHENTA", "ID_FIRMY, NAZWA, DOMYSLNA", {{company, "Ogólna", 1}});
    fill(db, "KLASYFIKACJA_KONTRAHENTA", "ID_FIRMY, NAZWA, DOMYSLNA", {{company, "Ogólna", 1}});
    Clerk(db).contractor("Sprzedaż detaliczna");
    updateRow(db, "KONTRAHENT", retail, {{"DOSTAWCA", 0}, {"PLATNIK_VAT", 0}, {"FORMA_PLATNOSCI", "gotówka"}, {"TERMIN_NALEZNOSCI", 0}});
}

void addGoods(Server& db)
{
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
}

void addPlaces(Server& db)
{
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
    fill(db, "INTRA_K_DOSTAWY", "KOD_DOSTAWY, NAZWA", {{"EXW", "z zakładu"}, {"DAP", "dostarczone do miejsca"}});
    fill(db, "INTRA_K_TRANSAKCJI", "KOD_TRANSAKCJI, NAZWA", {{"11", "kupno lub sprzedaż"}, {"21", "zwrot towarów"}});
    fill(db, "INTRA_K_TRANSPORTU", "KOD_TRANSPORTU, NAZWA", {{"2", "kolejowy"}, {"3", "drogowy"}});
}

// Those that the company lacks.
void addCommercialTypes(Server& db)
{
    for (const auto& type : commercialTypes) {
        if (anyRow(db, "from TYP_DOKUMENTU_HANDLOWEGO where ID_FIRMY = {} and SYGNATURA = {}", company, type.signature)) continue;
        const ref id = insertRow(db, "TYP_DOKUMENTU_HANDLOWEGO",
                                 {{"ID_FIRMY", company},
                                  {"SYGNATURA", type.signature},
                                  {"NAZWA", type.name},
                                  {"TYP_DOKUMENTU", type.side},
                                  {"SUMOWANIE", type.basis},
                                  {"KOLEJNOSC", type.order},
                                  {"AKTYWNY", 1},
                                  {"SYSTEMOWY", 1}});
        db.execute(numberingFormats + "{}, ID_TYPU, SYGNATURA + ' ####/RR', 0, {}, {} from TYP_DOKUMENTU_HANDLOWEGO where ID_TYPU = {}",
                   +numbering::commercialDocument, +numbering::automatic, +numbering::yearly, id);
    }
}

// By which the list of mailings is narrowed. An older company lacks those that came later.
void addMessageStatuses(Server& db)
{
    using enum sms::Status;
    struct Group {
        text name;
        int order;
        std::initializer_list<sms::Status> statuses;
    };
    for (const Group& group :
         {Group{"Wysłany", 1, {sent}}, Group{"Nie wysłany", 2, {rejected, noConsent, badNumber, practice, unconfirmed}},
          Group{"Dostarczony", 3, {delivered}}, Group{"Nie dostarczony", 4, {undelivered}}})
        for (sms::Status status : group.statuses)
            if (!anyRow(db, "from SMS_STATUSY_WIADOMOSCI where KOD_STATUSU = {} and JEZYK = 'PL'", int32(status)))
                fill(db, "SMS_STATUSY_WIADOMOSCI", "KOD_STATUSU, OPIS_FILTR, KOLEJNOSC_FILTR, JEZYK",
                     {{int32(status), group.name, group.order, "PL"}});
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
    fill(db, "TYP_DOKUMENTU_FINANSOWEGO", "ID_FIRMY, SYGNATURA, NAZWA, RODZAJ_OPERACJI",
         {
             {company, "KP", "Kasa przyjmie", "k"},
             {company, "KW", "Kasa wyda", "k"},
             {company, "IW", "Inny wpływ", "i"},
             {company, "IY", "Inny wypływ", "i"},
         });
    db.execute(numberingFormats
                   + "case RODZAJ when 'Zamówienie' then {} else {} end, ID_TYPU, SYGNATURA + ' ####/RR/MAG', 1, {}, {}"
                     " from TYP_DOKUMENTU_MAGAZYNOWEGO",
               +numbering::order, +numbering::warehouseDocument, +numbering::automatic, +numbering::yearly);
    addCommercialTypes(db);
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

void makeStandards(Server& db)
{
    addMoney(db);
    addGoods(db);
    addPlaces(db);
    addTypes(db);
    addRetailCustomer(db);
    addMessageStatuses(db);
}
}

namespace {
// In earlier editions the deposits of an RO stayed due beside the invoice for its packaging.
void lapseInvoicedDeposits(Server& db)
{
    for (ref invoice : readIds(db, "select distinct d.ID_FAKTURY_RO from DOKUMENT_MAGAZYNOWY d cross join ROZRACHUNEK r on r.TYP_DOK = 'm'"
                                   " and r.ID_DOKUMENTU = d.ID_DOK_MAGAZYNOWEGO cross join DOKUMENT_HANDLOWY h"
                                   " on h.ID_DOKUMENTU_HANDLOWEGO = d.ID_FAKTURY_RO"
                                   " where d.ID_FAKTURY_RO and r.DO_ZAPLATY <> 0 and h.FLAGA_STANU <> EditState::added"))
        settlements::lapseDeposits(db, invoice);
}

// They kept imported articles in units of their own, which lists do not show and the user could delete.
void useUnitsOfDictionary(Server& db)
{
    db.run("update ARTYKUL as a set ID_JEDNOSTKI = coalesce((select min(d.ID_JEDNOSTKI) from JEDNOSTKA o join JEDNOSTKA d"
           " on d.ID_FIRMY = o.ID_FIRMY and d.SKROT = o.SKROT and d.ID_ARTYKULU is null where o.ID_JEDNOSTKI = a.ID_JEDNOSTKI),"
           " ID_JEDNOSTKI) where exists (select 1 from JEDNOSTKA o where o.ID_JEDNOSTKI = a.ID_JEDNOSTKI and o.ID_ARTYKULU is not null)");
    db.run("delete from JEDNOSTKA where ID_ARTYKULU is not null and PRZELICZNIK = 1 and SKROT = (select d.SKROT from ARTYKUL a"
           " join JEDNOSTKA d on d.ID_JEDNOSTKI = a.ID_JEDNOSTKI where a.ID_ARTYKULU = JEDNOSTKA.ID_ARTYKULU and d.ID_ARTYKULU is null)");
}

// A change that was under way has no copy of the delivery address yet, and its cancel would take the address for a new one.
void copyAddressesOfChanges(Server& db)
{
    copyRows(db, "DOSTAWA", "T_DOSTAWA", " where ID_DOK_MAGAZYNOWEGO in (select ID_DOK_MAGAZYNOWEGO from T_DOKUMENT_MAGAZYNOWY)");
}

// Several programs may start together on one older file: who comes second finds nothing left to do. `isLeft` is asked before, to write nothing
// in vain, and again once nobody else writes.
void fillOnce(Server& db, const std::function<bool()>& isLeft, const std::function<void()>& work)
{
    if (!isLeft()) return;
    db.atomic([&] {
        if (isLeft()) work();
    });
}

// They made a contractor's virtual account, to which he pays us, the one to which he is paid. Which it was before, only a single one tells.
void returnUsualAccounts(Server& db)
{
    const std::string misled = "select k.ID_KONTRAHENTA from RACHUNEK_KONTRAHENTA a cross join KONTRAHENT k"
                               " on k.ID_KONTRAHENTA = a.ID_KONTRAHENTA and k.ID_RACHUNKU = a.ID_RACHUNKU where "
                               + isOurAccount("a");
    const auto contractors = [&] { return readIds(db, misled); };
    fillOnce(
        db, [&] { return !contractors().empty(); },
        [&] {
            for (ref contractor : contractors())
                db.execute(
                    "update KONTRAHENT set ID_RACHUNKU = (select iif(count(*) = 1, min(a.ID_RACHUNKU), null) from RACHUNEK_KONTRAHENTA a"
                    " where a.ID_KONTRAHENTA = {} and not "
                        + isOurAccount("a") + ") where ID_KONTRAHENTA = {}",
                    contractor, contractor);
        });
}

// They left a correction open beside the document that it lowers, and a paid deposit beside the invoice for its packaging.
std::vector<ref> debtsApart(Server& db)
{
    auto apart = readIds(
        db,
        "select r.ID_ROZRACHUNKU from ROZRACHUNEK_OTWARTY r cross join DOKUMENT_HANDLOWY k on k.ID_DOKUMENTU_HANDLOWEGO = r.ID_DOKUMENTU"
        " cross join DOKUMENT_HANDLOWY h on h.ID_DOK_ORYGINALNEGO = k.ID_DOK_ORYGINALNEGO cross join ROZRACHUNEK o on o.TYP_DOK = 'h'"
        " and o.ID_DOKUMENTU = h.ID_DOKUMENTU_HANDLOWEGO and o.ID_POZYCJI = 0 where r.TYP_DOK = 'h' and r.ID_POZYCJI = 0"
        " and k.DOK_KOREKTY = 1 and o.ID_PLATNIKA is r.ID_PLATNIKA and o.SYM_WAL = r.SYM_WAL"
        " and o.KIERUNEK_ZAPLATY * o.POZOSTALO * r.KIERUNEK_ZAPLATY * r.POZOSTALO < 0");
    std::ranges::copy(readIds(db, "select r.ID_ROZRACHUNKU from ROZRACHUNEK_OTWARTY r cross join DOKUMENT_MAGAZYNOWY d"
                                  " on d.ID_DOK_MAGAZYNOWEGO = r.ID_DOKUMENTU cross join ROZRACHUNEK o on o.TYP_DOK = 'h'"
                                  " and o.ID_DOKUMENTU = d.ID_FAKTURY_RO and o.ID_POZYCJI = 0 where r.TYP_DOK = 'm' and r.DO_ZAPLATY = 0"
                                  " and d.ID_FAKTURY_RO and o.ID_PLATNIKA is r.ID_PLATNIKA and o.SYM_WAL = ''"
                                  " and o.KIERUNEK_ZAPLATY * o.POZOSTALO * r.KIERUNEK_ZAPLATY * r.POZOSTALO < 0"),
                      std::back_inserter(apart));
    return apart;
}
}

void completeOlderCompany(Server& db)
{
    fillOnce(
        db, [&] { return !debtsApart(db).empty(); },
        [&] {
            for (ref settlement : debtsApart(db)) settlements::countPaid(db, settlement);
        });
    returnUsualAccounts(db);
    fillOnce(
        db, [&] { return !anyRow(db, "from CENA_DOSTAWY"); }, [&] { prices::noteDeliveries(db); });
    const auto lacksLatest = [&] {
        return !anyRow(db, "from SMS_STATUSY_WIADOMOSCI where KOD_STATUSU = {}", int32(sms::Status::unconfirmed));
    };
    fillOnce(db, lacksLatest, [&] {
        lapseInvoicedDeposits(db);
        useUnitsOfDictionary(db);
        copyAddressesOfChanges(db);
        sample::addMessageStatuses(db);
        if (anyRow(db, "from TYP_DOKUMENTU_HANDLOWEGO where SYGNATURA = 'PRk'")) return;
        sample::addCommercialTypes(db);
        // Its history had no services, and rounded an issue with two discounts otherwise than the document.
        for (ref services : readIds(
                 db, "select ID_DOK_MAGAZYNOWEGO from DOKUMENT_MAGAZYNOWY where FLAGA_STANU = EditState::atRest and ID_DOK_MAGAZYNOWEGO in"
                     " (select ID_DOK_MAGAZYNOWEGO from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where RODZAJ_ARTYKULU = 'U') order by 1"))
            warehouse::book(db, services);
        db.execute(
            "update HISTORIA_MAGAZYNU as h set (CENA, WARTOSC, WARTOSC_NETTO_WALUTA, ZYSK) = (select round(p.CENA_NETTO_R / p.PRZELICZNIK, 2),"
            " p.WARTOSC_NETTO, p.WARTOSC_NETTO_WAL, round(p.WARTOSC_NETTO - h.WARTOSC_ZAKUPU, 2) from A1_POZYCJA p"
            " where p.ID_POZ_DOK_MAG = h.ID_POZYCJI) where RODZAJ = 'R' and ID_POZYCJI in (select ID_POZ_DOK_MAG"
            " from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where (RABAT <> 0 or RABAT2 <> 0) and coalesce(POZ_KOREKTY, 0) = 0)");
    });
}
