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

// The texts of one action on one kind of record.
struct Refusals {
    DocumentFamily family;
    Action action;
    text right, none, onlyOwn, blocked, posted, closed;
};
constexpr Refusals refusals[] = {
    {DocumentFamily::warehouse, Action::view, "ODokMag", "Brak uprawnień na oglądanie dokumentów magazynowych!",
     "Brak uprawnień na oglądanie dokumentów magazynowych!"},
    {DocumentFamily::warehouse, Action::add, "DDokMag", "Brak uprawnień na dodawanie dokumentów magazynowych!"},
    {DocumentFamily::warehouse, Action::change, "EDokMag", "Brak uprawnień na edycję dokumentów magazynowych!",
     "Twoje uprawnienia pozwalają na edycję jedynie własnych dokumentów!",
     "Twoje uprawnienia nie pozwalają na edycję zablokowanych dokumentów magazynowych.",
     "Twoje uprawnienia nie pozwalają na edycję zaksięgowanych dokumentów magazynowych."},
    {DocumentFamily::warehouse, Action::remove, "UDokMag",
     "Brak uprawnień na usuwanie dokumentów magazynowych lub dokumentów wybranego typu!",
     "Twoje uprawnienia pozwalają na kasowanie jedynie własnych dokumentów magazynowych!",
     "Twoje uprawnienia nie pozwalają na usuwanie zablokowanych  dokumentów magazynowych.",
     "Twoje uprawnienia nie pozwalają na usuwanie zaksięgowanych dokumentów magazynowych."},
    {DocumentFamily::commercial, Action::view, "ODokHandl", "Brak uprawnień na oglądanie dokumentów handlowych!",
     "Brak uprawnień na oglądanie dokumentów handlowych!"},
    {DocumentFamily::commercial, Action::add, "DDokHandl", "Brak uprawnień na dodawanie dokumentów handlowych!"},
    {DocumentFamily::commercial, Action::change, "EDokHandl", "Brak uprawnień na edycję dokumentów handlowych!",
     "Twoje uprawnienia pozwalają na edycję jedynie własnych dokumentów handlowych!",
     "Twoje uprawnienia nie pozwalają na edycję zablokowanych dokumentów handlowych!",
     "Twoje uprawnienia nie pozwalają na edycję zaksięgowanych dokumentów handlowych!"},
    {DocumentFamily::commercial, Action::remove, "UDokHandl", "Brak uprawnień na usuwanie dokumentów handlowych!",
     "Twoje uprawnienia pozwalają na kasowanie jedynie własnych dokumentów handlowych!",
     "Twoje uprawnienia nie pozwalają na usuwanie zablokowanych dokumentów handlowych.",
     "Twoje uprawnienia nie pozwalają na usuwanie zaksięgowanych dokumentów handlowych."},
    {DocumentFamily::order, Action::view, "OZam", "Brak uprawnień na oglądanie zamówień!", "Brak uprawnień na oglądanie zamówień!"},
    {DocumentFamily::order, Action::add, "DZam", "Brak uprawnień na dodawanie zamówień!"},
    {DocumentFamily::order, Action::change, "EZam", "Brak uprawnień na edycję zamówień!",
     "Twoje uprawnienia pozwalają na edycję jedynie własnych zamówień!",
     "Twoje uprawnienia nie pozwalają na edycję zablokowanych zamówień!", "",
     "Twoje uprawnienia nie pozwalają na edycję zamkniętych zamówień!"},
    {DocumentFamily::order, Action::remove, "UZam", "Brak uprawnień na usuwanie zamówień!",
     "Twoje uprawnienia pozwalają na kasowanie jedynie własnych zamówień!",
     "Twoje uprawnienia nie pozwalają na usuwanie zablokowanych zamówień!"},
};

const Refusals& refusalsOf(Action action, DocumentFamily family)
{
    if (action == Action::see) action = Action::view;
    if (action == Action::handle) action = Action::change;
    const auto found = std::ranges::find_if(refusals, [=](const Refusals& one) { return one.family == family && one.action == action; });
    if (found == std::end(refusals)) throw std::logic_error("Nieznany rodzaj dokumentu.");
    return *found;
}

// The state asks for a right of its own, where the action knows that state.
std::string againstState(const Refusals& refused, text suffix, text refusal, const Governed& record)
{
    if (refusal.empty()) return {};
    const std::string right = std::string(refused.right) + std::string(suffix);
    return may(right, record.warehouse, record.type) ? "" : withMissingRight(refusal, right);
}

