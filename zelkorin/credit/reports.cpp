#include "zelkorin/credit/reports.hpp"
#include "platform/common/attachments.hpp"
#include "platform/common/dialogs/outside.hpp"
#include "platform/common/printouts/files.hpp"
#include "platform/procedures/credit/credit.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/pictures.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/globals.hpp"
#include "platform/tables/kontrahent_wiarygodnosc_zamowienia.hpp"
#include <filesystem>

// The functions here act on the order in KONWZ.
namespace {

bool isReady() { return KONWZ.STATUS == credit::ready || KONWZ.STATUS == credit::filed; }

bool fetch() { return runOrWarn("call Cof_NQ_pobierzRaport({}, {}, {})", GLO::ID_FIRMY, KONWZ.ID_KONTRAHENTA, KONWZ.NR_ZAMOWIENIA_ZEW); }

bool readAgain()
{
    const byte failure = KONWZ.read(KONWZ.ID);
    if (failure) MSG_OSTRZEZENIE(failure == sqlRefused ? FILEERRORMSG() : "Zamówienie zostało usunięte przez innego użytkownika!");
    return !failure;
}

bool writeTo(const std::string& path)
{
    if (BLOBTOPLIK(KONWZ.RAPORT, path) == 0) return true;
    MSG_OSTRZEZENIE("Nie udało sie utworzyć pliku z raportem!");
    return false;
}

std::string temporaryFile()
{
    return std::filesystem::absolute(GLO::CUTEMP.empty() ? "." : GLO::CUTEMP) / credit::reportFileName(KONWZ.NR_ZAMOWIENIA_ZEW);
}

void fillOrder(Row& row, std::string& orderedBy)
{
    orderedBy = one<std::string>("select NAZWA from UZYTKOWNIK where ID_UZYTKOWNIKA={}", KONWZ.ID_UZYTKOWNIKA);
    if (isReady()
        && one<bool>("select dbo.HX_Coface_Func_RaportWEdok({}, {}, {})", GLO::ID_FIRMY, KONWZ.ID_KONTRAHENTA, KONWZ.NR_ZAMOWIENIA_ZEW))
        row[KONWZ.NR_ZAMOWIENIA_ZEW].icon = "zalaczniki";
}

}

CreditReports::CreditReports(WINDOWMANAGER& w, ref contractorId, const bool& rated, const std::string& firm)
    : Component(w), contractor(contractorId), rated(rated), firm(firm),
      Orders(w, KONWZ,
             {{"Nr wewnętrzny", KONWZ.NR_ZAMOWIENIA_WEW, "", 16},
              {"Nr zewnętrzny", KONWZ.NR_ZAMOWIENIA_ZEW, "", 16},
              {"Tryb realizacji", KONWZ.TRYB_REALIZACJI, "", 15},
              {"Data", KONWZ.DATA_ZAMOWIENIA},
              {"Czas", KONWZ.CZAS_ZAMOWIENIA},
              {"Status", KONWZ.STATUS, "", 16},
              {"Zlecający", orderedBy, "", 18}},
             {.sorts = {{"numer", {KONWZ.NR_ZAMOWIENIA_WEW}, Locator::Step}},
              .range = {{KONWZ.ID_KONTRAHENTA, contractor}},
              .row = [this](Row& row) { fillOrder(row, orderedBy); }}),
      Order(w, "Zamów raport", {this, &CreditReports::order}, {.key = Key::Insert}),
      Check(w, "Sprawdź zamówione raporty", {this, &CreditReports::check}, {.key = Key::F5}),
      Fetch(w, "Pobierz raport", {this, &CreditReports::fetchAndAsk}, {.key = Key::Ctrl + 'P'}),
      Show(w, "Zobacz raport", {this, &CreditReports::askAndShow}, {.key = Key::Ctrl + 'Z'}),
      Save(w, "Zapisz raport", {this, &CreditReports::save}, {.key = Key::Ctrl + 'S'})
{
    Orders.emptyText = "Nie zamówiono żadnego raportu";
}

void CreditReports::order() { Orders.locate(CofaceZamowRaport(contractor, rated)); }

void CreditReports::check()
{
    if (Orders.empty()) return;
    owner.select(Orders);
    if (!confirmed("Czy wykonać sprawdzenie zamówionych raportów w Coface?")
        || !runOrWarn("call HX_Coface_WeryfikujRaporty({})", contractor))
        return;
    Orders.reload();
    MSG_INFORMACJA(practiceNotice() + "Wykonano sprawdzenie przygotowania raportów w Coface.");
}

void CreditReports::fetchAndAsk()
{
    enum Answer { toShow = 1, toSave, toFile };
    if (KONWZ.NR_ZAMOWIENIA_ZEW.blank()) return MSG_INFORMACJA("Proszę podświetlić raport do pobrania.");
    if (KONWZ.STATUS != credit::filed && !fetch()) return;
    const int32 answer = MESSAGE(practiceNotice() + "Pobrano raport z systemu Coface. Co chcesz zrobić z tym raportem?", "TORVAN: Pytanie",
                                 ICON::QUESTION, "&Zobacz|Zapi&sz do pliku|&e-Dokumenty|&Anuluj");
    if (answer == toShow) show();
    if (answer == toSave) save();
    if (answer == toFile) file();
}

void CreditReports::askAndShow()
{
    if (KONWZ.NR_ZAMOWIENIA_ZEW.blank() || !isReady()) return MSG_INFORMACJA("Proszę podświetlić raport o statusie Gotowy lub Pobrany.");
    if (confirmed("Czy chcesz zobaczyć raport?")) show();
}

// One that was never fetched would be an empty page.
bool CreditReports::load()
{
    if (Orders.id() && isReady()) return readAgain() && (!KONWZ.RAPORT.bytes.empty() || (fetch() && readAgain()));
    MSG_OSTRZEZENIE("Brak raportu o statusie Gotowy lub Pobrany!");
    return false;
}

void CreditReports::show()
{
    if (load() && writeTo(temporaryFile())) display().openOutside(temporaryFile());
}

void CreditReports::save()
{
    if (!load()) return;
    const std::string proposed = documentPath("coface_" + firm + "_" + KONWZ.NR_ZAMOWIENIA_ZEW, "html");
    const std::string path = chooseFile("Wybierz plik do zapisu", FileChoice::Save, proposed, "html (*.html)");
    if (!path.empty()) writeTo(contains(path, ".html") ? path : path + ".html");
}

void CreditReports::file()
{
    if (!load() || !writeTo(temporaryFile())) return;
    if (EDOKWSTAWZPLIKURUN(MarkKind::contractors, contractor, temporaryFile(), 0, "html") <= 0) return;
    std::error_code staysThen;
    std::filesystem::remove(temporaryFile(), staysThen);
    runOrWarn("update KONTRAHENT_WIARYGODNOSC_ZAMOWIENIA set STATUS={} where ID={}", credit::filed, KONWZ.ID);
    Orders.reload();
}
