// An article or a packaging that is issued together with the one in ART.
#include "kontrahent/articles/satellites/quantityinunit.hpp"
#include "kontrahent/articles/satellites/satellites.hpp"
#include "platform/kadris/fieldhistory.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/artykul.hpp"
#include "platform/tables/artykul_wiazany.hpp"

namespace {

constexpr byte roundedUp = 1, roundedDown = 2;

class LinkForm final : public WINDOWMANAGER {
public:
    explicit LinkForm(LinkKind kind)
        : WINDOWMANAGER("Artykul_wiazany_upd", "Edycja artykułu powiązanego"), packaging(kind == LinkKind::packaging)
    {
        if (Request == insertRecord) title = "Dodawanie artykułu powiązanego";
        if (Request == viewRecord) title = "Podgląd artykułu powiązanego";
        help("kar_tow.htm");
        edits(ARTW);
        layout(column(Article, form(Quantity, Least),
                      group(packaging ? "Opakowanie powiązane" : "Artykuł powiązany", form(Name, Linked.Unit, Linked.Quantity)),
                      group("Zaokrąglenie ilości, jeżeli jednostka mag. jest niepodzielna", row(Up, Down, stretch())), Buttons));
    }
private:
    byte Init() override
    {
        if (Request == insertRecord && !chooseFromArticles(packaging ? "Opakowa" : "Wiazana", ART.ID_MAGAZYNU)) return notifyLevel;
        if (Request == insertRecord && ART2.ID_ARTYKULU == ART.ID_ARTYKULU) return refuse("Artykułu nie można powiązać z nim samym!");
        return WINDOWMANAGER::Init();
    }
    void PrimeFields() override
    {
        ARTW.clear();
        ARTW.ID_ARTYKULU = ART.ID_ARTYKULU;
        ARTW.ID_ARTYKULU_WIAZ = ART2.ID_ARTYKULU;
        ARTW.ILOSC = ARTW.ILOSC_MIN = 1;
        ARTW.ZAOKRAGLENIE = roundedUp;
        ARTW.RODZAJ = packaging ? "O" : cut(ART2.RODZAJ, 1);
    }
    void Open() override
    {
        WINDOWMANAGER::Open();
        for (auto& [found, unit] :
             rows<std::string, ref>("select NAZWA, ID_JEDNOSTKI from ARTYKUL where ID_ARTYKULU={}", ARTW.ID_ARTYKULU_WIAZ)) {
            name = CLIP(found);
            Linked.begin(ARTW.ID_ARTYKULU_WIAZ, unit);
        }
        Quantity.picture = Least.picture = ArticleUnit::withId(ART.ID_JEDNOSTKI).picture();
    }
    byte check()
    {
        if (ARTW.ILOSC <= 0) return refuse("Dla artykułu " + CLIP(ART.NAZWA) + " ilość musi być większa od zera!", Quantity);
        if (ARTW.ILOSC_WIAZ <= 0) return refuse("Dla artykułu " + name + " ilość powiązana musi być większa od zera!", Linked.Quantity);
        if (Request == insertRecord
            && tryOne<int>("select count(*) from ARTYKUL_WIAZANY where ID_ARTYKULU={} and ID_ARTYKULU_WIAZ={}", ARTW.ID_ARTYKULU,
                           ARTW.ID_ARTYKULU_WIAZ)
                   != 0)
            return refuse("Dla artykułu " + CLIP(ART.NAZWA) + " istnieje już artykul powiązany!|Proszę zmienić artykuł powiązany.", Name);
        if (Linked.fitsStorageUnit()) return goOn;
        return refuse("Podstawowa jednostka magazynowania artykulu " + name + " jest niepodzielna,|natomiast wpisana ilość wymaga "
                          + Linked.storedText() + "!",
                      Linked.Unit.Pick);
    }

    const bool packaging;
    std::string name;
    Label Article{*this, "Artykuł", ART.NAZWA, {.bold = true}};
    Entry Quantity{*this, "Ilość artykułu w jednostce &magazynowania", ARTW.ILOSC, {.width = 14}};
    Entry Least{*this,
                packaging ? "Minimalna ilość powodująca &wydanie opakowania powiązanego"
                          : "Minimalna ilość powodująca &sprzedaż artykułu powiązanego",
                ARTW.ILOSC_MIN,
                {.width = 14}};
    Entry Name{*this, "Nazwa", name, {.readOnly = true, .skipped = true, .width = 40}};
    QuantityInUnit Linked{*this, "&Jednostka", ARTW.ILOSC_WIAZ, ARTW.PRZELICZNIK_WIAZ, ARTW.JEDNOSTKA_WIAZ};
    Radio Up{*this, "Ilość całkowita +1", ARTW.ZAOKRAGLENIE, roundedUp};
    Radio Down{*this, "Ilość całkowita", ARTW.ZAOKRAGLENIE, roundedDown};
    FieldHistory Recalled{*this};
    FormButtons Buttons{*this, &LinkForm::check};
};

}

void Artykul_wiazany_upd(LinkKind kind) { LinkForm{kind}.Run(); }
