// The company's units of measure: basic ones, and patterns for an article's additional units.
#include "kontrahent/dictionaries.hpp"
#include "platform/kadris/browse.hpp"
#include "platform/kadris/fieldhistory.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/jednostka_podstawowa.hpp"

namespace {

constexpr auto unitsHelp = "kar_towpom_miar.htm";

class UnitForm final : public WINDOWMANAGER {
public:
    UnitForm() : WINDOWMANAGER("Jednostka_Upd", "")
    {
        title = Request == insertRecord ? "Dodawanie jednostki" : "Edycja jednostki";
        help(unitsHelp);
        edits(JEDPOD);
        layout(column(group("Jednostka", form(Name, Abbreviation, Divisible)), Buttons));
    }
private:
    void PrimeFields() override { JEDPOD.PRZELICZNIK = 1; }
    void Open() override
    {
        WINDOWMANAGER::Open();
        if (Request != changeRecord || may("EJedMiar")) return;
        Name.disabled = Abbreviation.disabled = Divisible.disabled = Buttons.Ok.disabled = true;
    }
    byte check()
    {
        if (CLIP(JEDPOD.SKROT).find(' ') != std::string::npos) {
            MSG_INFORMACJA("Skrót jednostki nie może zawierać znaków Spacji!");
            JEDPOD.SKROT = replaced(JEDPOD.SKROT, " ", "");
            select(Abbreviation);
            return notifyLevel;
        }
        if (JEDPOD.NAZWA.blank()) return refuse("Proszę wprowadzić nazwę jednostki.", Name);
        if (JEDPOD.SKROT.blank()) return refuse("Proszę wprowadzić skrót jednostki.", Abbreviation);
        bool taken = one<bool>("select 1 from jednostka where skrot={} and id_jednostki<>{} and ID_FIRMY={} and id_artykulu is null",
                               JEDPOD.SKROT, std::int64_t(JEDPOD.ID_JEDNOSTKI), GLO::ID_FIRMY);
        return taken ? refuse("Jednostka o wprowadzonym skrócie już istnieje!|Proszę zmienić skrót.", Abbreviation) : goOn;
    }
    Entry Name{*this, "&Nazwa jednostki", JEDPOD.NAZWA, {.width = 30}};
    Entry Abbreviation{*this, "&Skrót", JEDPOD.SKROT};
    Check Divisible{*this, "&Podzielna", JEDPOD.PODZIELNA};
    FormButtons Buttons{*this, &UnitForm::check};
};

class Units final : public WINDOWMANAGER {
public:
    explicit Units(text kind) : WINDOWMANAGER("Jednostki_Brw", "Jednostki miary"), wanted(CLIP(kind)), patterns(wanted != "0")
    {
        help(unitsHelp);
        registeredAs("JedMiar");
        FirstField = &Rows;
        Rows.before = &Units::permit;
        Kinds.bringForward(patterns + 1);
        layout(column(tabs(Kinds, tab(Basic), tab(Patterns)), Rows, Buttons));
    }
private:
    byte Init() override
    {
        return mayOrWarned("JedMiar", "Brak uprawnień na dostęp jednostek miar!") ? WINDOWMANAGER::Init() : notifyLevel;
    }
    void Reset() override
    {
        patterns = Kinds.front() == 2;
        Buttons.Select.disabled = wanted == (patterns ? "0" : "1");
    }
    byte permit(byte request)
    {
        if (request == insertRecord) return mayOrWarned("DJedMiar", "Brak uprawnień na dodawanie jednostek miar!") ? goOn : notifyLevel;
        if (request != deleteRecord) return mayOrWarned("OJedMiar", "Brak uprawnień na oglądanie jednostek miar!") ? goOn : notifyLevel;
        if (!mayOrWarned("UJedMiar", "Brak uprawnień na usuwanie jednostek miar!")) return notifyLevel;
        bool used = tryOne<int>("select top 1 1 from ARTYKUL"
                                " where {} in (ID_JEDNOSTKI, ID_JEDNOSTKI_ZAK, ID_JEDNOSTKI_SPRZ, ID_JEDNOSTKI_REF)",
                                JEDPOD.ID_JEDNOSTKI)
                    != 0;
        return used ? refuse("Nie można usunąć jednostki, której używają artykuły!") : goOn;
    }
    void edit() { UnitForm{}.Run(); }

    const std::string wanted;
    byte patterns;
    Sheet Kinds{*this};
    Tab Basic{*this, "&1) Jednostki podstawowe"}, Patterns{*this, "&2) Jednostki wzorcowe"};
    Browse Rows{*this,
                JEDPOD,
                {{"Nazwa", JEDPOD.NAZWA, "", 40}, {"Skrót", JEDPOD.SKROT}},
                {.sorts = {{"skrót", {JEDPOD.SKROT}, Locator::Step}, {"nazwa", {JEDPOD.NAZWA}, Locator::Step}},
                 .range = {{JEDPOD.ID_FIRMY, GLO::ID_FIRMY}, {JEDPOD.WZORZEC_INNEJ, patterns}},
                 .form = {askedByWindow, &Units::edit}}};
    ListButtons Buttons{*this, Rows};
};

}

void JEDNOSTKI_BRW(text kind) { Units{kind}.Run(); }
