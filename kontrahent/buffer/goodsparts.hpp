// What the windows of the buffer and of the cartons have in common.
#pragma once
#include "platform/kadris/browse.hpp"

namespace goods_buffer {

// For a list of goods whose article is joined as B, into ART1: the article filter (F8), the switch F7, clearing both, and the article's card.
class GoodsFilters : public Component {
public:
    struct Switch {
        const char *caption, *tip, *condition;
    };
    GoodsFilters(WINDOWMANAGER&, Browse&, Switch);
    Node place() override { return row(Only, Filter, Clear, Variants); }
    void open() override;
    void prepare() override;
    void addTo(POPUPCLASS&);
    void dropArticleFilter() { take(""); }

    Handler cleared;          // all its filters, by any way
    Handler clearedByButton;  // after that, when it was the button
    Check Only;
    Button Filter, Clear, Variants;
private:
    void followSwitch();
    void edit();
    void take(const std::string& condition);
    void clearArticleFilter();
    void clearAll();
    void viewArticle();
    Browse& list;
    const Switch option;
    POPUPCLASS menu;
};

// The columns and joins that tell what the warehouse has of a row's article.
std::vector<Join> articleJoins();
decimal freeStock();  // of the article in ART1

// F11 and the scanner: `find` answers whether it found the code. A scanned one that it did not is offered for correction.
void findTypedCode(const std::function<bool(const std::string&)>& find, text notFound);  // "{}" stands for the code
void findScannedCode(const std::function<bool(const std::string&)>& find, text code);

// Deletes the marked rows of a list, else the highlighted one, after that question. True = some went.
bool deleteRows(Browse&, Marks&, text table, text key, text name, text askCurrent, text askMarked);

// An employee as a criterion: a box, and the name with its picker.
class EmployeeCriterion : public Component {
public:
    EmployeeCriterion(Window&, byte& on, Field name, ref& id, bool asUser);
    Node place() override { return row(On, Name); }
    void prepare() override;
private:
    void toggled();
    void choose();
    byte& on;
    Field name;
    ref& id;
    const bool asUser;  // `id` is that of the employee's login
    Check On;
    PickEntry Name;
};

}
