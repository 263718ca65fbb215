// Gives all articles and categories of a company a new VAT code in place of an old one, but for articles whose form is open.
#include "platform/procedures/articles/articles.hpp"
#include "platform/procedures/common/holders.hpp"
#include "platform/procedures/prices/saleprices.hpp"

namespace {

struct Change : Group {
    COLUMN(ref,     company);
    COLUMN(Text<3>, oldCode);
    COLUMN(Text<3>, newCode);
    COLUMN(Text<6>, recomputed);  // "Netto" or "Brutto": the other side of each price stays
};

Rows changeVat(Server& db, const Change& a)
{
    if (!anyRow(db, "from STAWKA_VAT where KOD_VAT = {}", a.newCode)) throw Refusal("Nie ma stawki VAT " + a.newCode + "!");
    const std::string rate = sqlText("{}", vatRate(db, a.newCode));
    const bool grossFollows = isGross(a.recomputed);
    auto assignment = [&](const std::string& net, const std::string& gross, int places, const std::string& untaxed = "0") {
        return (grossFollows ? gross : net) + " = "
               + prices::followingSide(grossFollows ? net : gross, !grossFollows, rate, untaxed, places);
    };
    std::string ours = sqlText("ID_MAGAZYNU in (select ID_MAGAZYNU from MAGAZYN where ID_FIRMY = {}) and ", a.company);
    const std::string free = ours + "not " + isInForm("ARTYKUL.ID_ARTYKULU") + " and ";
    const std::string sold = free + sqlText("VAT_SPRZEDAZY = {}", a.oldCode), bought = free + sqlText("VAT_ZAKUPU = {}", a.oldCode);
    std::string soldIds = "(select ID_ARTYKULU from ARTYKUL where " + sold + ")";
    std::string boughtIds = "(select ID_ARTYKULU from ARTYKUL where " + bought + ")";
    // Only the margin of a VAT-margin article bears VAT.
    auto untaxedIn = [](const std::string& table) {
        return "(select a.MARZOWY * a.CENA_ZAKUPU_BRUTTO from ARTYKUL a where a.ID_ARTYKULU = " + table + ".ID_ARTYKULU)";
    };
    auto pricesBy = [&](const std::string& untaxed) {
        return " set " + assignment("CENA_NETTO", "CENA_BRUTTO", 2, untaxed) + " where ID_ARTYKULU in ";
    };
    const std::string exchangeRate = "iif(SYM_WAL <> '' and PRZELICZNIK_WAL > 0, PRZELICZNIK_WAL * 1.0, 1.0)";
    db.run("update CENA_ARTYKULU" + pricesBy(untaxedIn("CENA_ARTYKULU") + " / " + exchangeRate) + soldIds);
    for (std::string list : {"CENNIK_KONTRAHENTA", "CENNIK_INDYWIDUALNY"}) {
        db.run("update " + list + pricesBy(untaxedIn(list)) + soldIds + " and SPRZEDAZ_ZAKUP = 0");
        db.run("update " + list + pricesBy("0") + boughtIds + " and SPRZEDAZ_ZAKUP = 1");
    }
    db.run("update ARTYKUL set " + assignment("CENA_PROMOCJI_N", "CENA_PROMOCJI_B", 2, "MARZOWY * CENA_ZAKUPU_BRUTTO")
           + " where ID_ARTYKULU in " + soldIds);
    db.run(sqlText("update ARTYKUL set VAT_SPRZEDAZY = {} where ", a.newCode) + sold);
    db.run(sqlText("update ARTYKUL set VAT_ZAKUPU = {}, ", a.newCode) + assignment("CENA_ZAKUPU_NETTO", "CENA_ZAKUPU_BRUTTO", 4) + ", "
           + assignment("C_ZAKUPU_NETTO_WAL", "C_ZAKUPU_BRUTTO_WAL", 4) + ", " + assignment("CENA_N_KGO", "CENA_B_KGO", 2) + " where "
           + bought);
    for (std::string code : {"KOD_VAT", "KOD_VAT_ZAK"})
        db.execute("update KATEGORIA_ARTYKULU set " + code + " = {} where " + ours + code + " = {}", a.newCode, a.oldCode);
    endWithoutThoseInForms(db, "(select ID_ARTYKULU from ARTYKUL where " + ours + sqlText("{} in (VAT_SPRZEDAZY, VAT_ZAKUPU))", a.oldCode));
    return {};
}
const Procedure registered{"HX_ZmienVAT", changeVat};

}
