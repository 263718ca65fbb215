// The units of an article besides its storage unit, and which of them documents propose.
#include "kontrahent/articles/satellites/quantityinunit.hpp"
#include "kontrahent/articles/satellites/satellites.hpp"
#include "kontrahent/dictionaries.hpp"
#include "platform/kadris/browse.hpp"
#include "platform/kadris/picking.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include "platform/services/texts.hpp"
#include "platform/tables/artykul.hpp"
#include "platform/tables/jednostka.hpp"
#include "platform/tables/jednostka_podstawowa.hpp"

namespace {

class ArticleUnitForm final : public WINDOWMANAGER {
public:
    ArticleUnitForm() : WINDOWMANAGER("JednostkaArtykulu_Upd", "Edycja jednostki artykułu")
    {
        if (Request == insertRecord) title = "Dodawanie jednostki artykułu";
        help("kar_towpom_miar.htm");
        edits(JED);
        layout(column(form(Name, Abbreviation, row(Factor, Storage)), Divisible, Buttons));
    }
private:
    void PrimeFields() override
    {
        JED.ID_FIRMY = GLO::ID_FIRMY;
        JED.PRZELICZNIK = 1;
    }
    void Open() override
    {
        WINDOWMANAGER::Open();
        // A factor that is a fraction already stays one: rounding it unasked would change what the unit means.
        if (JED.ID_JEDNOSTKI != ART.ID_JEDNOSTKI_REF && !storage.divisible && storage.holds(JED.PRZELICZNIK)) Factor.picture = "@n10";
        if (may("ArtykInneJedWzor")) return;
        Name.typing = false;
        Abbreviation.disabled = true;
        FirstField = &Name.Pick;
    }
    void takePattern()
    {
        Update();
        if (!picked(JEDNOSTKI_BRW, "1")) return;
        if (JEDPOD.NAZWA != JED.NAZWA) {
            JED.NAZWA = JEDPOD.NAZWA;
            JED.SKROT = JEDPOD.SKROT;
            JED.PODZIELNA = JEDPOD.PODZIELNA;
        }
        select(Factor);
    }
    byte checkFactor() { return JED.PRZELICZNIK > 0 ? goOn : refuse("Przelicznik musi być większy od 0!", Factor); }
    byte check()
    {
        JED.SKROT = CLIP(JED.SKROT);
        if (contains(JED.SKROT, " ")) {
            MSG_INFORMACJA("Skrót jednostki nie może zawierać znaków Spacji! ");
            JED.SKROT = REPLACEALLSPACE(JED.SKROT);
            select(Abbreviation);
            return notifyLevel;
        }
        // Documents know a unit only by its abbreviation.
        if (JED.SKROT.blank()) return refuse("Proszę wprowadzić skrót jednostki.", Abbreviation);
        if (JED.SKROT == storage.abbreviation
            || tryOne<int>("select count(*) from JEDNOSTKA where ID_ARTYKULU={} and SKROT={} and ID_JEDNOSTKI is not {}", JED.ID_ARTYKULU,
                           JED.SKROT, JED.ID_JEDNOSTKI)
                   != 0)
            return refuse("Jednostka o wprowadzonym skrócie już istnieje!|Proszę zmienić skrót.", Abbreviation);
        return checkFactor();
    }

