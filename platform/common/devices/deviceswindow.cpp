#include "platform/common/devices/simulation.hpp"
#include "platform/common/printouts/files.hpp"
#include "platform/kadris/browse.hpp"
#include "platform/services/rights.hpp"

namespace {
using simulation::Devices;

// A choice holds at once, so that the window can stay open beside the retail desk.
class DevicesWindow final : public WINDOWMANAGER {
public:
    DevicesWindow() : WINDOWMANAGER("Urzadzenia_Symulacja", "Urządzenia (symulacja)")
    {
        Tape.style.font = "monospace";
        Roll.setDescending(true);
        Roll.emptyText = "Urządzenia niczego jeszcze nie wydrukowały";
        layout(
            column(Warning, group(Choices, formOf(2, Printer, Terminal, Fault, Line)), beside(Split, Roll, Tape), row(stretch(), Close)));
    }
private:
    void Reset() override
    {
        Fault.disabled = chosen.DRUKARKA == Devices::noPrinter;
        Line.disabled = Fault.disabled || chosen.AWARIA != Devices::atLine;
        tape = Roll.empty() ? "" : WYDF.TRESC;
    }
    void store()
    {
        if (!doneOrWarned([this] { simulation::connect(chosen); })) chosen = simulation::devices();
    }
    void fill(Row& row)
    {
        name = simulation::nameOf(WYDF);
        number = database().value<std::string>("select NUMER from DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO={}",
                                               WYDF.ID_DOKUMENTU_HANDLOWEGO);
        if (WYDF.STAN == WydrukFiskalny::cancelled) row.colour = rgb(192, 0, 0);
    }

    Devices chosen = simulation::devices();
    std::string name, number, tape;
    Label Warning{
        *this, "Te urządzenia służą do nauki i prób. Nie drukują paragonów fiskalnych i nie pobierają pieniędzy.", {.bold = true}};
    Panel Choices{*this, "", {.disabled = !may("Konfig")}};
    DropList Printer{*this,
                     "&Drukarka i szuflada",
                     chosen.DRUKARKA,
                     "brak|#0|symulowana: paragony|#1|symulowana: paragony i faktury|#2",
                     {.accepted = &DevicesWindow::store}};
    DropList Terminal{*this,
                      "&Terminal płatniczy",
                      chosen.TERMINAL,
                      "brak|#0|symulowany: pyta|#1|symulowany: przyjmuje|#2|symulowany: odmawia|#3",
                      {.accepted = &DevicesWindow::store}};
    DropList Fault{*this,
                   "&Awaria drukarki",
                   chosen.AWARIA,
                   "brak|#0|od podanej linii|#1|przy zamykaniu wydruku|#2",
                   {.accepted = &DevicesWindow::store}};
    Entry Line{*this, "&Linia", chosen.LINIA_AWARII, {.accepted = &DevicesWindow::store, .picture = "@n4"}};
    Splitter Split{*this, 580};
    Browse Roll{
        *this,
        WYDF,
        {{"Nr", WYDF.ID_WYDRUKU, "@n7"},
         {"Data", WYDF.DATA},
         {"Zdarzenie", name, "", 18},
         {"Dokument", number, "", 14},
         {"Kwota", WYDF.BRUTTO, "@n-12_`2"}},
        {.sorts = {{"nr", {WYDF.ID_WYDRUKU}, Locator::None}}, .range = {{WYDF.ID_FIRMY, GLO::ID_FIRMY}}, .row = &DevicesWindow::fill}};
    Memo Tape{*this, "", tape, {.lines = 20, .readOnly = true, .tip = "Wydruk", .width = 52}};
    Button Close{*this, command::close, &DevicesWindow::closes};
};

}

void editSimulatedDevices()
{
    if (may("Konfig") || mayOrWarned("DetalWylFiskal")) DevicesWindow{}.Run();
}
