// The ways in which a product can be made.
#include "kontrahent/articles/satellites/quantityinunit.hpp"
#include "kontrahent/articles/satellites/satellites.hpp"
#include "kontrahent/dictionaries.hpp"
#include "platform/kadris/browse.hpp"
#include "platform/kadris/fieldhistory.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/artykul.hpp"
#include "platform/tables/definicja_produktu.hpp"
#include "platform/tables/produkt_wariant.hpp"

namespace {

class VariantForm final : public WINDOWMANAGER {
public:
    VariantForm() : WINDOWMANAGER("DefinicjaWarianowProduktu_Upd", "Wariant zostanie zmieniony")
    {
        if (Request == insertRecord) title = "Wariant zostanie dodany";
        help("kar_tow.htm");
        edits(PROW);
        layout(column(form(Name), group("Produkt", form(Made.Quantity, Made.Unit)), row(Default, Blocked, stretch()), form(Description),
                      Buttons));
    }
private:
    void PrimeFields() override { PROW.DOMYSLNY = !hasAnotherDefault(); }
    void Open() override
    {
        WINDOWMANAGER::Open();
        Made.begin(ART.ID_ARTYKULU, ART.ID_JEDNOSTKI);
    }
    byte check()
    {
        if (PROW.NAZWA.blank()) return refuse("Proszę wprowadzić nazwę!", Name);
        if (PROW.ILOSC_PROD <= 0) return refuse("Ilość musi być większa niż 0!", Made.Quantity);
        if (Made.fitsStorageUnit()) return keepDefault();
        return refuse("Podstawowa jednostka magazynowania produktu " + CLIP(ART.NAZWA)
                          + " jest niepodzielna,|natomiast wpisana ilość wymaga " + Made.storedText() + "!",
                      Made.Quantity);
    }
    byte keepDefault()
    {
        if (PROW.DOMYSLNY || hasAnotherDefault()) return goOn;
        PROW.DOMYSLNY = 1;
        MSG_INFORMACJA("Koszt produktu liczy się według wariantu domyślnego, więc ten nim pozostaje.|"
                       "Aby to zmienić, ustaw jako domyślny inny wariant.");
        return goOn;
    }
    static bool hasAnotherDefault()
    {
        return one<bool>("select 1 from PRODUKT_WARIANT where ID_ARTYKULU={} and ID_WARIANTU<>{} and DOMYSLNY=1", PROW.ID_ARTYKULU,
                         PROW.ID_WARIANTU);
    }
    byte TakeCompleted() override
    {
        if (PROW.DOMYSLNY)
            runOrWarn("update PRODUKT_WARIANT set DOMYSLNY=0 where ID_ARTYKULU={} and ID_WARIANTU<>{}", PROW.ID_ARTYKULU, PROW.ID_WARIANTU);
        return WINDOWMANAGER::TakeCompleted();
    }

