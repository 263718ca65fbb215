// A position that a cost component weighs on.
#pragma once
#include "platform/tables/record.hpp"

struct InterKosztPoz : Group {
    static constexpr auto table = "INTER_KOSZT_POZ";
    COLUMN(ref, ID_KOSZTU);
    COLUMN(ref, ID_POZ_DOK_MAG);
    static constexpr TableKey keys[] = {{"PK_INTER_KOSZT_POZ", "ID_KOSZTU, ID_POZ_DOK_MAG", TableKey::Unique},
                                        {"INTER_KOSZT_POZ_POZYCJA", "ID_POZ_DOK_MAG"}};
};
