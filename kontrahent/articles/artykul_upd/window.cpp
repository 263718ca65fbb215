// The form of an article. Its row exists from the opening, so that prices, units and barcodes can hang on it at once;
// a cancel deletes a new article whole, and takes back what was done to a changed one.
#include "kontrahent/articles.hpp"
#include "kontrahent/articles/artykul_upd/pages.hpp"
#include "kontrahent/articles/artykul_upd/slots.hpp"
#include "kontrahent/dictionaries.hpp"
#include "platform/services/additionalfields.hpp"
#include "platform/services/extensions/slots.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/pictures.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/services/subjects.hpp"
#include "platform/services/unsavedrows.hpp"
#include "platform/tables/kategoria_artykulu.hpp"
#include <atomic>
#include <utility>

namespace article_form {
namespace {

constexpr text registerName = "Artykul";
constexpr text deleteCall = "call HX_KartotekaZapisSkasuj('artykul', {}, {})";
constexpr text lendIndexCall = "call HX_UstawIndeksNowegoArtykulu({}, {})";

// GLO::FORMARTOPENED stays set until the last form has ended.
class OpenForm {
public:
    OpenForm() { GLO::FORMARTOPENED = ++count > 0; }
    OpenForm(const OpenForm&) = delete;
    ~OpenForm() { GLO::FORMARTOPENED = --count > 0; }
private:
    static inline std::atomic<int> count = 0;
};

Texts10 additionalFields()
{
    Texts10 values;
    for (std::size_t i = 0; i < values.size(); ++i) values[i] = additionalField(i).asText();
    return values;
}

ref usualUnit()
{
    const std::string bare = articles::bareUnit(POBIERZPARAMKONF("s", "DomJedMag"));
    return one<ref>(
        "select ID_JEDNOSTKI from JEDNOSTKA where ID_ARTYKULU is null and ID_FIRMY={} and SKROT in ({}, {}) order by WZORZEC_INNEJ",
        GLO::ID_FIRMY, bare, bare + ".");
}

void renamePhotoFolder(const Text<20>& former)
{
    const std::string folder = CLIP(POBIERZPARAMKONF("s", "LokalSiecZdjecArt"));
    if (folder.empty() || former.blank() || ART.INDEKS_KATALOGOWY == former || picturesOf(ART.INDEKS_KATALOGOWY).empty()) return;
    const std::string from = folder + "/" + pictureName(former), to = folder + "/" + pictureName(ART.INDEKS_KATALOGOWY);
    if (!confirmed("Czy zmienić nazwę folderu sieciowego z lokalizacją zdjęć z " + from + " na " + to)) return;
    if (!mayOrWarned("ArtykZdjeciaE", "Brak uprawnień na modyfikację zdjeć.", ART.ID_MAGAZYNU)) return;
    if (byte failure = RENAMEDIR(from, to))
        MSG_OSTRZEZENIE("Nie udało się zmienić nazwy folderu ze zdjęciami.|Błąd:" + std::to_string(failure)
                        + "|Prowdopodobnie folder nie istnieje lub brak uprawnień na zmianę w systemie Windows.");
}

void renameInPriceLists()
{
    const std::string lists[] = {"CENNIK_KONTRAHENTA", "CENNIK_INDYWIDUALNY"};
    if (std::ranges::none_of(lists,
                             [](auto& list) { return one<bool>("select top 1 1 from " + list + " where ID_ARTYKULU={}", ART.ID_ARTYKULU); })
        || !confirmed(
            "Zmieniono nazwę/indeks katalogowy dla artykułu, który posiada przypisane ceny indywidualne dla kontrahentów/grup cenowych.|"
            "Czy zaktualizować nazwę i indeks w cenniku indywidualnym?"))
        return;
    for (const std::string& list : lists)
        runOrWarn("update " + list + " set NAZWA_ARTYKULU={}, INDEKS={} where ID_ARTYKULU={}", ART.NAZWA, ART.INDEKS_KATALOGOWY,
                  ART.ID_ARTYKULU);
}

class ArticleForm final : public WINDOWMANAGER {
public:
    ArticleForm() : WINDOWMANAGER("Artykul_Upd", "Edycja artykułu")
    {
        if (editing.adds() || editing.mode == Editing::Mode::copy) title = "Dodawanie artykułu";
        if (editing.views()) title = "Podgląd artykułu ";
        help("kar_tow.htm");
        edits(ART);
        Buttons.Ok.caption = "Zapisz";
        Buttons.Cancel.caption = editing.views() ? "Zamknij" : "Anuluj";
        onKey(Key::Ctrl + Key::Shift + Key::F12, [] { EDYTUJSLOTY("ART_BRW", Slots::prefix); });
        for (Control* control : controls())
            if (auto* entry = dynamic_cast<Entry*>(control)) remembers(*entry);
        layout(column(row(Name, stretch(), Index, Number), Tabs, row(Fields, Photos, Buttons)));
        FirstField = &Tabs.Basics.Name;
    }
private:
    byte Init() override
    {
        if (editing.mode == Editing::Mode::remove) return remove();
        if (editing.adds() && addRow()) return notifyLevel;
        WINDOWMANAGER::Init();
        begun = true;
        if (!editing.isNew()) original = ART;
        if (!editing.isNew() && !editing.views()) unsaved.begin("ARTYKUL", ART.ID_ARTYKULU);
        photosIndex = original.INDEKS_KATALOGOWY;
        if (!ART.ID_ARTYKULU_PROD) ART.ID_ARTYKULU_PROD = ART.ID_ARTYKULU;
        if (editing.adds() || editing.mode == Editing::Mode::copyWithDefaults) takeDefaults();
        if (editing.copies()) ART.INDEKS_KATALOGOWY = ART.INDEKS_HANDLOWY = "";
        prices.begin();
        Tabs.Basics.offerKinds();
        return slots.allow("O1") ? goOn : notifyLevel;
    }

