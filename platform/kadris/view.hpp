// A table or view under conditions and in an order, read in pages by key.
#pragma once
#include "platform/engine/plans.hpp"
#include "platform/tables/record.hpp"
#include <optional>

struct Range {
    Field column, variable;
};  // the variable is read again at every reading; an id of 0 finds nothing
struct Join {
    FILEMANAGER& buffer;
    std::string on;
};  // outer; aliases B, C … in order

// Conditions are SQL over alias A. `PREFIX:FIELD` stands for that column when the buffer is one of the view's, else
// for the field's present value; `sql(x)` is x.
class VIEWMANAGER {
public:
    explicit VIEWMANAGER(FILEMANAGER& buffer, std::vector<Range> = {}, std::vector<Join> = {});
    virtual ~VIEWMANAGER() = default;

    void setFilter(text condition, text id = "");  // the same id replaces, an empty condition removes; all are joined by AND
    std::string filter(text id) const;
    std::string filterText() const;     // range and conditions
    void setSqlFilter(text condition);  // "+…" is added, anything else replaces range and conditions
    const std::string& sqlFilter() const { return given; }
    void SetOrder(text order);  // "DOKMAG:DATA,-DOKMAG:NUMER"; the row's id is added to make it total
    std::string orderText() const;
    void setSource(text from);                 // in place of the table's name: a table function, a sub-select
    std::string condition() const;             // all that stands after WHERE, as SQL over alias A
    std::string orderSql() const;              // "A.DATA desc,A.ID_DOK_MAGAZYNOWEGO desc"
    std::string statement() const;             // "SELECT A.* FROM … WHERE … ORDER BY …": the whole filtered set
    std::string selectOf(text columns) const;  // "SELECT columns FROM … WHERE …", for sums and sub-queries
    std::int64_t rows();                       // counts them all: not for every key press
    // Each row of the whole set in the buffer, until the function answers false. A list keeps its place.
    void each(const std::function<bool()>&);
    virtual byte PrimeRecord();  // empty buffer with the range's values; not 0: no insert

    FILEMANAGER& buffer;
    std::vector<Range> range;
    Field key;               // tells rows apart; at first the table's own id
    bool readAloud = false;  // to the customer who buys by it: nothing of it is a secret
protected:
    using Values = std::vector<Value>;
    struct Term {
        Field field;
        bool descending = false;
    };
    void orderBy(std::vector<Term>);
    // Up to `count` rows after `from` in the order, or before it, nearest first; without `from` from that end.
    std::vector<Values> page(const Values* from, int count, bool backwards, bool inclusive = false) const;
    std::vector<Values> fetch(text also, int count, bool backwards = false) const;
    // The row as it is by now; none when it has left the list and its place in the order.
    std::optional<Values> again(const Values& row) const;
    std::optional<Values> rowWithin(const Value& id) const;                 // whatever the conditions, but within the range
    std::optional<Values> rowAt(std::int64_t place, bool backwards) const;  // from 0; steps over the keys of those before it
    std::int64_t rowsBeyond(const Values& from, bool backwards) const;
    bool sourceHoldsAtMost(int rows) const;  // whatever the conditions; costs no more than that many steps
    void load(const Values&) const;
    Values loaded() const;                    // the row in the buffers
    std::vector<Field> secrets() const;       // its figures that the user may not see
    std::string nameOf(const Field&) const;   // "A.NAZWA"; empty for a field that is not the view's
    std::size_t placeOf(const Field&) const;  // in a row of values
    std::string from() const;
    std::string rangeText(bool byPrefix) const;
    std::vector<Term> terms;
    std::string orderCondition;
    std::string locatorCondition;
    // Rows that hold a text in one of these columns; `pattern` is that of LIKE.
    std::string holding(const std::vector<std::string>& columns, text pattern) const;
private:
    struct Source {
        Field field;
        std::string name;
        const FILEMANAGER* buffer;
        bool nullable;
    };
    const std::vector<Source>& sources() const;
    std::vector<Term> totalOrder() const;
    std::vector<std::string> stepsAfter(const Values& from, bool backwards, bool inclusive) const;
    std::string translated(text condition) const;
    std::string orderSql(bool backwards, text sign = "") const;
    std::vector<Join> joins;
    std::vector<std::pair<std::string, std::string>> filters;
    std::string given, source;
    std::string pageSql(text condition, int count, bool backwards) const;
    bool hasOwnKey() const;
    bool readsPages(int count) const;
    std::optional<std::vector<Values>> soon(text condition, text step, int count, bool backwards) const;  // none = it takes long
    std::vector<std::int64_t> idsWhere(text condition, text rest) const;
    bool isCommon(text condition) const;
    std::string oneOf(const std::vector<std::int64_t>& ids) const;
    std::vector<Values> rowsOf(const std::vector<std::int64_t>& ids) const;
    bool keeps() const;  // what it holds of the present list
    std::optional<std::vector<Values>> keptPage(const Values* from, int count, bool backwards, bool inclusive) const;
    std::vector<Values> pageOfAll(const Values* from, int count, bool backwards, bool inclusive) const;
    // Neighbours in the list that a reading of the whole table has found.
    struct Kept {
        std::string condition, order;
        DataState state;
        bool fromStart = false, toEnd = false;
        std::vector<std::int64_t> ids;
    };
    mutable Kept kept;
    mutable std::vector<Source> known;
    mutable std::string selected;
};
