#include "dokument/warehouse/dokument_magazynowy_brw/kindtree.hpp"
#include "dokument/warehouse/documentstate.hpp"
#include "platform/services/vestran/messages.hpp"
#include "platform/services/vestran/settings.hpp"
#include "platform/services/vestran/sql.hpp"
#include "platform/tables/typ_dokumentu_magazynowego.hpp"
#include <utility>

namespace warehouse_list {
namespace {

using DocumentType = TypDokumentuMagazynowego;

enum Level : int32 { top = 1, side, branch, leaf };
enum Section : int32 { receipts = 1, receiptCorrections, issues, issueCorrections, stocktakings };  // KOLEJNOSC of a type
constexpr text packagingCode = "Opakowania";

void add(int32 level, text name, text condition, text signature, text code = "")
{
    TreeNode& node = DOKMAG_DRZEWKO.emplace_back();
    node.NAZWA = name;
    node.IKONA = 1;
    node.POZIOM = level;
    node.KOD = code;
    node.NUMER = int32(DOKMAG_DRZEWKO.size());
    node.WARUNEK = condition;
    node.SYGNATURA = signature;
}

// The keys of receipts and of the rare modes serve only conditions that repeat their bare terms; "+0" keeps the root off them.
constexpr text ofReceipts = "A.PRZYCHOD and A.PRZYCHOD=1";
// They are so few that finding them by their kind and sorting them beats walking any order.
constexpr text ofStocktakings = "A.ID_DOK_MAGAZYNOWEGO in (select ID_DOK_MAGAZYNOWEGO from DOKUMENT_MAGAZYNOWY"
                                " where ID_MAGAZYNU in (select ID_MAGAZYNU from MAGAZYN) and RODZAJ_DOKUMENTU in ('REM','BO'))";

std::string inMode(byte mode) { return sqlText("A.TRYBREJESTRACJI and A.TRYBREJESTRACJI={}", mode); }

void plantRoot()
{
    DOKMAG_DRZEWKO.clear();
    add(top, "Wszystko", "A.TRYBREJESTRACJI+0 in (0,10) and A.RODZAJ_DOKUMENTU<>'RO'", "WZ");
}

void openSection(const DocumentType& first)
{
    switch (first.KOLEJNOSC) {
    case receipts:
        add(side, first.RODZAJ, ofReceipts, "PZ");
        return add(branch, "Dokumenty pierwotne", "A.TRYBREJESTRACJI<>10 and A.DOK_KOREKTY is null", "PZ");
    case receiptCorrections: return add(branch, "Dokumenty korygujące", "A.DOK_KOREKTY=1", "PZ");
    case issues:
        add(branch, "Przychód odłożony w czasie", inMode(deferredReceipt), "PZ");
        add(side, first.RODZAJ, "A.ROZCHOD=1", first.SYGNATURA);
        return add(branch, "Dokumenty pierwotne", "A.DOK_KOREKTY is null", "WZ");
    case issueCorrections: return add(branch, "Dokumenty korygujące", "A.DOK_KOREKTY=1", "WZ");
    case stocktakings: return add(side, first.RODZAJ, ofStocktakings, "WZ");
    }
}

bool addedByHand(const DocumentType& type)
{
    return std::ranges::none_of(std::array{"WZk", "PZk", "SUk", "ZUk", "REM", "BO"}, [&](text made) { return type.SYGNATURA == made; });
}

void addTypes(const std::vector<DocumentType>& types)
{
    for (int32 section = 0; const DocumentType& type : types) {
        if (std::exchange(section, type.KOLEJNOSC) != type.KOLEJNOSC) openSection(type);
        add(section == stocktakings ? branch : leaf, CLIP(type.SYGNATURA) + "-" + type.NAZWA, sqlText("A.ID_TYPU={}", type.ID_TYPU),
            addedByHand(type) ? text(type.SYGNATURA) : "");
    }
}

void addOtherRegisters()
{
    add(top, "Rozliczenie opakowań", "A.RODZAJ_DOKUMENTU='RO'", "RO", packagingCode);
    add(side, "Zafakturowane", "A.ID_FAKTURY_RO>0", "RO", packagingCode);
    add(side, "Niezafakturowane", "A.ID_FAKTURY_RO=0", "RO", packagingCode);
    add(top, "Dokumenty nierejestrowane", inMode(unregistered), "WZ");
}

}

void KindTree::load()
{
    if (DOKMAG_DRZEWKO_LOADED) return;
    auto types = records<DocumentType>("select NAZWA, RODZAJ, SYGNATURA, KOLEJNOSC, ID_TYPU from TYP_DOKUMENTU_MAGAZYNOWEGO"
                                       " where ID_FIRMY={} and KOLEJNOSC>0 and RODZAJ<>'Zamówienie' order by KOLEJNOSC, ID_TYPU",
                                       GLO::ID_FIRMY);
    plantRoot();
    if (types.failed)
        return MSG_OSTRZEZENIE("Wystąpił błąd podczas inicjacji drzewa filtrów!|Korzystanie z drzewa filtrów bedzie niemożliwe.|Błąd:"
                               + FILEERRORMSG());
    addTypes(types);
    addOtherRegisters();
    DOKMAG_DRZEWKO_LOADED = 1;
}

std::string KindTree::condition()
{
    std::string all;
    for (int at = place() - 1, below = INT32_MAX; at >= 0 && below > top; --at) {
        const TreeNode& one = DOKMAG_DRZEWKO[std::size_t(at)];
        if (std::abs(one.POZIOM) >= below) continue;
        below = std::abs(one.POZIOM);
        all = one.WARUNEK + (all.empty() ? "" : " AND " + all);
    }
    return all;
}

bool KindTree::namesIds() { return contains(condition(), ofStocktakings); }
bool KindTree::showsPackaging() { return node() && node()->KOD == packagingCode; }
bool KindTree::showsDeferred() { return node() && contains(node()->NAZWA, "odłożony"); }
std::string KindTree::signature() { return atRoot() ? POBIERZPARAMKONF("u", "DomTypDokMagDod") : std::string(node()->SYGNATURA); }

}
