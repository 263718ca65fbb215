// The barcodes of an article, each with a unit and a quantity that a scan brings along.
#include "kontrahent/articles.hpp"
#include "kontrahent/articles/satellites/quantityinunit.hpp"
#include "kontrahent/articles/satellites/satellites.hpp"
#include "kontrahent/buffer.hpp"
#include "platform/common/dictionaries/pickers.hpp"
#include "platform/kadris/browse.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/artykul.hpp"
#include "platform/tables/jednostka.hpp"
#include "platform/tables/kod_kreskowy.hpp"
#include <utility>

namespace {

void beep()
{
    constexpr int tone = 150, length = 16;
    display().beep(tone, length);
}

class BarcodeForm final : public WINDOWMANAGER {
public:
    BarcodeForm() : WINDOWMANAGER("Kody_kreskowe_upd", "Edycja kodu"), atOpening(Request == insertRecord ? "" : CLIP(KODKRES.KOD_KRESKOWY))
    {
        if (Request == insertRecord) title = "Dodawanie kodu";
        edits(KODKRES);
        takesScans(&BarcodeForm::takeScan);
        layout(column(tabs(Pages, tab(Basics, form(row(Code, Generate), Quantity), row(HasUnit, Unit, stretch()), stretch()),
                           tab(DescriptionPage, Description, CarriesDescription), tab(ContinuationPage, Continuation)),
                      Buttons));
    }
private:
    void PrimeFields() override
    {
        KODKRES.ID_MAGAZYNU = ART.ID_MAGAZYNU;
        KODKRES.DOM_ILOSC = 1;
    }
    void Reset() override { Unit.Value.disabled = !hasUnit; }
    void takeScan(text code)
    {
        KODKRES.KOD_KRESKOWY = code;
        beep();
    }
    void generate()
    {
        if (auto code = tryOne<std::string>("call HX_GenerujMaskeKodKres({})", GLO::ID_FIRMY)) KODKRES.KOD_KRESKOWY = *code;
        else MSG_OSTRZEZENIE(FILEERRORMSG());
    }
    void switchUnit()
    {
        if (hasUnit) return;
        KODKRES.ID_JEDNOSTKI = 0;
        unit = {};
    }
    void chooseUnit()
    {
        Update();
        decimal quantity = WYBIERZJEDNOSTKEARTYKULU(ART.ID_ARTYKULU, ART.ID_JEDNOSTKI, toPlaces(KODKRES.DOM_ILOSC * unit.factor, 4),
                                                    KODKRES.DOM_ILOSC, unit.factor, unit.abbreviation);
        if (GLOBALRESPONSE != completed) return;
        KODKRES.ID_JEDNOSTKI = JED.ID_JEDNOSTKI;
        proposed = proposed && KODKRES.DOM_ILOSC == 1;
        if (!proposed) KODKRES.DOM_ILOSC = quantity;
        unit = ArticleUnit::withId(JED.ID_JEDNOSTKI);
        select(Quantity);
    }
    byte check()
    {
        if (KODKRES.KOD_KRESKOWY.blank()) return refuse("Proszę wprowadzić kod kreskowy!", Code);
        if (KODKRES.KOD_KRESKOWY != atOpening
            && tryOne<int>("select count(*) from KOD_KRESKOWY where ID_MAGAZYNU={} and KOD_KRESKOWY={}", KODKRES.ID_MAGAZYNU,
                           KODKRES.KOD_KRESKOWY)
                   != 0)
            return refuse("W magazynie istnieje już artykuł o wprowadzonym kodzie kreskowym!|Proszę zmienić kod kreskowy.", Code);
        std::string fault = quantityFault();
        return fault.empty() ? goOn : refuse(fault, Quantity);
    }
    std::string quantityFault() const
    {
        const ArticleUnit storage = ArticleUnit::withId(ART.ID_JEDNOSTKI);
        if (!unit.holds(KODKRES.DOM_ILOSC)) return "Jednostka " + unit.abbreviation + " jest niepodzielna.|Proszę wpisać ilość całkowitą!";
        if (!unit.divisible || storage.holds(KODKRES.DOM_ILOSC * unit.factor)) return "";
        if (!KODKRES.ID_JEDNOSTKI)
            return "Domyślna jednostka magazynowania " + storage.abbreviation + " jest niepodzielna.|Proszę wpisać ilość całkowitą!";
        return "Dla danego kodu kreskowego nie można wprowadzić ułamkowej ilości asortymentu,|ponieważ podstawowa jednostka magazynowania "
               + storage.abbreviation + " jest niepodzielna!";
    }