    const ArticleUnit storage = ArticleUnit::withId(ART.ID_JEDNOSTKI);
    PickEntry Name{*this, "&Nazwa jednostki", JED.NAZWA, &ArticleUnitForm::takePattern, {.width = 20}};
    Entry Abbreviation{*this, "&Skrót", JED.SKROT};
    Entry Factor{*this, "&Przelicznik", JED.PRZELICZNIK, {.accepted = &ArticleUnitForm::checkFactor, .picture = "@n14_`4", .width = 12}};
    Label Storage{*this, storage.abbreviation};
    Check Divisible{*this, "P&odzielna", JED.PODZIELNA};
    FormButtons Buttons{*this, &ArticleUnitForm::check};
};

class UnitList final : public WINDOWMANAGER {
public:
    UnitList() : WINDOWMANAGER("InneJednostkiArtykulu_Brw", "Inne jednostki artykułu")
    {
        help("kar_towpom_miar.htm");
        Units.after = &UnitList::forgetDeleted;
        Units.before = [this](byte) { requested = JED.ID_JEDNOSTKI; };
        Purchase.disabled = Sale.disabled = Reference.disabled = Request == viewRecord;
        Buttons.needRows({&Purchase, &Sale, &Reference});
        Units.Popup.add(Purchase, "Domyślna jed. zakupu");
        Units.Popup.add(Sale, "Domyślna jed. sprzedaży");
        layout(column(Heading, Units, row(Purchase, Sale, Reference, stretch()), Buttons));
    }
private:
    void fill(Row& row)
    {
        auto mark = [&](std::string& cell, ref role, text caption) {
            cell = role == JED.ID_JEDNOSTKI ? caption : "";
            if (!cell.empty()) row[cell].icon = "32redchk";
        };
        mark(j_zak, ART.ID_JEDNOSTKI_ZAK, "Dom. jedn. zak.");
        mark(j_sprz, ART.ID_JEDNOSTKI_SPRZ, "Dom. jedn. sprzed.");
        mark(j_ref, ART.ID_JEDNOSTKI_REF, "Dom. jedn. ref.");
    }
    void forgetDeleted(byte request, byte response)
    {
        if (request != deleteRecord || response != completed) return;
        for (ref* role : {&ART.ID_JEDNOSTKI_ZAK, &ART.ID_JEDNOSTKI_SPRZ, &ART.ID_JEDNOSTKI_REF})
            if (*role == requested) *role = 0;
    }
    void toggle(ref& role)
    {
        select(Units);
        bool traded = &role != &ART.ID_JEDNOSTKI_REF;
        if (role == JED.ID_JEDNOSTKI) role = 0;
        else if (!traded || ArticleUnit::withId(ART.ID_JEDNOSTKI).holds(JED.PRZELICZNIK)) role = JED.ID_JEDNOSTKI;
        else
            MSG_OSTRZEZENIE("Przelicznik jednostki " + CLIP(JED.SKROT)
                            + " musi być całkowity, ponieważ jednostka magazynowania jest niepodzielna!");
        Units.reload();
    }

    ref article = ART.ID_ARTYKULU, requested;
    std::string j_zak, j_sprz, j_ref;
    Label Heading{*this, "Artykuł", ART.NAZWA, {.bold = true}};
    Browse Units{*this,
                 JED,
                 {{"Nazwa jednostki", JED.NAZWA, "", 20},
                  {"Skrót", JED.SKROT},
                  {"Przelicznik", JED.PRZELICZNIK, "@n12_`4"},
                  {"Dom. jedn. zak.", j_zak, "", 17},
                  {"Dom. jedn. sprzed.", j_sprz, "", 20},
                  {"Dom. jedn. ref.", j_ref, "", 17}},
                 {.sorts = {{"skrót", {JED.SKROT}, Locator::Step}},
                  .range = {{JED.ID_ARTYKULU, article}},
                  .row = &UnitList::fill,
                  .form = {askedByWindow, [] { ArticleUnitForm{}.Run(); }}}};
    Button Purchase{*this, "Dom. jedn. zak.", [this] { toggle(ART.ID_JEDNOSTKI_ZAK); }, {.key = Key::Ctrl + 'Z'}};
    Button Sale{*this, "Dom. jedn. sprzed.", [this] { toggle(ART.ID_JEDNOSTKI_SPRZ); }, {.key = Key::Ctrl + 'S'}};
    Button Reference{*this, "Dom. jedn. ref.", [this] { toggle(ART.ID_JEDNOSTKI_REF); }, {.key = Key::Ctrl + 'R'}};
    ListButtons Buttons{*this, Units};
};

}

void INNEJEDNOSTKIARTYKULU_BRW() { UnitList{}.Run(); }
