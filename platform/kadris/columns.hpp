// The user's layout of a list's columns, kept under List::layoutKey.
#pragma once
#include "platform/runtime/list.hpp"

struct ColumnLayout {
    struct Place {
        int column, width;                           // as declared; 0 = hidden
        bool operator==(const Place&) const = default;
    };
    std::vector<Place> places;
    bool operator==(const ColumnLayout&) const = default;
};

ColumnLayout layoutOfColumns(const List&);
void loadColumns(List&);
void saveColumns(const List&);
