// The one list window and form that all small dictionaries share. A dictionary only describes itself.
#pragma once
#include "platform/kadris/browse.hpp"

struct Dictionary {
    enum Rule : byte {
        optional = 0,
        required = 1,
        unique = 3,
        fixedInUse = 4,
        naturalKey = unique | fixedInUse
    };  // `unique` within the list's range
    enum class Look : byte { Entry, Check, Choice, Colour };
    struct Input {
        text caption;
        Field field;
        int rules = optional;
        Look look = Look::Entry;
        text choices = "";  // "a|b", or a query of texts and values
        const char* picture = "";
    };
    struct Fault {
        Fault(const char* said = "", Field field = {}) : said(said), field(field) {}
        Fault(std::string said) : said(std::move(said)) {}
        std::string said;  // empty = none
        Field field;       // the input to mend, if it is one
    };
    struct Use {
        text column;
        text table = "";  // empty = every table that has such a column
    };

    text procedure, title, formTitle;
    FILEMANAGER& record;
    std::vector<Column> columns;
    BrowseSetup list;
    std::vector<Input> inputs;
    RowRights rights;

    Field key = {};                                  // what other rows know it by; at first the table's own id
    std::vector<Use> uses = {};                      // a row in use cannot be deleted
    std::function<bool()> kept = {};                 // the row counts as in use wherever it stands
    std::function<void(byte request)> prepare = {};  // before the form shows
    std::function<Fault()> fault = {};               // what is wrong with the form's values
    std::function<void(byte request)> stored = {};   // after an insert, a change or a delete; the buffer holds that row
    std::function<screen::Style()> sample = {};      // how the form shows the chosen colours
    bool fixedRows = false;                          // they can be changed, but not added or deleted
};

// The form alone, for another list of the same table: it takes GLOBALREQUEST and leaves GLOBALRESPONSE. Rights are the caller's affair.
void runForm(const Dictionary&);

class DictionaryWindow : public Picker {
public:
    explicit DictionaryWindow(Dictionary);
    void Open() override;
protected:
    const Dictionary dictionary;
private:
    void edit();
    std::string wanted;  // finds the row that the caller left in the buffer
};
