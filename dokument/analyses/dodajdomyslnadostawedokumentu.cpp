#include "dokument/analyses.hpp"
#include "platform/services/sql.hpp"

void DodajDomyslnaDostaweDokumentu(ref document, DocumentFamily family, ref contractor)
{
    if (document > 0 && contractor > 0) runOrWarn("call HX_DodajDomDostaweDlaDok({},{},{})", document, family, contractor);
}
