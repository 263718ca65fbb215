// A contact named by a task.
#pragma once
#include "platform/tables/record.hpp"

struct NostrelInterKontakt : Group {
    static constexpr auto table = "NOSTREL_INTER_KONTAKT";
    COLUMN(ref, ID_ZADANIA);  // NOSTREL_ZADANIE
    COLUMN(ref, ID_KONTAKTU);
    static constexpr TableKey keys[] = {{"NOSTREL_INTER_KONTAKT_ID", "ID_KONTAKTU"}};
};