    Entry Name{*this, "&Nazwa", PROW.NAZWA, {.width = 40}};
    QuantityInUnit Made{*this, "&Jednostka", PROW.ILOSC_PROD, PROW.PRZELICZNIK_PROD, PROW.JEDNOSTKA_PROD};
    Check Default{*this, "Ustaw &domyślny", PROW.DOMYSLNY};
    Check Blocked{*this, "Za&blokuj wariant", PROW.ZABLOKOWANY};
    Memo Description{*this, "&Opis", PROW.OPIS, {.lines = 3}};
    FieldHistory Recalled{*this};
    FormButtons Buttons{*this, &VariantForm::check};
};

bool hasComponents(ref variant) { return one<bool>("select 1 from DEFINICJA_PRODUKTU where ID_WARIANTU={}", variant); }

class VariantList final : public WINDOWMANAGER {
public:
    VariantList(byte mode, ref product) : WINDOWMANAGER("DefinicjaWariantowProduktu", "Warianty produktu"), mode(mode), product(product)
    {
        help("kar_tow.htm");
        Buttons.readOnly = Copy.disabled = !editing() || !may("ArtykProdukcja");
        Buttons.Select.accepted = &VariantList::choose;
        if (Request == selectRecord) Rows.chosen = &VariantList::choose;
        Buttons.needRows({&Print, &Copy});
        Rows.after = [this](byte, byte response) { changed = changed || response == completed; };
        Rows.Popup.add(Copy);
        Rows.Popup.separator();
        Rows.Popup.add(Components);
        Rows.Popup.add(Print);
        Rows.Popup.separator();
        Rows.Popup.add(
            "Eksport do Excela", [this] { EXPORTBROWSERTOEXCEL(Rows); }, "export");
        layout(column(Heading, Rows, row(Components, Copy, Print, stretch()), Buttons));
    }
    bool changed = false;
private:
    bool editing() const { return Request != selectRecord && Request != viewRecord; }
    byte Init() override
    {
        if (editing() && !mayOrWarned("ArtykProdukcjaOglad", "Brak uprawnień na oglądanie Definicji wariantów produktu!"))
            return notifyLevel;
        if (editing()) mayOrWarned("ArtykProdukcja", "Brak uprawnień na edycję Definicji wariantów produktu!");
        // The form that edits the product may not have stored its name yet.
        name = mode == selectRecord ? one<std::string>("select NAZWA from ARTYKUL where ID_ARTYKULU={}", product) : CLIP(ART.NAZWA);
        return WINDOWMANAGER::Init();
    }
    void fill(Row& row)
    {
        quantity = inUnit(PROW.ILOSC_PROD, PROW.PRZELICZNIK_PROD);
        if (PROW.DOMYSLNY) row[PROW.DOMYSLNY].icon = "32redchk";
        if (PROW.ZABLOKOWANY) row[PROW.ZABLOKOWANY].icon = "zakaz";
    }
    void edit()
    {
        if (GLOBALREQUEST != deleteRecord) VariantForm{}.Run();
        else GLOBALRESPONSE = remove() ? completed : cancelled;
    }
    static bool remove()
    {
        const ref variant = PROW.ID_WARIANTU;
        if (!confirmed("Usunięcie wariantu spowoduje skasowanie wszystkich składników wariantu.|Czy kontynuować?")) return false;
        if (one<bool>("select top 1 1 from POZYCJA_ZAMOWIENIA where ID_WARIANTU={} and ZREALIZOWANO<ZAMOWIONO", variant)
            && !confirmed("Znaleziono pozycje zamówień, na których został wprowadzony kasowany wariant.|"
                          "Czy usunąć powiązanie między kasowanym wariantem i pozycjami zamówień?"))
            return false;
        const ref heir = PROW.DOMYSLNY ? nextDefault() : ref();
        const bool removed = inTransaction([&] {
            return runSql(sqlText("delete from PRODUKT_WARIANT where ID_WARIANTU={}", variant))
                   && (!heir || runSql(sqlText("update PRODUKT_WARIANT set DOMYSLNY=1 where ID_WARIANTU={}", heir)));
        });
        if (!removed) MSG_OSTRZEZENIE(FILEERRORMSG());
        else if (heir)
            MSG_INFORMACJA("Usunięto domyślny wariant produktu.|Domyślny jest teraz wariant "
                           + CLIP(one<std::string>("select NAZWA from PRODUKT_WARIANT where ID_WARIANTU={}", heir)) + ".");
        return removed;
    }
    // A product's cost is reckoned by its default variant, so it never goes without one while it has others.
    static ref nextDefault()
    {
        return one<ref>(
            "select top 1 ID_WARIANTU from PRODUKT_WARIANT where ID_ARTYKULU={} and ID_WARIANTU<>{} order by ZABLOKOWANY, ID_WARIANTU",
            PROW.ID_ARTYKULU, PROW.ID_WARIANTU);
    }
    byte choose()
    {
        if (Rows.empty()) return notifyLevel;
        if (!hasComponents(Rows.id())) return refuse("Wariant nie posiada zdefiniowanych składników!|Brak możliwości wybrania wariantu.");
        if (PROW.ZABLOKOWANY) return refuse("Wariant jest zablokowany!|Brak możliwości wybrania wariantu.");
        Rows.pick();
        return notifyLevel;
    }
    void showComponents()
    {
        if (!Rows.id()) return MSG_OSTRZEZENIE("Przed definicją składników proszę zdefiniować wariant!");
        GLOBALREQUEST = Buttons.readOnly ? viewRecord : 0;
        if (DefinicjaProduktu_Brw(Rows.id())) changed = true;
    }
    void print()
    {
        if (mode == insertRecord) MSG_OSTRZEZENIE("Przed wydrukiem proszę zatwierdzić kartotekę asortymentu!");
        else if (!hasComponents(Rows.id())) MSG_OSTRZEZENIE("W wariancie nie zdefiniowano składników!");
        else WYKONAJRAPORTCRYSTALA(std::to_string(Rows.id()), "HX_DefProduktu");
    }
    void copyFromAnother()
    {
        const ref target = Rows.id();
        GLO::ARTYKUL_RESPONSE.clear();
        const ref source = chooseFromArticles("Produkt") ? ref(numberOf(toValue(GLO::ARTYKUL_RESPONSE))) : ref();
        GLO::ARTYKUL_RESPONSE.clear();
        if (source && source != target)
            for (const auto& component :
                 records<DefinicjaProduktu>("select * from DEFINICJA_PRODUKTU where ID_WARIANTU={} order by KOLEJNOSC", source))
                copyComponent(component, target);
        Rows.locate(target);
        select(Rows);
    }
    void copyComponent(const DefinicjaProduktu& source, ref target)
    {
        DEFP.clear();
        DEFP.ID_WARIANTU = target;
        DEFP.ID_SKLADNIKA = source.ID_SKLADNIKA;
        const bool known = DEFP.fetch(DEFP.ID_WARIANTU, DEFP.ID_SKLADNIKA) == 0;
        if (known && !confirmed("Jeden ze składników wybranego produktu już został zdefiniowany.|Czy zastąpić jego definicję?")) return;
        DEFP.ID_ARTYKULU = product;
        DEFP.JEDNOSTKA = source.JEDNOSTKA;
        DEFP.ILOSC = source.ILOSC;
        DEFP.PRZELICZNIK = source.PRZELICZNIK;
        if (!known) DEFP.KOLEJNOSC = one<int32>("select max(KOLEJNOSC) from DEFINICJA_PRODUKTU where ID_WARIANTU={}", target) + 1;
        if (known ? DEFP.update() : DEFP.insert()) MSG_OSTRZEZENIE(FILEERRORMSG());
        else changed = true;
    }

