// A configuration value (POBIERZPARAMKONF).
#pragma once
#include "platform/tables/record.hpp"

struct ParametrKonfiguracji : Group {
    static constexpr auto table = "PARAMETR_KONFIGURACJI";
    COLUMN(Text<1>,     ZAKRES);              // 's' company, 'u' user
    COLUMN(ref,         ID_FIRMY, "zero");        // 0 in scope 'u'
    COLUMN(ref,         ID_UZYTKOWNIKA, "zero");  // 0 in scope 's'
    COLUMN(Text<50>,    KLUCZ);
    COLUMN(std::string, WARTOSC);
    static constexpr TableKey keys[] = {
        {"PK_PARAMETR_KONFIGURACJI", "ZAKRES, ID_FIRMY, ID_UZYTKOWNIKA, KLUCZ", TableKey::Unique},
    };
};
