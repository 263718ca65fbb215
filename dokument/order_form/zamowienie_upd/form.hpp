// The form of the order in ZAM.
//
// A new order comes into being on the server as soon as it has a number and a contractor; an existing one is locked and copied
// when the form opens. From then on each position is stored at once; Zapisz approves the whole, and any other way out takes it back.
//
// It is locked and copied by admission.cpp before its window opens; its components share one `Edit`. A cancel takes back header, positions,
// instance codes, links to advances and the delivery address; a window that stores one of these runs in `Edit::watching`, so that closing
// asks. A position is a `Draft` apart from its window, and every way to one (list, scanner, step) goes through
// pozycja_zamowienia_upd/entry.cpp.
#pragma once
#include "dokument/order_form/zamowienie_upd/advances.hpp"
#include "dokument/order_form/zamowienie_upd/contractor.hpp"
#include "dokument/order_form/zamowienie_upd/currency.hpp"
#include "dokument/order_form/zamowienie_upd/discount.hpp"
#include "dokument/order_form/zamowienie_upd/status.hpp"
#include "dokument/order_form/zamowienie_upd/terms.hpp"
#include "dokument/order_form/zamowienie_upd/tools.hpp"
#include "dokument/orders.hpp"

namespace order_form {

constexpr text openInForm = "Zamowienie_upd";  // in the register of open records

// How the form comes by its order.
struct Opening {
    FormMode mode;            // `create` also for a new order that is resumed
    FormMode asked;           // by the caller: it chooses the slots
    bool resumed = false;     // it was left unapproved
    bool repriced = false;    // it has just got the present prices
    bool duplicated = false;  // it has just been made as a copy
    NewOrder added = {};
};

bool deleteOrder();  // a failure is told

class Form final : public WINDOWMANAGER {
public:
    explicit Form(const Opening&);
private:
    // --- window.cpp: opening, and the states of the controls
    byte Init() override;
    void Open() override;
    void Reset() override;
    byte TakeWindowEvent() override;
    byte Kill() override;
    Node headerPage();
    void beginNew();
    void keepTyped();
    void opened();
    void publish(SlotVariables&);
    void takeBack();

    // --- header.cpp: the fields that all others depend on
    void sideChosen();
    void setUpSide();
    byte numberTyped();
    void dayEntered();
    byte dayTyped();
    byte dueTyped();
    bool datesInOrder();
    void basisChosen();
    void bufferToggled();
    void reservingChosen();
    void takePresetContractor();
    void contractorTaken();
    void DodajNaglowekZamowienia();
    void editFields();
    void editDelivery();

    // --- saving.cpp: every way out
    void save();
    bool ZapiszZamowienie();
    bool mayBeAdded();
    bool contentsAgreed();
    byte TakeCloseEvent() override;
    bool unsaved() const;
    bool AnulujEdycjeZamowienia();
    bool rollBack();
    void DrukujZamowienie();

    const Opening opening;
    Edit edit;
    Numbering numbering;
    TypedHeader typed;
    ref heldOpen;
    bool sideRefused = false, bufferForced = false, headerSeen = false;
    std::vector<Value> headerAtStart;
    std::string numberAtStart, defaultRemark;
    Texts10 fields, fieldsAtStart;
    Text<3> prints = POBIERZPARAMKONF("u", "WydrZamPoZap");

    FormSlots Slots{*this,
                    {.prefix = "XGZO",
                     .context = MarkKind::orders,
                     .positionContext = MarkKind::orderPositions,
                     .document = ZAM.ID_ZAMOWIENIA,
                     .mode = opening.asked,
                     .publish = &Form::publish,
                     .takeBack = &Form::takeBack,
                     .refresh = {&edit, &Edit::positionsChanged}}};

    DropList Direction{*this, "Zamówienie", ZAM.TYP, "od odbiorcy|do dostawcy", {.accepted = &Form::sideChosen}};
    Entry Number{*this, "&Numer", ZAM.NUMER, {.accepted = &Form::numberTyped, .width = 18}};
    DateEntry Day{*this, "Z &dnia", ZAM.DATA, {.accepted = &Form::dayTyped, .selected = &Form::dayEntered}};
    DropList Basis{*this, "Obliczanie wg cen", ZAM.OBLICZANIE_WG_CEN, "Netto|Brutto", {.accepted = &Form::basisChosen}};
    Check InBuffer{*this,
                   "rejestruj w &buforze",
                   ZAM.TRYBREJESTRACJI,
                   Zamowienie::buffer,
                   Zamowienie::mainRegister,
                   {.accepted = &Form::bufferToggled}};
    Contractor Party{*this, edit, Slots, &Form::contractorTaken};
    DateEntry Due{*this, "&Termin realizacji", ZAM.DATA_REALIZACJI, {.accepted = &Form::dueTyped}};
    DropList Reservation{*this, "Rezerwacj&a", ZAM.AUTO_REZERWACJA, "automatyczna|#1|ręczna|#0", {.accepted = &Form::reservingChosen}};
    Currency Money{*this, edit, [this] { Agreed.proposeAccount(); }};

    Sheet Pages{*this};
    Tab PositionsPage{*this, "&1) Pozycje zamówienia"};
    Positions Goods{*this, edit, Slots, [this] { return Money.complete() && edit.mayAddPositions() ? goOn : notifyLevel; }};
    PositionTools Tools{*this, edit, Goods, {&Party, &Contractor::showContacts}};

    Tab HeaderPage{*this, "&2) Informacje nagłówkowe"};
    Advances Paid{*this, edit};
    Terms Agreed{*this, edit, Slots};
    DropList Priority{*this, "Priorytet rezerwacji", ZAM.PRIORYTET_ZAMOWIENIA, "wysoki|średni|niski"};
    Discount Rebate{*this, edit};
    Entry OwnBarcode{*this, "Kod kreskowy", ZAM.KOD_KRESKOWY, {.readOnly = true, .skipped = true}};
    EmployeeField Employee{*this, ZAM.ID_PRACOWNIKA, Slots, ordersNeedEmployee};

    Status State{*this, edit, Slots};

    Tab RemarksPage{*this, "&4) Informacje dodatkowe"};
    Memo Remarks{*this, "&Uwagi", ZAM.UWAGI, {.lines = 4}};
    Button StandardRemark{*this, "Wstaw opis", {}, {.icon = "folder", .tip = "Stałe opisy lub uwagi do zamówień"}};
    Memo Information{*this, "&Informacje dodatkowe", ZAM.INFORMACJE_DODATKOWE, {.lines = 4}};

    Button Print{*this, command::print, &Form::DrukujZamowienie};
    Check PrintAfterSaving{*this,  "Drukuj zamówienie po zapisie.",
                           prints, "Tak",
                           "Nie",  {.accepted = [this] { USTAWPARAMKONF("u", "WydrZamPoZap", prints); }}};
    Button Fields{*this, command::additionalFields, &Form::editFields};
    Button Delivery{*this, "Adres dostawy", &Form::editDelivery, {.key = Key::Ctrl + Key::Shift + 'D'}};
    Button Save{*this, command::save, &Form::save};
    Button Cancel{*this, command::cancel, &Form::cancels};
};

}
