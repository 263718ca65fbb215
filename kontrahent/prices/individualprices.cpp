// Lists of individual prices: an article's for contractors or for price groups, and a contractor's for articles.
#include "kontrahent/articles.hpp"
#include "kontrahent/dictionaries.hpp"
#include "kontrahent/prices.hpp"
#include "kontrahent/prices/pricefields.hpp"
#include "platform/kadris/browse.hpp"
#include "platform/kadris/picking.hpp"
#include "platform/services/vestran/rights.hpp"
#include "platform/tables/artykul.hpp"
#include "platform/tables/grupa_kontrahenta.hpp"
#include "platform/tables/hx_cennik_indywidualny_view.hpp"
#include "platform/tables/hx_cennik_kontrahenta_view.hpp"
#include "platform/tables/kontrahent.hpp"

namespace {

constexpr byte fromColumn = 1, fixed = 2;  // TRYB

// All rows have one `owner`; each is for another `partner`, whom a new row gets from `pick` (0 = nobody picked).
struct Subject {
    text procedure, title;
    std::string heading;
    Field ownerColumn;
    ref owner;
    Field partnerColumn;
    Column partnerName;
    ref (*pick)();
    void (*form)();
    byte purchase = 0;
};

template <class View, class Table> class IndividualPrices final : public WINDOWMANAGER {
public:
    IndividualPrices(Buffer<View>& shown, Buffer<Table>& stored, Subject given)
        : WINDOWMANAGER(given.procedure, given.title), shown(shown), stored(stored), subject(std::move(given))
    {
        help("kar_tow_ceny.htm");
        Side.hidden = !POBIERZUPRAWNIENIE("ArtykCenOZ", GLO::ID_MAGAZYNU);
        if (Side.hidden) subject.purchase = 0;
        layout(column(row(Heading, stretch(), Side), Prices, Buttons));
        FirstField = &Prices;
    }
private:
    void Reset() override
    {
        Side.disabled = false;  // also a viewer may look at both sides
        Buttons.readOnly = Request == viewRecord || !POBIERZUPRAWNIENIE(subject.purchase ? "ArtykCenEZ" : "ArtykCenES", GLO::ID_MAGAZYNU);
    }
    void fill(Row& row)
    {
        if (shown.TRYB != fromColumn) row[shown.NAZWA_CENY].shown = shown.TRYB == fixed ? "stała" : "";
        if (shown.TRYB != fixed) row[shown.CENA_NETTO].shown = row[shown.CENA_BRUTTO].shown = "";
    }
    void edit()
    {
        byte request = GLOBALREQUEST;
        if (request == insertRecord) request = startRow();
        else if (stored.read(shown.ID_CENNIKA) != 0) request = 0;
        GLOBALREQUEST = request;
        GLOBALRESPONSE = cancelled;
        if (request == 0) return;
        subject.form();
        shown.ID_CENNIKA = stored.ID_CENNIKA;
    }
    // A partner has one price a side, so picking one that has it opens that price.
    byte startRow()
    {
        Table row = shown;
        const auto partner = pickedValue([&] { return subject.pick(); });
        if (!partner) return 0;
        stored = row;
        Field owner = inStored(subject.ownerColumn), partnerColumn = inStored(subject.partnerColumn);
        partnerColumn.set(toValue(*partner));
        return stored.fetch(owner, partnerColumn, stored.SPRZEDAZ_ZAKUP) == 0 ? changeRecord : insertRecord;
    }
    Field inStored(const Field& ofShown) const { return stored.record().field(shown.record().nameOf(ofShown)); }

    Buffer<View>& shown;
    Buffer<Table>& stored;
    Subject subject;
    Label Heading{*this, "", subject.heading, {.bold = true}};
    DropList Side{*this, "&Ceny", subject.purchase, "sprzedaży|#0|zakupu|#1"};
    Browse Prices{*this,
                  shown,
                  {subject.partnerName,
                   {"Cena", shown.NAZWA_CENY, "", 16},
                   {"Netto", shown.CENA_NETTO, "@n10_`2"},
                   {"Brutto", shown.CENA_BRUTTO, "@n10_`2"},
                   {"Wal.", shown.SYM_WAL},
                   {"Rab./Narz.", shown.UPUST, pricing::percentPicture},
                   {"Nazwa indywidualna", shown.NAZWA_ARTYKULU, "", 20},
                   {"Indeks indywidualny", shown.INDEKS, "", 16}},
                  {.sorts = {{"nazwa", {subject.partnerName.field}}},
                   .range = {{subject.ownerColumn, subject.owner}, {shown.SPRZEDAZ_ZAKUP, subject.purchase}},
                   .row = &IndividualPrices::fill,
                   .form = &IndividualPrices::edit}};
    ListButtons Buttons{*this, Prices};
};

ref pickContractor()
{
    KONTRAHENT1_BRW();
    return KON1.ID_KONTRAHENTA;
}

ref pickGroup()
{
    GRUPA_KONTRAHENTA_BRW(0);
    return GRU.ID_GRUPY;
}

ref pickArticle()
{
    GLO::KONTEKST = "Artykuł";
    SUROWCE_BRW();
    return ART2.ID_ARTYKULU;
}

}

void CENNIK_KONTRAHENTA_BRW()
{
    Subject subject{
        "Cennik_Kontrahenta_Brw", "Indywidualne ceny artykułu dla kontrahentów",     ART.NAZWA,      CENKONV.ID_ARTYKULU,   ART.ID_ARTYKULU,
        CENKONV.ID_KONTRAHENTA,   {"Kontrahent", CENKONV.NAZWA_KONTRAHENTA, "", 30}, pickContractor, CENNIK_KONTRAHENTA_UPD};
    IndividualPrices{CENKONV, CENKON, subject}.Run();
}

void INDEKSY_ARTYKULU_BRW()
{
    Subject subject{"Indeksy_Artykulu_Brw", "Indywidualne ceny dla grup kontrahentów",     ART.NAZWA, CENINDV.ID_ARTYKULU, ART.ID_ARTYKULU,
                    CENINDV.ID_GRUPY,       {"Grupa cenowa", CENINDV.NAZWA_GRUPY, "", 30}, pickGroup, INDEKSY_ARTYKULU_UPD};
    IndividualPrices{CENINDV, CENIND, subject}.Run();
}

void CENNIK_ARTYKULU_BRW()
{
    Subject subject{
        "Cennik_Artykulu_brw", "Indywidualne ceny kontrahenta na artykuły", KON.NAZWA,   CENKONV.ID_KONTRAHENTA, KON.ID_KONTRAHENTA,
        CENKONV.ID_ARTYKULU,   {"Artykuł", CENKONV.NAZWA, "", 30},          pickArticle, CENNIK_KONTRAHENTA_UPD};
    subject.purchase = KON.DOSTAWCA == 1 && KON.ODBIORCA == 0;
    IndividualPrices{CENKONV, CENKON, subject}.Run();
}
