// What `inconsistencies` asks. A subject has a file here and registers its checks; each counts by another road than the procedures do.
#pragma once
#include "platform/engine/server.hpp"

namespace checks {
struct Check {
    text fault;
    std::string offenders;  // selects their ids
};
struct Subject {
    explicit Subject(std::vector<Check> (*checks)());
};

// Conditions and selects that checks are made of.
std::string differs(const std::string& a, const std::string& b);
// Sums that should agree may be off by so much more: numbers are kept to fifteen digits, so beyond 10^12 zł they are not exact to the grosz.
std::string inexactnessOf(const std::string& sum);
std::string missing(const std::string& table, const std::string& column, const std::string& parent, const std::string& id);
std::string noPosition(const std::string& table, const std::string& column);
std::string noDocument(const std::string& table, const std::string& column);
std::string badLock(const std::string& table, const std::string& id);

// "from" positions `p`, with what their document has approved of them (BOOKED) and what they want now (WANTED).
// The last position of a chain of corrections answers for all of it.
inline const std::string positions =
    " from (select p.*, d.FLAGA_STANU as STATE, d.ID_DOK_ORYGINALNEGO as CHAIN,"
    " p.ILOSC * (p.RODZAJ_ARTYKULU <> 'U' and p.TRYBREJESTRACJI = Registration::ordinary) as WANTED,"
    " (p.RODZAJ_ARTYKULU <> 'U' and p.TRYBREJESTRACJI = Registration::ordinary)"
    " * case when d.FLAGA_STANU in (EditState::added, EditState::changed) then coalesce(t.ILOSC, 0) else p.ILOSC end as BOOKED,"
    " (select total(l.ILOSC) from TABELA_POWIAZAN_POZYCJI l where l.ID_POZ_DOK_ROZCH = p.ID_POZ_DOK_MAG) as TAKEN"
    " from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p join DOKUMENT_MAGAZYNOWY d on d.ID_DOK_MAGAZYNOWEGO = p.ID_DOK_MAGAZYNOWEGO left join T_POZYCJA_MAG t on t.ID_POZ_DOK_MAG = p.ID_POZ_DOK_MAG"
    " where coalesce(p.ID_OST_KOREKTY, p.ID_POZ_DOK_MAG) = p.ID_POZ_DOK_MAG) p ";
std::string positionsWhere(const std::string& condition);
}
