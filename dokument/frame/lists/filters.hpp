// What narrows a list of documents or orders. Each filter is a named condition of the list, over alias A.
#pragma once
#include "platform/common/dialogs/daterange.hpp"
#include "platform/common/dictionaries/listlabels.hpp"

namespace document_list {

// On the documents whose contractors the user may see, and on those without one; empty = all.
std::string permittedContractors();

class ListFilter : public Component {
public:
    bool narrows() const { return !list.filter(name).empty(); }
    virtual void clear() { narrow(""); }
protected:
    ListFilter(Window& window, Browse& list, text name) : Component(window), list(list), name(name) {}
    void narrow(text condition) { list.setFilter(condition, name); }
    Browse& list;
    const text name;
};

// F7, Shift+F7, Ctrl+F7. It opens on the condition that the caller left in GLO::KONTEKST, which the constructor takes.
class ContractorFilter final : public ListFilter {
public:
    ContractorFilter(Window&, Browse&);
    Node place() override { return row(KONTR, WYBORKONTR); }
    void open() override;
    void prepare() override;
    void clear() override;

    ref contractor() const { return chosen; }  // 0 = all, several, or a warehouse
    void takeHighlighted();                    // of a transfer: the other warehouse
private:
    void choose();
    void showContractor(ref, text label);
    void show(text label, text condition, ref contractor = 0);
    std::string shown, callersCondition;
    ref chosen;
public:
    Entry KONTR;
    Button WYBORKONTR;
};

// The criteria of a filter window, which outlive the list.
struct KeptCriteria {
    std::string (*condition)(byte silent);  // 0 asks in the window and leaves a response
    bool (*chooseSaved)();
    void (*clear)();
    const char* savedTip = "Shift+F8 Lista zapisanych filtrów dokumentu";
};

// F8, Shift+F8, Ctrl+F8.
class CriteriaFilter final : public ListFilter {
public:
    CriteriaFilter(Window&, Browse&, KeptCriteria);
    Node place() override { return row(FILTR, LISTAFILTROWBUTTON); }
    void open() override;
    void prepare() override;
    void clear() override;
    void refresh() { open(); }  // the day may have changed
    Button FILTR, LISTAFILTROWBUTTON;
private:
    void edit();
    void chooseSaved();
    KeptCriteria kept;
};

class BlockedFilter final : public ListFilter {
public:
    BlockedFilter(Window&, Browse&);
    Node place() override { return FILTRBLOKADY; }
    void prepare() override;
    Button FILTRBLOKADY;
private:
    void choose();
};

// Two buttons: what is due today, and what is overdue.
class DueFilter final : public ListFilter {
public:
    enum class Due : byte { any, today, overdue };
    struct Subject {
        text waiting;  // the rows that still wait
        text dayColumn;
        const char *todayTip, *overdueTip;
    };
    DueFilter(Window&, Browse&, Due& last, Subject);  // the next list starts with `last`
    Node place() override { return row(DueToday, Overdue); }
    void open() override { show(last); }
    void prepare() override;
    void clear() override { show(Due::any); }
    void refresh() { show(due); }  // the day may have changed
    Button DueToday, Overdue;
private:
    void show(Due);
    void toggle(Due wanted) { show(due == wanted ? Due::any : wanted); }
    Subject subject;
    Due due = Due::any;
    Due& last;
};

// F11 and the scanner. It only moves the highlight.
class BarcodeSearch final : public Component {
public:
    BarcodeSearch(WINDOWMANAGER&, Browse&);
    Node place() override { return FILTRKK; }
    std::function<std::string()> among;  // the documents that are searched; at first those of the company
    Button FILTRKK;
private:
    void takeScan(text code);
    void ask(std::string code);
    bool show(text code);
    Browse& list;
};

// The whole bar, with the commands that clear it and the conditions that no command takes away: the user's access filter
// and the contractors that the user may see.
class DocumentFilters final : public Component {
public:
    struct Subject {
        text dateColumn;  // "A.DATA"
        KeptCriteria criteria;
        text access;               // of FILTRYDOSTEPU
        text noun = "dokumentów";  // for the empty list
    };
    DocumentFilters(WINDOWMANAGER&, Browse&, ListLabels&, Subject, DueFilter* = nullptr);
    Node place() override;
    void open() override;
    void prepare() override;

    void addTo(POPUPCLASS&);
    void clearAll();
    void refresh();  // takes the range of dates that another window has chosen

    ContractorFilter Contractor;
    CriteriaFilter Criteria;
    BarcodeSearch Barcode;
    DateRangeFilter Dates;
    BlockedFilter Blocked;
private:
    void addClearingItems(POPUPCLASS&, int level);
    void chooseWhatToClear();
    Button FILTRKASUJ, FILTRDROP;
    Browse& list;
    ListLabels& labels;
    DueFilter* due;
    std::string access, noun;
};

}
