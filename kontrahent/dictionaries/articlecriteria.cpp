// The kept criteria of the article filter, and how they travel: as XML to other libraries, and from a saved filter.
#include "kontrahent/dictionaries/articlecriteria.hpp"
#include "kontrahent/articles.hpp"
#include "platform/kadris/window.hpp"
#include "platform/services/documentrights.hpp"
#include "platform/services/filters.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/session.hpp"
#include "platform/services/sql.hpp"

ArticleCriteria FA;
const OfUser articleFilter{FA};

void ArticleCriteria::fillBlanks()
{
    const std::pair<Field, text> words[] = {{RODZAJ, everything}, {TYP_INDEKSU, noIndex}, {VATS, anyRate},
                                            {VATZ, anyRate},      {CENA_NB, "netto"},     {STAN_ILOSC, "stan"},
                                            {ODMINMAX, "min"},    {DOMINMAX, "min"},      {PRZY_ROZ_KONTRAHENTA, everything}};
    for (const auto& [field, word] : words)
        if (CLIP(field.asText()).empty()) field.set(toValue(word));
}

void ArticleCriteria::readBranch()
{
    for (auto& [name, level, code] : rows<std::string, byte, std::string>(
             "select NAZWA, POZIOM, KOD_TREE from KATEGORIA_ARTYKULU_TREE where ID_KATEGORII_TREE={}", TREE_ID_KATEGORII)) {
        TREE_NAZWA_KATEGORII = name;
        TREE_POZIOM = level;
        TREE_KOD = code;
    }
}

void ArticleCriteria::keepToRights(ref warehouse, bool stockWithheld)
{
    const bool seesPurchasePrices = may("ArtykCenOZ", warehouse);
    if (!seesPurchasePrices) CZY_CENAZ = 0;
    if (!seesPurchasePrices || !maySeeSalePrices(warehouse)) NARZUT_CENY = 0;  // of two prices and their ratio, two give the third
    bool seesStock = !stockWithheld && may("ArtykOgladStanow", warehouse);
    if (seesStock || (STAN_ILOSC != "stan" && STAN_ILOSC != "ilość dostępna")) return;
    if (CZY_STAN) MIN_MAX_0 = 0;  // without the range it would become a criterion of its own
    CZY_STAN = 0;
    STAN_ILOSC = "zarezerwowano";
}

ArticleCriteria defaultArticleCriteria()
{
    ArticleCriteria criteria;
    criteria.fillBlanks();
    return criteria;
}

std::string POBIERZFA()
{
    if (FA.RODZAJ.blank()) USTAWFA("");
    return GRUPADOXML(FA);
}

void USTAWFA(text xml)
{
    if (CLIP(xml).empty()) FA = defaultArticleCriteria();
    else XMLDOGRUPY(xml, FA);
}

byte WYBIERZFILTRF8ZLISTY(std::string& condition)
{
    constexpr byte loadFilter = 14;
    GLOBALREQUEST = loadFilter;
    LISTAFILTROWAPLIKACJI_BRW(articleFilterKey, FA);
    if (GLOBALRESPONSE != completed) return cancelled;
    condition = BUDUJFILTRARTYKULU();
    return completed;
}
