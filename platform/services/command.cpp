#include "platform/services/command.hpp"
#include "platform/procedures/rights/codes.hpp"
#include "platform/services/rights.hpp"
#include "platform/tables/globals.hpp"
#include <algorithm>

namespace {

bool grantedPerWarehouse(text code)
{
    return std::ranges::any_of(allRights(), [=](const Right& right) { return right.perWarehouse && same(right.code, code); });
}

}

Command needs(text code, Handler run) { return needs(code, "Brak uprawnień!", std::move(run)); }

Command needs(text code, const std::string& refusal, Handler run)
{
    const auto asks = [code = std::string(code), perWarehouse = grantedPerWarehouse(code), refusal] {
        return mayOrWarned(code, refusal, perWarehouse ? ref(GLO::ID_MAGAZYNU) : ref());
    };
    return {asks, std::move(run)};
}

Command needsIn(std::function<ref()> place, text code, Handler run)
{
    return {[code = std::string(code), place = std::move(place)] { return mayOrWarned(code, place()); }, std::move(run)};
}
