// What the parts of the article's form share: why it was opened, and the ways in which they open other windows.
//
// A class for each tab or group; satellites/ holds the lists that hang on the article. The row exists from the opening and those lists
// store at once: a cancel deletes a new article whole, and takes back what they did to a changed one (`UnsavedRows`). Net and
// gross of a sale price follow one rule, `prices::SaleVat`, which knows the VAT margin. A price that is computed from another column is
// read by `prices::inColumn`; its stored amounts may be stale. Photos hang on the stored catalogue index, which a new article gets when
// they are first opened.
#pragma once
#include "platform/kadris/window.hpp"
#include "platform/tables/artykul.hpp"

namespace article_form {

constexpr auto pricePicture = "@n14_`2";
constexpr text usualVat = "23";

class Page;

// The row exists while the form is open, so to the frame every request but viewing and deleting is a change.
class Editing {
public:
    enum class Mode : byte { add = 1, change = 2, remove = 3, view = 6, copy = 10, copyWithDefaults = 11, restricted = 12 };
    explicit Editing(WINDOWMANAGER&);

    bool adds() const { return mode == Mode::add; }
    bool copies() const { return mode == Mode::copy || mode == Mode::copyWithDefaults; }
    bool isNew() const { return adds() || copies(); }
    bool views() const { return mode == Mode::view; }
    bool restricted() const { return mode == Mode::restricted; }
    bool may(text right) const;  // in the article's warehouse

    // Saving and Enter accept a field again; only a new value may move the others.
    bool changed(const Entry&) const;
    // true = the user chose; the focus then moves on.
    bool picks(PickEntry&, const std::function<void()>& picker) const;
    // A list that hangs on the article; only to look at while the form is. false = the typed field was refused.
    bool opens(const std::function<void()>& list) const;

    // Del at a picked name empties it.
    void clears(PickEntry&, Handler clear) const;

    WINDOWMANAGER& window;
    const Mode mode;
    std::vector<Page*> pages;
};

// A tab of the form, or a group of its fields.
class Page : public Component {
public:
    virtual void reset() {}  // states that follow from values; after every event, before the lists are read
protected:
    explicit Page(Editing& editing) : Component(editing.window), editing(editing), window(editing.window) { editing.pages.push_back(this); }
    Editing& editing;
    WINDOWMANAGER& window;
};

inline bool kindIs(text kind) { return ART.RODZAJ == kind; }
inline bool isPackaging() { return kindIs("Opakowanie"); }
bool isDefined();  // as a product: it has components
// A name that only its button changes.
inline Setup shownName(int width) { return {.readOnly = true, .skipped = true, .width = width}; }

}
