// Locks as running programs hold them (tables/blokada.hpp).
#pragma once
#include "platform/engine/server.hpp"

// A condition: another program that runs holds the row whose id the expression gives.
std::string heldElsewhere(text table, text id);
// Makes a row that is locked this program's. Refuses while another program that runs holds it.
void holdHere(Server&, text table, ref row);
// The row stays locked for its user, and any program of his may take it up.
void letGo(Server&, text table, ref row);
std::string heldAnywhere(text table, text id);  // a condition: by this program, or by another that runs
// For a message that names who has a row open, by its SEMAFOR: " (Marek Wójcik)". Empty = nobody.
std::string heldBy(Server&, ref holder);  // in statements HX_Func_KtoOtworzyl(SEMAFOR)
// A condition: somebody changes the article in its form. One on a stock-taking sheet is locked, but by no form.
std::string isInForm(text article);

// "why|Cement, Wkręty i jeszcze 3": the articles that meet the condition. Empty = none does.
std::string leftOut(Server&, text why, const std::string& condition, const std::string& name = "rtrim(NAZWA)");
// The same for those whose form is open, as it would not know of a change, with who has it open. `articles` stands after "in".
std::string leftOutInForms(Server&, const std::string& articles);
// The end of a procedure that has changed all others: it tells them, and only they stay marked, so that it can be done again for them.
void endWithoutThoseInForms(Server&, const std::string& articles, int marks = 0, ref user = {});
