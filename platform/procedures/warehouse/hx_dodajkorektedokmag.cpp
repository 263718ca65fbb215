// Opens the next correction of a receipt or an issue, with the positions as they stand; answers its id.
#include "platform/procedures/warehouse/corrections.hpp"

namespace {
struct Arguments : Group {
    COLUMN(ref,  document);
    COLUMN(date, day);
    COLUMN(ref,  user);
    COLUMN(ref,  employee);
};

Rows add(Server& db, const Arguments& a)
{
    demandRight("KorDokMag", "Brak uprawnień na dostęp do korekt dokumentów magazynowych!");
    return Rows::of(corrections::add(db, a.document, a.day, a.user, a.employee));
}
const Procedure registered{"HX_DodajKorekteDokMag", add};
}
