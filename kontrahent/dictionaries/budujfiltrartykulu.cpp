// The condition that the criteria of the article filter make.
#include "kontrahent/articlecriterion.hpp"
#include "kontrahent/articles.hpp"
#include "kontrahent/dictionaries/articlecriteria.hpp"
#include "kontrahent/dictionaries/tradedwith.hpp"
#include "platform/procedures/articles/categorytree.hpp"
#include "platform/services/additionalfields.hpp"
#include "platform/services/conditions.hpp"
#include "platform/tables/globals.hpp"

namespace {

using Criteria = ArticleCriteria;

constexpr text positions = "select p.id_artykulu from pozycja_dokumentu_magazynowego p with (nolock)";

void addIdentity(Conditions& all, const Criteria& c)
{
    all.begins("A.NAZWA", c.NAZWA).begins("A.NAZWA2", c.NAZWACD).begins("A.NAZWA_ORYG", c.NAZWAORYG);
    if (c.TYP_INDEKSU == "katalogowy") all.begins("A.INDEKS_KATALOGOWY", c.POLE_INDEKSU);
    if (c.TYP_INDEKSU == "handlowy") all.begins("A.INDEKS_HANDLOWY", c.POLE_INDEKSU);
    if (c.TYP_INDEKSU == "kod kreskowy") all.begins("A.KOD_KRESKOWY", c.POLE_INDEKSU);
    if (c.RODZAJ != c.everything) all.equals("A.RODZAJ", c.RODZAJ);
    all.when(!c.KATEGORIANAZ.blank(), "A.ID_KATEGORII={}", c.KATEGORIAID)
        .when(c.TREE_ID_KATEGORII > 0,
              "A.ID_KATEGORII_TREE in (select ID_KATEGORII_TREE from KATEGORIA_ARTYKULU_TREE with (nolock) where KOD_TREE like {}"
              " and ID_MAGAZYNU=(select ID_MAGAZYNU from KATEGORIA_ARTYKULU_TREE where ID_KATEGORII_TREE={}))",
              articles::codesFrom(c.TREE_KOD, c.TREE_POZIOM), c.TREE_ID_KATEGORII);
}

void addTaxesAndChannels(Conditions& all, const Criteria& c)
{
    constexpr byte inAnyShop = 5;
    if (c.CZY_VATZ && c.VATZ != c.anyRate) all.equals("A.VAT_ZAKUPU", c.VATZ);
    all.oneOf(c.ODWROTNY, {"A.odwrotny=1", "A.odwrotny=2", "A.odwrotny=0"})
        .when(c.PRG_LOJAL, "A.prg_lojal=1")
        .when(c.AKTYWNY_DLA_SYS_ZEW, "A.aktywny_dla_sys_zew={}", c.AKTYWNY_DLA_SYS_ZEW == 1)
        .when(c.SKLEPINTERNETOWY && c.SKLEPINTERNETOWY < inAnyShop, "A.dostepny_w_sklepie_inter={}", c.SKLEPINTERNETOWY - 1)
        .when(c.SKLEPINTERNETOWY >= inAnyShop, "A.dostepny_w_sklepie_inter>0")
        .when(c.DOSTEPNY_W_AUKCJACH, "A.dostepny_w_aukcjach={}", c.DOSTEPNY_W_AUKCJACH == 1);
    if (c.CZY_VATS && c.VATS != c.anyRate) all.equals("A.VAT_SPRZEDAZY", c.VATS);
}

void addCodes(Conditions& all, const Criteria& c, ref warehouse)
{
    Conditions barcode;
    barcode.begins("k.kod_kreskowy", c.KOD_KRESKOWY);
    barcode.when(!barcode.empty(), "k.id_magazynu={}", warehouse);
    all.equals("A.ID_JEDNOSTKI", c.JEDNOSTKAID)
        .begins("A.SWWKU", c.SWWKW)
        .begins("A.kod_cn", c.KODCN)
        .among("A.ID_ARTYKULU", "select k.id_artykulu from kod_kreskowy k", barcode)
        .when(numberOf(toValue(c.PKWIU)) > 0, "A.PKWIU = {}", CLIP(c.PKWIU))
        .between(c.CZY_CERTYFIKAT == 1, "A.DATA_CERTYFIKATU", c.DATACERTYFIKATUOD, c.DATACERTYFIKATUDO);
}

void addPurchase(Conditions& all, const Criteria& c)
{
    bool foreign = c.CZY_WALUTA == 1;
    text net = foreign ? "A.C_ZAKUPU_NETTO_WAL" : "A.CENA_ZAKUPU_NETTO", gross = foreign ? "A.C_ZAKUPU_BRUTTO_WAL" : "A.CENA_ZAKUPU_BRUTTO";
    all.when(foreign, "A.SYM_WAL={}", c.SYM_WAL)
        .when(c.DATA_PROMOCJI > 0, "{} between A.PROMOCJA_OD and A.PROMOCJA_DO", c.DATA_PROMOCJI)
        .between(c.CZY_CENAZ == 1, c.CENA_NB == "brutto" ? gross : net, c.CENAZOD, c.CENAZDO);
}

// Empty for a word that names none.
std::string quantityColumn(const Criteria& c)
{
    // A difference of doubles may miss a bound that it equals.
    static constexpr std::pair<const char*, const char*> columns[] = {
        {"stan", "A.STAN"},
        {"ilość dostępna", "round(A.STAN-A.ZAREZERWOWANO,6)"},
        {"zarezerwowano", "A.ZAREZERWOWANO"},
        {"odbiorcy odbiorą", "A.DO_ODBIORCOW"},
        {"dostawcy dostarczą", "A.OD_DOSTAWCOW"},
    };
    for (auto [word, column] : columns)
        if (c.STAN_ILOSC == word) return column;
    return "";
}

void addStock(Conditions& all, const Criteria& c)
{
    if (!c.CZY_STAN) {
        all.when(c.MIN_MAX_0 == 1, "(A.STAN_MAKSYMALNY>0 or A.STAN_MINIMALNY>0)");
        return;
    }
    bool ownLower = c.STANOD == c.ownLimit, ownUpper = c.STANDO == c.ownLimit;
    std::string quantity = quantityColumn(c);
    if (quantity.empty() || (ownLower && ownUpper && (c.ODMINMAX != "min" || c.DOMINMAX == "min"))) return;
    auto limit = [](const Text<10>& word) -> std::string { return word == "min" ? "A.STAN_MINIMALNY" : "A.STAN_MAKSYMALNY"; };
    std::string lower = ownLower ? limit(c.ODMINMAX) : sqlText("{}", c.ODILOSC);
    std::string upper = ownUpper ? limit(c.DOMINMAX) : sqlText("{}", c.DOILOSC);
    all.add(quantity + " between " + lower + " and " + upper)
        .when(c.MIN_MAX_0 == 1 && ownLower, lower + ">0")
        .when(c.MIN_MAX_0 == 1 && ownUpper, upper + ">0");
}

void addParticulars(Conditions& all, const Criteria& c)
{
    all.begins("A.LOKALIZACJA", c.LOKALIZACJA)
        .oneOf(c.ZABLOKOWANY, {"A.ZABLOKOWANY=1", "A.ZABLOKOWANY=0"})
        .oneOf(c.ZDJECIE, {"A.JEST_ZDJECIE=1", "A.JEST_ZDJECIE=0"})
        .oneOf(c.AKCYZA, {"A.AKCYZA=1", "A.AKCYZA=0"})
        .begins("A.WYROZNIK", c.WYROZNIK);
    if (!c.PRODUCENT.blank() && c.ID_PRODUCENTA > 0) all.equals("A.ID_PRODUCENTA", c.ID_PRODUCENTA);
    else all.begins("A.PRODUCENT", c.PRODUCENT);
    all.equals("A.KRAJ_POCHODZENIA", c.KRAJ_POCHODZENIA).equals("A.ID_DOSTAWCY_PREFEROWANEGO", c.ID_DOSTAWCY_PREFEROWANEGO);
}

void addContractor(Conditions& all, const Criteria& c)
{
    if (c.NAZWA_KONTRAHENTA.blank()) return;
    const std::string direction = c.PRZY_ROZ_KONTRAHENTA == c.everything ? "" : cut(c.PRZY_ROZ_KONTRAHENTA, 1);
    bool marked = c.NAZWA_KONTRAHENTA == c.markedContractors && !c.KONTRAHENT_RESPONSE.blank();
    all.add(tradedWith(marked ? " " + c.KONTRAHENT_RESPONSE : sqlText("={}", c.ID_KONTRAHENTA), direction));
}

// The bare terms let the keys of the few positions with a series or an expiry day lead.
void addPositions(Conditions& all, const Criteria& c)
{
    constexpr text ordered = "select p.id_artykulu from pozycja_zamowienia p join zamowienie z on (p.id_zamowienia=z.id_zamowienia)";
    enum { warehouseDocuments = 1, orders, commercialDocuments };
    const std::string day = " " + withinGlobalDates();
    all.linked("A.id_artykulu", positions, Conditions().when(!c.NR_SERII.blank(), "p.nr_serii>''").holds("p.nr_serii", c.NR_SERII))
        .linked("A.id_artykulu", positions,
                Conditions().when(c.DATA_WAZNOSCI > 0, "p.data_waznosci and p.data_waznosci<{}", c.DATA_WAZNOSCI))
        .unlinked("A.id_artykulu", positions, Conditions().when(c.BEZ_DOKUMENTOW == warehouseDocuments, "p.data" + day))
        .unlinked("A.id_artykulu", ordered, Conditions().when(c.BEZ_DOKUMENTOW == orders, "z.data" + day))
        .unlinked("A.id_artykulu", positions,
                  Conditions().when(c.BEZ_DOKUMENTOW == commercialDocuments, "p.id_dok_handlowego>0 and p.data" + day));
}

void addMeasures(Conditions& all, const Criteria& c)
{
    static constexpr std::array signs{"=", "<", "<=", ">", ">="};
    auto compare = [&](const std::string& column, byte sign, Decimal<3> value) {
        all.when(value > 0, column + signs[std::min<std::size_t>(sign, signs.size() - 1)] + "{}", value);
    };
    all.equals("A.JED_WAGI", c.JED_WAGI);
    if (!c.JED_WAGI.blank()) compare("A.WAGA", c.WAGA_ZNAK, c.WAGA);
    if (c.JED_WYMIARU.blank()) return;
    all.equals("A.JED_WYMIARU", c.JED_WYMIARU);
    compare("A.WYMIAR_W", c.WYMIAR_W_ZNAK, c.WYMIAR_W);
    compare("A.WYMIAR_S", c.WYMIAR_S_ZNAK, c.WYMIAR_S);
    compare("A.WYMIAR_G", c.WYMIAR_G_ZNAK, c.WYMIAR_G);
}

void addPriceColumn(Conditions& all, const Criteria& c)
{
    if (!c.ID_CENY) return;
    // Asked of each article by its own key: a sub-query that names the article is run again for every row.
    std::string priced = sqlText("exists (select 1 from cena_artykulu bb with (nolock)"
                                 " where bb.ID_ARTYKULU=A.ID_ARTYKULU and bb.id_ceny={}",
                                 c.ID_CENY);
    auto markupOver = [&](const std::string& purchase) {
        text sign = c.ZNAK_CENY == 0 ? "<" : c.ZNAK_CENY == 1 ? "=" : ">";
        return purchase + "<>0 and round((bb.cena_netto-" + purchase + ")/" + purchase + "*100,2)" + std::string(sign)
               + sqlText("{}", c.NARZUT_CENY);
    };
    if (c.NARZUT_CENY != 0)
        priced += " and ((bb.sym_wal='' and " + markupOver("A.CENA_ZAKUPU_NETTO")
                  + ")"
                    " or (bb.sym_wal<>'' and A.SYM_WAL=bb.sym_wal and "
                  + markupOver("A.C_ZAKUPU_NETTO_WAL") + "))";
    all.add(priced + ")");
}

void addFund(Conditions& all, const Criteria& c)
{
    all.when(c.ID_FPROM == c.noFund, "isnull(A.id_fprom,0) not in (select id_fprom from FUNDUSZ_PROMOCJI_ART_ROLNYCH with (nolock))")
        .when(c.ID_FPROM == c.anyFund, "A.id_fprom in (select id_fprom from FUNDUSZ_PROMOCJI_ART_ROLNYCH with (nolock))")
        .when(c.ID_FPROM > 0, "A.id_fprom={}", c.ID_FPROM);
}

}

std::string articleCondition(ref warehouse, bool stockWithheld)
{
    Criteria c = FA;
    c.keepToRights(warehouse, stockWithheld);
    c.KATEGORIAID = categoryThere(c.KATEGORIAID, warehouse);
    c.TREE_ID_KATEGORII = branchThere(c.TREE_ID_KATEGORII, warehouse);
    if (c.TREE_ID_KATEGORII) c.readBranch();
    Conditions all;
    addIdentity(all, c);
    addTaxesAndChannels(all, c);
    addCodes(all, c, warehouse);
    for (auto add : {addPurchase, addStock, addParticulars, addContractor, addPositions, addMeasures, addPriceColumn, addFund}) add(all, c);
    all.add(KLASYFIKATORY_UTWORZSQL(articleRegister, c.TAB_USE, c.TAB_OPER));
    all.when(c.ID_TABELI > 0, c.FILTRTABELI);
    return all.sql();
}

std::string BUDUJFILTRARTYKULU() { return articleCondition(GLO::ID_MAGAZYNU); }
