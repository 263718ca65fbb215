// A contractor list attached to a serial-document template.
#pragma once
#include "platform/tables/record.hpp"

struct TorvanListySzablonowDokser : Group {
    static constexpr auto table = "TORVAN_LISTY_SZABLONOW_DOKSER";
    COLUMN(ref, ID_SZABLONU);  // a commercial document
    COLUMN(ref, ID_LISTY);
    static constexpr TableKey keys[] = {{"PK_IDLISTY_SZABLON", "ID_LISTY, ID_SZABLONU", TableKey::Unique}};
};
extern thread_local Buffer<TorvanListySzablonowDokser> LSD;
