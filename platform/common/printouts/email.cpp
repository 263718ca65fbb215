#include "platform/common/printouts/printouts.hpp"
#include "platform/common/printouts/words.hpp"
#include "platform/runtime/threads.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/sql.hpp"
#include "platform/services/texts.hpp"
#include "platform/values/address.hpp"
#include <fmt/format.h>

void EMAIL(int32 kind)
{
    const auto contractors = tryRows<std::string, std::string>("select NAZWA, ADRES_EMAIL from KONTRAHENT where ID_KONTRAHENTA in ("
                                                               + markedSelect(kind) + ") order by NAZWA");
    if (contractors.failed) return MSG_OSTRZEZENIE(FILEERRORMSG());
    if (contractors.empty()) return MSG_OSTRZEZENIE("Aby wykonać operację należy zaznaczyć przynajmniej jednego kontrahenta!");

    std::string recipients;
    int without = 0;
    for (const auto& [name, addresses] : contractors) {
        without += addresses.find('@') == std::string::npos;
        for (const std::string& address : split(replaced(REPLACEALLSPACE(addresses), ",", ";"), ';'))
            if (address.find('@') != std::string::npos) recipients = joined({recipients, percentEncoded(address, "@")}, ",");
    }
    if (recipients.empty()) return MSG_OSTRZEZENIE("Zaznaczeni kontrahenci nie mają adresów e-mail!");
    if (without && !confirmed(fmt::format("Kontrahentów bez adresu e-mail: {}.|Czy napisać do pozostałych?", without))) return;
    // Several contractors do not learn of each other.
    display().openOutside((contractors.size() == 1 ? "mailto:" : "mailto:?bcc=") + recipients);
}
