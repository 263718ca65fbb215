// A window's controls, focus, keys and events. Windows of the system derive from WINDOWMANAGER, which adds their frame.
//
// A key goes to the first that wants it: Control::onKey of the focused control, the control itself, Window::onKey, a
// visible and enabled control with that key or access letter, Tab and Esc, TakeUnknownKey. All this is the base's
// answer to Event::Alert, so an override of TakeEvent sees every key first.
#pragma once
#include "platform/runtime/layout.hpp"
#include <optional>

class Window {
public:
    Window(text procedure, text title);
    Window(const Window&) = delete;
    virtual ~Window();

    std::string procedure, title, icon;
    int leastWidth = 0, leastHeight = 0;  // characters and lines; 0 = what the layout suggests
    bool maximised = false, minimised = false;
    bool invisible = false;  // only waits for events; the window below stays blocked
    bool aside = false;      // on a thread of its own: stays in sight in a corner, and appears without taking the keyboard
    std::string position;    // as the display last reported it

    // Once, in the constructor or before the base's Open. Refuses a control that is named twice, or missing and not
    // hidden. Without it: fields as a form, lists, then the buttons, as they were declared.
    void layout(Node tree);
    const std::vector<Control*>& controls() const { return members; }

    // --- The event in hand
    Event event() const { return current.event; }
    Control* field() const { return target; }  // null for an event of the window
    bool is(const Control& control) const { return target == &control; }
    int keyCode() const { return current.key; }
    const Message& message() const { return current; }

    // --- Focus
    Control* focused() const { return focus; }
    Control* lastFocused = nullptr;      // the one before
    void select(Control&);               // at once, with its tab; typing in the field left stays unaccepted
    void selectNext(int direction = 1);  // as Tab does, without accepting
    // A hot key does not accept the field with the focus: a handler that needs its value calls this. 5 = refused.
    byte acceptTyped();

    // --- Events
    void onKey(int key, Handler);  // wherever the focus is
    void alert(int key);
    bool binds(int key) const;            // by onKey, or as the key of a usable control
    bool takeHotKey(int key);             // uses the control that has the key; false = there is none
    void press(int key);                  // as if typed, after the handler in hand
    void pass(int key, text typed = "");  // to the focused control on the screen, unseen by the window
    void post(Event, Control&);           // after the handler in hand, whatever the control's state
    void post(Event);
    void post(Handler);                             // runs after the handler in hand
    byte raise(Event, Control* = nullptr);          // now, through the whole chain
    void timer(int hundredths, Handler tick = {});  // 0 stops it; without a handler the one given before stays
    void show();                                    // the present state, in the middle of a long handler
    void toFront();
    bool hasAttention() const;  // now; an event about it may come late
    bool isOpen() const { return surface.has_value(); }
    int id() const { return surface ? surface->id() : 0; }

    // An override acts before or after the base; 5 consumes the event.
    virtual byte TakeEvent();
    virtual byte TakeWindowEvent();
    virtual byte TakeFieldEvent();
    virtual byte TakeSelected();
    virtual byte TakeNewSelection();
    virtual byte TakeAccepted();
    virtual byte TakeCloseEvent() { return goOn; }  // 5 = the window stays
    virtual byte TakeUnknownKey() { return goOn; }  // no control and no handler wanted keyCode()
protected:
    void arrange();  // numbers the controls; harmless a second time
    void appear(Control* first);
    void takeEvents();         // until a close request passes
    bool takeWaitingEvents();  // for a window that stands during long work; false = it was closed
    void disappear();
    bool alone() const { return !below; }  // on its thread
    virtual void failed(text what);        // an exception left a handler
    virtual void closeRefused() {}
    virtual void eventTaken() {}  // after every event and before every wait
    void post(Message);
    void guarded(const std::function<void()>&);  // what it throws goes to `failed`
    std::vector<Component*> components;
    bool closing = false, closed = false;  // a close request waits; one has passed
private:
    friend class Control;
    friend class Component;
    friend class List;
    void describe(screen::WindowState&);
    screen::Place placeOf(const Node&, Control* parent);
    Node plainLayout();
    void prepare();
    bool toldOnce(std::string& told, const std::function<void()>&);
    void take(Message);
    void takeCloseRequest(const Message&);
    byte raise(Message, Control*);
    void takeInput(const screen::Input&);
    bool stopsAtTyping(int key);
    byte takeKey();
    void takeGesture(const screen::Input&, Control&);
    bool takeAccessLetter(int key);
    bool turnSheet(int direction);
    void tabAway(int direction);
    Control* nextStop(int direction) const;
    Control* numbered(int number) const;
    void attend();
    std::vector<int> alertedKeys() const;

    std::vector<Control*> members;  // as declared, then in the order of the layout
    std::optional<Node> tree;
    std::shared_ptr<const screen::Place> places;
    std::optional<Surface> surface;
    Message current;
    Control* target = nullptr;
    Control* focus = nullptr;
    std::vector<std::pair<int, Handler>> keys;
    std::vector<screen::Stroke> passed;
    std::int64_t focusTurn = 0, frontTurn = 0, passedTurn = 0;
    Handler tick;
    int period = 0;
    std::vector<Message> early;  // posted before the window showed
    Window* below = nullptr;
};
