#include "platform/procedures/rights/documents.hpp"
#include "platform/procedures/rights/rights.hpp"
#include "platform/tables/states.hpp"
#include <algorithm>

namespace {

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

}

text rightTo(Action action, DocumentFamily family) { return refusalsOf(action, family).right; }

std::string objection(Action action, const Governed& record)
{
    if (action == Action::change && record.beingAdded) action = Action::add;
    const Refusals& refused = refusalsOf(action, record.family);
    const bool own = record.author == userAtWork();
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

std::string keyOf(DocumentFamily family) { return std::string(sourceOf(family).key); }

std::vector<Governed> governed(Server& db, DocumentFamily family, const std::string& condition)
{
    std::vector<Governed> all;
    for (const auto& [id, number, warehouse, type, author, blocked, posted, closed, state, holder] :
         db.select<ref, std::string, ref, ref, ref, bool, bool, bool, int, ref>(std::string(sourceOf(family).query) + condition))
        all.push_back({family, id, CLIP(number), warehouse, type, author, blocked, posted, closed,
                       state == EditState::added && holder == userAtWork()});
    return all;
}

// Deleting an invoice's correction gives back the quantities that it has changed, in every warehouse.
static std::string againstQuantities(Server& db, ref invoice)
{
    constexpr text right = "KorDokHandlIlosc";
    for (const auto& [warehouse] : db.select<ref>("select distinct d.ID_MAGAZYNU from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p"
                                                  " cross join POZYCJA_DOKUMENTU_MAGAZYNOWEGO k on k.ID_POZ_DOK_MAG = p.ID_POZ_KORYGOWANEJ"
                                                  " cross join DOKUMENT_MAGAZYNOWY d on d.ID_DOK_MAGAZYNOWEGO = p.ID_DOK_MAGAZYNOWEGO"
                                                  " where p.ID_DOK_HANDLOWEGO = {} and p.ILOSC <> k.ILOSC",
                                                  invoice))
        if (!may(right, warehouse)) return withMissingRight("Brak uprawnień na korygowanie ilości!", right);
    return {};
}

std::string objection(Server& db, Action action, DocumentFamily family, ref id)
{
    if (mayEverywhere(rightTo(action, family))) return {};
    const auto found = governed(db, family, keyOf(family) + sqlText("={}", id));
    const std::string why = found.empty() ? "" : objection(action, found.front());
    const bool deletesInvoice = action == Action::remove && family == DocumentFamily::commercial;
    return why.empty() && deletesInvoice ? againstQuantities(db, id) : why;
}

void demand(Action action, const Governed& record)
{
    if (const std::string why = objection(action, record); !why.empty()) throw MissingRight(why);
}

void demand(Server& db, Action action, DocumentFamily family, ref id)
{
    if (const std::string why = objection(db, action, family, id); !why.empty()) throw MissingRight(why);
}

void demandRight(CompanyRight code, text refusal) { demandRight(code, refusal, ref()); }

void demandRight(text code, text refusal, ref place, ref documentType)
{
    if (!may(code, place, documentType)) throw MissingRight(withMissingRight(refusal, code));
}

void demandCash(ref till, ref type)
{
    demandRight("DDokFinKas", "Brak uprawnień na dodawanie kasowych dokumentów finansowych!", till, type);
}
