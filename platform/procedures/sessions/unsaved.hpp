// What the open form of an article or a contractor has stored before it was saved (tables/t_kartoteka.hpp).
#pragma once
#include "platform/engine/server.hpp"

// An open form stops nobody: others go on with what was saved last. Only an article that was never saved waits, as it may never be.
void refuseNeverSaved(Server&, ref article);
// Why nobody else may choose an account, an address or a contact: a form has just added it, and may yet take it back. Empty = he may.
std::string objectionToUnsaved(Server&, text table, ref row);

// The rows as they were last saved: "select … from " + savedRows("RACHUNEK_KONTRAHENTA") + " a". A form finds its own changes.
std::string savedRows(text table);
// The same for one column of a row of `table` itself: "select " + savedColumn("KONTRAHENT", "ID_RACHUNKU") + " from KONTRAHENT where …".
// `alias` is the table's name in the statement, if it has another.
std::string savedColumn(text table, text column, text alias = {});
// All that `read` reads, at one moment, is as it was last saved, for what leaves the program: printouts, labels, price lists. It may do nothing
// but read. A form that prints finds its own changes.
void asSaved(Server&, const std::function<void()>& read);

// `work` changes sale prices of an article that somebody may have open in a form. What he has typed stands; a cancel brings back what `work` has
// made of the prices as they were saved.
void changeSavedPrices(Server&, ref article, const std::function<void()>& work);

// What the form of a program that died has left, unless another program is writing.
void takeBackOrphans(Server&);