struct Source {
    text key, query;
};
const Source& sourceOf(DocumentFamily family)
{
    static constexpr Source warehouse{
        "A.ID_DOK_MAGAZYNOWEGO", "select A.ID_DOK_MAGAZYNOWEGO, A.NUMER, A.ID_MAGAZYNU, A.ID_TYPU, A.ID_UZYTKOWNIKA,"
                                 " A.DOK_ZABLOKOWANY, A.DOK_ZAKSIEGOWANY, 0, A.FLAGA_STANU, A.SEMAFOR from DOKUMENT_MAGAZYNOWY A where "};
    static constexpr Source commercial{
        "A.ID_DOKUMENTU_HANDLOWEGO", "select A.ID_DOKUMENTU_HANDLOWEGO, A.NUMER, A.ID_MAGAZYNU, A.ID_TYPU, A.ID_UZYTKOWNIKA,"
                                     " A.DOK_ZABLOKOWANY, A.DOK_ZAKSIEGOWANY, 0, A.FLAGA_STANU, A.SEMAFOR from DOKUMENT_HANDLOWY A where "};
    static constexpr Source order{
        "A.ID_ZAMOWIENIA",
        "select A.ID_ZAMOWIENIA, A.NUMER, A.ID_MAGAZYNU, T.ID_TYPU, A.ID_UZYTKOWNIKA, A.DOK_ZABLOKOWANY, 0,"
        " A.STATUS_ZAM='Y', A.FLAGA_STANU, A.SEMAFOR from ZAMOWIENIE A left join TYP_DOKUMENTU_MAGAZYNOWEGO T on T.ID_FIRMY=A.ID_FIRMY"
        " and T.SYGNATURA=case A.TYP when 1 then 'ZO' else 'ZD' end where "};
    return family == DocumentFamily::warehouse ? warehouse : family == DocumentFamily::order ? order : commercial;
}

// Nothing = the query failed.
std::optional<std::vector<Governed>> governed(DocumentFamily family, const std::string& condition)
{
    constexpr int beingAdded = 1;  // FLAGA_STANU
    const auto found = rows<ref, std::string, ref, ref, ref, bool, bool, bool, int, ref>(std::string(sourceOf(family).query) + condition);
    if (found.failed) return {};
    std::vector<Governed> all;
    for (const auto& [id, number, warehouse, type, author, blocked, posted, closed, state, holder] : found)
        all.push_back({family, id, CLIP(number), warehouse, type, author, blocked, posted, closed,
                       state == beingAdded && holder == GLO::ID_UZYTKOWNIKA});
    return all;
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

bool mayEverything(Action action, DocumentFamily family)
{
    return GLO::ID_UZYTKOWNIKA == builtInAdministrator && may(rightTo(action, family), 0);
}

}

text rightTo(Action action, DocumentFamily family) { return refusalsOf(action, family).right; }

std::string objection(Action action, const Governed& record)
{
    if (action == Action::change && record.beingAdded) action = Action::add;
    const Refusals& refused = refusalsOf(action, record.family);
    const bool own = record.author == GLO::ID_UZYTKOWNIKA;
    if (own && action == Action::see) return {};
    const bool byItsOwnRight = action == Action::handle;
    if (!byItsOwnRight && !may(refused.right, record.warehouse, record.type)) return withMissingRight(refused.none, refused.right);
    if (!own && !refused.onlyOwn.empty() && mayOnlyOwn(refused.right, record.warehouse, record.type)) return std::string(refused.onlyOwn);
    std::string why;
    if (record.blocked) why = againstState(refused, "Blok", refused.blocked, record);
    if (why.empty() && record.posted) why = againstState(refused, "Ksieg", refused.posted, record);
    if (why.empty() && record.closed && !byItsOwnRight) why = againstState(refused, "Zamk", refused.closed, record);
    return why;
}

std::string objection(Action action, DocumentFamily family, ref id)
{
    if (mayEverything(action, family)) return {};
    const auto found = governed(family, std::string(sourceOf(family).key) + sqlText("={}", id));
    if (!found) return FILEERRORMSG();
    return found->empty() ? "" : objection(action, found->front());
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
    if (mayEverything(action, family)) return true;
    const auto found = governed(family, condition);
    if (!found) return refused(FILEERRORMSG());
    const Forbidden forbidden = forbiddenAmong(*found, action);
    return forbidden.ids.empty() || refused(forbidden.why);
}

bool mayMarkedOrWarned(Action action, DocumentFamily family, int32 marks)
{
    if (mayEverything(action, family)) return true;
    const auto marked = governed(family, std::string(sourceOf(family).key) + " in (" + markedSelect(marks) + ")");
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

bool maySeePrices(const DokumentHandlowy& document)
{
    return may("PodglCen") && (document.TYP_DOKUMENTU == "s" || may("ArtykCenOZ", document.ID_MAGAZYNU));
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
