// One value for chosen fields of all marked articles.
#include "kontrahent/articles/choices.hpp"
#include "kontrahent/dictionaries.hpp"
#include "platform/common/dialogs/groupchange.hpp"
#include "platform/kadris/picking.hpp"
#include "platform/services/articlerights.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/artykul.hpp"
#include "platform/tables/kontrahent.hpp"
#include "platform/tables/lokalizacja.hpp"

namespace {

class GrupowaZmiana final : public WINDOWMANAGER {
public:
    explicit GrupowaZmiana(int32 marks) : WINDOWMANAGER("GrupowaZmianaArt", "Grupowa zmiana danych handlowych"), marks(marks)
    {
        help("obs_rej_gru_vat.htm");
        values.ZASADA_ZDEJMOWANIA_ZE_STANU = article_choices::usualWithdrawal;
        Buttons.Cancel.caption = "&Rezygnuj";
        layout(column(tabs(Pages, tab(BasicsPage, basics()), tab(NotesPage, notes()), tab(ShopPage, shop(), stretch()),
                           tab(MeasuresPage, measures(), stretch())),
                      Buttons));
    }
private:
    Node basics()
    {
        Fields.line("Dodaj do nazwy", row(Addition, Prefix, Suffix), {}).assignment = [this] { return renaming(); };
        Fields.entry("Pkt. w programie lojal.", values.PRG_ILOSC, {.picture = "@n10_`2"});
        Fields.entry("Min narzut", values.MIN_NARZUT, {.picture = "@n-10_`2"});
        Fields.yesNo("Udział w programie lojal.", values.PRG_LOJAL);
        Fields.yesNo("Blokowanie obrotu magazyn.", values.ZABLOKOWANY);
        Fields.entry("Wyróżnik", values.WYROZNIK, {.width = 24});
        Fields.line("Lokalizacja", Location, {values.LOKALIZACJA});
        Fields.line("Preferowany dostawca", Supplier, {values.ID_DOSTAWCY_PREFEROWANEGO});
        Node left = Fields.page();
        Fields.entry("PKWiU", values.PKWIU);
        Fields.entry("SWWKU", values.SWWKU);
        Fields.yesNo("Aktualizuj przy dostawie", values.AKT_CEN_PRZY_DOSTAWIE);
        Fields.yesNo("Wymuszaj wybór z dostawy", values.WYMUSZAJ_DOSTAWY);
        Fields.choice("Metoda zdejmowania ze stanu", values.ZASADA_ZDEJMOWANIA_ZE_STANU, article_choices::withdrawals);
        Fields.line("Producent", Producer, {values.PRODUCENT, values.ID_PRODUCENTA, values.KRAJ_POCHODZENIA});
        Fields.choice("Podlega odwrotnemu obciążeniu VAT", values.ODWROTNY, article_choices::reverseCharges);
        Node right = Fields.page();
        Fields.entry("Opis", values.OPIS, {.lines = 3});
        return column(row(column(left, stretch()), column(right, stretch())), Fields.page());
    }
    Node notes()
    {
        Fields.entry("Uwagi", values.UWAGI, {.lines = 5});
        Fields.entry("Tekst ostrzeżenia", values.OSTRZEZENIE, {.lines = 4});
        Fields.yesNo("Pokazuj ostrzeżenie przy wyborze artykułu", values.POKAZUJ_OSTRZEZENIE);
        return Fields.page();
    }
    Node shop()
    {
        std::string shops = "niedostępny ani w B2C ani w B2B|#0|dostępny w sklepie internetowym B2C i jednocześnie w B2B|#1";
        if (!settingIs("s", "BrivelArtDostB2CB2B", "Nie")) shops += "|dostępny tylko w B2B|#2|dostępny tylko w sklepie internetowym B2C|#3";
        Fields.choice("Dostępny w sklepie internetowym", values.DOSTEPNY_W_SKLEPIE_INTER, shops);
        Fields.yesNo("Artykuł aktywny w syst. zewn.", values.AKTYWNY_DLA_SYS_ZEW);
        auctions = &Fields.yesNo("Dostępny w aukcjach", values.DOSTEPNY_W_AUKCJACH);
        auctions->assignment = [this] { return values.DOSTEPNY_W_AUKCJACH ? "DOSTEPNY_W_AUKCJACH=1" : ""; };
        return Fields.page();
    }
    Node measures()
    {
        Fields.choice("Jedn. wagi za jedn. mag.", values.JED_WAGI, article_choices::weightUnits);
        Fields.entry("Waga", values.WAGA, {.picture = "@n12_`3"});
        Fields.choice("Jedn. wymiaru za jedn. mag.", values.JED_WYMIARU, article_choices::lengthUnits);
        Fields.line("Wymiary", row(Height, Width, Depth), {values.WYMIAR_W, values.WYMIAR_S, values.WYMIAR_G});
        return Fields.page();
    }

