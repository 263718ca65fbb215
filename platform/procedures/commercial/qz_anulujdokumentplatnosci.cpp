// Deletes a commercial document and keeps its warehouse documents.
#include "platform/engine/server.hpp"

namespace {
struct Arguments : Group {
    COLUMN(ref,     invoice);
    COLUMN(ref,     company);
    COLUMN(ref,     warehouse);
    COLUMN(Text<6>, withdrawal);
    COLUMN(ref,     user);
};

Rows remove(Server& db, const Arguments& a)
{
    constexpr bool keepDocuments = true;
    return db.call("QZ_AnulujDokumentHandlowy", a.invoice, "Del", a.company, a.warehouse, 0, 0, 0, keepDocuments, a.withdrawal, 0, a.user);
}
const Procedure registered{"QZ_AnulujDokumentPlatnosci", remove};
}
