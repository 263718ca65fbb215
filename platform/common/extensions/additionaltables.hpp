// The additional tables of a register, as a list window shows them.
#pragma once
#include "platform/kadris/browse.hpp"

// A tab with one table's rows for the highlighted record (the right button picks the table, kept as parameter
// `id_tabeli_dodatkowej`), the button Tabele (Ctrl+T) and the tables' own keys. All is hidden while the register has no tables.
//   AdditionalTables Tables{*this, Articles, "Artykul"};    tabs(Details, …, Tables)    row(…, Tables.Edit)
class AdditionalTables : public Component {
public:
    AdditionalTables(WINDOWMANAGER&, Browse& master, text table);
    Node place() override { return tab(Page, Rows); }
    void open() override;
    void prepare() override;
    void close() override;

    byte request = 0;         // 6 = the tables' window only shows
    ref* followed = nullptr;  // the record whose rows are shown; none = the highlighted one
    Tab Page;
    Browse Rows;
    Button Edit;
private:
    void choose(ref table);
    void edit();
    bool editByKey(int key);
    WINDOWMANAGER& manager;
    Browse& master;
    std::string table;
    ref chosen, linked;
    std::string link;
};
