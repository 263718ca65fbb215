#include "kontrahent/articles.hpp"
#include "kontrahent/articles/artykul_upd/basicspage.hpp"
#include "kontrahent/dictionaries.hpp"
#include "kontrahent/prices.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/kategoria_artykulu.hpp"
#include "platform/tables/kategoria_artykulu_tree.hpp"

namespace article_form {

void Categories::open()
{
    flatName = one<std::string>("select NAZWA from KATEGORIA_ARTYKULU where ID_KATEGORII={}", ART.ID_KATEGORII);
    Flat.Value.disabled = editing.restricted();
    editing.clears(Branch, [this] {
        ART.ID_KATEGORII_TREE = 0;
        showBranch();
    });
    showBranch();
}

// The list may have shown another warehouse since the category was chosen in it.
void Categories::takeFromList()
{
    constexpr int32 flatShown = 1, treeShown = 2;
    const int32 shown = GLO::ID_KATEGORII ? windowNumber("Artykul_Brw", "kategoria") : treeShown;
    ref category;
    if (shown == flatShown) category = GLO::ID_KATEGORII;
    if (shown == treeShown) {
        if (KATTREE.read(GLO::ID_KATEGORII) == 0 && KATTREE.ID_MAGAZYNU == ART.ID_MAGAZYNU) ART.ID_KATEGORII_TREE = GLO::ID_KATEGORII;
        category = one<ref>("select top 1 ID_KATEGORII from KATEGORIA_ARTYKULU where ID_MAGAZYNU={} and DOMYSLNA=1", ART.ID_MAGAZYNU);
    }
    if (KATART.read(category) == 0 && KATART.ID_MAGAZYNU == ART.ID_MAGAZYNU) takeFlat();
}

void Categories::chooseFlat()
{
    auto picker = [] {
        KATART.read(ART.ID_KATEGORII);
        KATEGORIA_ARTYKULOW_BRW(ART.ID_MAGAZYNU);
    };
    if (editing.picks(Flat, picker)) takeFlat();
}

void Categories::takeFlat()
{
    const KategoriaArtykulu chosen = KATART;
    const bool another = chosen.ID_KATEGORII != ART.ID_KATEGORII;
    if (another && !editing.adds() && lossOfPricesRefused(chosen.ID_KATEGORII, sqlText("({})", ART.ID_ARTYKULU))) return;
    if (another && ART.ID_KATEGORII && !(ART.INDEKS_KATALOGOWY.blank() && ART.INDEKS_HANDLOWY.blank())
        && confirmed("Czy zaproponować nowe indeksy katalogowy i handlowy?"))
        ART.INDEKS_KATALOGOWY = ART.INDEKS_HANDLOWY = "";
    ART.ID_KATEGORII = chosen.ID_KATEGORII;
    ART.ID_CENY_DOM = chosen.ID_DOMYSLNEJ_CENY;
    flatName = chosen.NAZWA;
    const std::string vatBefore = ART.VAT_ZAKUPU + "/" + ART.VAT_SPRZEDAZY;
    if (editing.adds() && !chosen.KOD_VAT.blank() && !VATQ.find(&VatRate::KOD, chosen.KOD_VAT))
        return MSG_OSTRZEZENIE("Nie znaleziono stawki VAT " + CLIP(chosen.KOD_VAT)
                               + " ustawionej w kategorii asortymentowej lub stawka VAT jest nieaktywna.");
    if (editing.adds() && !isPackaging()) {
        if (!chosen.KOD_VAT.blank()) ART.VAT_SPRZEDAZY = chosen.KOD_VAT;
        if (!chosen.KOD_VAT_ZAK.blank() && !ART.MARZOWY) ART.VAT_ZAKUPU = chosen.KOD_VAT_ZAK;
    }
    if (another || vatBefore != ART.VAT_ZAKUPU + "/" + ART.VAT_SPRZEDAZY) prices.categoryChanged();
    numbers.fillEmptyIndexes(chosen, TakenNumbers::Which::automatic);
}

void Categories::chooseBranch()
{
    auto picker = [] {
        KATTREE.read(ART.ID_KATEGORII_TREE);
        KATEGORIA_ARTYKULOW_TREE_BRW(ART.ID_MAGAZYNU);
    };
    if (!editing.picks(Branch, picker)) return;
    if (!branchRefused(KATTREE.ID_KATEGORII_TREE)) ART.ID_KATEGORII_TREE = KATTREE.ID_KATEGORII_TREE;
    showBranch();
}

bool Categories::branchObjected()
{
    if (!ART.ID_KATEGORII_TREE || !branchRefused(ART.ID_KATEGORII_TREE)) return false;
    window.select(Branch.Pick);
    return true;
}

void Categories::showBranch()
{
    if (KATTREE.read(ART.ID_KATEGORII_TREE) != 0) ART.ID_KATEGORII_TREE = 0;
    branchName = ART.ID_KATEGORII_TREE ? CLIP(KATTREE.NAZWA) : "";
    Branch.Value.tip =
        ART.ID_KATEGORII_TREE ? one<std::string>("select dbo.HX_Func_PodajNazweDrzewiastaKatTree({}, 200)", ART.ID_KATEGORII_TREE) : "";
}

}
