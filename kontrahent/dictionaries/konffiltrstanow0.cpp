#include "kontrahent/dictionaries.hpp"
#include "platform/kadris/window.hpp"
#include "platform/services/settings.hpp"

namespace {

class KonfFiltrStanow0 final : public WINDOWMANAGER {
public:
    KonfFiltrStanow0() : WINDOWMANAGER("KonfFiltrStanow0", "Konfiguracja filtra ilości dostępnej")
    {
        layout(column(form(Services), Reservations, Buttons));
    }
private:
    byte TakeCompleted() override
    {
        USTAWPARAMKONF("u", "PokazujUslugiStan0", services);
        USTAWPARAMKONF("u", "NiePokazujRezStan0", std::to_string(withoutReservations));
        return WINDOWMANAGER::TakeCompleted();
    }

    Text<10> services = POBIERZPARAMKONF("u", "PokazujUslugiStan0");
    int32 withoutReservations = settingNumber("u", "NiePokazujRezStan0");
    DropList Services{*this, "Pokazuj &usługi przy ilości dostępnej > 0", services, "Tak|Nie"};
    Check Reservations{*this, "Nie uwzględniaj &rezerwacji", withoutReservations};
    FormButtons Buttons{*this, {}, "&Zatwierdź"};
};

}

byte KONFFILTRSTANOW0() { return KonfFiltrStanow0{}.Run() == completed; }
