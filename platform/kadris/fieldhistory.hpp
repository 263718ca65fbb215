// The key brings back what was saved last in this form, in every field, box and choice that can be changed.
#pragma once
#include "platform/kadris/window.hpp"

class FieldHistory : public Component {
public:
    explicit FieldHistory(WINDOWMANAGER& window, int key = Key::Ctrl + Key::Quote) : Component(window), manager(window), key(key) {}
    void open() override;
    void close() override;
private:
    void recall(Control&);

    WINDOWMANAGER& manager;
    const int key;
    std::vector<Control*> choices;  // the window itself remembers the entries
};
