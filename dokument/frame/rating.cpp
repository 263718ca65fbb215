#include "dokument/frame/rating.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/globals.hpp"

namespace {

const char* iconOfRating(int32 level)
{
    constexpr int32 good = 3, fair = 5, poor = 10, offered = 99, failed = 100;
    if (level == offered || level == failed) return level == offered ? "coface_duza" : "wyk";
    return level < 1 || level > poor ? "" : level <= good ? "p_doreal" : level <= fair ? "p_wtoku" : "p_zreal";
}

}

void showRating(Button& button, ref contractor)
{
    button.hidden = true;
    if (!contractor) return;
    for (const auto& [level, figure, description] :
         rows<int32, int32, std::string>("call WU_PobierzOceneWiarygodnosci({},{})", GLO::ID_FIRMY, contractor)) {
        button.icon = iconOfRating(level);
        button.hidden = button.icon.empty();
        if (!description.empty()) button.tip = description;
    }
}
