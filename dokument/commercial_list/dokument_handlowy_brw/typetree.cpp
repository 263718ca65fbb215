#include "dokument/commercial_list/dokument_handlowy_brw/typetree.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include "platform/tables/typ_dokumentu_handlowego.hpp"
#include <algorithm>
#include <utility>

namespace commercial_list {
namespace {

using DocumentType = TypDokumentuHandlowego;

enum Level : int32 { top = 1, side, branch, ofType, variant, subVariant };
enum TypeGroup : int32 { sales = 1, saleCorrections, purchases, purchaseCorrections, nonTurnover = 101 };  // KOLEJNOSC of a type

// A node's KOD names the family of keys that serves it in every order: these, or the condition on a side or a type.
constexpr text amongUnusual = "unusual", byIds = "ids";

constexpr text domesticInCurrency = "A.DOK_WAL=1 and A.DOK_WAL_KRAJOWY=1", inAdvanceChain = "A.ID_FZAL_ORG>0";
constexpr text collective = "A.ID_DOKUMENTU_HANDLOWEGO=A.ID_KOREKTY_ZBIORCZEJ", internal = "A.WEWNETRZNY=1";
constexpr text withCustoms = "A.ID_DOKUMENTU_HANDLOWEGO in (select ID_DOKUMENTU_HANDLOWEGO from DOKUMENT_MAGAZYNOWY where ID_SADU>0)";

struct Variant {
    text type;
    Level level;
    text name, condition, signature, keys = amongUnusual;
};
constexpr Variant variants[] = {
    {"FV", variant, "Zaliczkowa", inAdvanceChain, "FVZ"},
    {"FV", variant, "Krajowa w walucie", domesticInCurrency, "FV"},
    {"FV", subVariant, "Zaliczkowa", inAdvanceChain, "FV"},
    {"FV", variant, "Wewnętrzna", internal, "FV"},
    {"FVk", variant, "Korekta walutowa", "A.DOK_WAL=1 and A.DOK_KOREKTY=1", "FV"},
    {"FVk", subVariant, "Krajowa w walucie", "A.DOK_WAL_KRAJOWY=1", "FV"},
    {"FVk", variant, "Wewnętrzna", internal, "FV"},
    {"FVk", variant, "Korekta zbiorcza", collective, "FV"},
    {"FZ", variant, "Krajowa w walucie", domesticInCurrency, "FZ"},
    {"FZ", variant, "Powiązane z SAD", withCustoms, "", byIds},
    {"FZk", variant, "FZUE-korekta", "A.DOK_WAL=1", ""},
    {"FZk", variant, "Korekta zbiorcza", collective, ""},
    {"FW", variant, "Zaliczkowa", inAdvanceChain, "FW"},
    {"FUE", variant, "Zaliczkowa", inAdvanceChain, "FUE"},
};

std::string inMode(Registration::Mode mode) { return sqlText("A.TRYBREJESTRACJI={}", mode); }

bool addedByHand(const DocumentType& type)
{
    return std::ranges::none_of(std::array{"FVk", "FZk", "DRS", "PRk", "FNk", "FMk"}, [&](text made) { return type.SYGNATURA == made; });
}

}

bool TypeTree::plant()
{
    add(top, "Wszystko", "A." + std::string(Registration::isRegistered), "FV");
    auto types = tryRecords<DocumentType>("select NAZWA, TYP_DOKUMENTU, SYGNATURA, KOLEJNOSC, ID_TYPU from TYP_DOKUMENTU_HANDLOWEGO"
                                          " where ID_FIRMY={} and KOLEJNOSC>0 and AKTYWNY=1 and SYGNATURA<>'N' order by KOLEJNOSC, ID_TYPU",
                                          GLO::ID_FIRMY);
    for (int32 group = 0; const DocumentType& type : types) {
        if (std::exchange(group, type.KOLEJNOSC) != type.KOLEJNOSC) openGroup(type);
        addType(type);
    }
    add(top, "Dokumenty nierejestrowane", inMode(Registration::unregistered)).KOD = amongUnusual;
    add(top, "Szablony dokumentów seryjnych", inMode(Registration::pattern) + " and A.DOK_KOREKTY is null", "SDS").KOD = amongUnusual;
    return !types.failed;
}

void TypeTree::openGroup(const DocumentType& first)
{
    const std::string ofSide = sqlText("A.TYP_DOKUMENTU={}", CLIP(first.TYP_DOKUMENTU));
    const text own = addedByHand(first) ? text(first.SYGNATURA) : "";
    switch (first.KOLEJNOSC) {
    case sales:
        add(side, "Sprzedaż", ofSide, "FV").KOD = ofSide;
        add(branch, "Dokumenty pierwotne", "A.DOK_KOREKTY is null", "FV").KOD = ofSide;
        break;
    case saleCorrections: add(branch, "Dokumenty korygujące", "A.DOK_KOREKTY=1", "FV").KOD = amongUnusual; break;
    case purchases:
        add(branch, "Dokumenty zaliczkowe", inAdvanceChain).KOD = amongUnusual;
        add(branch, "Dokumenty niezaliczkowe", "A.ID_FZAL_ORG=0").KOD = "A.TYP_DOKUMENTU='s'";
        add(side, "Zakup", ofSide, own).KOD = ofSide;
        add(branch, "Dokumenty pierwotne", sqlText("A.DOK_KOREKTY is null and A.TRYBREJESTRACJI<>{}", Registration::deferred), own).KOD =
            ofSide;
        break;
    case purchaseCorrections: add(branch, "Dokumenty korygujące", "A.DOK_KOREKTY=1", "FZ").KOD = amongUnusual; break;
    case nonTurnover:
        add(branch, "Zakup odłożony w czasie", inMode(Registration::deferred), "FZ").KOD = amongUnusual;
        add(top, "Dokumenty nieobrotowe", inMode(Registration::nonTurnover) + " and A.DOK_KOREKTY is null and " + ofSide, "FN").KOD =
            amongUnusual;
    }
}

void TypeTree::addType(const DocumentType& type)
{
    const std::string signature = CLIP(type.SYGNATURA), condition = sqlText("A.ID_TYPU={}", type.ID_TYPU);
    add(signature == "FN" ? side : ofType, signature + "-" + type.NAZWA, condition, addedByHand(type) ? signature : "").KOD = condition;
    for (const Variant& one : variants)
        if (one.type == signature) add(one.level, one.name, one.condition, one.signature).KOD = one.keys;
}

// "=1" hides the terms of the condition from the planner, which cannot know which of them is the rare one.
std::string TypeTree::filter(bool withKeys)
{
    if (!node()) return "";
    const std::string all = "(" + condition() + ")=1", keys = CLIP(node()->KOD);
    if (!withKeys || keys.empty()) return all;
    return all + " and " + std::string(keys == amongUnusual ? DokumentHandlowy::unusual : keys == byIds ? withCustoms : keys);
}

NewDocument TypeTree::newDocument()
{
    constexpr byte advance = 1, deferred = 10;
    const std::string own = signature();
    NewDocument added;
    added.type = level() == top && own != "SDS" && own != "FN" ? POBIERZPARAMKONF("u", "DomTypDokHanDod") : own;
    if (named("krajowa w walucie") || (named("zaliczkowa") && level() == subVariant)) added.domesticInCurrency = true;
    if (named("zaliczkowa")) added.advance = advance;
    if (named("odłożony")) added.advance = deferred;
    return added;
}

}