    byte remove()
    {
        if (confirmedFor("Czy na pewno usunąć wybrany zapis?", subjectOf(ART))
            && runOrWarn(deleteCall, ART.ID_ARTYKULU, GLO::ID_UZYTKOWNIKA))
            Response = completed;
        return notifyLevel;
    }

    byte addRow()
    {
        if (ART.ID_ARTYKULU) ART.clear();
        if (!ART.ID_MAGAZYNU) ART.ID_MAGAZYNU = GLO::ID_MAGAZYNU;
        if (startsWith(ART.NAZWA, "nowy artykul (")) ART.NAZWA.clear();
        ART.INDEKS_KATALOGOWY.clear();
        ART.RODZAJ = "Towar";
        const std::string code = CLIP(std::exchange(ART.KOD_KRESKOWY, ""));
        if (ART.insert()) return refuse(FILEERRORMSG());
        ART.DATA_ZM_CZ = 0;
        ART.PODLEGA_RABATOWANIU = ART.PRG_LOJAL = 1;
        ART.PRZELICZNIK_PROD = ART.ILOSC_PROD = 1;
        ART.update();
        if (code.empty() && settingIs("s", "NumKodKres", "automatyczna")) numbers.generateBarcode();
        else if (!code.empty()
                 && runOrWarn("insert into KOD_KRESKOWY (ID_ARTYKULU, ID_MAGAZYNU, KOD_KRESKOWY, DOM_ILOSC) values ({}, {}, {}, 1)",
                              ART.ID_ARTYKULU, ART.ID_MAGAZYNU, code))
            ART.KOD_KRESKOWY = code;
        return goOn;
    }

    void takeDefaults()
    {
        ART.RODZAJ = POBIERZPARAMKONF("s", "DomRodzajArt");
        ART.VAT_SPRZEDAZY = usualVat;
        ART.VAT_ZAKUPU = editing.adds() && ART.MARZOWY ? "NP" : usualVat;
    }

    void Open() override
    {
        if (editing.copies() && KATART.read(ART.ID_KATEGORII) == 0) numbers.fillEmptyIndexes(KATART, TakenNumbers::Which::both);
        if (editing.mode == Editing::Mode::copyWithDefaults) prices.purchaseVatChanged();
        if (!ART.ID_JEDNOSTKI && !editing.views()) ART.ID_JEDNOSTKI = usualUnit();
        if (ART.RODZAJ.blank()) ART.RODZAJ = POBIERZPARAMKONF("s", "DomRodzajArt");
        if (editing.adds()) Tabs.Basics.Category.takeFromList();
        WINDOWMANAGER::Open();
        post([this] {
            if (!slots.allow("O2")) finish(cancelled);
        });
    }

    void Reset() override
    {
        for (Page* page : editing.pages) page->reset();
        outsideFields =
            sqlText("{} {} {} {} {}", prices.version, ART.ID_CENY_DOM, ART.ID_JEDNOSTKI_ZAK, ART.ID_JEDNOSTKI_SPRZ, ART.ID_JEDNOSTKI_REF);
        for (const auto& value : additionalFields()) outsideFields += "|" + CLIP(value);
    }

    void editAdditionalFields()
    {
        if (acceptTyped()) return;
        Texts10 values = additionalFields();
        KLASYFIKATORY_OKNO(registerName, "id_artykulu", ART.ID_ARTYKULU, values, Request);
        if (editing.views()) return;
        for (std::size_t i = 0; i < values.size(); ++i) additionalField(i).set(values[i]);
    }

    void showPhotos()
    {
        if (acceptTyped()) return;
        if (ART.INDEKS_KATALOGOWY.blank()) return MSG_OSTRZEZENIE("Proszę najpierw wybrać kategorię asortymentową!");
        if (editing.isNew() && !lendIndexToPhotos()) return;
        GLOBALREQUEST = Request;
        ZDJECIA_VIEWER("ARTYKUL_BLOB", ART.ID_ARTYKULU, THREAD());
        photosOpened = !editing.views();
    }

