// May this user add, change or delete this document? Each check first finds the reason why not, then tells it.
#include "platform/services/documentrights.hpp"
#include "dokument/frame.hpp"
#include "platform/procedures/commercial/invoices.hpp"
#include "platform/services/command.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include "platform/tables/dokument_magazynowy.hpp"
#include "platform/tables/pozycja_dokumentu_magazynowego_v.hpp"

namespace {

using Objection = std::optional<std::string>;

bool told(const Objection& why)
{
    if (why) MSG_OSTRZEZENIE(*why);
    return why.has_value();
}

Objection unless(const std::string& why)
{
    if (why.empty()) return {};
    return why;
}

// Taking the present prices of the price list.
Objection againstRepricing(const DokumentMagazynowy& document)
{
    if (document.WYCENA != "S" || may("EDokMagCen", document.ID_MAGAZYNU)) return {};
    return withMissingRight("Brak uprawnień na zmianę cen na dokumentach rozchodu w tym magazynie!", "EDokMagCen");
}

Objection againstRepricing(const DokumentHandlowy& document)
{
    if (document.TYP_DOKUMENTU != "s" || may("EDokHandlCen", document.ID_MAGAZYNU)) return {};
    return withMissingRight("Brak uprawnień na zmianę cen na dokumentach sprzedaży w tym magazynie!", "EDokHandlCen");
}

Objection againstChanging(DocumentFamily family, ref document) { return unless(objection(Action::change, family, document)); }

// A link of a correction chain names the row itself, or nothing, while there is no correction.
bool namesAnother(ref link, ref own) { return link != 0 && link != own; }

Objection againstChangingAmountsUnder(const DokumentHandlowy& document)
{
    text tie = document.FISKALNY_OK == 1                                                 ? "z zafiskalizowanym"
               : document.DOK_WAL == 1                                                   ? "z walutowym"
               : namesAnother(document.ID_OST_KOREKTY, document.ID_DOKUMENTU_HANDLOWEGO) ? "ze skorygowanym"
                                                                                         : "";
    if (tie.empty()) return {};
    return "Na dokumencie magazynowym powiązanym " + std::string(tie)
           + " dokumentem handlowym jest możliwa zmiana tylko danych opisowych (bez zmiany ilości i ceny).";
}

Objection againstChangingPosition()
{
    if (namesAnother(POZDOKMAGV.ID_POZ_KORYGOWANEJ, POZDOKMAGV.ID_POZ_DOK_MAG))
        return "Nie można modyfikować pozycji korekty dokumentu magazynowego (nr korekty "
               + one<std::string>("select numer from dokument_magazynowy with (nolock) where id_dok_magazynowego={}",
                                  POZDOKMAGV.ID_DOK_MAGAZYNOWEGO)
               + ")!";
    if (namesAnother(POZDOKMAGV.ID_OST_KOREKTY, POZDOKMAGV.ID_POZ_DOK_MAG))
        return "Nie można modyfikować pozycji, która została skorygowana (nr korekty "
               + one<std::string>("select dm.numer from dokument_magazynowy dm with (nolock) inner join pozycja_dokumentu_magazynowego pdm "
                                  "with (nolock) on (pdm.id_dok_magazynowego = dm.id_dok_magazynowego) where pdm.id_poz_dok_mag={}",
                                  POZDOKMAGV.ID_OST_KOREKTY)
               + ")!";
    return {};
}

// Each kind of warehouse document that goes with the commercial one, in each warehouse. Services move no goods and need no right.
bool mayAddWarehouseDocuments(ref commercialDocument, text condition)
{
    if (GLO::ID_UZYTKOWNIKA == builtInAdministrator) return true;
    const auto needed = tryRows<ref, ref>("select distinct d.ID_MAGAZYNU, d.ID_TYPU from DOKUMENT_MAGAZYNOWY d"
                                          " join POZYCJA_DOKUMENTU_MAGAZYNOWEGO p on p.ID_DOK_MAGAZYNOWEGO=d.ID_DOK_MAGAZYNOWEGO"
                                          " where d.ID_DOKUMENTU_HANDLOWEGO={} and p.ILOSC>0 and p.RODZAJ_ARTYKULU<>'U' and "
                                              + std::string(condition),
                                          commercialDocument);
    if (needed.failed) return !told(FILEERRORMSG());
    for (auto [warehouse, type] : needed)
        if (!may("DDokMag", warehouse, type))
            return refused(withMissingRight("Brak uprawnień na dodawanie dokumentów magazynowych danego typu!", "DDokMag"));
    return true;
}

}

