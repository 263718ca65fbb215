// The articles that may be sold in place of this one, in the order in which they are offered.
#include "kontrahent/articles/satellites/quantityinunit.hpp"
#include "kontrahent/articles/satellites/satellites.hpp"
#include "platform/kadris/browse.hpp"
#include "platform/services/documentrights.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include "platform/services/subjects.hpp"
#include "platform/tables/artykul.hpp"
#include "platform/tables/zamiennik_v.hpp"
#include <utility>

namespace {

constexpr text listedQuery = "select 1 from ZAMIENNIK where ID_ARTYKULU={} and ID_ZAMIENNIKA={}";

// true = a fit one stands in ART2.
bool chooseSubstitute(text mode)
{
    if (!chooseFromArticles(mode, ART.ID_MAGAZYNU)) return false;
    if (ART2.ID_ARTYKULU == ART.ID_ARTYKULU || (!ART.INDEKS_KATALOGOWY.blank() && ART2.INDEKS_KATALOGOWY == ART.INDEKS_KATALOGOWY)) {
        MSG_OSTRZEZENIE("Nie można użyć artykułu o tym samym indeksie katalogowym jako własnego zamiennika!");
        return false;
    }
    const auto listed = tryOne<bool>(listedQuery, ART.ID_ARTYKULU, ART2.ID_ARTYKULU);
    if (!listed) return refused("Wystąpił błąd odczytu zamiennika!");
    return !*listed || confirmedAgainstDefault("Wybrany artykuł już istnieje na liście zamienników!|Czy wprowadzić?");
}

class SubstituteForm final : public WINDOWMANAGER {
public:
    explicit SubstituteForm(ref added = 0) : WINDOWMANAGER("DefinicjaZamiennika_Upd", "Edycja zamiennika artykułu"), added(added)
    {
        if (Request == insertRecord) title = "Dodawanie zamiennika artykułu";
        help("kar_tow.htm");
        edits(ZAMI);
        layout(column(form(Article, Substitute, Quantity, Place), Mutual, Buttons));
        FirstField = &Quantity;
    }
private:
    void PrimeFields() override
    {
        ZAMI.ID_ARTYKULU = ART.ID_ARTYKULU;
        ZAMI.ID_ZAMIENNIKA = added;
        ZAMI.ILOSC = 1;
        ZAMI.KOLEJNOSC = one<int32>("select max(KOLEJNOSC) from ZAMIENNIK where ID_ARTYKULU={}", ART.ID_ARTYKULU) + 1;
    }
    void Open() override
    {
        WINDOWMANAGER::Open();
        mutual = Request == insertRecord || one<bool>(listedQuery, ZAMI.ID_ZAMIENNIKA, ZAMI.ID_ARTYKULU);
        describe();
    }
    void describe()
    {
        name = one<std::string>("select NAZWA from ARTYKUL where ID_ARTYKULU={}", ZAMI.ID_ZAMIENNIKA);
        bool service = one<bool>("select RODZAJ='Usługa' from ARTYKUL where ID_ARTYKULU={}", ZAMI.ID_ZAMIENNIKA);
        if (service) mutual = 0;
        Mutual.disabled = service || Request != insertRecord;
    }
    void chooseAnother()
    {
        Update();
        if (!chooseSubstitute("Artykuł")) return;
        ZAMI.ID_ZAMIENNIKA = ART2.ID_ARTYKULU;
        describe();
    }
    byte check() { return ZAMI.KOLEJNOSC > 0 ? goOn : refuse("Kolejność musi być większa od 0!", Place); }
    byte TakeCompleted() override
    {
        if (Request == insertRecord && mutual && runOrWarn("call HX_DodajZamiennikWzajemny({}, {})", ZAMI.ID_ARTYKULU, ZAMI.ID_ZAMIENNIKA)
            && confirmed("Czy sprawdzić istnienie zamienników dla zamiennika " + CLIP(name)
                         + " i ewentualnie dodać je do listy zamienników artykułu " + CLIP(ART.NAZWA) + "?"))
            runOrWarn("call HX_DodajZamiennikiDlaArt({}, {}, {})", ZAMI.ID_ARTYKULU, ZAMI.ID_ZAMIENNIKA, ZAMI.KOLEJNOSC);
        return WINDOWMANAGER::TakeCompleted();
    }

