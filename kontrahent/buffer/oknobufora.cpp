// The collector's buffer: transmissions on the left, the lines of one on the right, and their way onto the caller's document.
#include "kontrahent/buffer.hpp"
#include "kontrahent/buffer/goodsparts.hpp"
#include "kontrahent/buffer/intake.hpp"
#include "platform/common/dialogs/daterange.hpp"
#include "platform/kadris/withheld.hpp"
#include "platform/services/articlerights.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/artykul.hpp"
#include "platform/tables/bufor.hpp"
#include "platform/tables/jednostka_podstawowa.hpp"
#include "platform/tables/pracownik.hpp"

namespace goods_buffer {
namespace {

constexpr auto parametersKey = "Bufor_Brw";
constexpr auto quantityPicture = "@n-12_`4", pricePicture = "@n-10_`2";

using enum Bufor::Settlement;
void showSettlement(Cell& cell, int state)
{
    cell.shown = state == unsettled ? "N" : state == partly ? "C" : "Z";
    cell.icon = state == unsettled ? "p_doreal" : state == partly ? "p_wtoku" : state == settled ? "p_zreal" : "";
}

// The sub-menu that narrows a list to one state of settlement.
class StateFilter {
public:
    // A condition for each choice after the first, and an icon for each.
    StateFilter(Browse& list, text title, std::array<text, 3> conditions, std::array<text, 4> icons)
        : list(list), title(title), conditions(conditions), icons(icons)
    {}
    void addToPopup()
    {
        list.Popup.ADDITEM(title, "stan", 1);
        for (std::size_t i = 0; i < std::size(names); ++i)
            list.Popup
                .add(
                    names[i], [this, i] { choose(i); }, "", 2)
                .name = names[i];
        choose(0);
    }
    void choose(std::size_t place)  // 0 = all
    {
        list.setFilter(place ? conditions[place - 1] : "", "state");
        list.Popup.set("stan", title, icons[place]);
        for (std::size_t i = 0; i < std::size(names); ++i) list.Popup.check(names[i], i == place);
    }
private:
    static constexpr const char* names[] = {"Wszystkie", "Rozliczone", "Nierozliczone", "Częściowo rozliczone"};
    Browse& list;
    const text title;
    const std::array<text, 3> conditions;
    const std::array<text, 4> icons;
};

// The left side.
class Transmissions : public Component {
public:
    explicit Transmissions(WINDOWMANAGER& window) : Component(window), window(window)
    {
        Rows.emptyText = "Brak transmisji";
        Marked.Only.hidden = true;
        Marked.Only.key = 0;
        Dates.cutsOffOld = false;
        Rows.onKey(Key::Ctrl + Key::F9, [this] { Dates.clear(); });
        Rows.onKey(Key::Ctrl + Key::F10, {this, &Transmissions::clearFilters});
    }
    Node place() override { return column(row(Refresh, stretch(), Filter, Dates), Rows); }
    void open() override { take(FiltrBufora(true)); }

    void addFiltersToPopup()
    {
        Marked.addItems(Rows.Popup).hidden = true;
        Rows.Popup.separator();
        State.addToPopup();
        Rows.Popup.add(Filter, "Filtr bufora");
        Rows.Popup.add(Dates.FILTRCZASU, "Filtr zakresu dat <F9>");
        Rows.Popup.ADDITEM("Kasuj filtr", "kasuj", 1);
        Rows.Popup.add("Kasuj wszystkie filtry <Ctrl+F10>", {this, &Transmissions::clearFilters}, "kasuj_filtry", 2);
        Rows.Popup.add(
            "Kasuj filtr zakresu dat <Ctrl+F9>", [this] { Dates.clear(); }, "czysc", 2);
    }
    void show(ref buffer)
    {
        lastFilled = buffer;
        refresh();
    }
    void refresh()
    {
        Rows.reload();
        if (lastFilled) Rows.locate(lastFilled);
    }
private:
    void fill(Row& row)
    {
        showSettlement(row[state], BUF.STAN_BUFORA);
        employee = CLIP(PRA1.IMIE_1 + " " + PRA1.NAZWISKO);
    }
    void editFilter()
    {
        const std::string condition = FiltrBufora(false);
        if (GLOBALRESPONSE == completed) take(condition);
    }
    void take(const std::string& condition)
    {
        Rows.setFilter(condition, "criteria");
        Filter.on = !condition.empty();
        Filter.icon = Filter.on ? "filtryes" : "filtrno";
    }
    void clearFilters()
    {
        State.choose(0);
        Dates.clear();
    }

