#include "platform/procedures/rights/fields.hpp"
#include "platform/procedures/rights/rights.hpp"
#include "platform/tables/cena_artykulu.hpp"
#include "platform/tables/states.hpp"
#include "platform/tables/zamowienie.hpp"
#include <algorithm>

namespace {

using enum GuardedColumns::Asked;

constexpr GuardedColumns guarded[] = {
    {"ARTYKUL", "BlokArt", "ZABLOKOWANY"},
    {"ARTYKUL", "ArtykFIFOLIFO", "ZASADA_ZDEJMOWANIA_ZE_STANU"},
    {"ARTYKUL", "ArtykMinNarzut", "MIN_NARZUT"},
    {"ARTYKUL", "ArtykStanMinMaxRez", "STAN_MINIMALNY STAN_MAKSYMALNY", onceSaved},
    {"ARTYKUL", "ArtykCenEZ",
     "AKT_CEN_PRZY_DOSTAWIE DATA_ZM_CZ CENA_ZAKUPU_NETTO CENA_ZAKUPU_BRUTTO SYM_WAL C_ZAKUPU_NETTO_WAL C_ZAKUPU_BRUTTO_WAL"},
    {"ARTYKUL", "ArtykCenES", "ID_CENY_DOM"},
    {"ARTYKUL", "ArtykCenPromo", "PROMOCJA_OD PROMOCJA_DO PROMOCJA_PROCENT PROMOCJA_RABAT CENA_PROMOCJI_N CENA_PROMOCJI_B"},
    {"CENA_ARTYKULU", "ArtykCenES", "CENA_NETTO CENA_BRUTTO"},

    {"DOKUMENT_MAGAZYNOWY", "BlokDok", "DOK_ZABLOKOWANY DO_KSIEGOWANIA"},
    {"DOKUMENT_MAGAZYNOWY", "DokMagEdytDaty", "DATA"},
    {"DOKUMENT_MAGAZYNOWY", "DokMagEdytKontr", "ID_KONTRAHENTA", onceGiven},
    {"DOKUMENT_HANDLOWY", "BlokDok", "DOK_ZABLOKOWANY DO_KSIEGOWANIA"},
    {"DOKUMENT_HANDLOWY", "DokHandlEdytDaty", "DATA_WYSTAWIENIA DATA_SPRZEDAZY DATA_WPLYWU DATA_OTRZYMANIA"},
    {"DOKUMENT_HANDLOWY", "DokHandlFormaPlat", "FORMA_PLATNOSCI", byItsPicker},
    {"DOKUMENT_HANDLOWY", "DokHandlFormaPlat", "TERMIN_PLAT"},
    {"DOKUMENT_HANDLOWY", "DokHandlEdytRabat", "NARZUT_RABAT"},
    {"DOKUMENT_HANDLOWY", "DokHandlEdytKontr", "ID_KONTRAHENTA ID_PLATNIKA", onceGiven},
    {"ZAMOWIENIE", "BlokDok", "DOK_ZABLOKOWANY"},
    {"ZAMOWIENIE", "ZamNagEdytData", "DATA"},
    {"ZAMOWIENIE", "ZamNagEdytRabat", "RABAT_NARZUT"},
    {"ZAMOWIENIE", "DZamBufor", "TRYBREJESTRACJI"},

    {"KONTRAHENT", "EKontrHanBlok", "BLOKOWANIE ZABLOKOWANY"},
    {"KONTRAHENT", "EKontrHan", "LIMIT_KUPIECKI DNI_PO_TERMINIE ID_TABELI_ODSETEK ID_PLATNIKA ID_HANDLOWCA PRG_LOJAL PRG_LOJAL_KWOTA"},
    {"KONTRAHENT", "EKontrDomDok", "FORMA_PLATNOSCI TERMIN_NALEZNOSCI TERMIN_ZOBOWIAZAN DOMYSLNY_RABAT DOM_SYM_WAL PRIORYTET"},
    {"KONTRAHENT", "EKontrKlasyfikacja", "ID_KLASYFIKACJI", onceSaved},
    {"KONTRAHENT", "EKontrGrupaCeny", "ID_GRUPY", onceSaved},
};

bool receives(const PricedOn& document) { return document.kind == "PZ" || document.kind == "MP"; }
bool issues(const PricedOn& document) { return document.kind == "WZ" || document.kind == "MW"; }
bool bearsCosts(const PricedOn& document) { return issues(document) && document.valuation == "Z"; }

const GuardedColumns* guardOf(text table, text column)
{
    for (const GuardedColumns& one : guarded)
        if (same(one.table, table) && std::ranges::any_of(split(one.columns, ' '), [&](text known) { return same(known, column); }))
            return &one;
    return nullptr;
}

bool ofNewToo(const GuardedColumns& guard) { return guard.asked != onceSaved && guard.asked != onceGiven; }

template <class T> T in(const Field& field) { return field ? fromValue<T>(field.value()) : T(); }

// Its record names no warehouse: a price lies in that of its article.
bool isPrice(const GuardedColumns& guard) { return same(guard.table, CenaArtykulu::table); }
ref warehouseOf(ref article) { return database().value<ref>("select ID_MAGAZYNU from ARTYKUL where ID_ARTYKULU={}", article); }

}

