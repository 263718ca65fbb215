// Between a list and the document's form: decides whether the document in DOKMAG may be changed or deleted, and how.
#pragma once
#include "dokument/warehouse/documentstate.hpp"
#include "platform/kadris/window.hpp"

namespace warehouse_dispatcher {

// Deletes DOKMAG, its commercial document or both, as the user chooses and may. True = something was deleted.
bool deleteDocument();

}
