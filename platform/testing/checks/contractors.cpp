// What hangs on a contractor goes with it, and what is kept about it is true.
#include "platform/procedures/sms/sms.hpp"
#include "platform/testing/checks/checks.hpp"

namespace checks {
namespace {
std::string noContractor(const std::string& table) { return missing(table, "ID_KONTRAHENTA", "KONTRAHENT", "ID_KONTRAHENTA"); }
std::string noContact(const std::string& table) { return missing(table, "ID_KONTAKTU", "KONTAKT", "ID_KONTAKTU"); }

// The rows of a table whose kept name is not that of the contractor in `column`, though no new name is on its way.
std::string staleName(const std::string& table, const std::string& kept, const std::string& column)
{
    return "select d.rowid from " + table + " d join KONTRAHENT k on k.ID_KONTRAHENTA = d." + column + " where d." + kept
           + " <> k.NAZWA collate binary and k.ID_KONTRAHENTA not in (select ID from ZMIANA_NAZWY where KARTOTEKA = 'KONTRAHENT')";
}

std::vector<Check> checksOfContractors()
{
    const std::string entries = " from PROGRAM_LOJAL p where p.ID_KONTRAHENTA = k.ID_KONTRAHENTA";
    return {
        {"contacts outlive contractor", noContractor("KONTAKT")},
        {"delivery places outlive contractor", noContractor("MIEJSCE_DOSTAWY")},
        {"old addresses outlive contractor", noContractor("ADRESY_KONTRAHENTA")},
        {"bank accounts outlive contractor", noContractor("RACHUNEK_KONTRAHENTA")},
        {"loyalty entries outlive contractor", noContractor("PROGRAM_LOJAL")},
        {"individual prices outlive contractor", noContractor("CENNIK_KONTRAHENTA")},
        {"receiving persons outlive contractor", noContractor("OSOBA_POWIAZANA")},
        {"a contractor's old name stays on warehouse document", staleName("DOKUMENT_MAGAZYNOWY", "KONTRAHENT", "ID_KONTRAHENTA")},
        {"a contractor's old name stays on commercial document", staleName("DOKUMENT_HANDLOWY", "KONTRAHENT", "ID_KONTRAHENTA") + " union "
                                                                     + staleName("DOKUMENT_HANDLOWY", "PLATNIK", "ID_PLATNIKA")},
        {"a contractor's old name stays on order", staleName("ZAMOWIENIE", "KONTRAHENT", "ID_KONTRAHENTA")},
        {"a recipient outlives contact", noContact("SMS_WYSYLKA_KONTAKTU")},
        {"a task names missing contact", noContact("NOSTREL_INTER_KONTAKT")},
        {"recipients outlive mailing", missing("SMS_WYSYLKA_KONTAKTU", "ID_SMS_WYSYLKI", "SMS_WYSYLKA", "ID_SMS_WYSYLKI")},
        {"a contractor's default is missing place",
         missing("KONTRAHENT", "ID_MIEJSCA_DOSTAWY_DOM", "MIEJSCE_DOSTAWY", "ID_MIEJSCA_DOSTAWY")},
        {"two default contacts: contractor", "select ID_KONTRAHENTA from KONTAKT where DOMYSLNY = 1 group by 1 having count(*) > 1"},
        {"points are not the sum of the register: contractor", "select ID_KONTRAHENTA from KONTRAHENT k where"
                                                                   + differs("k.LOJAL_PKT", "select total(p.ILOSC_PKT)" + entries) + " or"
                                                                   + differs("k.LOJAL_WARTOSC", "select total(p.WARTOSC)" + entries)},
        {"counted as sent more often than its log shows: mailing",
         sqlText("select ID_SMS_WYSYLKI from SMS_WYSYLKA w where ILOSC_WYSLAN >"
                 " (select count(*) from SMS_LOG l where l.ID_SMS_WYSYLKI = w.ID_SMS_WYSYLKI and l.KOD_STATUSU in ({}, {}))",
                 int32(sms::Status::sent), int32(sms::Status::unconfirmed))},
    };
}
const Subject registered{checksOfContractors};
}
}
