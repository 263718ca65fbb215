// Deletes a commercial document and keeps its warehouse documents.
#include "platform/procedures/commercial/calls.hpp"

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
    return db.run(call(QZ_AnulujDokumentHandlowy{.invoice = a.invoice,
                                                 .action = "Del",
                                                 .company = a.company,
                                                 .warehouse = a.warehouse,
                                                 .keepDocuments = true,
                                                 .withdrawal = a.withdrawal,
                                                 .user = a.user}));
}
const Procedure registered{"QZ_AnulujDokumentPlatnosci", remove};
}
