#include "dokument/links/chainissues.hpp"
#include "dokument/payments.hpp"
#include "dokument/warehouse.hpp"
#include "platform/kadris/picking.hpp"
#include "platform/procedures/commercial/calls.hpp"
#include "platform/procedures/common/refusals.hpp"
#include "platform/services/amounts.hpp"
#include "platform/services/answers.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include "platform/values/pictures.hpp"

namespace {
constexpr int32 issueMarks = MarkKind::warehouseDocuments;

bool hasNoIssue(ref chain) { return runSql(sqlText("call WU_SprawdzWZdoFzal({},1)", chain)).has_value(); }

bool askRate(WU_UtworzWZdoFzal& issue)
{
    std::string currency = CLIP(issue.currency);
    issue.rate = WAL_POBIERZPRZELICZNIK("", currency, issue.day);
    issue.rateDay = issue.day;
    if (!PODAJKURSWALUTYDLADOKMAG(currency, issue.rate, issue.rateDay, "Podaj kurs waluty dla dokumentu magazynowego", "100")) {
        MSG_OSTRZEZENIE("Dokument magazynowy nie został utworzony! Nie podano kursu waluty niezbędnego do obliczenia wartości dokumentu.");
        return false;
    }
    if (!issue.rateDay || issue.rateDay == issue.day) return true;
    const auto onRateDay = answered("Data kursu waluty jest inna niż bieżąca.|Czy utworzyć dokument magazynowy z datą kursu walutowego tj. "
                                    + format(toValue(issue.rateDay), "@d17") + " ?");
    if (onRateDay == true) issue.day = issue.rateDay;
    return onRateDay.has_value();
}
}

ChainIssues::ChainIssues(const DokumentHandlowy& member)
    : chain(member.ID_FZAL_ORG), contractor(member.ID_KONTRAHENTA), number(CLIP(member.NUMER)),
      currency(member.DOK_WAL ? CLIP(member.SYM_WAL) : "")
{}

bool ChainIssues::mark() const { return runOrWarn("call WU_ZaznaczWZdoFzal({},{},{},{})", chain, GLO::ID_UZYTKOWNIKA, issueMarks, number); }

bool ChainIssues::browse(byte request) const
{
    return completes(request, DOKUMENT_MAGAZYNOWY_BRW,
                     "FZAL" + one<std::string>("select top 1 ID_MAGAZYNU from DOKUMENT_MAGAZYNOWY where ID_FZAL_ORG={}", chain));
}

// Offers to show the issue that is there already.
void ChainIssues::tellRefusal() const
{
    const bool exists = refusalKind() == refusals::exists;
    const std::string refusal = FILEERRORMSG();
    const MarkSet existing(issueMarks);
    if (!exists) MSG_OSTRZEZENIE(refusal);
    else if (confirmed(refusal + "|Czy chcesz go teraz obejrzeć?") && mark()) browse(0);
}

void ChainIssues::generate() const
{
    if (!confirmed("Rozliczono już całkowicie fakturami zaliczkowymi wartość towarów/usług. W takim przypadku nie można wystawić faktury "
                   "końcowej a jedynie dokument WZ!|Czy wystawić dokument magazynowy?"))
        return;
    if (!hasNoIssue(chain)) return tellRefusal();
    if (!mayOrWarned("DDokMag", "Brak uprawnień na dodawanie dokumentów magazynowych!", GLO::ID_MAGAZYNU)) return;
    WU_UtworzWZdoFzal issue{.company = GLO::ID_FIRMY,
                            .contractor = contractor,
                            .chain = chain,
                            .day = TODAY(),
                            .user = GLO::ID_UZYTKOWNIKA,
                            .unused = 1,
                            .currency = currency};
    if (!currency.empty() && !askRate(issue)) return;
    if (!runSql(call(issue))) return tellRefusal();
    const MarkSet issued(issueMarks);
    if (confirmed("Dokumenty magazynowe zostały utworzone!|Czy chcesz je teraz obejrzeć?") && mark()) browse(0);
}

bool ChainIssues::allowDeleting() const
{
    if (hasNoIssue(chain)) return true;
    MSG_OSTRZEZENIE(FILEERRORMSG()
                    + (refusalKind() == refusals::exists ? "|Odłącz najpierw dokument magazynowy od faktury zaliczkowej." : ""));
    return false;
}

void ChainIssues::attach() const
{
    const MarkSet chosen(issueMarks);
    GLO::KONTEKST = sqlText("A.id_kontrahenta={}", contractor);
    if (!picked(DOKUMENT_MAGAZYNOWY_BRW, "id_fzal_sel")) return;
    if (!ILEZAZNACZONYCH(issueMarks)) return MSG_OSTRZEZENIE("Nie zaznaczono dokumentów magazynowych do podłączenia!");
    if (!confirmed("Czy skojarzyć wybrane dokumenty magazynowe z fakturą zaliczkową dokumentującą przyjęcie zaliczki na 100% wartości?"))
        return;
    if (!runSql(sqlText("call WU_KontrolaKwotWZdoFzal({},{},{},1)", chain, GLO::ID_UZYTKOWNIKA, issueMarks))) {
        if (refusalKind() != refusals::question) return MSG_OSTRZEZENIE(FILEERRORMSG());
        if (!confirmed(FILEERRORMSG())) return;
    }
    runOrWarn("call WU_PodlaczWZdoFzal({},{},{})", chain, GLO::ID_UZYTKOWNIKA, issueMarks);
}

bool ChainIssues::markAttached() const
{
    byte any = 0;
    const BoundVariable bound{"RC", any};
    if (!runOrWarn("&RC = call WU_SprawdzWZdoFzal({},3)", chain)) return false;
    if (!any)
        MSG_OSTRZEZENIE(
            "Brak dokumentów magazynowych skojarzonych z fakturą zaliczkową dokumentującą przyjęcie zaliczki na 100% wartości!");
    return any && mark();
}

void ChainIssues::show() const
{
    const MarkSet attached(issueMarks);
    if (markAttached()) browse(0);
}

void ChainIssues::detach() const
{
    const MarkSet attached(issueMarks);
    if (!markAttached() || !browse(selectRecord)) return;
    if (!ILEZAZNACZONYCH(issueMarks)) return MSG_OSTRZEZENIE("Nie zaznaczono dokumentów magazynowych do odłączenia!");
    if (confirmed("Czy odłączyć wybrane dokumenty magazynowe od faktury zaliczkowej dokumentującej przyjęcie zaliczki na 100% wartości?"))
        runOrWarn("call WU_OdlaczWZodFzal({},{},{})", chain, GLO::ID_UZYTKOWNIKA, issueMarks);
}
