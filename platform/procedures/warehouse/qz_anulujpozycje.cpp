// Removes a position of an open document and gives back what it took.
#include "platform/procedures/warehouse/documents.hpp"

namespace {
using namespace warehouse;

struct Arguments : Group {
    COLUMN(ref,     position);
    COLUMN(Text<1>, direction);
    COLUMN(Text<1>, articleKind);
    COLUMN(Text<6>, withdrawal);
};

Rows remove(Server& db, const Arguments& a)
{
    demand(db, Action::change, openDocumentOf(db, a.position));
    removePosition(db, a.position, a.withdrawal);
    return {};
}
const Procedure registered{"QZ_AnulujPozycje", remove};
}
