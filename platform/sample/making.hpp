// The steps that make the sample company, in the order in which they build on each other.
#pragma once
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/contractors/accounts.hpp"
#include "platform/sample/company.hpp"

namespace sample {
void makeStandards(Server&);  // shared with an empty company; needs the row of the firm
void makeFirm(Server&);
void makeContractors(Server&);
void makeMarketing(Server&);
void makeArticles(Server&);
void makeDocuments(Server&);

struct Cell {
    template <class V> Cell(const V& given) : value(toValue(given)) {}
    Value value;
};
// Rows for the columns named; ids follow the order of the rows.
void fill(Server&, text table, text columns, std::initializer_list<std::initializer_list<Cell>> rows);
std::string taxNumber(int seed);  // with a valid check digit

inline constexpr ref wholesaleGroup = 2, firstOrdinaryContractor = 6, firstOrdinaryArticle = 10;
enum Label { urgent = 1, toExplain = 2, novelty = 5, sellOut = 6, keyCustomer = 7, debtor = 8 };
}
