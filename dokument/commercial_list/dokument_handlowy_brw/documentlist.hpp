// The rows of the list: columns, colours, icons and sort orders.
#pragma once
#include "platform/kadris/browse.hpp"

namespace commercial_list {

struct ComputedColumns {
    Decimal<4> WARTOSC_VAT;
    Text<4> RD;
};

class DocumentList : private ComputedColumns, public Browse {
public:
    DocumentList(WINDOWMANAGER&, Handler form);
private:
    void fillRow(Row&);
};

}