    const ref added;
    std::string name;
    byte mutual = 0;
    Label Article{*this, "Artykuł", ART.NAZWA, {.bold = true}};
    PickEntry Substitute{*this, "Za&miennik", name, &SubstituteForm::chooseAnother, {.readOnly = true, .skipped = true, .width = 40}};
    Entry Quantity{*this, "&Ilość", ZAMI.ILOSC, {.picture = "@n14_`4"}};
    Entry Place{*this, "&Kolejność", ZAMI.KOLEJNOSC, {.picture = "@n8"}};
    Check Mutual{*this, "&Utwórz zamiennik wzajemny", mutual};
    FormButtons Buttons{*this, &SubstituteForm::check};
};

// The same substitute may be listed twice, and two may have one place.
std::string storedRow(const Zamiennik& row)
{
    return sqlText("(select min(rowid) from ZAMIENNIK where ID_ARTYKULU={} and ID_ZAMIENNIKA={} and KOLEJNOSC={})", row.ID_ARTYKULU,
                   row.ID_ZAMIENNIKA, row.KOLEJNOSC);
}

class SubstituteList final : public WINDOWMANAGER {
public:
    SubstituteList() : WINDOWMANAGER("DefinicjaZamiennikow", "Zamienniki artykułu")
    {
        help("kar_tow.htm");
        Rows.VIEWMANAGER::key = ZAMIV.KOLEJNOSC;
        Rows.columnOf(ZAMIV.CENA_NETTO).forbidden = Rows.columnOf(ZAMIV.CENA_BRUTTO).forbidden = !maySeeSalePrices(ART.ID_MAGAZYNU);
        Rows.columnOf(ZAMIV.CENA_ZAKUPU_NETTO).forbidden = Rows.columnOf(ZAMIV.CENA_ZAKUPU_BRUTTO).forbidden =
            !may("ArtykCenOZ", ART.ID_MAGAZYNU);
        std::vector<Field> unsorted;
        for (const Column& column : Rows.columns)
            if (column.forbidden) unsorted.push_back(column.field);
        Rows.sortByAnyHeader(unsorted);
        Up.disabled = Down.disabled = Renumber.disabled = Request == viewRecord;
        Buttons.needRows({&Up, &Down, &Renumber});
        Rows.Popup.add(Up, "Przesuń w górę");
        Rows.Popup.add(Down, "Przesuń w dół");
        Rows.Popup.add(Renumber, "Przenumeruj");
        for (Button* mover : {&Up, &Down})
            Rows.onKey(mover->key, [mover] {
                if (mover->usable()) mover->press();
            });
        layout(column(Heading, Rows, row(Buttons.Insert, Buttons.Change, Buttons.Delete, Up, Down, Renumber, stretch(), Buttons.Close)));
    }
private:
    byte Kill() override
    {
        const auto first =
            tryOne<std::string>("select top 1 INDEKS_KATALOGOWY from ZAMIENNIK_V where ID_ARTYKULU={} order by KOLEJNOSC", article);
        // The substitutes stay when the article's form is cancelled, so the stored article follows at once.
        if (Request != viewRecord && first && ART.IND_KAT_TOWAR_ZAST != *first
            && runOrWarn("update ARTYKUL set IND_KAT_TOWAR_ZAST={} where ID_ARTYKULU={}", *first, article))
            ART.IND_KAT_TOWAR_ZAST = *first;
        return WINDOWMANAGER::Kill();
    }
    void edit()
    {
        const byte request = std::exchange(GLOBALREQUEST, 0);
        ZAMI = static_cast<const Zamiennik&>(ZAMIV);
        if (request == deleteRecord) GLOBALRESPONSE = remove() ? completed : cancelled;
        else if (request == insertRecord && !chooseSubstitute("")) GLOBALRESPONSE = cancelled;
        else {
            GLOBALREQUEST = request;
            SubstituteForm{ART2.ID_ARTYKULU}.Run();
        }
        ZAMIV.KOLEJNOSC = ZAMI.KOLEJNOSC;
    }
    bool remove()
    {
        if (!confirmedAgainstDefault("Czy usunąć zamiennik artykułu?|" + subjectOf(ZAMIV))) return false;
        if (tryOne<int>("select count(*) from ZAMIENNIK where ID_ARTYKULU={} and KOLEJNOSC>{}", article, ZAMI.KOLEJNOSC) == 0)
            return runOrWarn("delete from ZAMIENNIK where rowid=" + storedRow(ZAMI));
        MSG_OSTRZEZENIE("Usuwanie musisz rozpocząć od ostatniego zamiennika w kolejności!");
        return false;
    }
    std::vector<Zamiennik> listed()
    {
        std::vector<Zamiennik> all;
        Rows.each([&] { return all.push_back(ZAMIV), true; });
        return all;
    }
    void move(int step)
    {
        select(Rows);
        const std::vector<Zamiennik> all = listed();
        const int from = Rows.selectedRow(), to = from + step;
        if (from < 0 || to < 0 || to >= std::ssize(all)) return;
        const Zamiennik &moved = all[std::size_t(from)], &passed = all[std::size_t(to)];
        runOrWarn("update ZAMIENNIK set KOLEJNOSC={}-KOLEJNOSC where rowid in (" + storedRow(moved) + ", " + storedRow(passed) + ")",
                  moved.KOLEJNOSC + passed.KOLEJNOSC);
        Rows.locateWhere(sqlText("A.ID_ZAMIENNIKA={} and A.KOLEJNOSC={}", moved.ID_ZAMIENNIKA, passed.KOLEJNOSC));
    }
    // The new places are negative until all are given, so that none is mistaken for an old one.
    void renumber()
    {
        const std::vector<Zamiennik> all = listed();
        bool done = inTransaction([&] {
            for (int place = 0; const Zamiennik& row : all)
                if (!runSql(sqlText("update ZAMIENNIK set KOLEJNOSC={} where rowid=", --place) + storedRow(row))) return false;
            return bool(runSql(sqlText("update ZAMIENNIK set KOLEJNOSC=abs(KOLEJNOSC) where ID_ARTYKULU={}", article)));
        });
        if (!done) MSG_OSTRZEZENIE(FILEERRORMSG());
        Rows.reload();
        select(Rows);
    }

