// Formats of numbers have no id and their counter is a row of another table, so they are no Dictionary.
#include "platform/common/dictionaries/firm.hpp"
#include "platform/kadris/lists.hpp"
#include "platform/kadris/window.hpp"
#include "platform/procedures/numbering/formats.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"

namespace {

struct Series {
    numbering::Subject subject;
    std::string signature, name;
    numbering::Format format;
    int32 next = 1;

    std::string nextNumber() const
    {
        if (format.mode != numbering::automatic) return "nadawany ręcznie";
        return numbering::spell(format.pattern, next, subject.day,
                                one<std::string>("select SYMBOL from MAGAZYN where ID_MAGAZYNU={}", subject.warehouse));
    }
};

std::vector<Series> allSeries()
{
    std::vector<Series> all;
    for (auto& [kind, type, signature, name] : database().select<int, ref, std::string, std::string>(
             "select case RODZAJ when 'Zamówienie' then {} else {} end, ID_TYPU, SYGNATURA, NAZWA from TYP_DOKUMENTU_MAGAZYNOWEGO"
             " where ID_FIRMY={} union all select {}, ID_TYPU, SYGNATURA, NAZWA from TYP_DOKUMENTU_HANDLOWEGO where ID_FIRMY={}"
             " union all select {}, ID_TYPU, SYGNATURA, NAZWA from TYP_DOKUMENTU_FINANSOWEGO where ID_FIRMY={} order by 1, 3",
             +numbering::order, +numbering::warehouseDocument, GLO::ID_FIRMY, +numbering::commercialDocument, GLO::ID_FIRMY,
             +numbering::financialDocument, GLO::ID_FIRMY)) {
        const numbering::Subject subject{kind, GLO::ID_FIRMY, GLO::ID_MAGAZYNU, type, TODAY()};
        const numbering::Format format = numbering::formatOf(database(), subject);
        all.push_back({subject, signature, name, format, numbering::nextFigure(database(), subject, format)});
    }
    return all;
}

class SeriesForm final : public WINDOWMANAGER {
public:
    explicit SeriesForm(const Series& listed) : WINDOWMANAGER("Format_Numeracji_Upd", "Numeracja: " + listed.name), series(listed)
    {
        series.format = atOpening;
        followSeries();
        Mode.disabled = series.subject.kind == numbering::financialDocument;  // no window asks for their numbers
        layout(column(form(Mode, Pattern, Legend, Restart, PerWarehouse, Next, Example), Buttons));
    }
private:
    void Reset() override
    {
        Pattern.disabled = Restart.disabled = PerWarehouse.disabled = Next.disabled = series.format.mode != numbering::automatic;
        example = series.nextNumber();
    }

    // Another period or warehouse is another counter.
    void followSeries()
    {
        if (!nextTyped) series.next = numbering::nextFigure(database(), series.subject, series.format);
    }

    // A counter that was not touched is not written: somebody may have taken a number meanwhile.
    byte store()
    {
        if (const std::string fault = numbering::faultOf(series.format); !fault.empty()) return refuse(fault, Pattern);
        if (series.next < 1) return refuse("Następny numer musi być większy od zera!", Next);
        if (lengthOf(series.nextNumber()) > numbering::longestNumber) return refuse("Numer w tym formacie jest za długi!", Pattern);
        if (numbering::formatOf(database(), series.subject) != atOpening)
            return refuse("Ktoś inny zmienił w międzyczasie numerację tych dokumentów. Zamknij to okno i otwórz je ponownie!");
        if (nextTyped && numbering::isTaken(database(), series.subject, series.nextNumber()))
            return refuse("Dokument o numerze " + series.nextNumber() + " już istnieje!", Next);
        const bool stored = inTransaction([&] {
            numbering::setFormat(database(), series.subject, series.format);
            if (nextTyped) numbering::setNextFigure(database(), series.subject, series.format, series.next);
            return true;
        });
        return stored ? goOn : refuse(FILEERRORMSG());
    }

    Series series;
    const numbering::Format atOpening = numbering::formatOf(database(), series.subject);
    std::string example;
    bool nextTyped = false;
    DropList Mode{*this, "&Numer nadaje", series.format.mode, "program|użytkownik"};
    Entry Pattern{*this, "&Format", series.format.pattern, {.changed = [] {}, .picture = "s50", .width = 30}};
    Label Legend{*this, "#### numer kolejny, RR lub RRRR rok, MM miesiąc, MAG symbol magazynu"};
    DropList Restart{
        *this, "&Od jedynki", series.format.restart, "nigdy|#0|co roku|#1|co miesiąc|#2", {.accepted = &SeriesForm::followSeries}};
    Check PerWarehouse{*this, "Osobno w każdym &magazynie", series.format.perWarehouse, {.accepted = &SeriesForm::followSeries}};
    Entry Next{*this, "Na&stępny numer", series.next, {.changed = [this] { nextTyped = true; }, .picture = "n9"}};
    Label Example{*this, "Następny dokument", example, {.bold = true}};
    FormButtons Buttons{*this, &SeriesForm::store};
};

class Numbering final : public WINDOWMANAGER {
public:
    Numbering() : WINDOWMANAGER("Format_Numeracji_Brw", "Numeracja dokumentów: " + GLO::NAZWA_MAGAZYNU)
    {
        Types.chosen = &Numbering::change;
        leastHeight = 28;
        layout(column(Types, row(Change, stretch(), Close)));
    }
private:
    void change()
    {
        if (Types.empty() || !mayOrWarned("Konfig")) return;
        SeriesForm{current}.Run();
        all = allSeries();
        Types.reload();
    }

    std::vector<Series> all = allSeries();
    Series current;
    std::string next;
    MemoryList Types{*this,
                     all,
                     current,
                     {{"Sygnatura", current.signature, "", 10},
                      {"Typ dokumentu", current.name, "", 32},
                      {"Format", current.format.pattern, "", 22},
                      {"Następny numer", next, "", 22}},
                     [this](Row&) { next = current.nextNumber(); }};
    Button Change{*this, command::change, &Numbering::change};
    Button Close{*this, command::close, &Numbering::closes};
};

}

void editNumbering() { Numbering{}.Run(); }
