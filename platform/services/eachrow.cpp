#include "platform/services/eachrow.hpp"
#include "platform/engine/eachrow.hpp"
#include "platform/tables/record.hpp"

bool eachRow(text select, const std::function<void(std::span<const decimal>)>& take)
{
    try {
        eachRow(database(), select, take);
        fileError().clear();
        return true;
    } catch (const std::exception& failure) {
        fileError() = failure.what();
        return false;
    }
}
