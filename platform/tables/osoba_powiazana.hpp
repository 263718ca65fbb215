// A person who receives goods or documents for a contractor.
#pragma once
#include "platform/tables/record.hpp"

struct OsobaPowiazana : Group {
    static constexpr auto table = "OSOBA_POWIAZANA";
    COLUMN(ref,      ID_OSOBY, "key");
    COLUMN(ref,      ID_KONTRAHENTA);
    COLUMN(Text<50>, NAZWA);
    COLUMN(Text<50>, FUNKCJA);  // 'Odbiorca'
    COLUMN(int32,    DOKUMENT);    // a MarkKind; who receives commercial documents also receives goods
    COLUMN(byte,     CZY_DOMYSLNY);
    static constexpr TableKey keys[] = {{"OSOBA_POWIAZANA_IDKON", "ID_KONTRAHENTA, NAZWA"}};
};
extern thread_local Buffer<OsobaPowiazana> OSOP;
