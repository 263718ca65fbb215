#include "dokument/retail/desk/options.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/settings.hpp"

namespace retail_desk {

Options::Options(WINDOWMANAGER& window, bool simplified, Handler issueOnlyChanged) : Component(window), simplified(simplified)
{
    window.remember("WydrDokFinPoZap", cashDocuments);
    window.remember("WydrDetalPoZap", sale);
    window.remember("WydrDokMagPoHan", issues);
    window.remember("TylkoWZDoDetalu", onlyIssue);
    IssueOnly.accepted = std::move(issueOnlyChanged);
    if (simplified || !may("DetalWystawTylkoWZ")) onlyIssue = "Nie";
}

void Options::follow(bool lineByLine)
{
    IssueOnly.hidden = simplified || lineByLine;
    IssueOnly.disabled = hasAttached;
    IssueOnly.forbidden = lacking("DetalWystawTylkoWZ");
    PrintSale.hidden = issueOnly();
    PrintCash.hidden = issueOnly() || !settingIs("s", "KPDoDetalu", "Pojedyncze");
    PrintCash.icon = cashDocuments == "Tak" ? "ico_kp_on" : "druk_fin";
    PrintSale.icon = sale == "Tak" ? "ico_fv_on" : "druk_handl";
    PrintIssues.icon = issues == "Tak" ? "ico_wz_on" : "druk_mag";
    IssueOnly.icon = issueOnly() ? "ico_tylko_wz_on" : "ico_tylko_wz";
}

}
