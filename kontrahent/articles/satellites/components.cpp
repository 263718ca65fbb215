// What a variant of a product is made of.
#include "kontrahent/articles/satellites/quantityinunit.hpp"
#include "kontrahent/articles/satellites/satellites.hpp"
#include "platform/kadris/browse.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/services/subjects.hpp"
#include "platform/tables/artykul.hpp"
#include "platform/tables/definicja_produktu_v.hpp"
#include "platform/tables/produkt_wariant.hpp"
#include <utility>

namespace {

class ComponentForm final : public WINDOWMANAGER {
public:
    ComponentForm() : WINDOWMANAGER("DefinicjaProduktu_Upd", "Edycja składnika produktu")
    {
        if (Request == insertRecord) title = "Dodawanie składnika produktu";
        help("kar_tow.htm");
        edits(DEFP);
        layout(column(Product, tabs(Pages, tab(Basics, form(Name, Used.Quantity, Used.Unit, Place)), tab(DescriptionPage, Description)),
                      Buttons));
    }
private:
    void Open() override
    {
        WINDOWMANAGER::Open();
        for (auto& [found, unit] :
             rows<std::string, ref>("select NAZWA, ID_JEDNOSTKI from ARTYKUL where ID_ARTYKULU={}", DEFP.ID_SKLADNIKA)) {
            name = CLIP(found);
            Used.begin(DEFP.ID_SKLADNIKA, unit);
        }
    }
    byte check()
    {
        if (DEFP.PRZELICZNIK <= 0) return refuse("Przelicznik musi być większy od 0!", Used.Unit.Pick);
        if (DEFP.ILOSC <= 0 && settingIs("s", "KontrolaDefPrSkl0")) return refuse("Ilość musi być większa od 0!", Used.Quantity);
        if (!Used.fitsStorageUnit())
            return refuse("Podstawowa jednostka magazynowania składnika " + name + " jest niepodzielna,|natomiast wpisana ilość wymaga "
                              + Used.storedText() + "!",
                          Used.Quantity);
        if (tryOne<int>("select count(*) from DEFINICJA_PRODUKTU where ID_WARIANTU={} and KOLEJNOSC={} and ID_DEFINICJI is not {}",
                        DEFP.ID_WARIANTU, DEFP.KOLEJNOSC, DEFP.ID_DEFINICJI)
            != 0)
            return refuse("W ramach definicji jednego wariantu kolejność składników musi być unikalna!", Place);
        return goOn;
    }

