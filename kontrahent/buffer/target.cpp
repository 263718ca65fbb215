#include "kontrahent/buffer/target.hpp"
#include "platform/engine/programs.hpp"
#include "platform/kadris/window.hpp"
#include "platform/procedures/collector/calls.hpp"
#include "platform/procedures/common/refusals.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/globals.hpp"
#include "platform/values/family.hpp"

namespace goods_buffer {
namespace {
using Kind = Target::Kind;

// A call for each chosen line, under a progress window. A commit costs more than a line does, so they go in batches.
class LineRun {
public:
    // `procedure` takes the line, the target and the user.
    LineRun(text procedure, const Target& target, ref buffer, const TransferOptions& options)
        : procedure(procedure), target(target.id),
          lines(tryRows<ref, std::string>("select p.ID_POZYCJI, rtrim(a.NAZWA)+' ('+rtrim(a.INDEKS_KATALOGOWY)+')' from BUFOR_POZYCJA p"
                                          " join ARTYKUL a on a.ID_ARTYKULU=p.ID_ARTYKULU and (a.ZABLOKOWANY=0 or {}=0)"
                                          " where p.ID_BUFORA={} and p.DO_ROZLICZENIA>0 and p.ID_POZYCJI in ("
                                              + markedSelect(MarkKind::bufferLines) + ") order by p.ID_POZYCJI",
                                          options.skipBlocked, buffer))
    {}

    // False = stopped, or a line failed and the user was told.
    bool run(const ProgressTexts& progress)
    {
        if (lines.failed) return refused(FILEERRORMSG());
        PleaseWait wait(progress.title, progress.action, lines.size() > 1);
        bool whole = true;
        while (done < lines.size()) {
            if (!wait.step(std::int64_t(done), std::ssize(lines), caption())) return false;
            std::string failure;
            if (!inTransaction([&] { return runBatch(failure), true; })) return refused(FILEERRORMSG());
            letOthersWrite();
            if (failure.empty()) continue;
            whole = false;
            if (done == lines.size()) return refused(failure);
            if (!confirmed(failure + "||Czy kontynuować dla pozostałych?")) return false;
        }
        return whole;
    }
private:
    std::string caption() const { return "Artykuł " + std::get<1>(lines[done]); }

    // Ends after a line that fails, which has undone itself.
    void runBatch(std::string& failure)
    {
        constexpr std::size_t batch = 500;
        for (const std::size_t end = std::min(done + batch, lines.size()); done < end && failure.empty(); ++done)
            if (!runSql(sqlText("call " + procedure + "({},{},{})", std::get<0>(lines[done]), target, GLO::ID_UZYTKOWNIKA)))
                failure = caption() + "|" + FILEERRORMSG();
    }