std::span<const GuardedColumns> guardedColumns() { return guarded; }

text rightOfColumn(text table, text column)
{
    const GuardedColumns* guard = guardOf(table, column);
    return guard ? guard->right : "";
}

bool mayWrite(text table, text column, ref place, ref type)
{
    const text right = rightOfColumn(table, column);
    return right.empty() || may(right, place, type);
}

GuardedField::GuardedField(const FILEMANAGER& buffer, const Field& column)
    : guard(guardOf(buffer.table().writes, buffer.record().nameOf(column))), column(column)
{
    if (!guard) return;
    const Record record = buffer.record();
    id = buffer.id();
    state = record.field("FLAGA_STANU");
    place = record.field(isPrice(*guard) ? "ID_ARTYKULU" : "ID_MAGAZYNU");
    type = record.field("ID_TYPU");
    if (!same(guard->table, Zamowienie::table)) return;
    side = record.field("TYP");
    firm = record.field("ID_FIRMY");
}

text GuardedField::missing()
{
    if (!guard) return "";
    const bool isNew = in<ref>(id) == 0 || in<int>(state) == EditState::added;
    if ((isNew && !ofNewToo(*guard)) || (guard->asked == onceGiven && column.asNumber() == 0)) return "";
    const ref warehouse = isPrice(*guard) ? warehouseOf(in<ref>(place)) : in<ref>(place);
    return may(guard->right, warehouse, side ? typeOfOrder() : in<ref>(type)) ? "" : guard->right;
}

// An order bears its side alone.
ref GuardedField::typeOfOrder()
{
    if (const ref now = in<ref>(side), company = in<ref>(firm); now != sideOfType || company != firmOfType) {
        sideOfType = now;
        firmOfType = company;
        orderType = database().value<ref>("select ID_TYPU from TYP_DOKUMENTU_MAGAZYNOWEGO where ID_FIRMY={} and SYGNATURA={}", company,
                                          now == Zamowienie::fromCustomer ? "ZO" : "ZD");
    }
    return orderType;
}

std::string lackingEverywhere(text table, text column)
{
    const text right = rightOfColumn(table, column);
    return right.empty() || maySomewhere(right) ? "" : missingRight(right);
}

void bringWithinRights(FILEMANAGER& copy, const Record& fresh)
{
    const Record record = copy.record();
    const auto place = in<ref>(record.field("ID_MAGAZYNU"));
    for (const ColumnInfo& column : record.layout().columns)
        if (const GuardedColumns* guard = guardOf(copy.table().writes, column.name); guard && ofNewToo(*guard) && !may(guard->right, place))
            record.field(column.name).set(fresh.field(column.name).value());
}

// Whoever corrects prices need not be let sell at any.
constexpr text correctingPrices = "KorDokHandlCena";

text missingForPrice(const PricedOn& document)
{
    const auto lacks = [&](text right) { return !may(right, document.warehouse); };
    if (bearsCosts(document) && lacks("CenyDokMagWgCenZak")) return "CenyDokMagWgCenZak";
    if (document.corrected && !lacks(correctingPrices)) return "";
    if (issues(document)) return document.corrected ? correctingPrices : lacks("ArtykCenESDok") ? "ArtykCenESDok" : "";
    return receives(document) && lacks("ArtykCenEZDok") ? "ArtykCenEZDok" : "";
}

text missingForDiscount(const PricedOn& document)
{
    if (bearsCosts(document) && !may("CenyDokMagWgCenZak", document.warehouse)) return "CenyDokMagWgCenZak";
    if (document.corrected && may(correctingPrices, document.warehouse)) return "";
    return document.invoiced && !may("DokHandlEdytRabatPoz", document.warehouse) ? "DokHandlEdytRabatPoz" : "";
}
