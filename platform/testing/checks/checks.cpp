#include "platform/testing/checks/checks.hpp"
#include "platform/testing/company.hpp"

namespace checks {
namespace {
auto& subjects()
{
    static std::vector<std::vector<Check> (*)()> all;
    return all;
}
}

Subject::Subject(std::vector<Check> (*checks)()) { subjects().push_back(checks); }

std::string inexactnessOf(const std::string& sum) { return " + 1e-14 * abs(" + sum + ")"; }
std::string differs(const std::string& a, const std::string& b)
{
    return " abs(" + a + " - (" + b + ")) > 0.0000005" + inexactnessOf(a) + " ";
}
std::string positionsWhere(const std::string& condition) { return "select ID_POZ_DOK_MAG" + positions + "where " + condition; }
std::string missing(const std::string& table, const std::string& column, const std::string& parent, const std::string& id)
{
    return "select x." + column + " from " + table + " x where x." + column + " is not null and not exists (select 1 from " + parent
           + " y where y." + id + " = x." + column + ")";
}
std::string noPosition(const std::string& table, const std::string& column)
{
    return missing(table, column, "POZYCJA_DOKUMENTU_MAGAZYNOWEGO", "ID_POZ_DOK_MAG");
}
std::string noDocument(const std::string& table, const std::string& column)
{
    return missing(table, column, "DOKUMENT_MAGAZYNOWY", "ID_DOK_MAGAZYNOWEGO");
}
std::string badLock(const std::string& table, const std::string& id)
{
    return "select " + id + " from " + table
           + " where (FLAGA_STANU <> EditState::atRest) <> (SEMAFOR is not null)"
             " or (SEMAFOR is not null and SEMAFOR not in (select ID_UZYTKOWNIKA from UZYTKOWNIK))";
}
}

std::vector<std::string> inconsistencies(Server& db)
{
    std::vector<std::string> found;
    db.atomic([&] {  // one state of the database, whoever else works on it
        for (auto subject : checks::subjects())
            for (const checks::Check& check : subject())
                for (const auto& row : db.run(check.offenders).rows) found.push_back(std::string(check.fault) + " " + textOf(row[0]));
    });
    return found;
}
