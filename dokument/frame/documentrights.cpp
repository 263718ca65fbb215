// May this user add, change or delete this document? Each check first finds the reason why not, then tells it.
#include "dokument/frame.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/openhere.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include "platform/tables/dokument_magazynowy.hpp"
#include "platform/tables/pozycja_dokumentu_magazynowego_v.hpp"

namespace {

using Objection = std::optional<std::string>;

constexpr byte nonTurnover = 2;  // TRYBREJESTRACJI of an FN

bool told(const Objection& why)
{
    if (why) MSG_OSTRZEZENIE(*why);
    return why.has_value();
}

// The author is read anew: lists do not keep that column in their buffers.
Objection unlessOwn(text right, text authorQuery, ref document, text message)
{
    if (!DOSTEPDOWLASNYCHDOKUMENTOW(right)) return {};
    auto author = tryOne<ref>(authorQuery, document);
    if (!author) return FILEERRORMSG();
    if (*author != GLO::ID_UZYTKOWNIKA) return std::string(message);
    return {};
}

constexpr text warehouseAuthor = "select id_uzytkownika from dokument_magazynowy where id_dok_magazynowego={}";
constexpr text commercialAuthor = "select id_uzytkownika from dokument_handlowy with (nolock) where id_dokumentu_handlowego={}";

Objection unlessAdding(text right, ref warehouse, ref type, text message)
{
    if (!POBIERZUPRAWNIENIE(right, warehouse, type)) return std::string(message);
    return {};
}

Objection againstChangingWarehouseDocument()
{
    if (isOwnNew("DOKUMENT_MAGAZYNOWY", DOKMAG.ID_DOK_MAGAZYNOWEGO))
        return unlessAdding("DDokMag", DOKMAG.ID_MAGAZYNU, DOKMAG.ID_TYPU, "Brak uprawnień na dodawanie dokumentów magazynowych!");
    if (!POBIERZUPRAWNIENIE("EDokMag", DOKMAG.ID_MAGAZYNU, DOKMAG.ID_TYPU)) return "Brak uprawnień na edycję dokumentów magazynowych!";
    if (DOSTEPDOWLASNYCHDOKUMENTOW("EDokMag") && DOKMAG.ID_UZYTKOWNIKA != GLO::ID_UZYTKOWNIKA)
        return "Twoje uprawnienia pozwalają na edycję jedynie własnych dokumentów!";
    if (DOKMAG.DOK_ZABLOKOWANY && !POBIERZUPRAWNIENIE("EDokMagBlok"))
        return "Twoje uprawnienia nie pozwalają na edycję zablokowanych dokumentów magazynowych.";
    if (DOKMAG.DOK_ZAKSIEGOWANY && !POBIERZUPRAWNIENIE("EDokMagKsieg"))
        return "Twoje uprawnienia nie pozwalają na edycję zaksięgowanych dokumentów magazynowych.";
    if (ZmianaCenNaAktualneDM && DOKMAG.WYCENA == "S" && !POBIERZUPRAWNIENIE("EDokMagCen", GLO::ID_MAGAZYNU))
        return "Brak uprawnień na zmianę cen na dokumentach rozchodu w tym magazynie!";
    return {};
}

Objection againstDeletingWarehouseDocument()
{
    if (!POBIERZUPRAWNIENIE("UDokMag", DOKMAG.ID_MAGAZYNU, DOKMAG.ID_TYPU))
        return "Brak uprawnień na usuwanie dokumentów magazynowych lub dokumentów wybranego typu!";
    if (auto why = unlessOwn("UDokMag", warehouseAuthor, DOKMAG.ID_DOK_MAGAZYNOWEGO,
                             "Twoje uprawnienia pozwalają na kasowanie jedynie własnych dokumentów magazynowych!"))
        return why;
    if (DOKMAG.DOK_ZABLOKOWANY && !POBIERZUPRAWNIENIE("UDokMagBlok"))
        return "Twoje uprawnienia nie pozwalają na usuwanie zablokowanych  dokumentów magazynowych.";
    if (DOKMAG.DOK_ZAKSIEGOWANY && !POBIERZUPRAWNIENIE("UDokMagKsieg"))
        return "Twoje uprawnienia nie pozwalają na usuwanie zaksięgowanych dokumentów magazynowych.";
    return {};
}

Objection againstChanging(const DokumentHandlowy& document)
{
    if (isOwnNew("DOKUMENT_HANDLOWY", document.ID_DOKUMENTU_HANDLOWEGO))
        return unlessAdding("DDokHandl", document.ID_MAGAZYNU, document.ID_TYPU, "Brak uprawnień na dodawanie dokumentów handlowych!");
    if (!POBIERZUPRAWNIENIE("EDokHandl", document.ID_MAGAZYNU, document.ID_TYPU)) return "Brak uprawnień na edycję dokumentów handlowych!";
    if (auto why = unlessOwn("EDokHandl", commercialAuthor, document.ID_DOKUMENTU_HANDLOWEGO,
                             "Twoje uprawnienia pozwalają na edycję jedynie własnych dokumentów handlowych!"))
        return why;
    if (document.DOK_ZABLOKOWANY && !POBIERZUPRAWNIENIE("EDokHandlBlok"))
        return "Twoje uprawnienia nie pozwalają na edycję zablokowanych dokumentów handlowych!";
    if (document.DOK_ZAKSIEGOWANY && !POBIERZUPRAWNIENIE("EDokHandlKsieg"))
        return "Twoje uprawnienia nie pozwalają na edycję zaksięgowanych dokumentów handlowych!";
    if (ZmianaCenNaAktualneDH && document.TYP_DOKUMENTU == "s" && !POBIERZUPRAWNIENIE("EDokhandlCen", document.ID_MAGAZYNU))
        return "Brak uprawnień na zmianę cen na dokumentach sprzedaży w tym magazynie!";
    return {};
}

Objection againstDeleting(const DokumentHandlowy& document)
{
    if (!POBIERZUPRAWNIENIE("UDokHandl", document.ID_MAGAZYNU, document.ID_TYPU))
        return "Brak uprawnień na usuwanie dokumentów handlowych!";
    if (auto why = unlessOwn("UDokHandl", commercialAuthor, document.ID_DOKUMENTU_HANDLOWEGO,
                             "Twoje uprawnienia pozwalają na kasowanie jedynie własnych dokumentów handlowych!"))
        return why;
    if (document.DOK_ZABLOKOWANY && !POBIERZUPRAWNIENIE("UDokHandlBlok"))
        return "Twoje uprawnienia nie pozwalają na usuwanie zablokowanych dokumentów handlowych.";
    if (document.DOK_ZAKSIEGOWANY && !POBIERZUPRAWNIENIE("UDokHandlKsieg"))
        return "Twoje uprawnienia nie pozwalają na usuwanie zaksięgowanych dokumentów handlowych.";
    return {};
}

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

CommercialVerdict refuseCommercialChange(text why)
{
    ZmianaCenNaAktualneDH = 0;
    MSG_OSTRZEZENIE(why);
    return CommercialVerdict::refused;
}

Objection againstChangingPosition()
{
    if (namesAnother(POZDOKMAGV.ID_POZ_KORYGOWANEJ, POZDOKMAGV.ID_POZ_DOK_MAG))
        return "Nie można modyfikować pozycji korekty dokumentu magazynowego (nr korekty "
               + FUNCSQL("select numer from dokument_magazynowy with (nolock) where id_dok_magazynowego={}", POZDOKMAGV.ID_DOK_MAGAZYNOWEGO)
               + ")!";
    if (namesAnother(POZDOKMAGV.ID_OST_KOREKTY, POZDOKMAGV.ID_POZ_DOK_MAG))
        return "Nie można modyfikować pozycji, która została skorygowana (nr korekty "
               + FUNCSQL("select dm.numer from dokument_magazynowy dm with (nolock) inner join pozycja_dokumentu_magazynowego pdm "
                         "with (nolock) on (pdm.id_dok_magazynowego = dm.id_dok_magazynowego) where pdm.id_poz_dok_mag={}",
                         POZDOKMAGV.ID_OST_KOREKTY)
               + ")!";
    return {};
}

}

