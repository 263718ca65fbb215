// A run of the generator: the quantities, then the positions in batches, then order by order the prices and the approval.
#include "dokument/order_generator/generator.hpp"
#include "platform/engine/programs.hpp"
#include "platform/kadris/window.hpp"
#include "platform/procedures/orders/calls.hpp"
#include "platform/services/vestran/messages.hpp"
#include "platform/services/vestran/sql.hpp"
#include <algorithm>

namespace order_generator {
namespace {
using Proposed = std::tuple<ref, ref, decimal>;  // article, supplier, quantity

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
        auto found = rows<ref, ref, decimal>(call(WU_GenZam_Przygotowanie{{}, GLO::ID_FIRMY, GLO::ID_MAGAZYNU, GLO::ID_UZYTKOWNIKA}));
        if (found.failed) {
            const std::string why = FILEERRORMSG();
            return tellFailure("Wystąpił błąd podczas generowania zamówienia! (sekcja 1)|",
                               contains(why, "divide by zero")
                                   ? "Wykonanie wzoru obliczania ilości spowodowało błąd dzielenia przez zero! Proszę poprawić wzór."
                                   : why);
        }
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
            message += "|" + FUNCSQL("select NAZWA_CALA from ARTYKUL where ID_ARTYKULU={}", articles[i]);
        MSG_INFORMACJA(message + (articles.size() > named ? "|…" : ""));
    }

    // False = the user stopped the run.
    bool advance(text what, std::size_t done, std::size_t all)
    {
        What.caption = what;
        Bar.value = all ? int(std::lround(100.0 * done / all)) : 0;
        Ratio.caption = std::to_string(done) + "/" + std::to_string(all);
        constexpr int longestHold = 10;  // hundredths
        if (clockNow() - pausedAt >= longestHold) {
            letOthersWrite();
            pausedAt = clockNow();
        }
        return takeWaitingEvents() && !stopped;
    }

    bool add(const Proposed& row)
    {
        const auto& [article, supplier, quantity] = row;
        return runSql(call(WU_GenZam_DodajAsortyment{.user = GLO::ID_UZYTKOWNIKA,
                                                     .article = article,
                                                     .supplier = supplier,
                                                     .currency = GZC.SYMWAL,
                                                     .rate = GZC.PRZELICZNIKWAL,
                                                     .rateDay = GZC.DATAWAL,
                                                     .vatCode = GZC.BEZVAT ? "0" : "",
                                                     .quantity = quantity}))
            .has_value();
    }

    bool addPositions()
    {
        const std::size_t batch = proposed.size() / 100 + 1;
        for (std::size_t done = 0; done < proposed.size(); done += batch) {
            if (!advance("Krok1 - generowanie pozycji zamówień ...", done, proposed.size())) return false;
            const auto part = std::span(proposed).subspan(done, std::min(batch, proposed.size() - done));
            std::string why;
            auto added = [&](const Proposed& row) { return add(row) || (why = FILEERRORMSG(), false); };
            if (!inTransaction([&] { return std::ranges::all_of(part, added); }))
                return tellFailure("Wystąpił błąd podczas generowania pozycji zamówienia! (sekcja 3)|", why.empty() ? FILEERRORMSG() : why);
        }
        return true;
    }

    static bool approve(ref order)
    {
        constexpr int32 generatorContext = 233;
        if (!runSql(sqlText("call WU_UstawCenyAktualne({}, {}, {})", order, GLO::ID_UZYTKOWNIKA, generatorContext)))
            return tellFailure("Wystąpił błąd podczas generowania zamówienia! (sekcja 5)|", FILEERRORMSG());
        const auto found = records<Zamowienie>("select * from ZAMOWIENIE where ID_ZAMOWIENIA={}", order);
        if (found.empty()) return tellFailure("Wystąpił błąd podczas zatwierdzania zamówienia! (sekcja 7)|", FILEERRORMSG());
        WU_ZatwierdzZamowienie approval = approvalOf(found[0]);
        approval.employee = GLO::ID_PRACOWNIKA;
        return runSql(call(approval)) || tellFailure("Wystąpił błąd podczas zatwierdzania zamówienia! (sekcja 6)|", FILEERRORMSG());
    }

    bool approveOrders()
    {
        if (!advance("Przygotowanie do zatwierdzania zamówień ...", 0, 0)) return false;
        const auto made = rows<ref>(generatedOrders(GLO::ID_UZYTKOWNIKA) + " order by 1");
        if (made.failed) return tellFailure("Wystąpił błąd podczas generowania pozycji zamówienia! (sekcja 4)|", FILEERRORMSG());
        for (std::size_t done = 0; done < made.size(); ++done)
            if (!advance("Krok2 - zatwierdzanie zamówień ...", done, made.size()) || !approve(std::get<0>(made[done]))) return false;
        return true;
    }

    const Settings& GZC;
    std::vector<Proposed> proposed;
    bool stopped = false;
    std::int64_t pausedAt = clockNow();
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