    WINDOWMANAGER& window;
    std::string state, employee;
    ref lastFilled;
public:
    Browse Rows{window,
                BUF,
                {{"", BUF.ID_BUFORA, Column::iconOnly},
                 {"Stan", state, "", 4},
                 {"Numer", BUF.NUMER, "", 10},
                 {"Użytkownik", employee, "", 12},
                 {"Data", BUF.DATA},
                 {"Godzina", BUF.GODZINA}},
                {.sorts = {{"", {BUF.DATA, BUF.GODZINA}, Locator::None}},
                 .range = {{BUF.ID_FIRMY, GLO::ID_FIRMY}},
                 .joins = {{PRA1, "B.ID_PRACOWNIKA=A.ID_PRACOWNIKA"}},
                 .row = {this, &Transmissions::fill}}};
    Marks Marked{window, Rows, MarkKind::bufferTransmissions, "transmisji"};
private:
    StateFilter State{Rows,
                      "Pokaż transmisje",
                      {"A.STAN_BUFORA=Bufor::settled", "A.STAN_BUFORA=Bufor::unsettled", "A.STAN_BUFORA=Bufor::partly"},
                      {"wybierz", "p_zreal", "p_doreal", "p_wtoku"}};
    DateRangeFilter Dates{window, Rows, "A.DATA"};
    Button Filter{window, "", {this, &Transmissions::editFilter}, {.icon = "filtrno", .skipped = true, .tip = "Filtr bufora."}};
    Button Refresh{window,
                   "",
                   {this, &Transmissions::refresh},
                   {.icon = "refresh2", .key = Key::F5, .skipped = true, .tip = "Odswieżenie kartoteki."}};
};

// The right side. `transmission` is the highlighted one's id.
class Lines : public Component {
public:
    Lines(WINDOWMANAGER& window, ref& transmission) : Component(window), window(window), transmission(transmission)
    {
        Rows.emptyText = "Brak pozycji";
        Marked.noneMarked = "Brak zaznaczonych pozycji!";
        Filters.cleared = [this] { State.choose(0); };
        Marked.narrowed = [this] { Filters.dropArticleFilter(); };
    }
    Node place() override { return column(row(Sort, stretch(), Marked, Filters), Rows); }

    void addFiltersToPopup()
    {
        Marked.addItems(Rows.Popup);
        Rows.Popup.separator();
        State.addToPopup();
        Filters.addTo(Rows.Popup);
        Rows.Popup.add(
            "Konfiguracja kolumn", [this] { KONFIGURACJA_KOLUMN(Rows); }, "poz_kol");
    }
    bool find(const std::string& code)
    {
        const ref line = one<ref>("select top 1 ID_POZYCJI from BUFOR_POZYCJA where KOD_KRESKOWY={} and ID_BUFORA={}", code, transmission);
        if (line && Rows.locate(line)) owner.select(Rows);
        return line != 0;
    }
private:
    void fill(Row& row)
    {
        const decimal factor = BUFP.PRZELICZNIK != 0 ? +BUFP.PRZELICZNIK : 1;
        quantity = BUFP.ILOSC / factor;
        toSettle = BUFP.DO_ROZLICZENIA / factor;
        available = freeStock();
        showSettlement(row[state], BUFP.DO_ROZLICZENIA == 0 ? settled : BUFP.DO_ROZLICZENIA != BUFP.ILOSC ? partly : unsettled);
        if (!BUFP.ID_ARTYKULU) row[state].icon = "zakaz";
        if (!BUFP.POZ_OK) row[toSettle].icon = "likwidacja";
        const ref warehouse = BUFP.ID_ARTYKULU ? ART1.ID_MAGAZYNU : GLO::ID_MAGAZYNU;
        if (!may("ArtykCenOZ", warehouse)) withhold(row, {BUFP.CENA_NETTO, BUFP.CENA_BRUTTO});
    }

