#include "host/core/host.hpp"
#include "dokument/commercial.hpp"
#include "dokument/commercial_list/admission.hpp"
#include "dokument/library.hpp"
#include "dokument/orders.hpp"
#include "dokument/payments.hpp"
#include "dokument/warehouse.hpp"
#include "dokument/warehouse/admission.hpp"
#include "host/core/menu.hpp"
#include "host/core/windows/windows.hpp"
#include "kontrahent/library.hpp"
#include "platform/common/dialogs/daterange.hpp"
#include "platform/common/tasks.hpp"
#include "platform/engine/companyfile.hpp"
#include "platform/kadris/window.hpp"
#include "platform/procedures/common/keptnames.hpp"
#include "platform/procedures/sessions/unsaved.hpp"
#include "platform/services/dates.hpp"
#include "platform/services/desktop.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/scanner.hpp"
#include "platform/services/session.hpp"
#include "platform/services/sql.hpp"
#include "platform/services/unsavedrows.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include "platform/tables/dokument_magazynowy.hpp"
#include "zelkorin/contractors.hpp"
#include "zelkorin/library.hpp"
#include <algorithm>
#include <fmt/format.h>
#include <utility>

namespace {

enum Zone { userZone = 2, warehouseZone = 3, rangeZone = 5 };
enum OwnEntry { changePlace = 1000, changeUser, changeRange, leave };  // a window's entry has its place from 1

constexpr int restBetweenLooks = 200, restBetweenBatches = 3;  // hundredths of a second

void openWarehouseDocument(bool toChange)
{
    if (!toChange) return viewWarehouseDocument();
    if (!mayChangeWarehouseDocument()) return;
    GLOBALREQUEST = changeRecord;
    DOKUMENT_MAGAZYNOWY_UPD_PRE();
}

// "request,kind,id", under the same rights as from the document's own list.
void openDocument(const std::string& asked)
{
    auto parts = split(asked, ',');
    parts.resize(3);
    const bool toChange = numberOf(parts[0]) == 1;
    const ref id = numberOf(parts[2]);
    switch (HostsDocument(int(numberOf(parts[1])))) {
    case HostsDocument::order: return openOrder(id, toChange);
    case HostsDocument::warehouse:
        if (DOKMAG.read(id) == 0) return openWarehouseDocument(toChange);
        break;
    case HostsDocument::commercial:
        if (DOKH.read(id) == 0) return viewCommercialDocument();
    }
    MSG_OSTRZEZENIE("Dokument nie istnieje. Mógł zostać usunięty przez innego użytkownika.");
}

// The address comes from a contractor's data or a setting: only a web page is opened, never a file or a program.
void openAddress(const std::string& address)
{
    if (address == "coface") return openConfiguredPage("URLCoface");
    if (startsWith(address, "http://") || startsWith(address, "https://")) return display().openOutside(address);
    if (address.find("://") != std::string::npos || address.starts_with('/'))
        return MSG_OSTRZEZENIE("To nie jest adres strony WWW: " + address);
    display().openOutside("http://" + address);
}

class Host final : public Window {
public:
    Host() : Window("Torvan", "Torvan") { invisible = true; }
    void run()
    {
        showSession();
        appear(nullptr);
        timer(restBetweenLooks, &Host::workInBackground);
        remindOfUnfinished();
        takeEvents();
    }
private:
    void workInBackground()
    {
        if (!fileAccepts()) return timer(restBetweenLooks);
        tellBlocked();
        giveUpWaitingLocks();
        takeBackOrphans(database());
        timer(carryNamesOn(database()) ? restBetweenBatches : restBetweenLooks);
    }

    // What somebody does to the file is told at once, not by way of the first document that is refused.
    bool fileAccepts()
    {
        const std::string fault = faultOfFile(database());
        if (!std::exchange(fileFailed, !fault.empty()) && fileFailed) MSG_OSTRZEZENIE(fault + "\n\n" + keepLastState(database()));
        return !fileFailed;
    }

    // Once, and not by way of the first thing that fails.
    void tellBlocked()
    {
        if (std::exchange(blocked, sessionBlocked()) || !blocked) return;
        MSG_OSTRZEZENIE("Twoje konto zostało zablokowane.|Od tej chwili nie możesz niczego zapisać. Zgłoś się do administratora.");
    }

