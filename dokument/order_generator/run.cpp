// A run of the generator: the quantities, then the positions in batches, then order by order the prices and the approval.
#include "dokument/order_generator/generator.hpp"
#include "platform/engine/programs.hpp"
#include "platform/kadris/window.hpp"
#include "platform/procedures/common/refusals.hpp"
#include "platform/procedures/orders/calls.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/sql.hpp"
#include <algorithm>
#include <chrono>

namespace order_generator {
namespace {
using Proposed = std::tuple<ref, ref, decimal>;  // article, supplier, quantity

constexpr text notAdded = "Wystąpił błąd podczas generowania pozycji zamówienia! (sekcja 3)|",
               notApproved = "Wystąpił błąd podczas zatwierdzania zamówienia! (sekcja 6)|";
constexpr std::size_t leastShowings = 5;  // of the progress of each step

bool tellFailure(text section, text why) { return MSG_OSTRZEZENIE(std::string(section).append(why)), false; }

class Run final : private Window {
public:
    explicit Run(const Settings& settings) : Window("GenZam_Generuj", "Generowanie zamówień"), GZC(settings)
    {
        Stop.accepted = [this] { askToStop(); };
        layout(column(What, Bar, row(Ratio, stretch(), Wait, Stop)));
        appear(&Stop);
        show();
    }

    bool prepare()
    {
        auto found = tryRows<ref, ref, decimal>(call(WU_GenZam_Przygotowanie{{}, GLO::ID_FIRMY, GLO::ID_MAGAZYNU, GLO::ID_UZYTKOWNIKA}));
        if (found.failed)
            return tellFailure("Wystąpił błąd podczas generowania zamówienia! (sekcja 1)|",
                               refusalKind() == refusals::byZero
                                   ? "Wykonanie wzoru obliczania ilości spowodowało błąd dzielenia przez zero! Proszę poprawić wzór."
                                   : FILEERRORMSG());
        if (!takeWaitingEvents() || stopped) return false;
        std::vector<ref> leftOut;
        for (const Proposed& row : found)
            if (std::get<1>(row)) proposed.push_back(row);
            else leftOut.push_back(std::get<0>(row));
        if (found.empty()) MSG_INFORMACJA("Brak asortymentu spełniającego podane kryteria!");
        if (!leftOut.empty()) tellLeftOut(leftOut);
        return !proposed.empty();
    }

    void generate()
    {
        if (addPositions()) approveOrders();
        if (stopped) runOrWarn("call WU_GenZam_Wycofaj({})", GLO::ID_UZYTKOWNIKA);
    }
private:
    byte TakeCloseEvent() override { return askToStop(), notifyLevel; }
    void askToStop()
    {
        stopped =
            stopped
            || MESSAGE("Czy chcesz przerwać proces generowania?", "TORVAN: Pytanie", ICON::QUESTION, BUTTON::YES + BUTTON::NO, BUTTON::NO)
                   == BUTTON::YES;
    }

    static void tellLeftOut(const std::vector<ref>& articles)
    {
        constexpr std::size_t named = 10;
        std::string message = "Pominięto asortyment, dla którego nie ustalono dostawcy (" + std::to_string(articles.size()) + "):";
        for (std::size_t i = 0; i < std::min(named, articles.size()); ++i)
            message += "|" + one<std::string>("select NAZWA_CALA from ARTYKUL where ID_ARTYKULU={}", articles[i]);
        MSG_INFORMACJA(message + (articles.size() > named ? "|…" : ""));
    }

    // False = the user stopped the run.
    bool advance(text what, std::size_t done, std::size_t all)
    {
        What.caption = what;
        Bar.value = all ? int(std::lround(100.0 * done / all)) : 0;
        Ratio.caption = std::to_string(done) + "/" + std::to_string(all);
        letOthersWrite();
        return takeWaitingEvents() && !stopped;
    }

