#include "platform/common/dialogs/outside.hpp"
#include "platform/common/printouts/files.hpp"
#include "platform/kadris/lists.hpp"
#include "platform/kadris/window.hpp"
#include "platform/procedures/outside/provider.hpp"
#include "platform/services/messages.hpp"
#include "platform/tables/globals.hpp"
#include <ifaddrs.h>
#include <net/if.h>

namespace {

bool hasNetwork()
{
    ifaddrs* all = nullptr;
    if (getifaddrs(&all) != 0) return false;
    bool found = false;
    for (const ifaddrs* one = all; one; one = one->ifa_next) found |= (one->ifa_flags & (IFF_RUNNING | IFF_LOOPBACK)) == IFF_RUNNING;
    freeifaddrs(all);
    return found;
}

class RegisterSearch final : public WINDOWMANAGER {
public:
    explicit RegisterSearch(outside::Provider& provider) : WINDOWMANAGER("PodajDaneGUS", "Dane z rejestru REGON"), provider(provider)
    {
        Firms.emptyText = "Wpisz numer i naciśnij Enter";
        Firms.chosen = &RegisterSearch::take;
        Number.onKey(Key::Enter, &RegisterSearch::search);
        layout(column(Practice, row(Number, Search, stretch()), Firms, row(stretch(), Take, Cancel)));
    }
    outside::Firm firm;
private:
    void Reset() override { Take.disabled = firms.empty(); }

    void search()
    {
        Update();
        if (Number.empty()) return void(refuse("Proszę wprowadzić NIP lub REGON!", Number));
        firms.clear();
        const bool answered = doneOrWarned([this] { firms = provider.registered(CLIP(number)); });
        Firms.emptyText = answered ? "W rejestrze nie ma takiej firmy" : "Rejestr nie odpowiedział";
        Firms.reload();
        if (!firms.empty()) select(Firms);
    }

    void take()
    {
        if (!firms.empty()) finish(completed);
    }

    outside::Provider& provider;
    std::vector<outside::Firm> firms;
    Text<20> number;
    Label Practice{*this, "PRÓBA: rejestr nie jest pytany, a firmy są zmyślone.", {.bold = true, .hidden = !provider.forPractice()}};
    Entry Number{*this, "&NIP lub REGON", number};
    Button Search{*this, "&Szukaj", &RegisterSearch::search, {.icon = "szukaj"}};
    MemoryList Firms{*this, firms, firm, {{"Nazwa", firm.name, "", 40}, {"NIP", firm.nip, "", 12}, {"Miejscowość", firm.town, "", 16}}};
    Button Take{*this, "&Wybierz", &RegisterSearch::take, {.icon = "wybierz", .key = Key::F10}};
    Button Cancel{*this, command::cancel, &RegisterSearch::cancels};
};

}

bool ISINTERNETCONNECTION()
{
    outside::Provider* provider = outside::providerOf(database(), GLO::ID_FIRMY);
    GLO::ISINTERNETCONNECTION = provider ? provider->reachable() : hasNetwork();
    return GLO::ISINTERNETCONNECTION;
}

bool onlineOrTold()
{
    if (!ISINTERNETCONNECTION()) MSG_INFORMACJA("Brak połączenia z internetem.");
    return GLO::ISINTERNETCONNECTION;
}

std::string practiceNotice()
{
    const outside::Provider* provider = outside::providerOf(database(), GLO::ID_FIRMY);
    return provider && provider->forPractice() ? "PRÓBA: dostawca nie został zapytany.|" : "";
}

byte PODAJDANEGUS(GrupaGUS& data)
{
    data = {.status = "EXIT"};
    try {
        RegisterSearch window(outside::requireProvider(database(), GLO::ID_FIRMY, "Dane z GUS nie zostały pobrane."));
        if (window.Run() != completed) return 1;
        const outside::Firm& f = window.firm;
        data = {"OK",       f.regon,    f.nip,     f.name,  f.province, f.town, CLIP(f.street + " " + f.flat),
                f.postcode, f.district, f.country, f.email, f.phone};
    } catch (const Refusal& refusal) {
        data.status = refusal.what();
    }
    return 1;
}
