// One run of the generator. Each document is a transaction of its own, so those made before a stop or a failure stay.
#include "dokument/analyses/proszeczekacwtleokno.hpp"
#include "dokument/analyses/serial.hpp"
#include "platform/procedures/commercial/copies.hpp"
#include "platform/services/command.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/operations.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/globals.hpp"
#include "platform/values/nouns.hpp"
#include <algorithm>
#include <fmt/format.h>

namespace serial {
namespace {

std::string documents(int count) { return counted(count, {"dokument", "dokumenty", "dokumentów"}); }

// For the log of what was left out.
std::string missingRight(ref warehouse, ref type)
{
    const auto needed = [](text code) { return " Potrzebne uprawnienie: " + nameOfRight(code); };
    if (!may("DDokMag", warehouse))
        return "Brak uprawnień na dodawanie dokumentów magazynowych w magazynie, w którym utworzono szablon dokumentu handlowego!"
               + needed("DDokMag");
    if (!may("DDokHandl", warehouse, type))
        return "Brak uprawnień na dodawanie dokumentów handlowych typu określonego dla szablonu!" + needed("DDokHandl");
    return "";
}

class Generator {
public:
    explicit Generator(const Options& options) : options(options) {}

    void run()
    {
        if (!runOrWarn("delete from LOG_WYKONANIA where ID_SESJI={} and KONTEKST={}", GLO::ID_UZYTKOWNIKA, invoices::serialLog)) return;
        listJobs();
        if (total == 0) return;
        const bool finished =
            workInBackground("Generowanie dokumentów seryjnych ...", jobs.size(), [this](std::size_t place) { return make(place); });
        if (!failure.empty()) MSG_OSTRZEZENIE("Wystąpił problem podczas generacji dokumentów seryjnych! " + failure);
        if (finished)
            MSG_INFORMACJA(fmt::format("Zakończono generowanie dokumentów.| Wygenerowano {}.| Pominięto {}.", documents(made),
                                       documents(total - made)));
        else
            MSG_OSTRZEZENIE(
                fmt::format("Przerwano proces generowania dokumentów seryjnych - wygenerowano {} z {} możliwych.", made, total));
        if (one<bool>("select 1 from LOG_WYKONANIA where ID_SESJI={} and KONTEKST={}", GLO::ID_UZYTKOWNIKA, invoices::serialLog)
            && confirmed("Czy wyświetlić szczegółowe informacje o dokumentach pominiętych?"))
            LOG_WYKONANIA(invoices::serialLog);
    }
private:
    std::vector<ref> contractorsOf(ref pattern) const
    {
        if (options.recipients == ofTemplate) return {ref()};
        std::vector<ref> ids = options.contractors;
        if (options.recipients == ofLists)
            for (auto [id] : rows<ref>("select distinct e.ID_ELEMENTU from TORVAN_LISTY_SZABLONOW_DOKSER s"
                                       " join TORVAN_ELEMENTY_LISTY_OBIEKTOW e on e.ID_LISTY=s.ID_LISTY where s.ID_SZABLONU={}",
                                       pattern))
                ids.push_back(id);
        std::sort(ids.begin(), ids.end());
        return ids;
    }

    // All is settled beforehand: other windows may change the marks while the work goes on.
    void listJobs()
    {
        const auto patterns = tryRows<ref, ref, ref>("select ID_DOKUMENTU_HANDLOWEGO, ID_MAGAZYNU, ID_TYPU from DOKUMENT_HANDLOWY"
                                                     " where +TRYBREJESTRACJI={} and ID_DOKUMENTU_HANDLOWEGO in ("
                                                         + markedSelect(MarkKind::commercialDocuments) + ") order by 1",
                                                     Registration::pattern);
        if (patterns.failed) return MSG_OSTRZEZENIE(FILEERRORMSG());
        for (auto [pattern, warehouse, type] : patterns)
            for (ref contractor : contractorsOf(pattern))
                jobs.push_back({.user = GLO::ID_UZYTKOWNIKA,
                                .pattern = pattern,
                                .day = options.day,
                                .contractor = contractor,
                                .currentPrices = options.currentPrices != 0,
                                .skipIssued = options.skipIssued != 0,
                                .pay = options.pay != 0,
                                .skipReason = missingRight(warehouse, type)});
        // Without contractors every template counts as skipped; without lists the run as a whole does.
        total = int(!jobs.empty() ? jobs.size() : options.recipients == ofLists ? 1 : patterns.size());
    }

    bool make(std::size_t place)
    {
        const WU_GenerujDokSeryjne& job = jobs[place];
        std::optional<ref> id;
        const bool stored = inTransaction([&] {
            id = tryOne<ref>(call(job));
            return id && (!*id || !EXECSQL("call WU_GenAktRozrach({},{})", job.user, *id));
        });
        if (!stored) failure = FILEERRORMSG();
        else if (*id) ++made;
        return stored;
    }

    Options options;
    std::vector<WU_GenerujDokSeryjne> jobs;
    int total = 0, made = 0;
    std::string failure;
};

}
}

void GENERUJDOKSERYJNE_SRC(const serial::Options& options)
{
    if (!maySomewhere("DDokHandl") || !maySomewhere("DDokMag"))
        return MSG_OSTRZEZENIE(withMissingRight("Brak uprawnień na dodawanie dokumentów handlowych lub magazynowych!",
                                                maySomewhere("DDokHandl") ? "DDokMag" : "DDokHandl"));
    serial::Generator(options).run();
}