    // Repeats a step that answers how far the work has come, or sets `failure`. Steps share a transaction, since every commit writes the
    // keys anew, but only for as long as others can be kept waiting and the bar can stand still.
    bool work(text what, std::size_t all, text section, const std::function<std::size_t(std::size_t done)>& step)
    {
        constexpr auto longestHold = std::chrono::milliseconds(200);
        const std::size_t fewSteps = all / leastShowings + 1;
        for (std::size_t done = 0; done < all;) {
            if (!advance(what, done, all)) return false;
            const auto until = std::chrono::steady_clock::now() + longestHold;
            const std::size_t most = std::min(all, done + fewSteps);
            const bool kept = inTransaction([&] {
                do done = step(done);
                while (failure.empty() && done < most && std::chrono::steady_clock::now() < until);
                return true;
            });
            if (!kept && failure.empty()) fail(section);
            if (!failure.empty()) return tellFailure(failure, "");
        }
        return true;
    }

    bool fail(text section)
    {
        failure = std::string(section) + FILEERRORMSG();
        return false;
    }

    // Of one supplier, and a hundredth of all at most.
    std::size_t addBatch(std::size_t first)
    {
        const std::size_t most = std::min(proposed.size(), first + proposed.size() / 100 + 1);
        const ref supplier = std::get<1>(proposed[first]);
        Batch lines = orderLines();
        std::size_t next = first;
        for (; next < most && std::get<1>(proposed[next]) == supplier; ++next)
            lines.add(std::get<0>(proposed[next]), std::get<2>(proposed[next]));
        if (!runSql(call(WU_GenZam_DodajPartie{.user = GLO::ID_UZYTKOWNIKA,
                                               .supplier = supplier,
                                               .currency = GZC.SYMWAL,
                                               .rate = GZC.PRZELICZNIKWAL,
                                               .rateDay = GZC.DATAWAL,
                                               .vatCode = GZC.BEZVAT ? "0" : "",
                                               .lines = lines.packed()})))
            fail(notAdded);
        return next;
    }

    bool addPositions()
    {
        return work("Krok1 - generowanie pozycji zamówień ...", proposed.size(), notAdded,
                    [this](std::size_t done) { return addBatch(done); });
    }

    bool approve(ref order)
    {
        constexpr int32 generatorContext = 233;
        if (!runSql(sqlText("call WU_UstawCenyAktualne({}, {}, {})", order, GLO::ID_UZYTKOWNIKA, generatorContext)))
            return fail("Wystąpił błąd podczas generowania zamówienia! (sekcja 5)|");
        const auto found = records<Zamowienie>("select * from ZAMOWIENIE where ID_ZAMOWIENIA={}", order);
        if (found.empty()) return fail("Wystąpił błąd podczas zatwierdzania zamówienia! (sekcja 7)|");
        WU_ZatwierdzZamowienie approval = approvalOf(found[0]);
        approval.employee = GLO::ID_PRACOWNIKA;
        return runSql(call(approval)) || fail(notApproved);
    }

    bool approveOrders()
    {
        if (!advance("Przygotowanie do zatwierdzania zamówień ...", 0, 0)) return false;
        const auto made = tryRows<ref>(generatedOrders(GLO::ID_UZYTKOWNIKA) + " order by 1");
        if (made.failed) return tellFailure("Wystąpił błąd podczas generowania pozycji zamówienia! (sekcja 4)|", FILEERRORMSG());
        return work("Krok2 - zatwierdzanie zamówień ...", made.size(), notApproved,
                    [&](std::size_t done) { return done + approve(std::get<0>(made[done])); });
    }

    const Settings& GZC;
    std::vector<Proposed> proposed;
    bool stopped = false;
    std::string failure;  // waits for the end of the transaction
    Label What{*this, "Analiza warunków generacji - obliczanie ilości asortymentu ... ", {.width = 60}};
    Progress Bar{*this};
    Label Ratio{*this, "0/0", {.width = 14}};
    Label Wait{*this, "Proszę czekać ..."};
    Button Stop{*this, "&Przerwij", {}, {.key = Key::Esc}};
};
}

bool GenZam_Generuj(const Settings& settings)
{
    Run run(settings);
    if (!run.prepare()) return false;
    run.generate();
    return true;
}
}