    const byte mode;
    ref product;
    std::string name;
    Decimal<4> quantity;
    Label Heading{*this, "Produkt", name, {.bold = true}};
    Browse Rows{*this,
                PROW,
                {{"D", PROW.DOMYSLNY, Column::iconOnly},
                 {"B", PROW.ZABLOKOWANY, Column::iconOnly},
                 {"Nazwa wariantu", PROW.NAZWA, "", 28},
                 {"Ilość", quantity, "@n12_`4"},
                 {"j.m.", PROW.JEDNOSTKA_PROD, "", 6},
                 {"Przelicznik", PROW.PRZELICZNIK_PROD, "@n12_`4"},
                 {"Ilość w jed. mag.", PROW.ILOSC_PROD, "@n12_`4"},
                 {"Opis", PROW.OPIS, "", 24}},
                {.sorts = {{"nazwa", {PROW.NAZWA}, Locator::Step}},
                 .range = {{PROW.ID_ARTYKULU, product}},
                 .row = &VariantList::fill,
                 .form = {askedByWindow, &VariantList::edit}}};
    Button Components{*this, "&Składniki", &VariantList::showComponents, {.icon = "skladnik"}};
    Button Copy{*this, "&Kopiuj z", &VariantList::copyFromAnother, {.icon = "powiel", .key = Key::Shift + Key::Insert}};
    Button Print{*this, "D&rukuj", &VariantList::print, {.icon = "wydruki2"}};
    ListButtons Buttons{*this, Rows};
};

}

byte DEFINICJAWARIANTOWPRODUKTU(byte mode, ref product)
{
    VariantList list{mode, product};
    list.Run();
    return list.changed;
}