    const std::string atOpening;
    bool proposed = Request == insertRecord;  // the quantity is the 1 of a new code, which means one of whatever unit is chosen
    byte hasUnit = KODKRES.ID_JEDNOSTKI != 0;
    ArticleUnit unit = hasUnit ? ArticleUnit::withId(KODKRES.ID_JEDNOSTKI) : ArticleUnit();
    Sheet Pages{*this};
    Tab Basics{*this, "&1) Dane podstawowe"}, DescriptionPage{*this, "&2) Opis"}, ContinuationPage{*this, "&3) Opis cd."};
    Entry Code{*this, "&Kod kreskowy", KODKRES.KOD_KRESKOWY};
    Button Generate{*this, "&Generuj", &BarcodeForm::generate, {.skipped = true, .tip = "Generuj kod kreskowy."}};
    Entry Quantity{*this, "Domyślna &ilość", KODKRES.DOM_ILOSC, {.picture = "@n14_`4"}};
    Check HasUnit{*this, "&Jednostka", hasUnit, {.accepted = &BarcodeForm::switchUnit}};
    PickEntry Unit{*this, "Skrót", unit.abbreviation, &BarcodeForm::chooseUnit, {.readOnly = true, .skipped = true, .width = 10}};
    Memo Description{*this, "", KODKRES.OPIS, {.lines = 5, .tip = "Opis kodu", .width = 50}};
    Check CarriesDescription{*this, "&Przenoś opis na pozycje dokumentów", KODKRES.PRZENOS_OPIS};
    Memo Continuation{*this, "", KODKRES.OPIS_CD, {.lines = 5, .tip = "Dalszy ciąg opisu", .width = 50}};
    FormButtons Buttons{*this, &BarcodeForm::check};
};

class BarcodeList final : public WINDOWMANAGER {
public:
    BarcodeList() : WINDOWMANAGER("Kody_Kreskowe_Brw", "Kody kreskowe")
    {
        Codes.VIEWMANAGER::key = KODKRES.KOD_KRESKOWY;
        Default.disabled = Generate.disabled = Request == viewRecord;
        Buttons.needRows({&Default});
        Codes.Popup.add(Default, "Ustaw domyślny");
        Codes.Popup.add(Generate);
        takesScans(&BarcodeList::takeScan);
        onKey(Key::F11, &BarcodeList::askForCode);
        layout(column(Heading, Codes, row(Buttons.Insert, Buttons.Change, Buttons.Delete, Default, Generate, stretch(), Buttons.Close)));
    }
private:
    void fill(Row& row)
    {
        if (KODKRES.KOD_KRESKOWY == ART.KOD_KRESKOWY) row[KODKRES.KOD_KRESKOWY].icon = "32redchk";
        unit = KODKRES.ID_JEDNOSTKI ? one<std::string>("select SKROT from JEDNOSTKA where ID_JEDNOSTKI={}", KODKRES.ID_JEDNOSTKI) : "";
    }
    void edit()
    {
        const byte request = GLOBALREQUEST;
        const bool wasDefault = request != insertRecord && KODKRES.KOD_KRESKOWY == ART.KOD_KRESKOWY;
        if (request == insertRecord) KODKRES.KOD_KRESKOWY = std::exchange(newCode, "");
        if (BarcodeForm{}.Run() != completed) return;
        if (request == insertRecord) defaultIfOnly(KODKRES.KOD_KRESKOWY);
        else if (wasDefault) ART.KOD_KRESKOWY = request == deleteRecord ? "" : CLIP(KODKRES.KOD_KRESKOWY);
    }
    void defaultIfOnly(text code)
    {
        if (one<int>("select count(*) from KOD_KRESKOWY where ID_ARTYKULU={}", article) == 1) ART.KOD_KRESKOWY = code;
    }
    void toggleDefault()
    {
        ART.KOD_KRESKOWY = KODKRES.KOD_KRESKOWY == ART.KOD_KRESKOWY ? "" : CLIP(KODKRES.KOD_KRESKOWY);
        Codes.reload();
    }
    bool locate(text code) { return Codes.locateWhere(sqlText("A.KOD_KRESKOWY={}", code)); }
    void add(text code)
    {
        newCode = code;
        Codes.Ask(insertRecord);
    }
    void takeScan(text code)
    {
        beep();
        if (!locate(code) && Request != viewRecord) add(code);
    }
    void askForCode()
    {
        std::string code;
        if (!OKNOKODUKRESKOWEGO(code, 1) || CLIP(code).empty() || locate(code)) return;
        std::string missing = "Artykuł " + CLIP(ART.NAZWA) + " nie ma wprowadzonego kodu kreskowego " + CLIP(code);
        if (Request == viewRecord) MSG_INFORMACJA(missing);
        else if (confirmed(missing + "|Czy chcesz dodać kod kreskowy?", "TORVAN: Pytanie")) add(code);
    }
    void generate()
    {
        if (!confirmBarcodeFormat()) return;
        auto code = tryOne<std::string>("call HX_GenerujKodKreskowy_Server({}, {}, {}, 0)", GLO::ID_FIRMY, ART.ID_MAGAZYNU, article);
        if (!code) return MSG_OSTRZEZENIE(FILEERRORMSG());
        defaultIfOnly(*code);
        locate(*code);
        MSG_INFORMACJA("Generowanie kodu kreskowego zostało zakończone.");
    }

    ref article = ART.ID_ARTYKULU;
    std::string unit, newCode;
    Label Heading{*this, "Artykuł", ART.NAZWA, {.bold = true}};
    Browse Codes{*this,
                 KODKRES,
                 {{"D  Kod kreskowy", KODKRES.KOD_KRESKOWY, "", 22},
                  {"Ilość", KODKRES.DOM_ILOSC, "@n12_`4"},
                  {"Skrót", unit, "", 8},
                  {"Opis", KODKRES.OPIS, "", 24},
                  {"Opis cd.", KODKRES.OPIS_CD, "", 24}},
                 {.sorts = {{"kod", {KODKRES.KOD_KRESKOWY}, Locator::Step}},
                  .range = {{KODKRES.ID_ARTYKULU, article}},
                  .row = &BarcodeList::fill,
                  .form = {askedByWindow, &BarcodeList::edit}}};
    Button Default{*this, "U&staw domyślny", &BarcodeList::toggleDefault, {.icon = "32redchk"}};
    Button Generate{*this, "&Generuj", &BarcodeList::generate};
    ListButtons Buttons{*this, Codes};
};

}

void KODY_KRESKOWE_BRW() { BarcodeList{}.Run(); }