    byte Init() override
    {
        if (!permittedIn(warehouses, "EArtyk", "Brak uprawnień na edycję artykułów!")) return notifyLevel;
        return ILEZAZNACZONYCH(marks) > 0 ? WINDOWMANAGER::Init() : refuse("Proszę zaznaczyć przynajmniej jeden artykuł!");
    }
    // An entry drops closing blanks, and here one parts a prefix from the name.
    void keepBlank()
    {
        if (Addition.shown.ends_with(' ')) addition = Addition.shown;
    }
    std::string renaming() const
    {
        if (addition.blank()) return "";
        return sqlText(asSuffix ? "NAZWA=left(rtrim(NAZWA)||{}, {})" : "NAZWA=left({}||rtrim(NAZWA), {})", addition,
                       +decltype(values.NAZWA)::maximum);
    }
    bool pickedAt(PickEntry& at, const std::function<void()>& picker)
    {
        if (acceptTyped()) return false;
        if (!picked(picker)) return false;
        select(at.Pick);
        selectNext();
        return true;
    }
    void chooseLocation()
    {
        if (pickedAt(Location, [] { LOKALIZACJA_BRW(GLO::ID_MAGAZYNU); })) values.LOKALIZACJA = LOK.LOKALIZACJA;
    }
    void chooseSupplier()
    {
        if (!pickedAt(Supplier, [] { KONTRAHENT1_BRW(); })) return;
        values.ID_DOSTAWCY_PREFEROWANEGO = KON1.ID_KONTRAHENTA;
        supplier = KON1.NAZWA;
    }
    void chooseProducer()
    {
        if (!pickedAt(Producer, [] { KONTRAHENT1_BRW(); })) return;
        values.ID_PRODUCENTA = KON1.ID_KONTRAHENTA;
        values.PRODUCENT = chosenProducer = KON1.NAZWA;
        values.KRAJ_POCHODZENIA = KON1.SYM_KRAJU;
    }
    void typedProducer()
    {
        if (values.PRODUCENT == chosenProducer) return;
        values.ID_PRODUCENTA = 0;
        values.KRAJ_POCHODZENIA.clear();
    }
    byte apply()
    {
        const std::string changes = Fields.assignments();
        const bool withdrawing = auctions->ticked && !values.DOSTEPNY_W_AUKCJACH;
        if (changes.empty() && !withdrawing) return refuse(GroupChange::nothingTicked);
        if (withdrawing && !runOrWarn("call HX_AktualizujZnacznikAukcji(0, {}, 0, {})", GLO::ID_UZYTKOWNIKA, marks)) return notifyLevel;
        if (!changes.empty() && !EXECSQLWIN("update ARTYKUL set " + changes + " where " + markedAndFree("ID_ARTYKULU", marks), title))
            return notifyLevel;
        EXECSQLWIN(sqlText("call HX_SynchroArtykuly({}, {}, {}, {})", GLO::ID_FIRMY, GLO::ID_MAGAZYNU, GLO::ID_UZYTKOWNIKA, marks), title);
        tellSkipped("ARTYKUL", "ID_ARTYKULU", marks);
        return goOn;
    }

    const int32 marks;
    const std::vector<ref> warehouses = warehousesOfArticles(marks);
    Artykul values;
    Text<40> addition;
    byte asSuffix = 0;
    std::string supplier, chosenProducer;
    GroupChange Fields{*this, values, warehouses};
    GroupChange::Line* auctions = nullptr;
    Sheet Pages{*this};
    Tab BasicsPage{*this, "&1) Dane podstawowe"}, NotesPage{*this, "&2) Uwagi, ostrzeżenie"};
    Tab ShopPage{*this, "&3) Sklep internetowy, inne systemy, znaczniki"}, MeasuresPage{*this, "&4) Waga, wymiary"};
    Entry Addition{*this, "", addition, {.accepted = &GrupowaZmiana::keepBlank, .width = 14}};
    Radio Prefix{*this, "prefiks", asSuffix, 0}, Suffix{*this, "sufiks", asSuffix, 1};
    PickEntry Location{*this, "", values.LOKALIZACJA, &GrupowaZmiana::chooseLocation, {.width = 24}};
    PickEntry Supplier{*this, "", supplier, &GrupowaZmiana::chooseSupplier, {.readOnly = true, .skipped = true, .width = 24}};
    PickEntry Producer{
        *this, "", values.PRODUCENT, &GrupowaZmiana::chooseProducer, {.accepted = &GrupowaZmiana::typedProducer, .width = 24}};
    Entry Height{*this, "Wysokość", values.WYMIAR_W, {.picture = "@n10_`2"}};
    Entry Width{*this, "Szerokość", values.WYMIAR_S, {.picture = "@n10_`2"}};
    Entry Depth{*this, "Głębokość", values.WYMIAR_G, {.picture = "@n10_`2"}};
    FormButtons Buttons{*this, &GrupowaZmiana::apply, "&Zatwierdź"};
};

}

void GrupowaZmianaArt(int32 marks) { GrupowaZmiana{marks}.Run(); }
