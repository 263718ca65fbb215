// A standard text for documents and positions.
#pragma once
#include "platform/tables/record.hpp"

struct OpisDokPozFin : Group {
    static constexpr auto table = "OPIS_DOK_POZ_FIN";
    COLUMN(ref,        ID_OPISU, "key");
    COLUMN(int32,      RODZAJ);         // class: 2 commercial, 4 warehouse document, 6 order, 14 position, 200 order position
    COLUMN(ref,        ID_TYPU, "zero");  // document type; an order's direction for 6; 0 = any
    COLUMN(Text<1000>, OPIS);
    COLUMN(byte,       DOMYSLNY);  // 1 = given by DOMYSLNYOPISDOK
    static constexpr TableKey keys[] = {{"OPIS_DOK_POZ_FIN_RODZAJ", "RODZAJ, ID_TYPU"}};
};
extern thread_local Buffer<OpisDokPozFin> ODPF;