    const std::string procedure;
    const ref target;
    const Found<std::tuple<ref, std::string>> lines;
    std::size_t done = 0;
};

Outcome outcomeOf(const std::string& lastCall)
{
    return runSql(lastCall) ? Outcome{.ran = true} : Outcome{true, FILEERRORMSG(), refusalKind() == refusals::done};
}

Outcome inOneCall(const std::string& call)
{
    PleaseWait wait("Przesyłanie transmisji ...", "Proszę czekać. Trwa przesyłanie pozycji bufora kolektora ...");
    wait.step(0, 1);
    return outcomeOf(call);
}

Outcome ontoOrder(const Target& order, ref buffer, const TransferOptions& options, const ProgressTexts& ontoAnOrder)
{
    if (!runOrWarn("call WU_BuforNaZamowienie_Start({},{})", buffer, GLO::ID_UZYTKOWNIKA)) return {};
    LineRun("WU_BuforNaZamowienie_Pozycja", order, buffer, options).run(ontoAnOrder);
    return outcomeOf(sqlText("call WU_BuforNaZamowienie_Koniec({},{},{})", buffer, GLO::ID_UZYTKOWNIKA, options.deleteSettled));
}
}

Target Target::read(Kind kind, ref id, ref warehouse)
{
    constexpr byte lastOrderKind = 5;  // 4 and 5 are read like an order, and take nothing
    Target t{kind, id, warehouse};
    auto take = [&](text sql) {
        for (auto [contractor, day, mode, signature, incoming] : rows<ref, date, std::string, std::string, bool>(sql, id))
            t = {t.kind, id, warehouse, contractor, day, same(mode, "Brutto"), signature, incoming ? Side::in : Side::out};
    };
    if (t.kind == Kind::commercial)
        take(
            "select ID_KONTRAHENTA, DATA_SPRZEDAZY, OBLICZANIE_WG_CEN, '', TYP_DOKUMENTU='z' from DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO={}");
    else if (t.kind == Kind::stocktaking || t.kind == Kind::warehouse)
        take("select d.ID_KONTRAHENTA, d.DATA, '', t.SYGNATURA, d.PRZYCHOD from DOKUMENT_MAGAZYNOWY d"
             " join TYP_DOKUMENTU_MAGAZYNOWEGO t on t.ID_TYPU=d.ID_TYPU where d.ID_DOK_MAGAZYNOWEGO={}");
    else if (byte(kind) <= lastOrderKind)
        take("select ID_KONTRAHENTA, DATA, OBLICZANIE_WG_CEN, '', TYP<>Zamowienie::fromCustomer from ZAMOWIENIE where ID_ZAMOWIENIA={}");
    if (t.kind == Kind::stocktaking) t.side = Side::in, t.contractor = 0;
    if (t.kind == Kind::production) t.side = Side::out;
    return t;
}

Outcome transfer(const Target& target, ref buffer, const TransferOptions& options, const ProgressTexts& ontoAnOrder)
{
    const ref user = GLO::ID_UZYTKOWNIKA;
    if (target.isDocument())
        return inOneCall(call(
            HX_BuforNaDokument{.company = GLO::ID_FIRMY,
                               .warehouse = target.warehouse,
                               .contractor = target.contractor,
                               .buffer = buffer,
                               .document = target.id,
                               .family = int32(target.kind == Kind::warehouse ? DocumentFamily::warehouse : DocumentFamily::commercial),
                               .day = target.day,
                               .user = user,
                               .deleteSettled = options.deleteSettled == 1,
                               .ownPrices = options.ownPrices == 1,
                               .defaultUnit = options.defaultUnit == 1,
                               .skipBlocked = options.skipBlocked == 1}));
    if (target.kind == Kind::stocktaking)
        return inOneCall(call(HX_BuforNaRemanent{.company = GLO::ID_FIRMY,
                                                 .warehouse = target.warehouse,
                                                 .buffer = buffer,
                                                 .document = target.id,
                                                 .signature = target.signature,
                                                 .day = target.day,
                                                 .user = user,
                                                 .deleteSettled = options.deleteSettled == 1}));
    if (target.kind == Kind::production)
        return inOneCall(sqlText("call HX_BuforNaZlecenieProdukcyjne({},{},{},{},{},{},{})", GLO::ID_FIRMY, target.warehouse, buffer,
                                 target.id, user, options.deleteSettled, options.skipBlocked));
    return target.kind == Kind::order ? ontoOrder(target, buffer, options, ontoAnOrder) : Outcome();
}

bool verify(const Target& target, ref buffer, const TransferOptions& options)
{
    const ref user = GLO::ID_UZYTKOWNIKA;
    std::string end;
    if (target.kind == Kind::warehouse) {
        if (!runOrWarn("call HX_BuforNaDokumentWeryfikacja_Start({},{},{})", buffer, target.id, user)
            || !LineRun("HX_WeryfikacjaBuforNaDokument_Pozycja", target, buffer, options)
                    .run({"Weryfikacja pozycji bufora kolektora z dokumentem ...", "weryfikację pozycji bufora z dokumentem"}))
            return false;
        end = sqlText("call HX_BuforNaDokumentWeryfikacja_Koniec({},{},{},{})", target.id, buffer, user, options.deleteSettled);
    } else if (target.kind == Kind::order) {
        if (!runOrWarn("call WU_BuforNaZamowienieWeryfikacja_Start({},{},{})", buffer, target.id, user)
            || !LineRun("WU_WeryfikacjaBuforNaZamowienie_Pozycja", target, buffer, options)
                    .run({"Weryfikacja pozycji bufora kolektora z zamówieniem ...", "weryfikację pozycji bufora z zamowieniem"}))
            return false;
        end = sqlText("call WU_BuforNaZamowienieWeryfikacja_Koniec({},{},{})", buffer, user, options.deleteSettled);
    } else return false;
    if (!runSql(end)) MSG_INFORMACJA(FILEERRORMSG());
    return true;
}

}
