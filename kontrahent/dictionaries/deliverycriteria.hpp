// The criteria of the list of an article's deliveries.
#pragma once
#include "platform/values/fields.hpp"

struct DeliveryCriteria : Group {
    static constexpr auto listKey = "DOSTAWA_BRW", fullRange = "pełny zakres";
    static constexpr auto documentRegister = "Dokument_magazynowy", positionRegister = "Pozycja_dokumentu_magazynowego";
    COLUMN(Text<30>,  NUMER);
    COLUMN(Text<19>,  OKRES_TERMINU);  // empty sets no bounds, as the full range
    COLUMN(date,      TERMIN_WAZNOSCI1);
    COLUMN(date,      TERMIN_WAZNOSCI2);
    COLUMN(Text<50>,  NUMER_SERII);
    COLUMN(Text<199>, UWAGI_POZYCJI);
    COLUMN(Text<99>,  KOD_EGZEMPLARZOWY);
    COLUMN(Text<30>,  NRDOKHANDL);
    COLUMN(Texts10,   TAB_USE);  // additional fields of the document, and their operators
    COLUMN(Texts10,   TAB_OPER);
    COLUMN(Texts10,   TAB_USE_POZ);  // of the position
    COLUMN(Texts10,   TAB_OPER_POZ);
    COLUMN(ref,       ID_FILTRAF8);
};

// Lets the user change the criteria (response 1 = changed), unless `silent` is 1. Answers their condition over the position `p`
// and `dm`, its document in DOKUMENT_MAGAZYNOWY_V; empty = all.
std::string FILTRDOSTAW(DeliveryCriteria&, byte silent);
