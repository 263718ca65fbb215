// The tabs under the list of contractors. Each shows only what the user may see in that subject's own list.
#pragma once
#include "platform/common/extensions/additionaltables.hpp"
#include "zelkorin/contacts/contactlist.hpp"

struct Kontrahent;

namespace contractor_list {

class Details : public Component {
public:
    Details(WINDOWMANAGER&, Browse& contractors);
    Node place() override;
    void open() override;
    void close() override;

    void show(const Kontrahent&);  // only the tab in front is read
    void toggle() { Pages.hidden = !Pages.hidden; }
private:
    void applyRights();
    void fillAccount(Row&);
    void fillSettlement(Row&);

    ref contractor, defaultAccount;
    int32 dni_przeterminowania = 0;

    Sheet Pages;
    Tab ContactsPage, AccountsPage, SettlementsPage, DocumentsPage, OrdersPage;
    ContactList Contacts;
    Browse Accounts, Settlements, Documents, Orders;
public:
    AdditionalTables Tables;
};

}
