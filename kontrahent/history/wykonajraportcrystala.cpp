// The reports of the articles' windows are printouts like all others.
#include "kontrahent/dictionaries.hpp"
#include "platform/common/printouts/printouts.hpp"
#include "platform/services/rights.hpp"
#include "platform/tables/globals.hpp"

void WYKONAJRAPORTCRYSTALA(text parameter, text report)
{
    if (mayOrWarned("OArtyk", "Nie masz odpowiednich uprawnień aby wykonać ten raport!", GLO::ID_MAGAZYNU))
        WYBIERZ_RAPORT(report, "", fromValue<ref>(std::string(parameter)));
}
