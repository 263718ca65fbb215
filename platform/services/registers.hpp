// The tables whose records can have additional fields, additional tables and a log of changes.
#pragma once
#include "platform/values/numbers.hpp"
#include "platform/values/texts.hpp"

struct Register {
    text table, keyColumn, caption;
};
inline constexpr Register registers[] = {
    {"Artykul", "ID_ARTYKULU", "Artykuły"},
    {"Kontrahent", "ID_KONTRAHENTA", "Kontrahenci"},
    {"Dokument_magazynowy", "ID_DOK_MAGAZYNOWEGO", "Dokumenty magazynowe"},
    {"Dokument_handlowy", "ID_DOKUMENTU_HANDLOWEGO", "Dokumenty handlowe"},
    {"Pozycja_dokumentu_magazynowego", "ID_POZ_DOK_MAG", "Pozycje dokumentów"},
    {"Zamowienie", "ID_ZAMOWIENIA", "Zamówienia"},
    {"Pozycja_zamowienia", "ID_POZYCJI_ZAMOWIENIA", "Pozycje zamówień"},
};
const Register& registerOf(text table);  // letter case ignored; throws for any other table
