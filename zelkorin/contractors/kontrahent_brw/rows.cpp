#include "zelkorin/contractors/kontrahent_brw/rows.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/texts.hpp"
#include "platform/tables/etykieta_dokumentu.hpp"
#include "platform/tables/kontrahent_slownik_v.hpp"
#include "platform/tables/kontrahent_zalacznik.hpp"
#include "zelkorin/contractors/formparts.hpp"

namespace contractor_list {
namespace {

constexpr int32 red = rgb(255, 0, 0), blue = rgb(0, 0, 255), lightBlue = rgb(0, 128, 255), grey = rgb(128, 128, 128), black = 0;
constexpr auto raksOrder = "konto Raks FK";

std::vector<Column> allColumns()
{
    std::vector<Column> columns{
        {.field = KON.ID_KONTRAHENTA, .picture = Column::iconOnly, .fixed = true, .tip = "Zaznaczenie"},
        {.header = "Nazwa kontrahenta", .field = KON.NAZWA, .width = 34, .fixed = true},
        {"NIP", KON.NIP, "", 13},
        {"Miasto", KON.MIEJSCOWOSC, "", 16},
        {"Kod", KON.KOD_POCZTOWY, "", 7},
        {"Ulica, nr lokalu", KON.ULICA_LOKAL, "", 24},
        {"Kraj", KON.SYM_KRAJU, "", 4},
        {"Nr kontrahenta", KON.ID_KONTRAHENTA, "@n10", 14},
        {"Wyróżnik", KON.WYROZNIK, "", 12},
        {"Konto FK", KON.KOD_KONTRAHENTA, "@n10b", 10},
        {"Kod kreskowy", KON.KOD_KRESKOWY, "", 15},
        {"REGON", KON.REGON, "", 12},
    };
    for (std::size_t number = 1; number <= std::tuple_size_v<Texts10>; ++number)
        columns.push_back({"POLE " + std::to_string(number), KON.record().field("POLE" + std::to_string(number)), "", 12});
    columns.insert(
        columns.end(),
        {
            {"Płatnik", KON3.NAZWA, "", 24},
            {"Uwagi", KON.UWAGI, "", 30},
            {"Ilość pkt.", KON.LOJAL_PKT, "@n-10", 10},
            {"Wartość pkt.", KON.LOJAL_WARTOSC, "@n-14_`2", 12},
            {"Konto Raks FK", KON.RAKS_KOD_KONTRAHENTA, "", 14},
            {"Pesel", KON.PESEL, "", 12},
            {"Nazwa klasyfikacji", KONSV.NAZWA_KLASYFIKACJI, "", 18},
            {"Nazwa grupy", KONSV.NAZWA_GRUPY, "", 16},
            {"Handlowiec", KONSV.NAZWA_HANDLOWCA, "", 20},
            {"Mail kontrahenta", KON.ADRES_EMAIL, "", 26},
            {.header = "Zał.", .field = KONZAL.LICZBA_ZALACZNIKOW, .picture = "@n3b", .width = 6, .tip = "Załączniki"},
            {.header = "S",
             .field = KON.UTWORZONY_W_SYSTEMIE_ZEWNETRZNYM,
             .picture = Column::iconOnly,
             .tip = "Dodany w sklepie internetowym"},
            {.header = "B2B", .field = KON.DOSTEPNY_W_B2B, .picture = Column::iconOnly, .width = 4, .tip = "Dostępny w Brivel B2B"},
            {"Nr telefonu", KON.TELEFON_FIRMOWY, "", 14},
            {"Allegro", KON.LOGIN_ALLEGRO, "", 16},
        });
    return columns;
}

std::vector<SortOrder> allOrders()
{
    std::vector<SortOrder> orders{
        {"nazwa", {KON.NAZWA}},
        {"nazwa (intuicja)", {KON.NAZWA}, Locator::Contains},
        {"nip", {KON.NIP}},
        {"miejscowość", {KON.MIEJSCOWOSC}},
        {"kod pocztowy", {KON.KOD_POCZTOWY}},
        {"numer", {KON.ID_KONTRAHENTA}, Locator::WhileTyping},
        {"wyróżnik", {KON.WYROZNIK}, Locator::OnAccept},
        {"konto FK", {KON.KOD_KONTRAHENTA}, Locator::WhileTyping},
        {"kod kreskowy", {KON.KOD_KRESKOWY}},
        {"regon", {KON.REGON}},
        {"ulica", {KON.ULICA_LOKAL}, Locator::Contains},
        {"nazwa+nip+adres", {KON.KLUCZ}, Locator::Contains},
        {.name = "pesel", .fields = {KON.PESEL}, .marksWhileTyping = true},
    };
    if (GLO::WSPOLPRACAZRAKSEM == 1 || same(POBIERZPARAMETROKNA(windowName, "sortowanie"), raksOrder))
        orders.push_back({.name = raksOrder, .fields = {KON.RAKS_KOD_KONTRAHENTA}, .marksWhileTyping = true});
    return orders;
}

// A payer that the user may not see has no name here either.
std::vector<Join> allJoins()
{
    std::string access = contractorAccess(), payer = "B.ID_KONTRAHENTA=A.ID_PLATNIKA";
    if (!access.empty()) payer += " and exists (select 1 from KONTRAHENT A where A.ID_KONTRAHENTA=B.ID_KONTRAHENTA and " + access + ")";
    return {{KON3, payer},
            {ETYD, "C.ID_ETYKIETY=A.ID_ETYKIETY"},
            {KONSV, "D.ID_KONTRAHENTA=A.ID_KONTRAHENTA"},
            {KONZAL, "E.ID_KONTRAHENTA=A.ID_KONTRAHENTA"}};
}

void colourLock(auto& rowOrCell)
{
    bool own = KON.SEMAFOR == GLO::ID_UZYTKOWNIKA;
    rowOrCell.colour = own ? red : blue;
    rowOrCell.selectedColour = own ? red : lightBlue;
}

void colour(Row& row)
{
    if (KON.SEMAFOR) colourLock(row);
    else if (KON.ZABLOKOWANY == 1 || KON.BLOKOWANIE == 1) {
        row.colour = row.selectedBackground = grey;
        row.selectedColour = black;
    }
    if (ETYD.NAZWA.blank()) return;
    Cell& name = row[KON.NAZWA];
    name.colour = name.selectedColour = ETYD.KOLOR_NAPISU;
    name.background = name.selectedBackground = ETYD.KOLOR_TLA;
}

void fillIcons(Row& row)
{
    if (KONZAL.LICZBA_ZALACZNIKOW > 0) row[KONZAL.LICZBA_ZALACZNIKOW].icon = "zalaczniki";
    for (byte* inShop : {&KON.UTWORZONY_W_SYSTEMIE_ZEWNETRZNYM, &KON.DOSTEPNY_W_B2B})
        if (*inShop == 1) row[*inShop].icon = "brivel";
}

void fillRow(Row& row)
{
    colour(row);
    fillIcons(row);
}

void fillReducedRow(Row& row)
{
    constexpr std::size_t name = 1, number = 7;
    for (std::size_t place = name; KON.SEMAFOR && place <= number; ++place) colourLock(row.cells[place]);
    fillIcons(row);
}

}

ContractorList::ContractorList(WINDOWMANAGER& window, Handler form)
    : Browse(window, KON, allColumns(),
             {.sorts = allOrders(),
              .range = {{KON.ID_FIRMY, GLO::ID_FIRMY}},
              .filter =
                  DODAJKOMPONENTFILTRA(contractorAccess(), "(A.FLAGA_STANU<>EditState::added or A.NAZWA<>'')"),  // not one just being typed
              .joins = allJoins(),
              .row = &fillRow,
              .form = {askedByWindow, std::move(form)},
              .layoutKey = windowName})
{
    emptyText = "Brak kontrahentów spełniających warunki";
    // Or somebody adds a supplier anew whom he only may not see.
    for (const std::string& hides : {lacking("OKontrD"), lacking("OKontrO")})
        if (!hides.empty()) emptyText += "\n" + hides;
}

void ContractorList::reduce()
{
    sorts.resize(insideSearchKey);
    sorts[insideStreet - 1].locator = Locator::WhileTyping;
    sorts.push_back({raksOrder, {KON.RAKS_KOD_KONTRAHENTA}, Locator::Step});
    columnOf(KON.LOGIN_ALLEGRO).forbidden = true;
    fill = &fillReducedRow;
}

bool ContractorList::asksAboutMiss() const
{
    return sortNumber() <= byDistinguisher && !sortedBy(insideName) && settingIs("u", "WyszKonWgLok", "dokładnie pasujący");
}

std::string ContractorList::searchPicture() const { return sortedBy(byDistinguisher) ? distinguisherPicture() : ""; }

}