    WINDOWMANAGER& window;
    ref& transmission;
    std::string state;
    Decimal<4> quantity, toSettle, available;
public:
    Browse Rows{window,
                BUFP,
                {{"", BUFP.ID_POZYCJI, Column::iconOnly},
                 {"Stan", state, "", 4},
                 {"Nazwa", BUFP.NAZWA_ARTYKULU, "", 24},
                 {"Indeks katalogowy", BUFP.INDEKS_KATALOGOWY, "", 14},
                 {"Kod kreskowy", BUFP.KOD_KRESKOWY, "", 14},
                 {"Ilość", quantity, quantityPicture},
                 {"Ilość do rozliczenia", toSettle, quantityPicture, 16},
                 {"R", BUFP.RODZAJ_ARTYKULU, "", 2},
                 {"j.m.", BUFP.JEDNOSTKA, "", 5},
                 {"Cena netto", BUFP.CENA_NETTO, pricePicture},
                 {"Cena brutto", BUFP.CENA_BRUTTO, pricePicture},
                 {"PLU", BUFP.PLU},
                 {"Magazyn", BUFP.SYMBOL_MAGAZYNU},
                 {"Stan", ART1.STAN, quantityPicture},
                 {"Ilość dostępna", available, quantityPicture},
                 {"j.m.", JEDPOD.NAZWA, "", 8},
                 {"Rabat/Narzut [%]", BUFP.RABAT, pricePicture},
                 {"Nr serii", BUFP.NR_SERII, "", 14},
                 {"Data ważności", BUFP.DATA_WAZNOSCI},
                 {"Opis", BUFP.OPIS, "", 30}},
                {.sorts = {{"kolejność", {BUFP.ID_POZYCJI}},
                           {"nazwa", {BUFP.NAZWA_ARTYKULU}, Locator::Begins},
                           {"nazwa (intuicja)", {BUFP.NAZWA_ARTYKULU}, Locator::Contains},
                           {"nr katalogowy", {BUFP.INDEKS_KATALOGOWY}},
                           {"nr PLU", {BUFP.PLU}},
                           {"kod kreskowy", {BUFP.KOD_KRESKOWY}}},
                 .range = {{BUFP.ID_BUFORA, transmission}},
                 .joins = articleJoins(),
                 .row = {this, &Lines::fill},
                 .layoutKey = parametersKey}};
    Marks Marked{window, Rows, MarkKind::bufferLines, "artykułów"};
private:
    SortBox Sort{window, Rows};
    StateFilter State{
        Rows,
        "Pokaż pozycje",
        {"A.DO_ROZLICZENIA=0", "A.DO_ROZLICZENIA>0 and A.DO_ROZLICZENIA=A.ILOSC", "A.DO_ROZLICZENIA>0 and A.DO_ROZLICZENIA<>A.ILOSC"},
        {"filtrno", "filtryes", "filtryes", "filtryes"}};
    GoodsFilters Filters{window, Rows, {"Do rozliczenia", "F7 Stany do rozliczenia większe od zera.", "A.DO_ROZLICZENIA>0"}};
};

class OknoBufora final : public WINDOWMANAGER {
public:
    OknoBufora(GoodsFor kind, ref document, ref employee, bool verifying)
        : WINDOWMANAGER("OknoBufora", "Bufor kolektora"), target(Target::read(kind, document, GLO::ID_MAGAZYNU)), intake(target, employee),
          verifying(verifying)
    {
        parameters = parametersKey;
        help("kar_tow.htm");
        remember("usuwanie_po_realizacji", options.deleteSettled);
        remember("ceny_z_kolektora", options.ownPrices);
        remember("ceny_wpis_kolektor", intake.typedPrices);
        remember("dom_ilosc_kolektor", intake.codeQuantities);
        remember("dom_jednostka", options.defaultUnit);
        remember("pomijaj_zablokowane", options.skipBlocked);
        OwnPrices.hidden = CodeQuantities.hidden = DefaultUnit.hidden = !target.isDocument();
        if (verifying) Send.caption = "Zweryfikuj z dokumentem";
        FirstField = &Left.Rows;
        bindKeys();
        fillPopups();
        layout(column(beside(Split, Left, Right),
                      grid(2, DeleteSettled, row(TypedPrices, PricesAre), OwnPrices, CodeQuantities, SkipBlocked, DefaultUnit),
                      row(Read, DeleteTransmission, Change, stretch(), Send, Close)));
    }
    ref result;
private:
    void bindKeys()
    {
        const auto find = [this](const std::string& code) { return Right.find(code); };
        takesScans([find](text code) { findScannedCode(find, code); });
        onKey(Key::F11, [find] { findTypedCode(find, "Artykuł o wprowadzonym kodzie kreskowym {} nie został znaleziony!"); });
        Left.Rows.changed = [this] { transmission = Left.Rows.id(); };
        Right.Rows.chosen = &OknoBufora::changeLine;
        Right.Rows.onKey(Key::Insert, &OknoBufora::addLine);
        Right.Rows.onKey(Key::Delete, &OknoBufora::deleteLines);
    }

