#include "zelkorin/contractors/kontrahent_brw/details.hpp"
#include "platform/kadris/withheld.hpp"
#include "platform/services/conditions.hpp"
#include "platform/services/remainders.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/banki.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include "platform/tables/kontakt.hpp"
#include "platform/tables/rachunek_kontrahenta.hpp"
#include "platform/tables/rozrachunek.hpp"
#include "platform/tables/zamowienie_v.hpp"
#include "zelkorin/contractors/criteria.hpp"
#include "zelkorin/contractors/kontrahent_brw/rows.hpp"

namespace contractor_list {
namespace {

constexpr auto amount = "@n-15_`2", tick = "32redchk";
constexpr text shownParameter = "jest_hsplit", pageParameter = "nr_tab_szczegolow";

Column iconColumn(const char* header, Field field, const char* tip)
{
    return {.header = header, .field = field, .picture = Column::iconOnly, .tip = tip};
}

std::vector<Column> contactColumns()
{
    return {iconColumn("D", KNTK.DOMYSLNY, "Kontakt domyślny"),
            iconColumn("S", KNTK.SMS_ZGODA, "Zgoda na wysyłanie SMS-ów"),
            {"Nazwisko", KNTK.NAZWISKO, "", 16},
            {"Imię", KNTK.IMIE, "", 12},
            {"Telefon", KNTK.TEL, "", 14},
            {"E-mail", KNTK.E_MAIL, "", 26},
            {"Telefon kom.", KNTK.TEL_KOM, "", 14},
            {"GG", KNTK.GG_NR, "", 10},
            {"Skype", KNTK.SKYPE_NR, "", 12},
            {"Uwagi", KNTK.UWAGI, "", 24},
            {"FAX", KNTK.FAX, "", 14},
            {"Stanowisko", KNTK.STANOWISKO, "", 18},
            {"Tytuł", KNTK.TYTUL, "", 8}};
}

std::vector<Column> accountColumns()
{
    return {{"D   Nazwa banku", BAN.NAZWA, "", 32},
            {"LK", RACHKON.LK, "", 3},
            {"Numer rachunku", RACHKON.NUMER_RACHUNKU, "", 30},
            {"Waluta", RACHKON.SYM_WAL, "", 7},
            {"Opis", RACHKON.OPIS, "", 30}};
}

std::vector<Column> settlementColumns(Field daysOverdue)
{
    return {{"Numer", ROZ1.NUMER, "", 16},
            {"Data", ROZ1.DATA},
            {"R", ROZ1.RODZAJ, "", 2},
            {"Do zapłaty", ROZ1.DO_ZAPLATY, amount, 12},
            {"Pozostało", ROZ1.POZOSTALO, amount, 12},
            {"Dni przeterminowania", daysOverdue, "@n5", 19},
            {"Forma płatności", ROZ1.FORMA_PLATNOSCI, "", 14},
            {"Data płatności", ROZ1.TERMIN_PLATNOSCI, "", 14},
            {"Wal.", ROZ1.SYM_WAL, "", 5},
            {"Do zapłaty wal.", ROZ1.DO_ZAPLATY_WAL, amount, 14},
            {"Pozostało wal.", ROZ1.POZOSTALO_WAL, amount, 14}};
}

std::vector<Column> documentColumns()
{
    return {{"Numer", DOKH1.NUMER, "", 18},
            {"T", DOKH1.TYP_DOKUMENTU, "", 2},
            iconColumn("K", DOKH1.DOK_KOREKTY, "Korekta"),
            {"Data sprz./zak.", DOKH1.DATA_SPRZEDAZY, "", 14},
            {"Data wystawienia", DOKH1.DATA_WYSTAWIENIA, "", 16},
            {"Wartość netto", DOKH1.WARTOSC_NETTO, amount},
            {"Wartość brutto", DOKH1.WARTOSC_BRUTTO, amount},
            {"Pozostało", DOKH1.POZOSTALO, amount},
            {"Termin płat.", DOKH1.TERMIN_PLAT, "", 12}};
}

void fillDocument(Row& row)
{
    presentRemainder(DOKH1);
    DOKH1.TYP_DOKUMENTU = UPPER(DOKH1.TYP_DOKUMENTU);
    if (DOKH1.DOK_KOREKTY == 1) row[DOKH1.DOK_KOREKTY].icon = "korekta2";
}

std::vector<Column> orderColumns()
{
    return {{"Numer", ZAMV.NUMER, "", 16},
            {"S", ZAMV.STAN_ZAM, "", 2},
            {"Data", ZAMV.DATA},
            {"Nr zam. klienta", ZAMV.NR_ZAMOWIENIA_KLIENTA, "", 14},
            {"Termin realizacji", ZAMV.DATA_REALIZACJI, "", 15},
            {"Priorytet", ZAMV.PRIORYTET, "", 9},
            {"Wartość netto", ZAMV.WARTOSC_NETTO, amount, 13},
            {"Wartość brutto", ZAMV.WARTOSC_BRUTTO, amount, 13},
            {"Wal.", ZAMV.SYM_WAL, "", 5},
            {"Uwagi", ZAMV.UWAGI, "", 24}};
}

std::vector<SortOrder> sortedBy(Field field) { return {{"", {field}, Locator::None}}; }

}

Details::Details(WINDOWMANAGER& w, Browse& contractors)
    : Component(w), Pages(w), ContactsPage(w, "Kontakty"), AccountsPage(w, "Rachunki bankowe"),
      SettlementsPage(w, "Rozrachunki nierozliczone"), DocumentsPage(w, "Dokumenty handlowe"), OrdersPage(w, "Zamówienia niezreal."),
      Contacts(w, contractor, contactColumns()), Accounts(w, RACHKON, accountColumns(),
                                                          {.sorts = sortedBy(RACHKON.NUMER_RACHUNKU),
                                                           .range = {{RACHKON.ID_KONTRAHENTA, contractor}},
                                                           .joins = {{BAN, "B.ID_BANKU=A.ID_BANKU"}},
                                                           .row = [this](Row& row) { fillAccount(row); }}),
      Settlements(w, ROZ1, settlementColumns(dni_przeterminowania),
                  {.sorts = sortedBy(ROZ1.TERMIN_PLATNOSCI),
                   .range = {{ROZ1.ID_PLATNIKA, contractor}, {ROZ1.ID_FIRMY, GLO::ID_FIRMY}},
                   .filter = "A.TYP_PLATNIKA='k' and A.ROZLICZONY<>Rozrachunek::wholly",
                   .row = [this](Row& row) { fillSettlement(row); }}),
      Documents(w, DOKH1, documentColumns(),
                {.sorts = sortedBy(DOKH1.DATA_WYSTAWIENIA), .range = {{DOKH1.ID_KONTRAHENTA, contractor}}, .row = &fillDocument}),
      Orders(w, ZAMV, orderColumns(),
             {.sorts = sortedBy(ZAMV.DATA),
              .range = {{ZAMV.ID_KONTRAHENTA, contractor}},
              .filter = "A.STAN_REALIZ<>'Z' and A.TRYBREJESTRACJI=Zamowienie::mainRegister"}),
      Tables(w, contractors, contractorRegister)
{
    Tables.followed = &contractor;
    Pages.hidden = windowNumber(windowName, shownParameter, 1) == 0;
    applyRights();
    Contacts.addLaunchers();
}

void Details::applyRights()
{
    SettlementsPage.hidden = !may("Rozr") || !may("ORozrK");
    Settlements.setFilter(FILTRYDOSTEPU.ROZRACHUNKI, "access");
    Settlements.setFilter(Conditions()
                              .when(!may("DostDoNal"), "A.KIERUNEK_ZAPLATY<>1")
                              .when(!may("DostDoZob"), "A.KIERUNEK_ZAPLATY<>-1")
                              .when(!may("DostDoRozrBezMag"), "A.ID_MAGAZYNU is not null")
                              .sql(),
                          "rights");
    DocumentsPage.hidden = !may("ODokHandl");
    Documents.setFilter(FILTRYDOSTEPU.DOKUMENTY_HANDLOWE, "access");
    Documents.setFilter(documentAccess("ODokHandl", "A.ID_TYPU"), "rights");
    OrdersPage.hidden = !may("OZam");
    Orders.setFilter(FILTRYDOSTEPU.ZAMOWIENIA, "access");
    Orders.setFilter(documentAccess("OZam"), "rights");
}

Node Details::place()
{
    return tabs(Pages, tab(ContactsPage, Contacts), tab(AccountsPage, Accounts), tab(SettlementsPage, Settlements),
                tab(DocumentsPage, Documents), tab(OrdersPage, Orders), Tables);
}

void Details::open()
{
    Settlements.setSource("ROZRACHUNEK_OTWARTY");
    Pages.bringForward(windowNumber(windowName, pageParameter, 1));
}

void Details::close()
{
    ZAPISZPARAMETROKNA(windowName, shownParameter, !Pages.hidden);
    ZAPISZPARAMETROKNA(windowName, pageParameter, Pages.front());
}

void Details::show(const Kontrahent& highlighted)
{
    contractor = highlighted.ID_KONTRAHENTA;
    defaultAccount = highlighted.ID_RACHUNKU;
    for (Browse* list : std::initializer_list<Browse*>{&Contacts, &Accounts, &Settlements, &Documents, &Orders}) list->reload();
}

void Details::fillAccount(Row& row)
{
    if (RACHKON.ID_RACHUNKU == defaultAccount) row[BAN.NAZWA].icon = tick;
}

void Details::fillSettlement(Row& row)
{
    dni_przeterminowania = ROZ1.TERMIN_PLATNOSCI ? std::max(TODAY() - ROZ1.TERMIN_PLATNOSCI, 0) : 0;
    if (dni_przeterminowania > 0) row[dni_przeterminowania].icon = "wyk";
    row[ROZ1.TERMIN_PLATNOSCI].bold = true;
}

}
