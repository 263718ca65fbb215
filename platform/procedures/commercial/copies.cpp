#include "platform/procedures/commercial/copies.hpp"
#include "platform/procedures/common/copying.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/tables/dokument_handlowy.hpp"

namespace invoices {
namespace {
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
}

ref copyHeader(Server& db, ref id, ref place, ref user, date day)
{
    const DokumentHandlowy source = sourceOf(db, id);
    const ref copy = add(db, {.type = source.ID_TYPU, .warehouse = place, .contractor = source.ID_KONTRAHENTA, .user = user, .day = day});
    copyDetails(db, "DOKUMENT_HANDLOWY", source.ID_DOKUMENTU_HANDLOWEGO, "DOKUMENT_HANDLOWY", copy,
                source.TYP_DOKUMENTU == "z" ? "" : "MP, METODA_KASOWA, WEWNETRZNY");  // a new sale has them already
    const ref employee = db.value<ref>("select ID_PRACOWNIKA from UZYTKOWNIK where ID_UZYTKOWNIKA = {}", user);
    updateRow(db, "DOKUMENT_HANDLOWY", copy,
              {{"ID_PRACOWNIKA", employee ? employee : source.ID_PRACOWNIKA},
               {"TERMIN_PLAT", day + std::max(0, source.TERMIN_PLAT - source.DATA_WYSTAWIENIA)},
               {"TRYBREJESTRACJI", source.TRYBREJESTRACJI == pattern ? +ordinary : source.TRYBREJESTRACJI}});
    return copy;
}

std::vector<Original> positionsToCopy(Server& db, ref source)
{
    std::vector<Original> all;
    for (auto [position, article] :
         db.select<ref, ref>("select ID_POZ_DOK_MAG, ID_ARTYKULU from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_HANDLOWEGO = {}"
                             " and ID_POW_KOREKTY is not null and ILOSC > 0 order by 1",
                             source))
        all.push_back({position, article});
    return all;
}
}