    void fillPopups()
    {
        POPUPCLASS &left = Left.Rows.Popup, &right = Right.Rows.Popup;
        left.add(Read, "Nowa transmisja");
        left.add(DeleteTransmission, "Usuń transmisję");
        left.add(
            "Przywróć transmisję", [this] { restore("ID_BUFORA", transmission); }, "storno2");
        left.add("Sprawdź transmisję", &OknoBufora::checkTransmission, "32grechk");
        left.add(Send, verifying ? "Zweryfikuj z dokumentem" : "Na dokument");
        left.separator();
        Left.addFiltersToPopup();
        right.add("Dodaj pozycję <Ins>", &OknoBufora::addLine, "dodaj2");
        right.add(Change, "Popraw pozycję");
        right.add("Usuń pozycję <Del>", &OknoBufora::deleteLines, "usun2");
        right.add(
            "Przywróć pozycję", [this] { restore("ID_POZYCJI", Right.Rows.id()); }, "storno2");
        right.separator();
        right.add("Rozłącz artykuł", [this] { onLine([this] { intake.removeArticle(); }); }).name = "rozlacz";
        right.add("Skojarz z artykułem", [this] { onLine([this] { intake.associate(); }); }).name = "skojarz";
        right.add("Dodaj artykuł", [this] { onLine([this] { intake.createArticle(); }); }).name = "dodaj";
        right.separator();
        Right.addFiltersToPopup();
        right.opening = [this, &right] {
            const bool any = !Right.Rows.empty(), known = any && BUFP.ID_ARTYKULU;
            right.enable("rozlacz", known);
            for (text item : {"skojarz", "dodaj"}) right.enable(item, any && !known);
        };
    }

    byte Init() override { return mayOpenArticles() ? WINDOWMANAGER::Init() : notifyLevel; }

    void Open() override
    {
        WINDOWMANAGER::Open();
        if (ref open = one<ref>(
                "select top 1 ID_BUFORA from BUFOR where ID_FIRMY={} and STAN_BUFORA<Bufor::settled order by DATA desc, GODZINA desc,"
                " ID_BUFORA desc",
                GLO::ID_FIRMY))
            Left.Rows.locate(open);
    }

    void Reset() override { transmission = Left.Rows.id(); }

    byte Kill() override
    {
        GLO::KONTEKST.clear();
        return WINDOWMANAGER::Kill();
    }

    // Lines go with their transmission, and when they are settled; their marks must not count any more.
    void reread()
    {
        runOrWarn("delete from ZAZNACZONE where UZYCIE={} and not exists (select 1 from BUFOR_POZYCJA where ID_POZYCJI=ZAZNACZONE.ID)",
                  MarkKind::bufferLines);
        Left.Rows.reload();
        Right.Rows.reload();
        Right.Marked.refresh();
    }

    // The list's row may be shown without its prices, so the line is read anew.
    void onLine(const std::function<void()>& action)
    {
        if (!Right.Rows.id() || BUFP.read(Right.Rows.id())) return;
        action();
        reread();
        select(Right.Rows);
    }

    void readCollector()
    {
        if (const ref buffer = intake.readCollector()) Left.show(buffer);
    }

    void deleteTransmissions()
    {
        if (deleteRows(Left.Rows, Left.Marked, "BUFOR", "ID_BUFORA", "NUMER", "Czy usunąć bieżącą transmisję?",
                       "Czy usunąć zaznaczone transmisje?"))
            reread();
    }

    void deleteLines()
    {
        if (deleteRows(Right.Rows, Right.Marked, "BUFOR_POZYCJA", "ID_POZYCJI", "NAZWA_ARTYKULU", "Czy usunąć bieżącą pozycję transmisji?",
                       "Czy usunąć zaznaczone pozycje transmisji?"))
            reread();
    }

    void restore(text column, ref id)
    {
        if (id && runOrWarn("update BUFOR_POZYCJA set DO_ROZLICZENIA=ILOSC where " + std::string(column) + "={}", id))
            runOrWarn("update BUFOR set STAN_BUFORA=Bufor::unsettled where ID_BUFORA={} and STAN_BUFORA=Bufor::partly and not exists"
                      " (select 1 from BUFOR_POZYCJA where ID_BUFORA={} and DO_ROZLICZENIA<ILOSC)",
                      transmission, transmission);
        reread();
    }

    void checkTransmission()
    {
        if (transmission) intake.check(transmission, false);
        reread();
    }

    void addLine()
    {
        const ref line = transmission ? intake.addByHand(transmission) : ref();
        if (!line) return;
        Left.show(transmission);
        Right.Rows.reload();
        Right.Rows.locate(line);
    }

