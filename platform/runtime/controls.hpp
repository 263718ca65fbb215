// Controls are members of their window's class. Code reads and sets their properties (caption, hidden, disabled,
// readOnly, required, skipped, icon, tip, picture, style: see screen::ControlState) and the screen follows.
// A control bound to a variable shows it by itself after every event; what is typed reaches the variable when the
// field is accepted.
#pragma once
#include "platform/runtime/callback.hpp"
#include "platform/runtime/commands.hpp"
#include "platform/runtime/threads.hpp"
#include "platform/values/fields.hpp"

constexpr int32 rgb(int red, int green, int blue) { return red | green << 8 | blue << 16; }
constexpr int32 noColour = -1;
std::string keyName(int key);  // "Shift+F2"

// What a control may be given in its line. In alphabetical order, as designated initializers need an order.
struct Setup {
    Handler accepted;  // changed and left, or used; 5 keeps the focus in a field, and so does a value taken back with a warning
    bool bold = false;
    Handler changed;  // at every change of a field's text or a spin's value, before it is accepted
    Field column;     // of the record that it writes, where its variable is the window's own
    bool disabled = false, hidden = false;
    const char* icon = "";
    int key = 0;  // presses a button or check box, opens a drop list, moves to a field
    int lines = 0;
    bool password = false;
    const char* picture = "";  // empty: as the variable's type suggests
    bool readOnly = false, required = false;
    bool seeks = false;    // see ControlState
    Handler selected;      // the focus came
    bool skipped = false;  // by Tab
    const char* tip = "";
    int width = 0;  // characters
};

// Any plain value, written as it is: 1, "Tak", an id.
struct Literal : Value {
    template <class T> Literal(const T& value) : Value(toValue(value)) {}
};

class Control : public screen::ControlState {
public:
    Control(Window&, screen::Look, text caption, const Setup& = {});
    Control(const Control&) = delete;
    Control& operator=(const Control&) = delete;
    virtual ~Control() = default;

    Window& window() const { return owner; }
    bool visible() const;  // neither it nor a panel or tab around it is hidden
    bool enabled() const;  // likewise disabled
    bool inSight() const;  // visible, and its tab is in front
    bool usable() const { return visible() && enabled(); }
    bool hasFocus() const;
    void onKey(int key, Handler);  // while it has the focus; replaces what the key would do
    void alert(int key);           // the key reaches TakeEvent instead of the control
    bool binds(int key) const;     // by onKey
    bool canWrite() const { return variable && takesFocus(); }
    void press() { use(); }  // as its key does
    bool within(const Control& panelOrTab) const;

    int key = 0;
    Handler accepted, changed, selected;
    Field variable, column;
    // Why the user may not use it: it is grey then, beside what `disabled` says, and its tip tells the reason. The frame asks the rights to
    // guarded columns by itself.
    std::string forbidden;
protected:
    friend class Window;
    friend class WINDOWMANAGER;
    virtual void refresh() {}  // variable to screen
    virtual void prepare() {}  // work put off until the window is about to wait
    virtual void beforeEvent() {}
    virtual bool takesFocus() const { return false; }
    virtual void takeTyped(const screen::Input&) {}
    virtual std::string typingFault() const { return {}; }  // why the typed text is no value of its kind
    virtual byte finishTyping() { return goOn; }            // the focus is about to leave; 5 keeps it
    virtual bool takeKey(const screen::Input&) { return false; }
    virtual void takeGesture(const screen::Input&) {}
    virtual void use();           // by its key or access letter
    virtual byte takeOwn(Event);  // the end of an event's chain: its handler
    virtual void viewOnly() {}
private:
    const std::string& reason() const;  // its own or that around it, where nothing else greys it
    Window& owner;
    Control* parent = nullptr;
    std::vector<std::pair<int, Handler>> keys;
    std::shared_ptr<const screen::ControlState> sent;
};

// A fixed text, or one that shows a variable after its caption.
class Label : public Control {
public:
    Label(Window&, text caption, const Setup& = {});
    Label(Window&, text caption, Field, const Setup& = {});
    Label(Window&, text caption, Field, text) = delete;
protected:
    void refresh() override;
};

class Image : public Control {  // shows `icon`, or `bytes` when there are any
public:
    explicit Image(Window&, const Setup& = {});
};

class Button : public Control {  // without a caption only its icon shows; give it a tip then
public:
    Button(Window&, text caption, Handler = {}, const Setup& = {});
    Button(Window&, const CommonCommand&, Handler, const Setup& = {});  // a tip or key of the setup replaces the command's
    bool abandons = false;                                              // a click does not accept the field that is left: Anuluj
protected:
    void refresh() override;
    bool takesFocus() const override { return true; }
    bool takeKey(const screen::Input&) override;
    void takeGesture(const screen::Input&) override;
    void use() override;
};

