// The form of an article or a contractor: what it and its windows store before it is saved comes back with a cancel, as it does with the
// next login after the program died.
#pragma once
#include "platform/engine/programs.hpp"
#include <optional>

class UnsavedRows {
public:
    void begin(text table, ref row);  // from here on, until the form ends, on its thread
    bool any() const;                 // besides sale prices, which follow the form's own fields
    bool givenUp() const;             // the user is asked
    void keep();                      // the form has been saved
    void takeBack();                  // nothing after `keep`
private:
    bool end(text procedure);
    std::string table;
    ref row;
    std::optional<UnsavedForm> noting;
};
