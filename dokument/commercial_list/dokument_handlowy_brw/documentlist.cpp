#include "dokument/commercial_list/dokument_handlowy_brw/documentlist.hpp"
#include "dokument/frame/lists/documentregister.hpp"
#include "platform/procedures/commercial/invoices.hpp"
#include "platform/services/documentrights.hpp"
#include "platform/services/remainders.hpp"
#include "platform/tables/dokument_handlowy.hpp"

namespace commercial_list {
namespace {

std::vector<Column> documentColumns(ComputedColumns& computed)
{
    std::vector<Column> all{
        {.field = DOKH.ID_DOKUMENTU_HANDLOWEGO, .picture = Column::iconOnly, .fixed = true},
        {"Numer", DOKH.NUMER, "", 16},
        {"Data", DOKH.DATA_WYSTAWIENIA},
        {"Kontrahent", DOKH.KONTRAHENT, "", 26},
        {"Wartość netto", DOKH.WARTOSC_NETTO, amountPicture},
        {"Wartość VAT", computed.WARTOSC_VAT, amountPicture},
        {"Wartość brutto", DOKH.WARTOSC_BRUTTO, amountPicture},
        {"Pozostało", DOKH.POZOSTALO, amountPicture},
        {"Nr paragonu/podstawy", DOKH.NUMER_PARAGONU, "", 21},
        {"Uwagi", DOKH.UWAGI, "@s255", 30},
        {"Wal.", DOKH.SYM_WAL},
        {"Wartość netto wal.", DOKH.WARTOSC_NETTO_WAL, amountPicture},
        {"Wartość brutto wal.", DOKH.WARTOSC_BRUTTO_WAL, amountPicture},
        {"Pozostało wal.", DOKH.POZOSTALO_WAL, amountPicture},
        {"Data sprzedaży", DOKH.DATA_SPRZEDAZY},
        {"Magazyn", DOKH.MAGAZYN, "", 18},
        {.header = "F.", .field = DOKH.FISKALNY_OK, .picture = Column::iconOnly, .tip = "Dokument zafiskalizowany"},
    };
    document_list::addAdditionalColumns(all, DOKH.record());
    all.insert(all.end(), {
                              {"Wyróżnik", DOKH.WYROZNIK, "", 16},
                              {"Płatnik", DOKH.PLATNIK, "", 26},
                              {.header = "RD", .field = computed.RD, .width = 4, .tip = "Rodzaj dokumentu"},
                              {.header = "Zał.", .field = DOKH.LICZBA_ZALACZNIKOW, .picture = "@n2b", .width = 6, .tip = "Załączniki"},
                              {"Kurs wal.", DOKH.PRZELICZNIK_WAL, "@n12_`6"},
                              {"Kod kreskowy", DOKH.KOD_KRESKOWY, "", 16},
                              {"Data otrzymania", DOKH.DATA_OTRZYMANIA},
                              {"Pracownik", DOKH.PRACOWNIK, "", 22},
                          });
    return all;
}

// An order by amount leaves out those that are hidden: their places would give them away.
std::vector<SortOrder> documentSorts()
{
    return {{"numer", {DOKH.NUMER}},
            {"data wystawienia", {DOKH.DATA_WYSTAWIENIA}},
            {"kontrahent", {DOKH.KONTRAHENT}},
            {.name = "kwota", .fields = {DOKH.WARTOSC_NETTO}, .condition = invoicePricesVisible()},
            {"kontrahent (intuicja)", {DOKH.KONTRAHENT}, Locator::Contains},
            {"płatnik", {DOKH.PLATNIK}},
            {"płatnik (intuicja)", {DOKH.PLATNIK}, Locator::Contains},
            {"wyróżnik", {DOKH.WYROZNIK}},
            {"numer (intuicja)", {DOKH.NUMER}, Locator::Contains},
            {.name = "kod kreskowy", .fields = {DOKH.KOD_KRESKOWY}, .locator = Locator::Contains, .marksWhileTyping = true},
            {"data otrzymania", {DOKH.DATA_OTRZYMANIA}},
            {"pracownik", {DOKH.PRACOWNIK}}};
}

int32 stateColour()
{
    namespace Colour = document_list::StateColour;
    if (DOKH.TRYBREJESTRACJI != invoices::ordinary && DOKH.TRYBREJESTRACJI != invoices::advance) return Colour::unregistered;
    if (DOKH.DOK_ZAKSIEGOWANY) return Colour::posted;
    if (DOKH.DO_KSIEGOWANIA) return Colour::toPost;
    return DOKH.DOK_ZABLOKOWANY ? Colour::blocked : noColour;
}

std::string kindInShort()
{
    const bool invoice = DOKH.SYGNATURA == "FV";
    if (invoice && DOKH.ID_FZAL_ORG) return "FZA";
    if (invoice && DOKH.DOK_WAL) return "FWA";
    if (DOKH.ID_KOREKTY_ZBIORCZEJ == DOKH.ID_DOKUMENTU_HANDLOWEGO) return "KZ";
    if (DOKH.SYGNATURA == "FVk") return "Fk";
    if (!invoice) return std::string(cut(DOKH.SYGNATURA, 3));
    return DOKH.TRYBREJESTRACJI == invoices::pattern ? "SZ" : DOKH.TRYBREJESTRACJI == invoices::unregistered ? "FNR" : "F";
}

}

// "+0" leaves the choice of the key to the order.
DocumentList::DocumentList(WINDOWMANAGER& window, Handler form)
    : Browse(window, DOKH, documentColumns(*this),
             {.sorts = documentSorts(),
              .filter = sqlText("A.ID_FIRMY+0={}", GLO::ID_FIRMY),
              .row = {this, &DocumentList::fillRow},
              .form = {askedByWindow, std::move(form)},
              .layoutKey = "Dokument_Handlowy_Brw"})
{}

void DocumentList::fillRow(Row& row)
{
    presentRemainder(DOKH);
    WARTOSC_VAT = DOKH.WARTOSC_BRUTTO - DOKH.WARTOSC_NETTO;
    RD = kindInShort();
    document_list::colourDocument(row, DOKH.record(), stateColour());
    if (DOKH.FISKALNY_OK) row[DOKH.FISKALNY_OK].icon = "fiskal";
    if (DOKH.LICZBA_ZALACZNIKOW > 0) row[DOKH.LICZBA_ZALACZNIKOW].icon = "zalaczniki";
}

}
