#include "dokument/retail/desk/deskrights.hpp"
#include "dokument/retail/desk/receipt.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"

namespace retail_desk {
namespace {

constexpr text noReceipts = "Brak uprawnień na wystawianie (dodawanie) paragnów!";

ref issueType(text signature)
{
    return one<ref>("select ID_TYPU from TYP_DOKUMENTU_MAGAZYNOWEGO where ID_FIRMY={} and SYGNATURA={}", GLO::ID_FIRMY, signature);
}

ref typeOf(bool invoice) { return invoice ? Receipt::invoiceType() : GLO::ID_TYPU_PARAGONU; }
bool issues(text signature) { return may("DDokMag", GLO::ID_MAGAZYNU, issueType(signature)); }
bool finishes(bool asInvoice) { return may("DDokHandl", GLO::ID_MAGAZYNU, typeOf(asInvoice)); }

}

bool mayAddIssue(text signature, text refusal) { return mayOrWarned("DDokMag", refusal, GLO::ID_MAGAZYNU, issueType(signature)); }

bool mayFinish(bool asInvoice)
{
    return mayOrWarned("DDokHandl", asInvoice ? "Brak uprawnień na wystawianie (dodawanie) faktur sprzedaży!" : noReceipts,
                       GLO::ID_MAGAZYNU, typeOf(asInvoice));
}

bool maySell()
{
    if (!issues("SU") && !mayAddIssue("WZ", "Brak uprawnień na dodawanie dokumentów WZ!")) return false;
    return finishes(true) || may("DetalWystawTylkoWZ") || mayFinish(false);
}

std::string withheldDocuments()
{
    std::string all;
    for (const auto& [issued, name] :
         {std::pair(finishes(false), "paragony"), {finishes(true), "faktury"}, {issues("WZ"), "wydanie towaru"}})
        if (!issued) all += (all.empty() ? "" : ", ") + std::string(name);
    return all;
}

}