class Entry : public Control {  // its caption is its label
public:
    Entry(Window& window, text caption, Field field, const Setup& setup = {}) : Entry(window, screen::Look::Entry, caption, field, setup) {}
    bool touched() const { return typed; }  // `shown` holds text that the variable has not got
    bool empty() const;
    void update();                                    // screen text into the variable, without an event; nonsense stays typed
    void type(text);                                  // as if typed; the caret goes to its end
    void touch();                                     // leaving it raises Accepted although nothing was typed
    void revert();                                    // in a handler: variable and text as before the typing
    const Value& previous() const { return before; }  // the variable before the last accepted typing
protected:
    Entry(Window&, screen::Look, text caption, Field, const Setup&);
    void refresh() override;
    bool takesFocus() const override { return true; }
    void takeTyped(const screen::Input&) override;
    std::string typingFault() const override;
    byte finishTyping() override;
    bool takeKey(const screen::Input&) override;
    void takeGesture(const screen::Input&) override;
    void viewOnly() override { readOnly = true; }
private:
    bool typed = false, unaccepted = false;
    Value mirrored, before;
};

class Memo : public Entry {
public:
    Memo(Window&, text caption, Field, const Setup& = {});
};

class Spin : public Entry {  // bounds in `low` and `high`
public:
    Spin(Window&, text caption, Field, const Setup& = {});
protected:
    void refresh() override;
};

class Check : public Control {
public:
    Check(Window& window, text caption, Field field, const Setup& setup = {}) : Check(window, caption, field, 1, 0, setup) {}
    Check(Window&, text caption, Field, Literal yes, Literal no, const Setup& = {});
protected:
    void refresh() override;
    bool takesFocus() const override { return true; }
    bool takeKey(const screen::Input&) override;
    void takeGesture(const screen::Input&) override { use(); }
    void use() override;
    void viewOnly() override { disabled = true; }
private:
    Value yes, no;
};

class Radio : public Control {  // radios of one variable belong together
public:
    Radio(Window&, text caption, Field, Literal value, const Setup& = {});
protected:
    void refresh() override;
    bool takesFocus() const override { return true; }
    bool takeKey(const screen::Input&) override;
    void takeGesture(const screen::Input&) override { use(); }
    void use() override;
    void viewOnly() override { disabled = true; }
private:
    Value own;
};

struct Choice {
    std::string shown;
    Literal value;
};
class DropList : public Control {
public:
    // "a|b|c" or "text|#value|…". Without values a text variable gets the text, a number the place from 1.
    DropList(Window&, text caption, Field, text choices = "", const Setup& = {});
    void setChoices(text choices);
    void setChoices(std::vector<Choice>);
    int choice() const;      // from 1; 0 = the variable holds none of them
    void choose(int place);  // into the variable, without an event
protected:
    void refresh() override;
    bool takesFocus() const override { return true; }
    void takeGesture(const screen::Input&) override;
    void use() override;
    void viewOnly() override { disabled = true; }
private:
    std::vector<Value> values;
};

class Progress : public Control {  // `value` from `low` to `high`, at first 0 to 100
public:
    explicit Progress(Window&, const Setup& = {});
};

class Slider : public Control {
public:
    Slider(Window&, text caption, Field, int low, int high, const Setup& = {});
protected:
    void refresh() override;
    bool takesFocus() const override { return true; }
    void takeGesture(const screen::Input&) override;
};

class Panel : public Control {  // a group that can be hidden or disabled whole; no caption, no frame
public:
    Panel(Window&, text caption = "", const Setup& = {});
};

class Tab : public Control {  // `on` while it is in front
public:
    Tab(Window&, text caption, const Setup& = {});
protected:
    void takeGesture(const screen::Input&) override { use(); }
    void use() override;
};

class Sheet : public Control {  // `changed` runs when another tab has come forward
public:
    explicit Sheet(Window&, const Setup& = {});
    int front() const;             // from 1, hidden tabs counted
    void bringForward(int place);  // without an event; may be called before the window opens
    void bringForward(const Tab&);
protected:
    friend class Window;
    void refresh() override;
    std::vector<Control*> tabs;
    int wanted = 1;
};

// `value` = thousandths that the first side takes. With a key it is kept as that parameter of the window.
class Splitter : public Control {
public:
    Splitter(Window&, int share, text parameter = "");
    std::string parameter;
protected:
    void takeGesture(const screen::Input&) override;
};
