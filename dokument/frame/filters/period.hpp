// A range of days with a list of usual periods that fills it.
#pragma once
#include "platform/vestran/windows/filterwindow.hpp"

namespace documentfilter {

class Period : public Component {
public:
    Period(FilterFrame&, text title, text fromCaption, Field name, date& from, date& to);
    Node place() override { return group(Frame, form(Name, From, To)); }
    void prepare() override;

    bool followsDays = false;                        // a day entered by hand makes the period "inny"
    bool opensEditable = false;                      // else the days of a usual period are grey until it is chosen anew
    Panel Frame;
    DropList Name;
    DateEntry From, To;
private:
    void choose();
    void takeDay(const Entry&);
    FilterFrame& filter;
    date &from, &to;
    int version = 0;
};

}
