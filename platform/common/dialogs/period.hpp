// A range of days with a list of usual periods that fills it.
#pragma once
#include "platform/common/dialogs/filterwindow.hpp"

class Period : public Component {
public:
    // Open: the days of any period may be changed, and the free one is "inny", after the year. Fixed: only those of
    // "dowolny zakres", which stands second.
    enum class Days : byte { Open, Fixed };
    Period(FilterFrame&, text title, text fromCaption, Field name, date& from, date& to, Days = Days::Open);
    Node place() override { return group(Frame, form(Name, From, To)); }
    void prepare() override;
    void clear();  // to the full range

    // For a name that is a number: the places among the open periods, and the days that one stands for today.
    static constexpr byte fullRange = 1, anyDays = 6;
    static std::pair<date, date> daysOf(int place, date from, date to, date today = TODAY());
    // Moves the days of a usual period to the present one. Days that were changed by hand stay.
    static void renew(text name, date& from, date& to);
    static void renewAll(const Record& criteria);  // of all periods that the filter windows keep

    bool followsDays = false;    // a day entered by hand makes the period "inny"
    bool keepsOrder = false;     // a day that passes the other takes it along
    bool opensEditable = false;  // else the days of a usual period are grey until it is chosen anew
    Panel Frame;
    DropList Name;
    DateEntry From, To;
private:
    int preset() const;
    void choose();
    void takeDay(const Entry&);
    FilterFrame& filter;
    date &from, &to;
    Days days;
    int version = 0;
};
