// Handing a contractor back to the caller, and finding one by its barcode.
#include "platform/kadris/picking.hpp"
#include "kontrahent/dictionaries.hpp"
#include "platform/procedures/common/holders.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/session.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/services/subjects.hpp"
#include "zelkorin/contractors.hpp"
#include "zelkorin/contractors/kontrahent_brw/window.hpp"

namespace contractor_list {
namespace {

constexpr byte contractorWarning = 2;
constexpr auto anyPurpose = "Jeden";

ref lastChosen;
const OfUser choice{lastChosen};

}

ref Contractors::contractorToStartOn()
{
    if (!settingIs("u", "NaOstatKontr", "Ostatnio wybrany")) return 0;
    return KON.ID_KONTRAHENTA > 0 ? KON.ID_KONTRAHENTA : lastChosen;
}

void Contractors::choose()
{
    if (!Rows.asksAboutMiss() && !Rows.findsOrBeeps()) return;
    select(Rows);
    const bool onlyOne = purpose == "Sprzedaż" || purpose == "Zakup" || purpose == "Opakowania" || purpose == anyPurpose;
    if (onlyOne && Marked.count() > 0) {
        if (Marked.count() > 1) return MSG_OSTRZEZENIE("Proszę wybrać jednego kontrahenta!");
        if (!standsOnMeant(Marked.ids().front())) return;
    } else if (Marked.count() > 0) {
        GLO::KONTRAHENT_RESPONSE = " in (" + selectMarkedThen(markKind, rowsMarkedNow(markKind)) + ")";
        Rows.UpdateViewRecord();
        return finish(completed);
    }
    ref contractor = Rows.id();
    if (!contractor || !mayChoose(contractor)) return;
    lastChosen = contractor;
    GLO::KONTRAHENT_RESPONSE = "";  // another picker may have answered since this one opened
    Rows.pick();
}

// Space has moved the highlight on from the marked one, and only the user knows which of the two he means.
bool Contractors::standsOnMeant(ref marked)
{
    if (Rows.id() == marked) return true;
    const std::string itsName = subjectsOf("KONTRAHENT", sqlText("ID_KONTRAHENTA={}", marked));
    if (Rows.empty()) return Rows.locate(marked) || refused("Zaznaczonego kontrahenta nie ma na liście:|" + itsName);
    enum { ofMark = 1, ofHighlight = 2 };
    const int32 answer = MESSAGE("Zaznaczony jest inny kontrahent niż podświetlony.|Zaznaczony: " + itsName
                                     + "|Podświetlony: " + subjectOf(KON) + "||Którego wybrać?",
                                 "TORVAN: Pytanie", ICON::QUESTION, "&Zaznaczony|&Podświetlony|&Anuluj", ofHighlight);
    if (answer != ofMark) return answer == ofHighlight;
    if (Rows.locate(marked)) return true;
    reveal(false);
    return Rows.locate(marked) || refused("Zaznaczonego kontrahenta nie ma na liście:|" + itsName);
}

// Judged by the row as it is now: it may have changed since the list was read.
bool Contractors::mayChoose(ref contractor)
{
    if (!Rows.refreshRow() || Rows.id() != contractor || KON.SEMAFOR)
        return !refuse("Kontrahent został usunięty lub zablokowany przez innego użytkownika" + heldBy(database(), KON.SEMAFOR) + "!");
    if ((purpose == "Zakup" || purpose == "Sprzedaż") && KON.ZABLOKOWANY == 1)
        return !refuse("Obrót magazynowy z kontrahentem został zablokowany!");
    bool warns = KON.POKAZUJ_OSTRZEZENIE > 0;
    return agreesWithLocator() && (!warns || OSTRZEZENIE(contractorWarning, contractor) != 0);
}

bool Contractors::agreesWithLocator()
{
    if (!Rows.asksAboutMiss()) return true;
    std::string value = Rows.sorts[std::size_t(Rows.sortNumber() - 1)].fields[0].asText();
    return UPPER(value).starts_with(UPPER(CLIP(Rows.typed())))
           || MESSAGE("Wartość wpisana w lokatorze jest inna niż wybranego kontrahenta.|Czy kontynuować?", "TORVAN: Pytanie",
                      ICON::QUESTION, BUTTON::YES + BUTTON::NO, BUTTON::NO)
                  == BUTTON::YES;
}

void Contractors::reveal(bool blocked)
{
    Marked.showOnly(false);
    Criteria.clearAll();
    Groups.showRole(blocked ? "Zablokowani" : "Wszystko");
}

void Contractors::foundByCode()
{
    if (Request == selectRecord) post(&Contractors::choose);
}

}

bool pickOneContractor()
{
    GLO::KONTEKST = contractor_list::anyPurpose;
    return picked([] { KONTRAHENT_BRW(); });
}
