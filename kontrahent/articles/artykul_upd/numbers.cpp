#include "kontrahent/articles/artykul_upd/numbers.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/artykul.hpp"
#include "platform/tables/globals.hpp"
#include "platform/tables/kategoria_artykulu.hpp"

namespace article_form {

void TakenNumbers::fillEmptyIndexes(const KategoriaArtykulu& category, Which which)
{
    giveBackUnused();
    auto mask = [&](text setting, text own) { return which == Which::both || settingIs("s", setting, "automatyczna") ? own : ""; };
    auto found = tryRows<std::string, std::string, std::int64_t, std::int64_t>(
        "call QZ_NadajIndeksKatalogowy({}, {}, {}, {}, {}, {}, {})", GLO::ID_FIRMY, ART.ID_MAGAZYNU, category.ID_KATEGORII,
        mask("NumNumKatArt", category.MASKA_I_KATALOG), mask("NumNumHandArt", category.MASKA_I_HANDL), ART.INDEKS_KATALOGOWY,
        ART.INDEKS_HANDLOWY);
    if (found.empty()) return MSG_OSTRZEZENIE(FILEERRORMSG());
    auto& [catalogue, trade, catalogueNumber, tradeNumber] = found[0];
    auto keep = [&](articles::Series series, const articles::Numbered& index) {
        if (index.number) taken.push_back({{series, GLO::ID_FIRMY, ART.ID_MAGAZYNU, category.ID_KATEGORII}, index});
    };
    keep(articles::catalogueIndex, {ART.INDEKS_KATALOGOWY = catalogue, catalogueNumber});
    keep(articles::tradeIndex, {ART.INDEKS_HANDLOWY = trade, tradeNumber});
}

void TakenNumbers::generateBarcode()
{
    auto found = tryRows<std::string, std::int64_t>("call HX_GenerujKodKreskowy_Server({}, {}, {}, 0)", GLO::ID_FIRMY, ART.ID_MAGAZYNU,
                                                    ART.ID_ARTYKULU);
    if (found.empty()) return MSG_OSTRZEZENIE(FILEERRORMSG());
    auto& [code, number] = found[0];
    ART.KOD_KRESKOWY = code;
    taken.push_back({{articles::barcode, GLO::ID_FIRMY}, {code, number}});
}

void TakenNumbers::giveBackUnused()
{
    giveBack([](const Taken& one) {
        if (one.counter.series == articles::barcode) return false;
        return (one.counter.series == articles::catalogueIndex ? ART.INDEKS_KATALOGOWY : ART.INDEKS_HANDLOWY) != one.numbered.shown;
    });
}

void TakenNumbers::giveBackAll()
{
    giveBack([](const Taken&) { return true; });
}

void TakenNumbers::giveBack(const std::function<bool(const Taken&)>& which)
{
    for (const Taken& one : taken)
        if (const articles::Counter& of = one.counter; which(one))
            runOrWarn("call CofnijNumeracje({}, {}, {}, {}, 0, {})", of.company, of.warehouse, +of.series, of.category,
                      one.numbered.number);
    std::erase_if(taken, which);
}

}