    std::string name;
    Label Product{*this, "Produkt", ART.NAZWA, {.bold = true}};
    Sheet Pages{*this};
    Tab Basics{*this, "&1) Dane podstawowe"}, DescriptionPage{*this, "&2) Opis"};
    Label Name{*this, "Składnik", name, {.width = 40}};
    QuantityInUnit Used{*this, "&Nazwa jednostki", DEFP.ILOSC, DEFP.PRZELICZNIK, DEFP.JEDNOSTKA};
    Entry Place{*this, "&Kolejność", DEFP.KOLEJNOSC, {.picture = "@n8"}};
    Memo Description{*this, "", DEFP.OPIS, {.lines = 5, .tip = "Opis składnika"}};
    FormButtons Buttons{*this, &ComponentForm::check};
};

class ComponentList final : public WINDOWMANAGER {
public:
    explicit ComponentList(ref variant) : WINDOWMANAGER("DefinicjaProduktu", "Definicja wariantu"), variant(variant)
    {
        help("kar_tow.htm");
        Sort.kept = false;
        Rows.after = [this](byte, byte response) { changed = changed || response == completed; };
        Rows.Popup.add(
            "Eksport do Excela", [this] { EXPORTBROWSERTOEXCEL(Rows); }, "export");
        layout(column(row(Heading, stretch(), Sort), Rows, Buttons));
    }
    bool changed = false;
private:
    byte TakeCloseEvent() override
    {
        bool unfinished = Request != viewRecord && Rows.empty();
        return !unfinished || confirmed("Nie zdefiniowano składników wariantu!|Czy kontynuować?") ? goOn : notifyLevel;
    }
    void edit()
    {
        const byte request = std::exchange(GLOBALREQUEST, 0);
        bool done = false;
        if (request == deleteRecord)
            done = confirmedFor("Czy usunąć składnik produktu?", subjectOf(DEFPV))
                   && runOrWarn("delete from DEFINICJA_PRODUKTU where ID_DEFINICJI={}", DEFPV.ID_DEFINICJI);
        else if (request == insertRecord ? startRow() : DEFP.read(DEFPV.ID_DEFINICJI) == 0) {
            GLOBALREQUEST = request;
            done = ComponentForm{}.Run() == completed;
            DEFPV.ID_DEFINICJI = DEFP.ID_DEFINICJI;
        }
        GLOBALRESPONSE = done ? completed : cancelled;
    }
    bool startRow()
    {
        if (!chooseFromArticles("Produkcja", lastWarehouse)) return false;
        lastWarehouse = ART2.ID_MAGAZYNU;
        if (ART2.ID_ARTYKULU == ART.ID_ARTYKULU || (!ART.INDEKS_KATALOGOWY.blank() && ART2.INDEKS_KATALOGOWY == ART.INDEKS_KATALOGOWY)) {
            if (!confirmed(
                    "Wybrałeś jako składnik produkt, który właśnie definiujesz.|Czy na pewno dodać produkt do definicji składników?"))
                return false;
        } else if (tryOne<int>("select count(*) from DEFINICJA_PRODUKTU where ID_WARIANTU={} and ID_SKLADNIKA={}", variant,
                               ART2.ID_ARTYKULU)
                   != 0) {
            MSG_OSTRZEZENIE("Składniki dla wariantu produktu nie mogą się powtarzać!");
            return false;
        }
        DEFP.clear();
        DEFP.ID_ARTYKULU = product;
        DEFP.ID_WARIANTU = variant;
        DEFP.ID_SKLADNIKA = ART2.ID_ARTYKULU;
        DEFP.KOLEJNOSC = one<int32>("select max(KOLEJNOSC) from DEFINICJA_PRODUKTU where ID_WARIANTU={}", variant) + 1;
        return true;
    }

    ref variant, product = PROW.ID_ARTYKULU, lastWarehouse;
    std::string variantName = PROW.NAZWA;
    Decimal<4> ilosc_jed_skrot;
    Label Heading{*this, "Wariant", variantName, {.bold = true}};
    Browse Rows{*this,
                DEFPV,
                {{"Nazwa składnika", DEFPV.NAZWA, "", 30},
                 {"Indeks katalogowy", DEFPV.INDEKS_KATALOGOWY, "", 16},
                 {"Ilość", ilosc_jed_skrot, "@n12_`4"},
                 {"j.m.", DEFPV.JEDNOSTKA, "", 6},
                 {"Ilość jed. mag.", DEFPV.ILOSC, "@n12_`4"},
                 {"Magazyn", DEFPV.MAGAZYN, "", 18},
                 {"Kolejność", DEFPV.KOLEJNOSC, "@n8"},
                 {"Opis", DEFPV.OPIS, "", 20}},
                {.sorts = {{"nazwa", {DEFPV.NAZWA}}, {"indeks katalogowy", {DEFPV.INDEKS_KATALOGOWY}}, {"kolejność", {DEFPV.KOLEJNOSC}}},
                 .range = {{DEFPV.ID_WARIANTU, variant}},
                 .row = [this](Row&) { ilosc_jed_skrot = inUnit(DEFPV.ILOSC, DEFPV.PRZELICZNIK); },
                 .form = {askedByWindow, &ComponentList::edit}}};
    SortBox Sort{*this, Rows};
    ListButtons Buttons{*this, Rows};
};

}

byte DefinicjaProduktu_Brw(ref variant)
{
    ComponentList list{variant};
    list.Run();
    return list.changed;
}