bool KontrolaDodawaniaDokMag(ref commercialDocument)
{
    if (GLO::ID_UZYTKOWNIKA == builtInAdministrator) return true;
    auto unapproved = rows<ref, ref>("select distinct d.id_magazynu,d.id_typu from dokument_magazynowy d with (nolock), "
                                     "pozycja_dokumentu_magazynowego p with (nolock) where d.id_dokumentu_handlowego={} "
                                     "and d.id_dok_magazynowego=p.id_dok_magazynowego and p.ilosc>0 "
                                     "and (d.numer='<auto>' or d.flaga_stanu=1)",
                                     commercialDocument);
    if (unapproved.failed) return !told(FILEERRORMSG());
    for (auto [warehouse, type] : unapproved)
        if (!POBIERZUPRAWNIENIE("DDokMag", warehouse, type))
            return !told("Brak uprawnień na dodawanie dokumentów magazynowych danego typu!");
    return true;
}

Verdict KontrolaEdycjiDokMag()
{
    if (!told(againstChangingWarehouseDocument())) return Verdict::allowed;
    ZmianaCenNaAktualneDM = 0;
    return Verdict::refused;
}

bool KontrolaUsuwaniaDokMag() { return !told(againstDeletingWarehouseDocument()); }

CommercialVerdict KontrolaEdycjiDokHandl(byte ofWarehouseDocument)
{
    using enum CommercialVerdict;
    if (ofWarehouseDocument != 1) {
        auto why = againstChanging(DOKH);
        return why ? refuseCommercialChange(*why) : allowed;
    }
    auto found = records<DokumentHandlowy>("select id_dokumentu_handlowego,id_typu,dok_zaksiegowany,dok_zablokowany,typ_dokumentu,"
                                           "id_magazynu,fiskalny_ok,dok_wal,id_ost_korekty from dokument_handlowy with (nolock) "
                                           "where id_dokumentu_handlowego={}",
                                           DOKMAG.ID_DOKUMENTU_HANDLOWEGO);
    if (found.failed) return refuseCommercialChange(FILEERRORMSG());
    if (found.empty()) return descriptionsOnly;
    if (auto why = againstChanging(found[0])) return refuseCommercialChange(*why);
    return told(againstChangingAmountsUnder(found[0])) ? descriptionsOnly : allowed;
}

Verdict KontrolaUsuwaniaDokHandl(byte correction)
{
    return told(againstDeleting(correction == 1 ? KOR : DOKH)) ? Verdict::refused : Verdict::allowed;
}

bool KONTROLAZMIANYPOZDOKHAN() { return DOKH.TRYBREJESTRACJI != nonTurnover && told(againstChangingPosition()); }

bool mayChangeIssuedReceipt(WarehouseOrCommercial which, ref document, ref warehouse)
{
    if (POBIERZUPRAWNIENIE("EDokMagPrzych", warehouse)) return true;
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
           || refused("Brak uprawnień na edycję dokumentów przychodu,|"
                      "ponieważ istnieją powiązane dokumenty rozchody wyceniane w cenach zakupu!");
}
