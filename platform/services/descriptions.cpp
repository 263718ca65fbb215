#include "platform/services/descriptions.hpp"
#include "platform/services/sql.hpp"

std::string DOMYSLNYOPISDOK(int32 documentClass, ref typeOrDirection)
{
    return one<std::string>("select top 1 OPIS from OPIS_DOK_POZ_FIN where RODZAJ={} and ID_TYPU in (0, {}) and DOMYSLNY=1"
                            " order by ID_TYPU desc, ID_OPISU desc",
                            documentClass, typeOrDirection);
}

std::string PODAJOPISSTATUSUZAMOWIENIA(text letter, text)
{
    return one<std::string>("select NAZWA from SLOWNIK_STATUSOW where LITERA={}", letter);
}
