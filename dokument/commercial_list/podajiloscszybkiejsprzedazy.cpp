#include "dokument/commercial.hpp"
#include "platform/services/settings.hpp"
#include "platform/tables/globals.hpp"

void PodajIloscSzybkiejSprzedazy(DocumentFamily family, byte& quick, decimal& quantity)
{
    if (quick == 1 && quantity != 0) return;
    if (family == DocumentFamily::warehouse || family == DocumentFamily::commercial) {
        quick = quick == 1 || settingIs("u", family == DocumentFamily::warehouse ? "SzybkaSprzedazM" : "SzybkaSprzedazH");
        if (quick) quantity = 1;
    }
    if (GLO::N_ILOSC_KRES > 0) quantity = GLO::N_ILOSC_KRES;
}
