#include "platform/procedures/commercial/copies.hpp"
#include "platform/procedures/common/copying.hpp"
#include "platform/procedures/common/holders.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/prices/prices.hpp"
#include "platform/procedures/settlements/settlements.hpp"
#include "platform/tables/dokument_handlowy.hpp"

namespace invoices {
namespace {
DokumentHandlowy sourceOf(Server& db, ref id)
{
    const auto found = db.records<DokumentHandlowy>("select * from DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO = {}", id);
    if (found.empty()) throw Refusal("Nie znaleziono dokumentu handlowego!");
    const DokumentHandlowy& source = found[0];
    if (source.FLAGA_STANU != warehouse::atRest)
        throw Refusal("Nie można powielić dokumentu, który nie jest zatwierdzony" + heldBy(db, source.SEMAFOR) + "!");
    if (source.DOK_KOREKTY || source.TRYBREJESTRACJI == nonTurnover)
        throw Refusal("Dokumentu " + CLIP(source.NUMER) + " nie można powielić, ponieważ powstaje on z innego dokumentu!");
    if (source.TRYBREJESTRACJI == advance) throw Refusal("Nie można powielić faktury zaliczkowej!");
    return source;
}
}

bool takeListedRate(Server& db, ref invoice)
{
    const Invoice h = readInvoice(db, invoice);
    const auto [rateDay, rate] = prices::workingDayRateBefore(db, h.currency(), h.DATA_WYSTAWIENIA);
    if (rate > 0)
        updateRow(db, "DOKUMENT_HANDLOWY", invoice,
                  {{"PRZELICZNIK_WAL", rate},
                   {"DATA_KURS_WAL", rateDay},
                   {"PRZELICZNIK_WAL_PZ", rate},
                   {"DATA_KURS_WAL_PZ", rateDay},
                   {"ID_BANKU", 0}});
    return rate > 0;
}

ref copyHeader(Server& db, ref id, ref place, ref user, date day)
{
    const DokumentHandlowy source = sourceOf(db, id);
    const ref copy = add(db, {.type = source.ID_TYPU, .warehouse = place, .contractor = source.ID_KONTRAHENTA, .user = user, .day = day});
    copyDetails(db, "DOKUMENT_HANDLOWY", source.ID_DOKUMENTU_HANDLOWEGO, "DOKUMENT_HANDLOWY", copy,
                source.TYP_DOKUMENTU == "z" ? "" : "MP, METODA_KASOWA, WEWNETRZNY");  // a new sale has them already
    const ref employee = db.value<ref>("select ID_PRACOWNIKA from UZYTKOWNIK where ID_UZYTKOWNIKA = {}", user);
    const ref payer = settlements::payerBesideCard(db, source.ID_FIRMY, source.FORMA_PLATNOSCI, source.ID_KONTRAHENTA, source.ID_PLATNIKA);
    updateRow(db, "DOKUMENT_HANDLOWY", copy,
              {{"ID_PRACOWNIKA", employee ? employee : source.ID_PRACOWNIKA},
               {"ID_PLATNIKA", payer},
               {"TERMIN_PLAT", day + std::max(0, source.TERMIN_PLAT - source.DATA_WYSTAWIENIA)},
               {"TRYBREJESTRACJI", source.TRYBREJESTRACJI == pattern ? +ordinary : source.TRYBREJESTRACJI}});
    if (source.TYP_DOKUMENTU != "z")  // its buyer may no longer pay VAT
        db.execute("update DOKUMENT_HANDLOWY set ODWROTNY = 0 where ID_DOKUMENTU_HANDLOWEGO = {} and not exists (select 1 from KONTRAHENT k"
                   " where k.ID_KONTRAHENTA = DOKUMENT_HANDLOWY.ID_KONTRAHENTA and k.VAT_CZYNNY = 1)",
                   copy);
    if (source.DOK_WAL && source.ID_BANKU == typedRate) takeListedRate(db, copy);  // it was typed for the original alone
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
