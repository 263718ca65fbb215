// The contacts of one contractor, as every window lists them.
#pragma once
#include "platform/kadris/browse.hpp"

struct Kontakt;

class ContactList : public Browse {
public:
    // Its columns are laid out as the user has them under "Kontakt".
    ContactList(WINDOWMANAGER&, ref& contractor, Handler form, text mobileHeader = "Telefon 2");
    ContactList(WINDOWMANAGER&, ref& contractor, std::vector<Column>);  // only to look at
    void addLaunchers();                                                // e-mail, messengers and the telephone, to the popup
    void addColumnSetup();                                              // likewise
private:
    Handler with(Field needed, void (*action)());
};

// For the contact in KNTK.
bool keptForItsTasks();  // it has tasks, and the user would rather keep it
void editContact();      // under GLOBALREQUEST; a deletion that was confirmed because of tasks is not asked about again

std::string phoneOf(const Kontakt&);  // else its mobile number
void dial(ref contractor, ref contact, text number);
void dialContact(text number);  // the one in KNTK
