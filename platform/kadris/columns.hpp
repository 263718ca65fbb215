// The user's layout of a list's columns, kept under List::layoutKey.
#pragma once
#include "platform/runtime/list.hpp"

struct ColumnLayout {
    struct Place {
        int column, width;  // as declared; 0 = hidden
        bool operator==(const Place&) const = default;
    };
    std::vector<Place> places;
    bool operator==(const ColumnLayout&) const = default;
};

ColumnLayout layoutOfColumns(const List&);
void loadColumns(List&);
bool saveColumns(const List&);  // false: see FILEERRORMSG

// The user's looks and layouts of a window's lists; what was changed by mouse is saved with the window.
class ListLayouts {
public:
    void load(const Window&);
    bool save() const;  // stops at the first failure
private:
    std::vector<std::pair<List*, ColumnLayout>> loaded;
};