    ref article = ART.ID_ARTYKULU;
    Label Heading{*this, "Artykuł", ART.NAZWA, {.bold = true}};
    Browse Rows{*this,
                ZAMIV,
                {{"Kol.", ZAMIV.KOLEJNOSC, "@n4"},
                 {"Nazwa", ZAMIV.NAZWA, "", 28},
                 {"Indeks katalogowy", ZAMIV.INDEKS_KATALOGOWY, "", 14},
                 {"Indeks handlowy", ZAMIV.INDEKS_HANDLOWY, "", 14},
                 {"Ilość", ZAMIV.ILOSC, "@n10_`4"},
                 {"Cena zakupu netto", ZAMIV.CENA_ZAKUPU_NETTO, "@n12_`4"},
                 {"Vat zak.", ZAMIV.VAT_ZAKUPU},
                 {"Cena zakupu brutto", ZAMIV.CENA_ZAKUPU_BRUTTO, "@n12_`4"},
                 {"Wal. sprzedaży", ZAMIV.SYM_WAL},
                 {"Cena sprzedaży netto", ZAMIV.CENA_NETTO, "@n12_`2"},
                 {"Vat sprz.", ZAMIV.VAT_SPRZEDAZY},
                 {"Cena sprzedaży brutto", ZAMIV.CENA_BRUTTO, "@n12_`2"}},
                {.sorts = {{"kolejność", {ZAMIV.KOLEJNOSC, ZAMIV.ID_ZAMIENNIKA}, Locator::Step}},
                 .range = {{ZAMIV.ID_ARTYKULU, article}},
                 .form = {askedByWindow, &SubstituteList::edit},
                 .whole = true}};
    Button Up{*this, "", [this] { move(-1); }, {.icon = "up", .key = Key::Ctrl + Key::Up, .tip = "Przesuń kolejność w górę."}};
    Button Down{*this, "", [this] { move(1); }, {.icon = "dn", .key = Key::Ctrl + Key::Down, .tip = "Przesuń kolejność w dół."}};
    Button Renumber{*this, "P&rzenumeruj", &SubstituteList::renumber, {.key = Key::Ctrl + 'P'}};
    ListButtons Buttons{*this, Rows};
};

}

void DEFINICJAZAMIENNIKOW() { SubstituteList{}.Run(); }