    // Photos hang on the stored index, and a new article has none yet.
    bool lendIndexToPhotos()
    {
        if (!runOrWarn(lendIndexCall, ART.ID_ARTYKULU, ART.INDEKS_KATALOGOWY)) return false;
        renamePhotoFolder(std::exchange(photosIndex, ART.INDEKS_KATALOGOWY));
        return true;
    }

    byte save()
    {
        if (Tabs.check()) return notifyLevel;
        if (KLASYFIKATORY_WALIDUJ(registerName, additionalFields())) {
            post(Event::Accepted, Fields);
            return notifyLevel;
        }
        Tabs.Basics.From.linkProducer();
        if (!slots.allow("Z1") || acceptAll() || !prices.mayReplaceOthers()) return notifyLevel;
        if (!unsaved.save(ART, [this] { return store(); })) return refuse(FILEERRORMSG());
        renamePhotoFolder(std::exchange(photosIndex, ART.INDEKS_KATALOGOWY));
        return goOn;
    }

    bool store() const
    {
        const ref id = ART.ID_ARTYKULU;
        if (editing.isNew() && photosOpened && !runSql(sqlText(lendIndexCall, id, ART.INDEKS_KATALOGOWY))) return false;
        // The lists of barcodes and units clear these in the stored row, unknown to the buffer.
        if (!runSql(sqlText(
                "update ARTYKUL set KOD_KRESKOWY={}, ID_JEDNOSTKI_ZAK={}, ID_JEDNOSTKI_SPRZ={}, ID_JEDNOSTKI_REF={} where ID_ARTYKULU={}",
                ART.KOD_KRESKOWY, ART.ID_JEDNOSTKI_ZAK, ART.ID_JEDNOSTKI_SPRZ, ART.ID_JEDNOSTKI_REF, id))
            || ART.update())
            return false;
        const bool withdrawn = original.DOSTEPNY_W_AUKCJACH && !ART.DOSTEPNY_W_AUKCJACH;
        return (!withdrawn || runSql(sqlText("call HX_AktualizujZnacznikAukcji({}, {}, 0, 0)", id, GLO::ID_UZYTKOWNIKA)))
               && runSql(sqlText("call WU_SynchroArtykuly({}, 2, {})", id, original.INDEKS_KATALOGOWY))
               && runSql(sqlText("call HX_ZatwierdzArtykul({}, {})", id, original.INDEKS_KATALOGOWY));
    }

    byte TakeCloseEvent() override
    {
        if (Response) return goOn;
        const bool stays = unsaved.any() ? !unsaved.givenUp() : WINDOWMANAGER::TakeCloseEvent() != goOn;
        return stays || !slots.allow("A1") ? notifyLevel : goOn;
    }

    byte Kill() override
    {
        if (!begun || editing.views()) return WINDOWMANAGER::Kill();
        const bool saved = Response == completed;
        if (saved) numbers.giveBackUnused();
        else numbers.giveBackAll();
        unsaved.takeBack();
        if (photosOpened) runOrWarn("call HX_AktZnacznikFoto({}, 0, {})", GLO::ID_UZYTKOWNIKA, photosIndex);
        if (saved && !editing.isNew() && (ART.NAZWA != original.NAZWA || ART.INDEKS_KATALOGOWY != original.INDEKS_KATALOGOWY))
            renameInPriceLists();
        slots.tell(saved ? "Z2" : "A2");
        if (saved) ART.read(ART.ID_ARTYKULU);
        else if (editing.adds()) runOrWarn(deleteCall, ART.ID_ARTYKULU, GLO::ID_UZYTKOWNIKA);
        return WINDOWMANAGER::Kill();
    }

    const OpenForm counted;
    Editing editing{*this};
    Artykul original;      // empty for a new article
    Text<20> photosIndex;  // the one that is stored
    bool begun = false, photosOpened = false;
    UnsavedRows unsaved;
    SalePrices prices;
    TakenNumbers numbers;
    Label Name{*this, "", ART.NAZWA, {.bold = true, .width = 44}};
    Label Index{*this, "Indeks kat.", ART.INDEKS_KATALOGOWY, {.width = 20}};
    Label Number{*this, "Nr", ART.ID_ARTYKULU, {.picture = "@n7", .width = 7}};
    Pages Tabs{editing, prices, numbers};
    Slots slots{editing, {&Tabs.Basics, &BasicsPage::changeKind}};
    // The frame asks before Esc drops changed fields; this one stands for what other windows have changed for the form.
    std::string outsideFields;
    Entry OutsideFields{*this, "", outsideFields, {.hidden = true}};
    Button Fields{*this, command::additionalFields, &ArticleForm::editAdditionalFields};
    Button Photos{*this, "Zdjęcia", &ArticleForm::showPhotos, {.icon = "foto", .key = Key::Ctrl + 'Z'}};
    FormButtons Buttons{*this, &ArticleForm::save};
};

}
}

void ARTYKUL_UPD() { article_form::ArticleForm{}.Run(); }
