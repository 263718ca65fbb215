// A right granted to a user or a group.
#pragma once
#include "platform/tables/record.hpp"

struct Uprawnienie : Group {
    static constexpr auto table = "UPRAWNIENIE";
    COLUMN(ref,      ID_UPRAWNIENIA, "key");
    COLUMN(ref,      ID_UZYTKOWNIKA);
    COLUMN(ref,      ID_GRUPY);
    COLUMN(Text<30>, KOD);            // 'DDokMag', 'OKontr'
    COLUMN(ref,      ID_MIEJSCA, "zero");  // warehouse, till for DDokFinKas, company for EKontr and its kin; 0 = all
    COLUMN(ref,      ID_TYPU, "zero");     // document type; 0 = all
    COLUMN(byte,     TYLKO_WLASNE);       // 1 = only documents entered by the user
    COLUMN(ref,      ID_LISTY);            // the right covers only the objects of this list
    static constexpr TableKey keys[] = {{"UPRAWNIENIE_KOD", "KOD, ID_UZYTKOWNIKA, ID_GRUPY"}};
};
