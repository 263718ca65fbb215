#include "dokument/frame/deletion.hpp"
#include "dokument/payments.hpp"
#include "platform/procedures/warehouse/calls.hpp"
#include "platform/services/documentrights.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/sql.hpp"
#include "platform/services/subjects.hpp"
#include "platform/tables/globals.hpp"

namespace {

HangingOn found(ref invoice, const std::string& documents)
{
    HangingOn all;
    all.fiscal = one<bool>("select FISKALNY_OK=1 from DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO={}", invoice);
    all.orders = subjectsOf("ZAMOWIENIE",
                            "ID_ZAMOWIENIA in (select o.ID_ZAMOWIENIA from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p join POZYCJA_ZAMOWIENIA o"
                            " on o.ID_ARTYKULU=p.ID_ARTYKULU and o.ID_POZ_DOSTAWY=p.ID_POZ_DOK_MAG where p.RODZAJ_POZYCJI='P'"
                            " and o.ZAMOWIONO>o.ZREALIZOWANO and p.ID_DOK_MAGAZYNOWEGO in "
                                + documents + ")",
                            "NUMER");
    for (const auto& [packaging] :
         rows<ref>("select ID_DOK_MAGAZYNOWEGO from DOKUMENT_MAGAZYNOWY where ID_RO in " + documents + " order by 1"))
        all.packaging.push_back(packaging);
    return all;
}

}

HangingOn hangingOn(const DokumentMagazynowy& d)
{
    HangingOn all = found(d.ID_DOKUMENTU_HANDLOWEGO, sqlText("({})", d.ID_DOK_MAGAZYNOWEGO));
    if (d.ID_DOKUMENTU_HANDLOWEGO)
        all.others = subjectsOf("DOKUMENT_MAGAZYNOWY",
                                sqlText("ID_DOKUMENTU_HANDLOWEGO={} and ID_DOK_MAGAZYNOWEGO<>{} and DOK_KOREKTY is null",
                                        d.ID_DOKUMENTU_HANDLOWEGO, d.ID_DOK_MAGAZYNOWEGO),
                                "NUMER");
    return all;
}

HangingOn hangingOn(const DokumentHandlowy& h)
{
    return found(
        h.ID_DOKUMENTU_HANDLOWEGO,
        sqlText("(select ID_DOK_MAGAZYNOWEGO from DOKUMENT_MAGAZYNOWY where ID_DOKUMENTU_HANDLOWEGO={})", h.ID_DOKUMENTU_HANDLOWEGO));
}

void offerDeletingPackaging(const std::vector<ref>& packaging)
{
    for (const ref settlement : packaging) {
        const std::string money = moneyThatStays(settlement, "m");
        if (DOKMAG.read(settlement) == 0
            && confirmedFor("Czy usunąć również powiązany z usuniętym dokumentem magazynowym dokument RO?"
                                + (money.empty() ? "" : "|" + money),
                            subjectOf(DOKMAG))
            && mayOrWarned(Action::remove, DocumentFamily::warehouse, settlement))
            runOrWarn(call(QZ_AnulujDokumentMagazynowy{.document = settlement, .action = "Del", .user = GLO::ID_UZYTKOWNIKA}));
    }
}
