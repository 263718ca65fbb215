// The form of an article or a contractor: what it and its windows store before it is saved comes back with a cancel, as it does with the
// next login after the program died.
#pragma once
#include "platform/engine/programs.hpp"
#include "platform/tables/record.hpp"
#include <optional>

// The lock of a form that ends: given up at once, or, while another program writes for long or the disk is full, as soon as that can be. The
// rows that were not saved then come back too.
void giveUpLock(const std::string& call);
void giveUpWaitingLocks();

class UnsavedRows {
public:
    void begin(text table, ref row);  // from here on, until the form ends, on its thread
    bool any() const;                 // besides sale prices, which follow the form's own fields
    bool givenUp() const;             // the user is asked
    // `store` writes the form's record. With it all that hung on the form unsaved is saved, or nothing is, and the form can try again.
    bool save(FILEMANAGER& record, const std::function<bool()>& store);
    void takeBack();  // nothing after `save`
private:
    std::string table;
    ref row;
    std::optional<UnsavedForm> noting;
};