    void changeLine()
    {
        onLine([] {
            const ref author = one<ref>("select ID_PRACOWNIKA from BUFOR where ID_BUFORA={}", BUFP.ID_BUFORA);
            if (author && author != GLO::ID_PRACOWNIKA)
                return MSG_OSTRZEZENIE("Ilości na pozycji bufora może zmieniać tylko pracownik,|który utworzył tą pozycję!");
            if (ART.read(BUFP.ID_ARTYKULU))
                return MSG_OSTRZEZENIE("Dla nieprawidłowej pozycji transmisji nie można zmienić ilości i jednostki!");
            GLOBALREQUEST = changeRecord;
            BuforPozycja_Upd();
        });
    }

    // Marks that a run has made by itself must not narrow the next one.
    void send()
    {
        const ref buffer = transmission;
        const bool marked = one<bool>(
            "select top 1 1 from BUFOR_POZYCJA where ID_BUFORA={} and ID_POZYCJI in (" + markedSelect(MarkKind::bufferLines) + ")", buffer);
        if (marked && !confirmed("Znaleziono zaznaczone pozycje.|Czy przesłać zaznaczone pozycje transmisji na dokument?")) return;
        if (marked
            && !one<bool>("select top 1 1 from BUFOR_POZYCJA where ID_BUFORA={} and DO_ROZLICZENIA>0 and ID_POZYCJI in ("
                              + markedSelect(MarkKind::bufferLines) + ")",
                          buffer))
            return MSG_INFORMACJA("Zaznaczone pozycje zostały już rozliczone.");
        if (buffer && intake.check(buffer, true) == 0 && (verifying ? verified(buffer) : transferred(buffer))) {
            result = buffer;
            return finish(completed);
        }
        if (!marked) Right.Marked.clear();
        reread();
    }

    bool verified(ref buffer)
    {
        return confirmed("Weryfikacja spowoduje automatyczną zmianę ilości|na pozycjach dokumentu lub skasowanie pozycji.|"
                         "Wystąpi to w przypadku mniejszej ilości asortymentu|w kolektorze niż na dokumencie.|Czy kontynuować?")
               && verify(target, buffer, options);
    }

    // An order may take further transmissions, so the window stays.
    bool transferred(ref buffer)
    {
        const Outcome outcome =
            transfer(target, buffer, options,
                     {"Dodawanie pozycji zamówienia z bufora kolektora ...", "dodawanie pozycji zamówienia z bufora kolektora."});
        if (!outcome.failure.empty()) MSG_OSTRZEZENIE(outcome.failure);
        return outcome.failure.empty() ? outcome.ran && target.kind != Target::Kind::order : outcome.partial;
    }

    void keepSkipping() { ZAPISZPARAMETROKNA(parametersKey, "pomijaj_zablokowane", options.skipBlocked); }

    const Target target;
    Intake intake;
    const bool verifying;
    TransferOptions options;
    ref transmission;

    Transmissions Left{*this};
    Lines Right{*this, transmission};
    Splitter Split{*this, 430, "split"};
    Check DeleteSettled{*this, "Usunięcie pozycji po realizacji.", options.deleteSettled};
    Check TypedPrices{*this, "Dla transmisji pozostaw ceny wpisane w kolektorze.", intake.typedPrices};
    Label PricesAre{*this, target.gross ? "(brutto, w złotych)" : "(netto, w złotych)"};
    Check OwnPrices{*this, "Przy realizacji na dokument pozostaw ceny z pozycji bufora.", options.ownPrices};
    Check CodeQuantities{*this, "Dla transmisji pobierz domyślną ilość dla kodu kreskowego.", intake.codeQuantities};
    Check SkipBlocked{*this, "Dla transmisji pomijaj artykuły zablokowane.", options.skipBlocked, {.accepted = &OknoBufora::keepSkipping}};
    Check DefaultUnit{*this, "Dla transmisji pobierz domyślną jednostkę zakupu/sprzedaży.", options.defaultUnit};
    Button Read{*this, "&Nowa transm.", &OknoBufora::readCollector, {.icon = "kolektor", .key = Key::Ctrl + 'N'}};
    Button DeleteTransmission{*this, "&Usuń transm.", &OknoBufora::deleteTransmissions, {.icon = "usun2"}};
    Button Change{*this, "&Popraw ilości", &OknoBufora::changeLine, {.icon = "popraw2", .key = Key::F2}};
    Button Send{*this, "Prześlij na &dokument", &OknoBufora::send, {.icon = "zapisz", .key = Key::F10}};
    Button Close{*this, command::close, &OknoBufora::closes};
};

}
}

ref OKNOBUFORA(GoodsFor kind, ref document, ref employee, byte verify)
{
    GLOBALREQUEST = 0;
    goods_buffer::OknoBufora window(kind, document, employee, verify == 1);
    window.Run();
    return window.result;
}
