#include "platform/services/documentrights.hpp"
#include "platform/services/articlerights.hpp"
#include "platform/services/command.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include "platform/tables/dokument_magazynowy.hpp"
#include "platform/tables/globals.hpp"

namespace {

bool seesPurchasePrices(ref warehouse) { return may("ArtykCenOZ", warehouse) && may("CenyDokMagOglCenZak", warehouse); }

bool seesIssuePrices(ref warehouse) { return may("CenyDokMagOglCenSpr", warehouse); }

// Nothing = the query failed.
std::optional<std::vector<Governed>> tryGoverned(DocumentFamily family, const std::string& condition)
try {
    return governed(database(), family, condition);
} catch (const std::exception& failure) {
    fileError() = failure.what();
    return {};
}

// What stands in the way of some of many records.
struct Forbidden {
    std::vector<ref> ids;
    std::string why;  // the first objection, and the numbers of all whom it or another concerns
};
Forbidden forbiddenAmong(const std::vector<Governed>& records, Action action)
{
    constexpr std::size_t named = 10;
    Forbidden found;
    std::string numbers;
    for (const Governed& record : records) {
        const std::string why = objection(action, record);
        if (why.empty()) continue;
        if (found.why.empty()) found.why = why;
        if (found.ids.size() < named) numbers += (numbers.empty() ? "" : ", ") + record.number;
        found.ids.push_back(record.id);
    }
    if (found.ids.size() > named) numbers += sqlText(" i {} innych", found.ids.size() - named);
    if (!found.ids.empty()) found.why += "|Dotyczy: " + numbers + ".";
    return found;
}

}

std::string objection(Action action, DocumentFamily family, ref id)
try {
    return objection(database(), action, family, id);
} catch (const std::exception& failure) {
    return failure.what();
}

std::string objection(Action action, text table, ref id)
{
    constexpr std::pair<text, DocumentFamily> documents[] = {{"Dokument_magazynowy", DocumentFamily::warehouse},
                                                             {"Dokument_handlowy", DocumentFamily::commercial},
                                                             {"Zamowienie", DocumentFamily::order}};
    for (const auto& [documentTable, family] : documents)
        if (same(table, documentTable)) return objection(action, family, id);
    const bool looks = action == Action::see || action == Action::view;
    const auto unless = [](text right, ref place, text refusal) {
        return may(right, place) ? std::string() : withMissingRight(refusal, right);
    };
    if (same(table, "Kontrahent"))
        return looks ? unless("OKontr", GLO::ID_FIRMY, "Brak uprawnień na oglądanie kontrahentów!")
                     : unless("EKontr", GLO::ID_FIRMY, "Brak uprawnień na edycję kontrahentów!");
    if (!same(table, "Artykul")) return {};
    const ref warehouse = warehouseOfArticle(id);
    return looks ? unless("OArtyk", warehouse, "Brak uprawnień na oglądanie artykułów!")
                 : unless("EArtyk", warehouse, "Brak uprawnień na edytowanie artykułów!");
}

bool mayOrWarned(Action action, DocumentFamily family, ref id)
{
    const std::string why = objection(action, family, id);
    return why.empty() || refused(why);
}

bool mayAllOrWarned(Action action, DocumentFamily family, const std::string& condition)
{
    if (mayEverywhere(rightTo(action, family))) return true;
    const auto found = tryGoverned(family, condition);
    if (!found) return refused(FILEERRORMSG());
    const Forbidden forbidden = forbiddenAmong(*found, action);
    return forbidden.ids.empty() || refused(forbidden.why);
}

bool mayMarkedOrWarned(Action action, DocumentFamily family, int32 marks)
{
    if (mayEverywhere(rightTo(action, family))) return true;
    const auto marked = tryGoverned(family, keyOf(family) + " in (" + markedSelect(marks) + ")");
    if (!marked) return refused(FILEERRORMSG());
    const Forbidden forbidden = forbiddenAmong(*marked, action);
    if (forbidden.ids.empty()) return true;
    if (forbidden.ids.size() == marked->size()) return refused(forbidden.why);
    if (!confirmed(forbidden.why + "|Czy wykonać operację na pozostałych zaznaczonych?")) return false;
    for (ref id : forbidden.ids) ODZNACZSQL(marks, id);
    return true;
}