bool KontrolaDodawaniaDokMag(ref commercialDocument)
{
    return mayAddWarehouseDocuments(commercialDocument, "(d.NUMER='<auto>' or d.FLAGA_STANU=EditState::added)");
}

bool mayCopyGoods(ref commercialDocument) { return mayAddWarehouseDocuments(commercialDocument, "d.DOK_KOREKTY is null"); }

// The services of an invoice change by the right to it, unless somebody has blocked or posted them.
bool KontrolaEdycjiDokMag()
{
    const bool ofInvoice = DOKMAG.ID_DOKUMENTU_HANDLOWEGO && !DOKMAG.DOK_ZABLOKOWANY && !DOKMAG.DOK_ZAKSIEGOWANY;
    if (ofInvoice && warehouse::takesServices(database(), DOKMAG.ID_TYPU)) return true;
    return !told(againstChanging(DocumentFamily::warehouse, DOKMAG.ID_DOK_MAGAZYNOWEGO));
}

bool mayReprice(DocumentFamily family)
{
    return !told(family == DocumentFamily::warehouse ? againstRepricing(DOKMAG) : againstRepricing(DOKH));
}

bool KontrolaUsuwaniaDokMag() { return mayOrWarned(Action::remove, DocumentFamily::warehouse, DOKMAG.ID_DOK_MAGAZYNOWEGO); }

bool KontrolaEdycjiDokHandl(bool ofWarehouseDocument)
{
    return !told(
        againstChanging(DocumentFamily::commercial, ofWarehouseDocument ? DOKMAG.ID_DOKUMENTU_HANDLOWEGO : DOKH.ID_DOKUMENTU_HANDLOWEGO));
}

bool mayChangeAmounts()
{
    const auto found = tryRecords<DokumentHandlowy>("select ID_DOKUMENTU_HANDLOWEGO, FISKALNY_OK, DOK_WAL, ID_OST_KOREKTY"
                                                    " from DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO={}",
                                                    DOKMAG.ID_DOKUMENTU_HANDLOWEGO);
    if (found.failed) return refused(FILEERRORMSG());
    return found.empty() || !told(againstChangingAmountsUnder(found[0]));
}

bool KontrolaUsuwaniaDokHandl(bool correction)
{
    return mayOrWarned(Action::remove, DocumentFamily::commercial, (correction ? KOR : DOKH).ID_DOKUMENTU_HANDLOWEGO);
}

bool KONTROLAZMIANYPOZDOKHAN() { return DOKH.TRYBREJESTRACJI != invoices::nonTurnover && told(againstChangingPosition()); }

bool mayChangeIssuedReceipt(WarehouseOrCommercial which, ref document, ref warehouse)
{
    if (may("EDokMagPrzych", warehouse)) return true;
    const std::string column = which == WarehouseOrCommercial::warehouse ? "p.ID_DOK_MAGAZYNOWEGO" : "p.ID_DOK_HANDLOWEGO";
    const auto issues = tryOne<int>("select count(1) from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p"
                                    " join TABELA_POWIAZAN_POZYCJI t on t.ID_POZ_DOK_PRZYCH=p.ID_POZ_DOK_MAG"
                                    " join POZYCJA_DOKUMENTU_MAGAZYNOWEGO r on r.ID_POZ_DOK_MAG=t.ID_POZ_DOK_ROZCH"
                                    " join DOKUMENT_MAGAZYNOWY d on d.ID_DOK_MAGAZYNOWEGO=r.ID_DOK_MAGAZYNOWEGO"
                                    " where d.WYCENA='Z' and "
                                        + column + "={}",
                                    document);
    if (!issues) return refused(FILEERRORMSG());
    return *issues == 0
           || refused(withMissingRight("Brak uprawnień na edycję dokumentów przychodu,|"
                                       "ponieważ istnieją powiązane dokumenty rozchody wyceniane w cenach zakupu!",
                                       "EDokMagPrzych"));
}