    void showSession()
    {
        std::vector<screen::HostState::Entry> menu{
            {"&Firma"},
            {"Zmień &magazyn lub firmę", "magazyn", "", 1, changePlace},
            {"Zmień &użytkownika", "uzytkownik", "", 1, changeUser},
            {"Zakres &dat", "filtrdaty", "", 1, changeRange},
            {"-", "", "", 1},
            {"&Koniec pracy", "zamknij", "", 1, leave},
        };
        for (int id = 0; const MenuEntry& entry : windowMenus()) {
            ++id;
            menu.push_back({std::string(entry.shown), std::string(entry.icon), std::string(entry.key), entry.open || entry.shown == "-",
                            entry.open ? id : 0, false, entry.inToolbar});
        }
        setHostMenu("Torvan – " + one<std::string>("select NAZWA from FIRMA where ID_FIRMY={}", GLO::ID_FIRMY), std::move(menu));
        hostStatus(userZone, one<std::string>("select NAZWA from UZYTKOWNIK where ID_UZYTKOWNIKA={}", GLO::ID_UZYTKOWNIKA));
        hostStatus(warehouseZone, GLO::NAZWA_MAGAZYNU);
        hostStatus(rangeZone, GLO::ZAKRES);
    }

    byte TakeWindowEvent() override
    {
        switch (event()) {
        case Event::MenuEntry: takeInput(message().input); break;
        case Event::Reload: showSession(); break;
        case Event::OpenSettlements: open("Rozr", showSettlements, Event::RefreshFor); break;
        case Event::OpenTasks: open("NOSTREL", showTasks, Event::RefreshFor); break;
        case Event::OpenLinked: open("", showLinkedDocuments); break;
        case Event::OpenDocument: open("", [] { openDocument(std::exchange(GLO::KONTEKST, "")); }); break;
        case Event::Chosen: open("", [] { NOSTREL_DODAJ_SRC(TODAY(), CLOCK(), GLO::ID_PRACOWNIKA); }); break;
        case Event::OpenAddress: openAddress(CLIP(GLO::LASTURL)); break;
        default: break;
        }
        return Window::TakeWindowEvent();
    }

    void takeInput(const screen::Input& input)
    {
        if (input.gesture == screen::Gesture::Answer) return scanned(input.typed);
        int id = input.gesture == screen::Gesture::CloseBox ? leave : input.value;
        if (id >= 1 && id <= std::ssize(windowMenus())) {
            const MenuEntry& entry = windowMenus()[std::size_t(id - 1)];
            if (sessionBlocked()) return MSG_OSTRZEZENIE("Twoje konto zostało zablokowane. Zamknij program albo zmień użytkownika.");
            refreshSession();
            GLO::KONTEKST.clear();
            GLO::KONTEKST_ARTYKULU.clear();
            return open(entry.windowKey, entry.open);
        }
        if (id == changeRange) return open("ZakresDat", askRange);
        if (id < changePlace || !closeAll()) return;
        if (id == leave) post(Event::Close);
        else if (askLogin(id == changePlace)) {
            showSession();
            if (id == changeUser) remindOfUnfinished();
        }
    }

    static void askRange()
    {
        if (!PYTAJOZAKRESDAT(1)) return;
        hostStatus(rangeZone, GLO::ZAKRES);
        DateRangeFilter::tellAll();
    }

    static void open(text key, void (*procedure)(), Event ifOpen = Event::none)
    {
        if (int thread = key.empty() ? 0 : WEZOKNO(key)) {
            if (ifOpen != Event::none) ::post(ifOpen, thread);
            return ::post(Event::ToFront, thread);
        }
        int thread = start(procedure);
        if (!key.empty()) registerWindow(key, thread);
    }

    // Each window is asked to close, the newest first, and may put its questions; one that stays keeps the others open.
    // Closing one may start another thread. A question that is open already must not be answered in somebody else's session.
    static bool closeAll()
    {
        if (std::ranges::any_of(otherThreads(), hasBoxOpen)) {
            MSG_INFORMACJA("Najpierw odpowiedz na otwarty komunikat.");
            return false;
        }
        for (auto threads = otherThreads(); !threads.empty(); threads = otherThreads()) {
            ::post(Event::ToFront, threads.front());
            if (!closeWindowsOf(threads.front())) return false;
        }
        return true;
    }

    bool blocked = false, fileFailed = false;  // as it was at the last look
};

}

void runHost()
{
    static ERRORCLASS errors;
    static INICLASS ini;
    ini.INIT(GLO::PATH_INI);
    GLO::WATEKAPP = THREAD();
    for (Library* library : {&DOKUMENT, &KONTRAHENT, &ZELKORIN}) library->INIT(&errors, &ini);
    setHostMenu("Torvan", {});
    if (askLogin(false)) Host{}.run();
    for (Library* library : {&DOKUMENT, &KONTRAHENT, &ZELKORIN}) library->KILL();
}
