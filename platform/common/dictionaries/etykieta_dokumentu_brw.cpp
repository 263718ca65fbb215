#include "platform/common/dictionaries/dictionary.hpp"
#include "platform/common/dictionaries/pickers.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/etykieta_dokumentu.hpp"

namespace {
void showColours(Row& row)
{
    row.colour = row.selectedColour = ETYD.KOLOR_NAPISU;
    row.background = row.selectedBackground = ETYD.KOLOR_TLA;
}

void prepareLabel(byte request)
{
    if (request == insertRecord) ETYD.KOLOR_TLA = rgb(255, 242, 170);
}

void readLabels(byte)
{
    const auto labels = records<LabelColours>("select ID_ETYKIETY, KOLOR_NAPISU, KOLOR_TLA from ETYKIETA_DOKUMENTU");
    ETYKIETYTABDOD.assign(labels.begin(), labels.end());
}
}

void ETYKIETA_DOKUMENTU_BRW(text kind)
{
    std::string ofKind(kind);
    DictionaryWindow({.procedure = "Etykieta_Dokumentu_Brw",
                      .title = "Etykiety",
                      .formTitle = "Etykieta",
                      .record = ETYD,
                      .columns = {{"Nazwa", ETYD.NAZWA}},
                      .list = {.sorts = {{"nazwa", {ETYD.NAZWA}}}, .range = {{ETYD.RODZAJ, ofKind}}, .row = showColours},
                      .inputs = {{"&Nazwa", ETYD.NAZWA, Dictionary::unique},
                                 {"Kolor na&pisu", ETYD.KOLOR_NAPISU, Dictionary::optional, Dictionary::Look::Colour},
                                 {"Kolor &tła", ETYD.KOLOR_TLA, Dictionary::optional, Dictionary::Look::Colour}},
                      .rights = only("Konfig"),
                      .uses = {{"ID_ETYKIETY"}},
                      .prepare = prepareLabel,
                      .fault = [] { return ETYD.KOLOR_NAPISU == ETYD.KOLOR_TLA ? "Napis musi mieć inny kolor niż tło!" : ""; },
                      .stored = readLabels,
                      .sample =
                          [] {
                              return screen::Style{ETYD.KOLOR_NAPISU, ETYD.KOLOR_TLA};
                          }})
        .Run();
}
