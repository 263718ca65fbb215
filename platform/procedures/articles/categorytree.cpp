#include "platform/procedures/articles/categorytree.hpp"
#include <algorithm>
#include <fmt/format.h>

namespace articles {
namespace {

constexpr int digits = 3;  // of the code, a level
constexpr int deepest = 10, mostSiblings = 999;
constexpr auto noSuchBranch = "Nie ma takiej kategorii wielopoziomowej!";

}

std::string codesFrom(text code, int level) { return CLIP(cut(code, std::size_t(digits * level))) + "%"; }

CategoryTree::CategoryTree(Server& db, ref warehouse) : db(db), warehouse(warehouse)
{
    for (auto& [id, level, code, name] :
         db.select<ref, int, std::string, std::string>("select ID_KATEGORII_TREE, POZIOM, KOD_TREE, NAZWA from KATEGORIA_ARTYKULU_TREE"
                                                       " where ID_MAGAZYNU = {} and POZIOM > 0 order by KOD_TREE",
                                                       warehouse))
        branches.push_back({id, level, code, name});
}

CategoryTree CategoryTree::of(Server& db, ref branch)
{
    ref warehouse = db.value<ref>("select ID_MAGAZYNU from KATEGORIA_ARTYKULU_TREE where ID_KATEGORII_TREE = {}", branch);
    if (!warehouse) throw Refusal(noSuchBranch);
    return {db, warehouse};
}

std::size_t CategoryTree::placeOf(ref branch) const
{
    auto found = std::ranges::find(branches, branch, &Branch::id);
    if (found == branches.end()) throw Refusal(noSuchBranch);
    return std::size_t(found - branches.begin());
}

std::size_t CategoryTree::endOf(std::size_t place) const
{
    std::size_t end = place + 1;
    while (end < branches.size() && branches[end].level > branches[place].level) ++end;
    return end;
}

ref CategoryTree::add(ref parent, text name)
{
    ref company = db.value<ref>("select ID_FIRMY from MAGAZYN where ID_MAGAZYNU = {}", warehouse);
    if (!company) throw Refusal("Nie ma takiego magazynu!");
    ref id =
        insertRow(db, "KATEGORIA_ARTYKULU_TREE", {{"ID_FIRMY", company}, {"ID_MAGAZYNU", warehouse}, {"NAZWA", name}, {"ROZWIN_ZWIN", 1}});
    std::size_t before = parent ? endOf(placeOf(parent)) : branches.size();
    branches.insert(branches.begin() + std::ptrdiff_t(before),
                    {id, parent ? branches[placeOf(parent)].level + 1 : 1, "", std::string(name)});
    return id;
}

ref CategoryTree::addMissing(ref parent, text name)
{
    const int level = parent ? branches[placeOf(parent)].level + 1 : 1;
    const std::size_t end = parent ? endOf(placeOf(parent)) : branches.size();
    for (std::size_t place = parent ? placeOf(parent) + 1 : 0; place < end; ++place)
        if (branches[place].level == level && same(branches[place].name, name)) return branches[place].id;
    return add(parent, name);
}

void CategoryTree::move(std::size_t place, std::size_t before, int level)
{
    auto at = [&](std::size_t n) { return branches.begin() + std::ptrdiff_t(n); };
    const std::size_t end = endOf(place);
    const int deeper = level - branches[place].level;
    std::for_each(at(place), at(end), [&](Branch& branch) { branch.level += deeper; });
    if (before <= place) std::rotate(at(before), at(place), at(end));
    else std::rotate(at(place), at(end), at(before));
}

void CategoryTree::remove(std::size_t from, std::size_t to)
{
    std::string ids;
    for (std::size_t place = from; place < to; ++place) ids += (ids.empty() ? "" : ",") + sqlText("{}", branches[place].id);
    if (ids.empty()) return;
    db.execute("update ARTYKUL set ID_KATEGORII_TREE = null where ID_KATEGORII_TREE in (" + ids + ")");
    db.execute("delete from INTER_UZYTKOWNIK_KAT_TREE where ID_KATEGORII_TREE in (" + ids + ")");
    db.execute("delete from KATEGORIA_ARTYKULU_TREE where ID_KATEGORII_TREE in (" + ids + ")");
    branches.erase(branches.begin() + std::ptrdiff_t(from), branches.begin() + std::ptrdiff_t(to));
}

void CategoryTree::store()
{
    std::vector<int> numbers;
    for (Branch& branch : branches) {
        numbers.resize(std::size_t(branch.level));
        if (branch.level > deepest) throw Refusal(fmt::format("Drzewo kategorii może mieć najwyżej {} poziomów!", deepest));
        if (++numbers.back() > mostSiblings) throw Refusal(fmt::format("Gałąź może mieć najwyżej {} podkategorii!", mostSiblings));
        std::string code = fmt::format("{:03}", fmt::join(numbers, ""));
        if (code != branch.code) updateRow(db, "KATEGORIA_ARTYKULU_TREE", branch.id, {{"KOD_TREE", code}, {"POZIOM", branch.level}});
        branch.code = code;
    }
}

}
