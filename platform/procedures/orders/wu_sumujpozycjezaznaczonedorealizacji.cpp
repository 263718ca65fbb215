// Net and gross value of what is chosen of the marked positions.
#include "platform/procedures/common/rows.hpp"

namespace {
struct Arguments : Group {
    COLUMN(ref,   user);
    COLUMN(int32, marks);
};

Rows sum(Server& db, const Arguments& a)
{
    return db.run("select round(total(WARTOSC_NETTO_REALIZACJA), 2), round(total(WARTOSC_BRUTTO_REALIZACJA), 2) from POZYCJA_ZAMOWIENIA_V"
                  " where ID_POZYCJI_ZAMOWIENIA in "
                  + marked(a.marks, a.user));
}
const Procedure registered{"WU_SumujPozycjeZaznaczoneDoRealizacji", sum};
}
