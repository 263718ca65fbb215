#include "kontrahent/dictionaries.hpp"
#include "platform/services/sql.hpp"

void OPISPOZZKODUKRES(ref position, text kind, text description)
{
    runOrWarn(kind == "d" ? "update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set OPIS={} where ID_POZ_DOK_MAG={}"
                          : "update POZYCJA_ZAMOWIENIA set OPIS={} where ID_POZYCJI_ZAMOWIENIA={}",
              Text<500>(description), position);
}
