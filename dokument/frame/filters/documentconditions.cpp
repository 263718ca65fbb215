#include "dokument/frame/filters/documentconditions.hpp"
#include "platform/services/additionalfields.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/globals.hpp"
#include <fmt/format.h>
#include <fmt/ranges.h>

namespace document_filter {

bool limits(text period) { return !CLIP(period).empty() && !same(period, fullRange); }

void DocumentConditions::addType()
{
    const std::string ofType =
        fmt::format("A.ID_TYPU in (select t.id_typu from {} t with (nolock) where t.id_firmy={{}} and t.", documents.types);
    when(!criteria.SYGN.blank(), ofType + "sygnatura={})", GLO::ID_FIRMY, criteria.SYGN);
    when(!criteria.TYP.blank(), ofType + std::string(documents.kindOfType) + "={})", GLO::ID_FIRMY, criteria.TYP);
}

void DocumentConditions::addArticle()
{
    addPositions(
        Conditions()
            .equals("pdm.id_artykulu", criteria.ASORTYMENT)
            .when(criteria.ASORTYMENT < 0, "pdm.id_artykulu in (" + selectMarkedThen(MarkKind::articles, criteria.ASORTYMENT) + ")"));
}

void DocumentConditions::ledBy(text select)
{
    constexpr int few = 10'000;
    if (one<int>(fmt::format("select count(*) from ({} limit {})", select, few)) < few)
        add(fmt::format("{} in ({})", documents.key, select));
}

void DocumentConditions::addPositions(const Conditions& wanted)
{
    linked(documents.key, fmt::format("select pdm.{} from pozycja_dokumentu_magazynowego pdm", documents.linkOfPositions), wanted);
}

void DocumentConditions::addOrders(const Conditions& wanted, std::initializer_list<text> links)
{
    Conditions tied;
    tied.joinedBy("or");
    for (text link : links) tied.add(std::string(link) + "=pz.id_pozycji_zamowienia");
    linked(documents.key,
           fmt::format("select pdm.{} from zamowienie z cross join pozycja_zamowienia pz on (pz.id_zamowienia=z.id_zamowienia) "
                       "cross join pozycja_dokumentu_magazynowego pdm on ({})",
                       documents.linkOfPositions, tied.sql()),
           wanted);
}

void DocumentConditions::addRest()
{
    const bool gross = criteria.BRUTTO == 1;
    between(criteria.FLAGAKWOTA && gross, "A.WARTOSC_BRUTTO", criteria.KWOTAOD, criteria.KWOTADO);
    if (criteria.FLAGAKWOTA && !gross) {
        constexpr text net = "A.WARTOSC_NETTO";
        const Conditions within = Conditions().between(true, net, criteria.KWOTAOD, criteria.KWOTADO);
        add("+" + within.sql());
        ledBy(fmt::format("select {} from {} A where {}", documents.key, documents.owner, within.sql()));
    }
    holds("A.uwagi", criteria.UWAGI)
        .equals("A.ID_PRACOWNIKA", criteria.ID_PRACOWNIKA)
        .holds("A.NUMER", criteria.NUMER_DOK)
        .holds("A.wyroznik", criteria.WYROZNIK)
        .oneOf(criteria.MARZOWY, {"A.MARZOWY and A.MARZOWY=1", "A.MARZOWY=0"});
    addContents();
    addPosting();
    addAdditional();
}

// Each criterion may be met by another position.
void DocumentConditions::addContents()
{
    const auto ofArticles = [this](const Conditions& wanted) {
        linked(
            documents.key,
            fmt::format("select pdm.{} from artykul art cross join pozycja_dokumentu_magazynowego pdm on (pdm.id_artykulu=art.id_artykulu)",
                        documents.linkOfPositions),
            wanted);
    };
    ofArticles(Conditions().equals("art.id_kategorii", criteria.KATEGORIA));
    ofArticles(Conditions().equals("art.id_kategorii_tree", criteria.KATEGORIA_TREE));
    // Few positions have such texts; the first condition leads to the keys that find those.
    addPositions(Conditions().when(!criteria.UWAGI_POZYCJI.blank(), "length(pdm.opis)").holds("pdm.opis", criteria.UWAGI_POZYCJI));
    addPositions(Conditions().when(!criteria.NR_SERII.blank(), "pdm.nr_serii>''").holds("pdm.nr_serii", criteria.NR_SERII));
    addPositions(Conditions().among("pdm.id_poz_dok_mag", "select e.id_pozycji_dok_mag from kod_egzemplarza e",
                                    Conditions().begins("e.kod_egzemplarza", criteria.KOD_EGZEMPLARZOWY)));
}

void DocumentConditions::addPosting()
{
    const std::string key(documents.key);
    const std::string posted = sqlText("(select k.torvan_id_dokumentu from NAG_DOK k with (nolock) "
                                       "where k.id_firmy={} and k.torvan_typ_dokumentu={})",
                                       GLO::ID_FIRMY, documents.postingMark);
    oneOf(criteria.ZAKSIEGOWANYFK,
          {"A.DOK_ZAKSIEGOWANY=1", key + " in " + posted, key + " not in " + posted, "A.DOK_ZAKSIEGOWANY=0 AND A.DO_KSIEGOWANIA=1"});
}

// The conditions on additional fields speak of alias A, so here it names the position.
void DocumentConditions::addAdditional()
{
    add(KLASYFIKATORY_UTWORZSQL(documents.owner, criteria.TAB_USE, criteria.TAB_OPER));
    linked(documents.key, fmt::format("select A.{} from pozycja_dokumentu_magazynowego A", documents.linkOfPositions),
           Conditions().add(KLASYFIKATORY_UTWORZSQL(positionRegister, criteria.TAB_USE_POZ, criteria.TAB_OPER_POZ)))
        .when(criteria.ID_TABELI > 0, criteria.FILTRTABELI);
}

}
