// Copies an approved commercial document to the day and answers the copy's id. The copy stays open for the user.
// Positions whose goods are short are left out: the rest stays, and the error names them.
#include "platform/procedures/commercial/documents.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/tables/dokument_handlowy.hpp"

namespace {
using namespace invoices;

struct Arguments : Group {
    COLUMN(ref,  warehouse);
    COLUMN(ref,  user);
    COLUMN(ref,  document);
    COLUMN(date, day);
};

DokumentHandlowy sourceOf(Server& db, ref id)
{
    const auto found = db.records<DokumentHandlowy>("select * from DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO = {}", id);
    if (found.empty()) throw Refusal("Nie znaleziono dokumentu handlowego!");
    const DokumentHandlowy& source = found[0];
    if (source.FLAGA_STANU != warehouse::atRest) throw Refusal("Nie można powielić dokumentu, który nie jest zatwierdzony!");
    if (source.DOK_KOREKTY || source.TRYBREJESTRACJI == nonTurnover)
        throw Refusal("Dokumentu " + CLIP(source.NUMER) + " nie można powielić, ponieważ powstaje on z innego dokumentu!");
    if (source.TRYBREJESTRACJI == advance) throw Refusal("Nie można powielić faktury zaliczkowej!");
    return source;
}

ref copyHeader(Server& db, const DokumentHandlowy& source, const Arguments& a)
{
    const ref copy =
        add(db, {.type = source.ID_TYPU, .warehouse = a.warehouse, .contractor = source.ID_KONTRAHENTA, .user = a.user, .day = a.day});
    copyColumns(db, "DOKUMENT_HANDLOWY", "ID_DOKUMENTU_HANDLOWEGO", source.ID_DOKUMENTU_HANDLOWEGO, copy,
                "ID_PLATNIKA, ID_RACHUNKU, ID_BANKU, OBLICZANIE_WG_CEN, FORMA_PLATNOSCI, MIEJSCE, ODEBRAL, UWAGI, NARZUT_RABAT, DOK_WAL,"
                " DOK_WAL_KRAJOWY, SYM_WAL, PRZELICZNIK_WAL, DATA_KURS_WAL, PRZELICZNIK_WAL_PZ, DATA_KURS_WAL_PZ, MP, GRUPUJ_POZYCJE,"
                " TROJSTRONNY_UE, WEWNETRZNY, MARZOWY, MARZOWY_OPIS, UPROSZCZONY, METODA_KASOWA, ODWROTNY, "
                    + additionalFieldColumns);
    updateRow(db, "DOKUMENT_HANDLOWY", copy,
              {{"TERMIN_PLAT", a.day + std::max(0, source.TERMIN_PLAT - source.DATA_WYSTAWIENIA)},
               {"TRYBREJESTRACJI", source.TRYBREJESTRACJI == pattern ? +ordinary : source.TRYBREJESTRACJI}});
    return copy;
}

Rows duplicate(Server& db, const Arguments& a)
{
    const Invoice copy = readInvoice(db, copyHeader(db, sourceOf(db, a.document), a));
    std::string leftOut;
    for (ref position : readIds(db,
                                "select ID_POZ_DOK_MAG from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_HANDLOWEGO = {}"
                                " and ID_POW_KOREKTY is not null and ILOSC > 0 order by 1",
                                a.document)) {
        try {
            db.atomic([&] { copyPosition(db, copy, position); });
        } catch (const Refusal& why) {
            leftOut += why.what() + std::string("|");
        }
    }
    if (!leftOut.empty()) throw Done(leftOut + "Pozycja została dodana do kopii tylko wtedy, gdy wystarczyło towaru.");
    return Rows::of(copy.id());
}
const Procedure registered{"HX_PowielDokHandl", duplicate};

}
