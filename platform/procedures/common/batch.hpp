// Many computed rows for one statement. They travel as a single value, so the statement is prepared once whatever their number.
//   Batch prices{"ID", "NET"};  prices.add(id, 12.5);
//   db.run("update T set CENA = b.NET from " + prices.source() + " b where T.ID = b.ID");
#pragma once
#include "platform/values/fields.hpp"

class Batch {
public:
    Batch(std::initializer_list<text> columns) : columns(columns) {}
    template <class... V> void add(const V&... values) { addRow({toValue(values)...}); }  // numbers and texts
    bool empty() const { return rows.empty(); }
    std::string packed() const { return "[" + rows + "]"; }  // as the argument of a procedure
    std::string source() const { return sourceOf(packed()); }
    std::string sourceOf(text packed) const;  // to stand after "from"; the rows come in the order of adding
private:
    void addRow(std::initializer_list<Value>);
    std::vector<text> columns;
    std::string rows;
};
