// The first document of a chain of corrections; the document itself when it is no correction.
#include "platform/procedures/warehouse/documents.hpp"

namespace {
ref first(Server& db, ref document, int32 family)
{
    const ref found = family == warehouse::ofWarehouse
                          ? db.value<ref>("select ID_DOK_ORYGINALNEGO from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO = {}", document)
                          : db.value<ref>("select ID_DOK_ORYGINALNEGO from DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO = {}", document);
    return found ? found : document;
}
const ScalarFunction registered{"WU_Func_DostawaPierwotna", first};
}
