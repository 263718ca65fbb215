// The places to which a contractor's goods are sent.
#pragma once
#include "platform/kadris/browse.hpp"

void Dostawa_kontrahenta_upd();  // the form of MIED

class PlaceList : public Browse {
public:
    PlaceList(WINDOWMANAGER&, ref& contractor, std::vector<Column>, Callback<Row&> row);
    void showOnMap();
};
