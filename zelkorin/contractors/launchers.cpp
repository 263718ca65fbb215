// Hands addresses, numbers and logins to programs outside.
#include "platform/common/mail.hpp"
#include "platform/runtime/threads.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/globals.hpp"
#include "platform/tables/settingkeys.hpp"
#include "platform/values/address.hpp"
#include "zelkorin/contractors.hpp"
#include <algorithm>
#include <unistd.h>

namespace {

std::string trimmed(text source) { return CLIP(source.substr(std::min(source.find_first_not_of(' '), source.size()))); }

// A messenger is only looked for here; the desktop starts it for its link.
bool installed(std::initializer_list<text> programs)
{
    const char* path = std::getenv("PATH");
    for (const std::string& folder : split(path ? path : "", ':'))
        for (text program : programs)
            if (access((folder + "/" + std::string(program)).c_str(), X_OK) == 0) return true;
    return false;
}

}

byte OTWORZSTRONEWWW(text address)
{
    constexpr std::size_t longestAddress = 127;
    std::string page = trimmed(address);
    if (page.empty()) {
        MSG_OSTRZEZENIE("Proszę wprowadzić adres strony WWW!");
        return 1;
    }
    bool hasScheme = LOWER(page).starts_with("http://") || LOWER(page).starts_with("https://");
    handToHost(cut(hasScheme ? page : "http://" + page, longestAddress));
    return 0;
}

void WYSLIJEMAIL(text address, text, ref)
{
    constexpr std::size_t longestAddress = 254;
    if (trimmed(address).empty()) return MSG_OSTRZEZENIE("Proszę wpisać adres e-mail!");
    TORVANMAIL(0, cut(trimmed(address), longestAddress), "", "", "", "");
}

void LOKALIZUJNAMAPIE(text street, text postcode, text city, text province, text country)
{
    if (CLIP(street).empty() && CLIP(city).empty() && CLIP(province).empty())
        return MSG_OSTRZEZENIE("Brak danych adresowych do lokalizacji na mapie!");
    if (CLIP(POBIERZPARAMKONF("s", "URLLokNaMapie")).empty()) return;
    std::string address = one<std::string>("select dbo.WU_Func_URL_Lokalizator({}, {}, {}, {}, {}, {})", GLO::ID_FIRMY, CLIP(street),
                                           CLIP(postcode), CLIP(city), CLIP(province), CLIP(country));
    if (!address.empty()) handToHost(address);
}

void GG_RUN(text number)
{
    if (!installed({"ggapp", "gg"})) return MSG_OSTRZEZENIE("Nie można znaleźć zainstalowanego GG. Otwórz okienko rozmowy ręcznie");
    if (trimmed(number).empty()) return MSG_OSTRZEZENIE("Proszę wpisać adres gg!");
    display().openOutside("gg://" + percentEncoded(trimmed(number)));
}

void SKYPE_RUN(text login, byte mode)
{
    if (trimmed(login).empty()) return MSG_OSTRZEZENIE("Nazwa użytkownika Skype nie może być pusta!");
    if (!installed({"skypeforlinux", "skype"}))
        return MSG_OSTRZEZENIE("Nie można znaleźć zainstalowanego Skype. Otwórz okienko rozmowy ręcznie");
    display().openOutside("skype:" + percentEncoded(trimmed(login), ":") + (mode == 0 ? "?chat" : ""));
}

void handToHost(text address)
{
    GLO::LASTURL = address;
    post(Event::OpenAddress, GLO::WATEKAPP);
}

void openConfiguredPage(text setting)
{
    const std::string address = trimmed(POBIERZPARAMKONF("s", setting));
    if (!address.empty()) return handToHost(address);
    const auto settings = allSettings();
    const text caption = std::ranges::find(settings, setting, &Setting::key)->caption;
    MSG_INFORMACJA("W konfiguracji nie podano adresu tej strony:|" + std::string(caption));
}