bool maySee(const DokumentMagazynowy& document)
{
    return may(Action::see, {.family = DocumentFamily::warehouse,
                             .warehouse = document.ID_MAGAZYNU,
                             .type = document.ID_TYPU,
                             .author = document.ID_UZYTKOWNIKA});
}

text missingForPrices(const DokumentMagazynowy& document)
{
    const bool issue = document.ROZCHOD == 1, atPurchasePrices = document.PRZYCHOD == 1 || (issue && document.WYCENA == "Z");
    const auto lacks = [&](text right) { return !may(right, document.ID_MAGAZYNU); };
    if (atPurchasePrices)
        for (const text right : {"ArtykCenOZ", "CenyDokMagOglCenZak"})
            if (lacks(right)) return right;
    return issue && lacks("CenyDokMagOglCenSpr") ? "CenyDokMagOglCenSpr" : "";
}

bool maySeePrices(const DokumentMagazynowy& document) { return missingForPrices(document).empty(); }

bool maySee(const DokumentHandlowy& document)
{
    return may(Action::see, {.family = DocumentFamily::commercial,
                             .warehouse = document.ID_MAGAZYNU,
                             .type = document.ID_TYPU,
                             .author = document.ID_UZYTKOWNIKA});
}

text missingForPrices(const DokumentHandlowy& document)
{
    if (!may("PodglCen")) return "PodglCen";
    return document.TYP_DOKUMENTU == "s" || may("ArtykCenOZ", document.ID_MAGAZYNU) ? "" : "ArtykCenOZ";
}

bool maySeePrices(const DokumentHandlowy& document) { return missingForPrices(document).empty(); }

bool mayPrintPrices(const DokumentHandlowy& document)
{
    return maySeePrices(document) || (document.TYP_DOKUMENTU == "s" && document.ID_UZYTKOWNIKA == GLO::ID_UZYTKOWNIKA);
}

std::string invoicePricesVisible()
{
    if (!may("PodglCen")) return "1=0";
    std::string condition = "1=1";
    for (auto [warehouse] : database().select<ref>("select ID_MAGAZYNU from MAGAZYN"))
        if (!may("ArtykCenOZ", warehouse)) condition += sqlText(" and not (A.ID_MAGAZYNU={} and A.TYP_DOKUMENTU<>'s')", warehouse);
    return condition;
}

std::string invoiceAccess()
{
    std::string any = sqlText("A.ID_UZYTKOWNIKA={}", GLO::ID_UZYTKOWNIKA);
    for (const text right : {"ODokHandl", "EDokHandl", "UDokHandl", "KorDokHandl"}) {
        if (!maySomewhere(right)) continue;
        const std::string access = documentAccess(right, "A.ID_TYPU");
        if (access.empty()) return {};
        any += " or " + access;
    }
    return "(" + any + ")";
}

bool maySeeAllPrices(ref warehouse) { return seesPurchasePrices(warehouse) && seesIssuePrices(warehouse); }

std::string pricesVisible()
{
    std::string condition = "1=1";
    for (auto [warehouse] : database().select<ref>("select ID_MAGAZYNU from MAGAZYN")) {
        if (!seesPurchasePrices(warehouse))
            condition += sqlText(" and not (A.ID_MAGAZYNU={} and (A.PRZYCHOD=1 or (A.ROZCHOD=1 and A.WYCENA='Z')))", warehouse);
        if (!seesIssuePrices(warehouse)) condition += sqlText(" and not (A.ID_MAGAZYNU={} and A.ROZCHOD=1)", warehouse);
    }
    return condition;
}

bool maySeeSalePrices(ref warehouse) { return may("ArtykCenSprz", warehouse) && may("ArtykCenSprzKP", warehouse); }
