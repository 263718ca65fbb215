// The tabs under a list of documents.
#pragma once
#include "dokument/frame/figures.hpp"
#include "platform/common/extensions/additionaltables.hpp"

namespace document_list {

// Hides and shows them, keeps which is in front, and lets them follow the highlight once it rests. Only the tab in front
// is read, and none while they are hidden. Takes the window's timer.
class DetailTabs : public Component {
public:
    void open() override;
    void close() override;

    void show();  // the highlighted document, read anew also when it is the same one
    void showSoon();
    void addTo(POPUPCLASS&);

    AdditionalTables Tables;
protected:
    DetailTabs(WINDOWMANAGER&, Browse& documents, text table);
    virtual void follow() = 0;  // takes the document from the list's buffer, which an empty list leaves empty
    void follows(std::vector<Browse*> lists) { followers = std::move(lists); }
    Sheet Pages;
private:
    void toggle();
    WINDOWMANAGER& manager;
    Browse& documents;
    std::vector<Browse*> followers;
    ref shown;
    byte wanted = 1;
};

// The rows of the tab of delivery addresses, in DOSV.
class DeliveryRows {
public:
    std::vector<Column> columns();
    void fill(Row&);
private:
    std::string TypAdresu;
};

// For the tabs of positions (in POZDOKMAGV) and of orders.
std::vector<Column> positionColumns(Field netAfterDiscounts, Field grossAfterDiscounts);
std::vector<Column> orderColumns(const Record& order);
void viewOrder(ref order);

}
