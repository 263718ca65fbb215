// A criterion that names one row of a dictionary: its name is typed, or the row is picked.
#pragma once
#include "platform/kadris/window.hpp"

class Lookup : public Component {
public:
    struct Source {
        Callback<text> find;   // sets the value when a row has that name; none = it cannot be typed
        Handler pick;          // runs under request 4 and sets the value when the response is 1
        text nameQuery = "";   // {} stands for the value; empty = the value is the name
        text markedName = "";  // shown for a value below 0
        int width = 36;
    };
    Lookup(Window&, text tip, text buttonTip, Field value, Source);
    Node place() override { return Name; }
    void prepare() override;
    void enable(bool on) { Name.Value.disabled = !on; }
    bool pick();  // false = given up
    PickEntry Name;
private:
    byte lookUp();
    bool isSet() const;
    void showName();
    Field value;
    Source source;
    Value named;  // the value that `storedName` belongs to
    std::string name, storedName;
};
