// The free rating of a contractor.
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/credit/credit.hpp"

credit::Subject::Subject(Server& db, ref contractor, text notDone)
{
    const auto found =
        db.select<ref, std::string, std::string>("select ID_FIRMY, NAZWA, NIP from KONTRAHENT where ID_KONTRAHENTA = {}", contractor);
    if (found.empty()) throw Refusal("Kontrahent został usunięty przez innego użytkownika!");
    ref company;
    std::tie(company, name, nip) = found[0];
    provider = &outside::requireProvider(db, company, notDone);
}

namespace {
using outside::Rating;

constexpr text notChecked = "Kontrahent nie został sprawdzony.";

struct Search : Group {
    COLUMN(ref, user);
    COLUMN(ref, contractor);
};

struct Question : Search {
    COLUMN(Text<30>, firm);
};

Rows candidates(Server& db, const Search& a)
{
    const credit::Subject subject(db, a.contractor, notChecked);
    Rows found;
    for (const outside::Firm& firm : subject.provider->candidates(subject.name, subject.nip)) found.add(firm.name, firm.id);
    return found;
}

// As the documents show it beside the contractor.
int32 levelOf(int32 risk)
{
    constexpr int32 lowestRisk = 10, bankruptcy = 100;
    if (risk == Rating::inFullReport || risk == Rating::undetermined) return Rating::undetermined;
    return risk >= 1 && risk <= lowestRisk ? risk : bankruptcy;
}

Rows rate(Server& db, const Question& a)
{
    outside::Provider& provider = *credit::Subject(db, a.contractor, notChecked).provider;
    const Rating r = provider.rate(a.firm);
    if (!provider.forPractice())
        db.execute("insert or replace into OCENA_WIARYGODNOSCI (ID_KONTRAHENTA, POZIOM, LICZBA, OPIS, DATA) values ({}, {}, {}, {}, {})",
                   a.contractor, levelOf(r.risk), r.risk, Text<200>(r.description), r.studied);
    const outside::Firm& f = r.firm;
    return Rows::of(r.description, f.name, f.town, f.country, f.street, f.flat, f.postcode, f.nip, f.regon, "", r.registerNumber, r.founded,
                    r.registeredAt, r.registeredIn, f.province, r.registeredOn, r.period, r.negativeData, r.bankruptcy, r.risk, "", "",
                    isoDate(r.studied));
}

const Procedure registered[] = {{"HX_Coface_WeryfikujPre", candidates}, {"HX_Coface_Weryfikuj", rate}};

}
