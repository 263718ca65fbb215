// The range of dates that all lists of documents share.
#pragma once
#include "platform/kadris/browse.hpp"

struct DateRange {
    byte period = 1;  // the full range
    date from, to;
    static DateRange chosen();  // for all lists
    bool operator==(const DateRange&) const = default;
};

void renewDateRanges();  // "dzisiaj" is the day on which a list is read, not the one on which it was chosen

// The two buttons that choose the range (F9), and its condition on `column` ("A.DATA"). In the full range the company's
// cut-off of old documents holds instead. Without a column the range is only chosen for the other lists.
class DateRangeFilter : public Component {
public:
    DateRangeFilter(WINDOWMANAGER&, Browse&, text column);
    Node place() override { return row(FILTRCZASU, FILTRDROPD); }
    void open() override;
    void close() override;
    void prepare() override;
    static void tellAll();  // wakes the thread of every window that has one; a list under another window follows when that ends

    void follow();  // takes the range as it is now
    void clear();   // the full range, for all lists

    bool cutsOffOld = true;
    Button FILTRCZASU, FILTRDROPD;
private:
    void take(bool chosen);
    Browse& list;
    std::string column;
    date day;  // on which the list was narrowed
    DateRange followed;
};
