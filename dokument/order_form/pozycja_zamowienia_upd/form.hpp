// The window of one position of an order, and its way onto the server.
#pragma once
#include "dokument/analyses.hpp"
#include "dokument/order_form/pozycja_zamowienia_upd/fields.hpp"
#include "dokument/order_form/pozycja_zamowienia_upd/slots.hpp"

namespace order_form {

// For the position in POZZ, with its values in the base currency.
ForecastPosition forecastOf(decimal net, decimal gross, ref delivery = 0);

class PositionForm final : public WINDOWMANAGER {
public:
    struct Way {
        bool atOnce = false;   // stored without the window
        bool scanned = false;  // no slots, no production
    };
    PositionForm(Draft, Way, byte& limitLifted);  // response 1 = stored
private:
    // --- window.cpp
    byte Init() override;
    void Open() override;
    void Reset() override;
    byte TakeWindowEvent() override;
    byte TakeCloseEvent() override;
    byte request() const { return draft.adding() ? insertRecord : changeRecord; }
    ForecastPosition forecast() const;
    void switchLayout();
    void addStandardDescription();
    void chooseDelivery();
    void takeFromAnyDelivery();
    void showDelivery();
    void chooseVariant();
    void showVariant();
    void showMargin();
    void editFields();

    // --- storing.cpp
    void save();
    bool valid();
    bool ZapiszPozycjeZamowienia();
    bool orderedProduction();
    bool send();

    Draft draft;
    const Way way;
    byte& limitLifted;
    bool compact = false;
    Decimal<4> STAN;
    Text<50> NAZWA_WARIANTU;
    Text<100> delivery;  // as shown
    PositionSlots slots{*this, draft, way.scanned};

    Entry Name{*this, "Nazwa asortymentu", ART.NAZWA, {.bold = true, .readOnly = true, .skipped = true, .width = 60}};
    Entry Index{*this, "Indeks katalogowy", ART.INDEKS_KATALOGOWY, {.readOnly = true, .skipped = true}};
    Entry Available{*this, "Ilość dostępna", STAN, {.picture = "@n-20_`4", .readOnly = true, .skipped = true, .width = amountWidth}};
    Sheet Pages{*this};
    Tab Basic{*this, "&1) Dane podstawowe"};
    Quantities Quantity{*this, draft, [this] { return slots.allow("ILZ2") ? goOn : notifyLevel; }};
    Prices Price{*this, draft};
    PickEntry Variant{*this, "&Wariant produktu", NAZWA_WARIANTU, &PositionForm::chooseVariant, {.width = 30}};
    Tab Other{*this, "&2) Inne"};
    PickEntry Delivery{*this, "&Towar z dostawy", delivery, &PositionForm::chooseDelivery, {.width = 40}};
    Button AnyDelivery{
        *this, "", &PositionForm::takeFromAnyDelivery, {.icon = "czysc", .skipped = true, .tip = "Towar może pochodzić z każdej dostawy"}};
    Memo Description{*this, "&Opis", POZZ.OPIS, {.lines = 3}};
    Button Standard{*this, "Wstaw opis", &PositionForm::addStandardDescription, {.icon = "folder", .skipped = true}};

    Button Layout{*this, "", &PositionForm::switchLayout, {.key = Key::F3, .skipped = true, .tip = "Układ okna z cenami lub bez cen"}};
    Button Preview{*this, "Podgląd cen", [this] { Price.show(viewRecord); }, {.key = Key::Ctrl + Key::Alt + 'C', .skipped = true}};
    Button Fields{*this, command::additionalFields, &PositionForm::editFields};
    Button Tables{*this, command::additionalTables, {}};
    Button Margin{*this,
                  "",
                  &PositionForm::showMargin,
                  {.icon = "marza", .key = Key::Ctrl + 'M', .skipped = true, .tip = "Ctrl+M Przewidywana marża i narzut dla pozycji"}};
    Button Save{*this, command::save, &PositionForm::save};
    Button Cancel{*this, command::cancel, &PositionForm::cancels};
};

}
