#include "dokument/warehouse/dokument_magazynowy_brw/kindtree.hpp"
#include "dokument/warehouse/documentstate.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/typ_dokumentu_magazynowego.hpp"
#include <utility>

namespace warehouse_list {
namespace {

using DocumentType = TypDokumentuMagazynowego;

enum Level : int32 { top = 1, side, branch, leaf };
enum Section : int32 { receipts = 1, receiptCorrections, issues, issueCorrections, stocktakings };  // KOLEJNOSC of a type
constexpr text packagingCode = "Opakowania";

// The keys of receipts and of the rare modes serve only conditions that repeat their bare terms; "+0" keeps the root off them.
constexpr text ofReceipts = "A.PRZYCHOD and A.PRZYCHOD=1";
// They are so few that finding them by their kind and sorting them beats walking any order.
constexpr text ofStocktakings = "A.ID_DOK_MAGAZYNOWEGO in (select ID_DOK_MAGAZYNOWEGO from DOKUMENT_MAGAZYNOWY"
                                " where ID_MAGAZYNU in (select ID_MAGAZYNU from MAGAZYN) and RODZAJ_DOKUMENTU in ('REM','BO'))";

std::string inMode(byte mode) { return sqlText("A.TRYBREJESTRACJI and A.TRYBREJESTRACJI={}", mode); }

bool addedByHand(const DocumentType& type)
{
    return std::ranges::none_of(std::array{"MP", "WZk", "PZk", "SUk", "ZUk", "REM", "BO"},
                                [&](text made) { return type.SYGNATURA == made; });
}

}

bool KindTree::plant()
{
    add(top, "Wszystko",
        sqlText("A.TRYBREJESTRACJI+0 in ({},{}) and A.RODZAJ_DOKUMENTU<>'RO'", Registration::ordinary, Registration::deferred), "WZ");
    auto types = tryRecords<DocumentType>("select NAZWA, RODZAJ, SYGNATURA, KOLEJNOSC, ID_TYPU from TYP_DOKUMENTU_MAGAZYNOWEGO"
                                          " where ID_FIRMY={} and KOLEJNOSC>0 and RODZAJ<>'Zamówienie' order by KOLEJNOSC, ID_TYPU",
                                          GLO::ID_FIRMY);
    if (types.failed) return false;
    for (int32 section = 0; const DocumentType& type : types) {
        if (std::exchange(section, type.KOLEJNOSC) != type.KOLEJNOSC) openSection(type);
        add(section == stocktakings ? branch : leaf, CLIP(type.SYGNATURA) + "-" + type.NAZWA, sqlText("A.ID_TYPU={}", type.ID_TYPU),
            addedByHand(type) ? text(type.SYGNATURA) : "");
    }
    addOtherRegisters();
    return true;
}

void KindTree::openSection(const DocumentType& first)
{
    switch (first.KOLEJNOSC) {
    case receipts:
        add(side, first.RODZAJ, ofReceipts, "PZ");
        add(branch, "Dokumenty pierwotne", sqlText("A.TRYBREJESTRACJI<>{} and A.DOK_KOREKTY is null", Registration::deferred), "PZ");
        break;
    case receiptCorrections: add(branch, "Dokumenty korygujące", "A.DOK_KOREKTY=1", "PZ"); break;
    case issues:
        add(branch, "Przychód odłożony w czasie", inMode(Registration::deferred), "PZ");
        add(side, first.RODZAJ, "A.ROZCHOD=1", first.SYGNATURA);
        add(branch, "Dokumenty pierwotne", "A.DOK_KOREKTY is null", "WZ");
        break;
    case issueCorrections: add(branch, "Dokumenty korygujące", "A.DOK_KOREKTY=1", "WZ"); break;
    case stocktakings: add(side, first.RODZAJ, ofStocktakings, "WZ"); break;
    }
}

void KindTree::addOtherRegisters()
{
    add(top, "Rozliczenie opakowań", "A.RODZAJ_DOKUMENTU='RO'", "RO").KOD = packagingCode;
    add(side, "Zafakturowane", "A.ID_FAKTURY_RO>0", "RO").KOD = packagingCode;
    add(side, "Niezafakturowane", "A.ID_FAKTURY_RO=0", "RO").KOD = packagingCode;
    add(top, "Dokumenty nierejestrowane", inMode(Registration::unregistered), "WZ");
}

bool KindTree::namesIds() { return contains(condition(), ofStocktakings); }
bool KindTree::showsPackaging() { return node() && node()->KOD == packagingCode; }
bool KindTree::offersAdding()
{
    if (atRoot() || !signature().empty()) return true;
    const std::string type = CLIP(node()->NAZWA);
    const text instead = level() == branch ? "Stan początkowy i nadwyżki wprowadź dokumentem PW - Przychód wewnętrzny, a braki dokumentem"
                                             " RW - Rozchód wewnętrzny."
                         : type.starts_with("MP-") ? "Powstaje sam, gdy inny magazyn wyda towar dokumentem przesunięcia."
                                                   : "Podświetl dokument, który ma być skorygowany, i naciśnij „Korekty”.";
    return refused("Dokumentu „" + type + "” nie dodaje się na tej liście.|" + std::string(instead));
}

std::string KindTree::newSignature() { return atRoot() ? POBIERZPARAMKONF("u", "DomTypDokMagDod") : signature(); }

}
