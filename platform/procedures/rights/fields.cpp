#include "platform/procedures/rights/fields.hpp"
#include "platform/procedures/rights/rights.hpp"
#include <algorithm>

namespace {

constexpr GuardedColumns guarded[] = {
    {"ARTYKUL", "BlokArt", "ZABLOKOWANY"},
    {"ARTYKUL", "ArtykFIFOLIFO", "ZASADA_ZDEJMOWANIA_ZE_STANU"},
    {"ARTYKUL", "ArtykMinNarzut", "MIN_NARZUT"},
    {"ARTYKUL", "ArtykStanMinMaxRez", "STAN_MINIMALNY STAN_MAKSYMALNY"},
    {"ARTYKUL", "ArtykCenEZ",
     "AKT_CEN_PRZY_DOSTAWIE DATA_ZM_CZ CENA_ZAKUPU_NETTO CENA_ZAKUPU_BRUTTO SYM_WAL C_ZAKUPU_NETTO_WAL C_ZAKUPU_BRUTTO_WAL"},
    {"ARTYKUL", "ArtykCenES", "ID_CENY_DOM"},
    {"ARTYKUL", "ArtykCenPromo", "PROMOCJA_OD PROMOCJA_DO PROMOCJA_PROCENT PROMOCJA_RABAT CENA_PROMOCJI_N CENA_PROMOCJI_B"},
    {"CENA_ARTYKULU", "ArtykCenES", "CENA_NETTO CENA_BRUTTO"},

    {"DOKUMENT_MAGAZYNOWY", "BlokDok", "DOK_ZABLOKOWANY DO_KSIEGOWANIA"},
    {"DOKUMENT_MAGAZYNOWY", "DokMagEdytDaty", "DATA DATA_VAT"},
    {"DOKUMENT_HANDLOWY", "BlokDok", "DOK_ZABLOKOWANY DO_KSIEGOWANIA"},
    {"DOKUMENT_HANDLOWY", "DokHandlEdytDaty", "DATA_WYSTAWIENIA DATA_SPRZEDAZY DATA_WPLYWU DATA_OTRZYMANIA"},
    {"DOKUMENT_HANDLOWY", "DokHandlFormaPlat", "FORMA_PLATNOSCI TERMIN_PLAT"},
    {"DOKUMENT_HANDLOWY", "DokHandlEdytRabat", "NARZUT_RABAT"},
    {"ZAMOWIENIE", "BlokDok", "DOK_ZABLOKOWANY"},
    {"ZAMOWIENIE", "ZamNagEdytData", "DATA"},
    {"ZAMOWIENIE", "ZamNagEdytRabat", "RABAT_NARZUT"},
    {"ZAMOWIENIE", "DZamBufor", "TRYBREJESTRACJI"},

    {"KONTRAHENT", "EKontrHanBlok", "BLOKOWANIE ZABLOKOWANY"},
    {"KONTRAHENT", "EKontrHan", "LIMIT_KUPIECKI DNI_PO_TERMINIE ID_TABELI_ODSETEK ID_PLATNIKA ID_HANDLOWCA PRG_LOJAL PRG_LOJAL_KWOTA"},
    {"KONTRAHENT", "EKontrDomDok", "FORMA_PLATNOSCI TERMIN_NALEZNOSCI TERMIN_ZOBOWIAZAN DOMYSLNY_RABAT DOM_SYM_WAL PRIORYTET"},
    {"KONTRAHENT", "EKontrKlasyfikacja", "ID_KLASYFIKACJI"},
    {"KONTRAHENT", "EKontrGrupaCeny", "ID_GRUPY"},
};

bool receives(const PricedOn& document) { return document.kind == "PZ" || document.kind == "MP"; }
bool issues(const PricedOn& document) { return document.kind == "WZ" || document.kind == "MW"; }
bool bearsCosts(const PricedOn& document) { return issues(document) && document.valuation == "Z"; }

}

std::span<const GuardedColumns> guardedColumns() { return guarded; }

text rightOfColumn(text table, text column)
{
    for (const GuardedColumns& one : guarded)
        if (same(one.table, table) && std::ranges::any_of(split(one.columns, ' '), [&](text known) { return same(known, column); }))
            return one.right;
    return "";
}

bool mayWrite(text table, text column, ref place, ref type)
{
    const text right = rightOfColumn(table, column);
    return right.empty() || may(right, place, type);
}

bool mayWrite(const FILEMANAGER& record, const Field& column, ref place, ref type)
{
    return mayWrite(record.table().writes, record.record().nameOf(column), place, type);
}

void bringWithinRights(FILEMANAGER& copy, const Record& fresh, ref place)
{
    const Record record = copy.record();
    for (const ColumnInfo& column : record.layout().columns)
        if (!mayWrite(copy.table().writes, column.name, place)) record.field(column.name).set(fresh.field(column.name).value());
}

text missingForPrice(const PricedOn& document)
{
    const auto lacks = [&](text right) { return !may(right, document.warehouse); };
    if (bearsCosts(document) && lacks("CenyDokMagWgCenZak")) return "CenyDokMagWgCenZak";
    if (issues(document) && lacks("ArtykCenESDok")) return "ArtykCenESDok";
    if (receives(document) && lacks("ArtykCenEZDok")) return "ArtykCenEZDok";
    return document.corrected && issues(document) && lacks("KorDokHandlCena") ? "KorDokHandlCena" : "";
}

text missingForDiscount(const PricedOn& document)
{
    if (bearsCosts(document) && !may("CenyDokMagWgCenZak", document.warehouse)) return "CenyDokMagWgCenZak";
    return document.invoiced && !may("DokHandlEdytRabatPoz", document.warehouse) ? "DokHandlEdytRabatPoz" : "";
}
