#include "platform/services/fieldrights.hpp"
#include "platform/services/rights.hpp"
#include <algorithm>

namespace {

struct Guarded {
    text table, right, columns;  // parted by blanks
};
constexpr Guarded guarded[] = {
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
    {"DOKUMENT_HANDLOWY", "BlokDok", "DOK_ZABLOKOWANY DO_KSIEGOWANIA"},
    {"ZAMOWIENIE", "BlokDok", "DOK_ZABLOKOWANY DO_KSIEGOWANIA"},
    {"KONTRAHENT", "EKontrHanBlok", "BLOKOWANIE ZABLOKOWANY"},
    {"KONTRAHENT", "EKontrHan", "LIMIT_KUPIECKI DNI_PO_TERMINIE ID_TABELI_ODSETEK ID_PLATNIKA ID_HANDLOWCA PRG_LOJAL PRG_LOJAL_KWOTA"},
    {"KONTRAHENT", "EKontrDomDok", "FORMA_PLATNOSCI TERMIN_NALEZNOSCI TERMIN_ZOBOWIAZAN DOMYSLNY_RABAT DOM_SYM_WAL PRIORYTET"},
    {"KONTRAHENT", "EKontrKlasyfikacja", "ID_KLASYFIKACJI"},
    {"KONTRAHENT", "EKontrGrupaCeny", "ID_GRUPY"},
};

}

text rightOfColumn(text table, text column)
{
    for (const Guarded& one : guarded)
        if (same(one.table, table) && std::ranges::any_of(split(one.columns, ' '), [&](text known) { return same(known, column); }))
            return one.right;
    return "";
}

bool mayWrite(text table, text column, ref place)
{
    const text right = rightOfColumn(table, column);
    return right.empty() || may(right, place);
}

bool mayWrite(const FILEMANAGER& record, const Field& column, ref place)
{
    return mayWrite(record.table().name, record.record().nameOf(column), place);
}
