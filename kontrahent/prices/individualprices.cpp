// Lists of individual prices: an article's for contractors or for price groups, and a contractor's or a group's for articles.
#include "kontrahent/articles.hpp"
#include "kontrahent/dictionaries.hpp"
#include "kontrahent/prices.hpp"
#include "kontrahent/prices/pricefields.hpp"
#include "platform/kadris/browse.hpp"
#include "platform/kadris/picking.hpp"
#include "platform/services/articlerights.hpp"
#include "platform/services/command.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/artykul.hpp"
#include "platform/tables/grupa_kontrahenta.hpp"
#include "platform/tables/hx_cennik_indywidualny_view.hpp"
#include "platform/tables/hx_cennik_kontrahenta_view.hpp"
#include "platform/tables/kontrahent.hpp"
#include <algorithm>
#include <iterator>
#include <utility>

namespace {

// All rows have one `owner`; each is for another `partner`, whom a new row gets from `pick`: none, one or several.
struct PricedSubject {
    text procedure, title;
    std::string heading;
    Field ownerColumn;
    ref owner;
    Field partnerColumn;
    Column partnerName;
    std::vector<ref> (*pick)(ref owner, byte purchase);
    void (*form)(std::vector<ref> alike);
    byte purchase = 0;
    ref warehouse = GLO::ID_MAGAZYNU;  // of the article whose rows they are
};

template <class View, class Table> class IndividualPrices final : public WINDOWMANAGER {
public:
    IndividualPrices(Buffer<View>& shown, Buffer<Table>& stored, PricedSubject given)
        : WINDOWMANAGER(given.procedure, given.title), shown(shown), stored(stored), subject(std::move(given))
    {
        help("kar_tow_ceny.htm");
        Side.hidden = !may("ArtykCenOZ", subject.warehouse);
        if (Side.hidden) subject.purchase = 0;
        layout(column(row(Heading, stretch(), Side), Prices, Buttons));
        FirstField = &Prices;
    }
private:
    void Reset() override
    {
        Side.disabled = false;  // also a viewer may look at both sides
        Buttons.readOnly = Request == viewRecord || !may(rightToChange(), subject.warehouse);
    }
    void fill(Row& row)
    {
        if (shown.TRYB != pricing::fromColumn) row[shown.NAZWA_CENY].shown = shown.TRYB == pricing::fixed ? "stała" : "";
        if (shown.TRYB != pricing::fixed || !maySeeRow()) row[shown.CENA_NETTO].shown = row[shown.CENA_BRUTTO].shown = "";
    }
    // A contractor's and a group's articles lie in several warehouses.
    bool maySeeRow() const { return !subject.purchase || may("ArtykCenOZ", warehouseOfArticle(shown.ID_ARTYKULU)); }
    text rightToChange() const { return subject.purchase ? "ArtykCenEZ" : "ArtykCenES"; }
    // Of the row in hand, and of further articles that get its price.
    bool mayChange(const std::vector<ref>& alike) const
    {
        std::vector<ref> warehouses{warehouseOfArticle(stored.ID_ARTYKULU)};
        std::ranges::transform(alike, std::back_inserter(warehouses), warehouseOfArticle);
        return permittedIn(warehouses, rightToChange(), "Brak uprawnień na zmianę cen!");
    }
    void edit()
    {
        byte request = GLOBALREQUEST;
        if (request != insertRecord && !maySeeRow())
            return MSG_OSTRZEZENIE(withMissingRight("Brak uprawnień na oglądanie cen zakupu!", "ArtykCenOZ"));
        std::vector<ref> partners;
        if (request == insertRecord) request = startRow(partners);
        else if (stored.read(shown.ID_CENNIKA) != 0) request = 0;
        if (request != 0 && request != viewRecord && !mayChange(partners)) request = 0;
        GLOBALREQUEST = request;
        GLOBALRESPONSE = cancelled;
        if (request == 0) return;
        subject.form(std::move(partners));
        shown.ID_CENNIKA = stored.ID_CENNIKA;
    }
    // A partner has one price a side, so picking one that has it opens that price. Leaves the partners after the first.
    byte startRow(std::vector<ref>& partners)
    {
        Table row = shown;
        partners = subject.pick(subject.owner, subject.purchase);
        if (partners.empty()) return 0;
        stored = row;
        Field owner = inStored(subject.ownerColumn), partnerColumn = inStored(subject.partnerColumn);
        partnerColumn.set(toValue(partners.front()));
        partners.erase(partners.begin());
        return stored.fetch(owner, partnerColumn, stored.SPRZEDAZ_ZAKUP) == 0 ? changeRecord : insertRecord;
    }
    Field inStored(const Field& ofShown) const { return stored.record().field(shown.record().nameOf(ofShown)); }

    Buffer<View>& shown;
    Buffer<Table>& stored;
    PricedSubject subject;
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
                   .form = {askedByWindow, &IndividualPrices::edit}}};
    ListButtons Buttons{*this, Prices};
};

std::vector<ref> pickContractor(ref, byte)
{
    if (!picked([] { KONTRAHENT1_BRW(); })) return {};
    return {KON1.ID_KONTRAHENTA};
}

std::vector<ref> pickGroup(ref, byte)
{
    if (!picked(GRUPA_KONTRAHENTA_BRW, 0)) return {};
    return {GRU.ID_GRUPY};
}

// Among those that the owner has no price for yet.
std::vector<ref> pickArticles(text context, ref owner, byte purchase)
{
    GLO::KONTEKST = context;
    GLO::KONTEKST_ARTYKULU = sqlText("{} and {}", owner, purchase);
    GLO::ARTYKUL_RESPONSE.clear();
    const MarkSet chosen(MarkKind::selectedArticles);
    if (!picked([] { SUROWCE_BRW(); })) return {};
    if (std::exchange(GLO::ARTYKUL_RESPONSE, "") != "Artykuły zaznaczone") return {ART2.ID_ARTYKULU};
    return markedIds(MarkKind::selectedArticles);
}

std::vector<ref> pickForContractor(ref contractor, byte purchase) { return pickArticles("Artykuł dla kontrahenta", contractor, purchase); }
std::vector<ref> pickForGroup(ref group, byte purchase) { return pickArticles("Artykuł dla grupy", group, purchase); }

}

void CENNIK_KONTRAHENTA_BRW()
{
    const PricedSubject subject{.procedure = "Cennik_Kontrahenta_Brw",
                                .title = "Indywidualne ceny artykułu dla kontrahentów",
                                .heading = ART.NAZWA,
                                .ownerColumn = CENKONV.ID_ARTYKULU,
                                .owner = ART.ID_ARTYKULU,
                                .partnerColumn = CENKONV.ID_KONTRAHENTA,
                                .partnerName = {"Kontrahent", CENKONV.NAZWA_KONTRAHENTA, "", 30},
                                .pick = pickContractor,
                                .form = pricing::editContractorsPrice,
                                .warehouse = ART.ID_MAGAZYNU};
    IndividualPrices{CENKONV, CENKON, subject}.Run();
}

void INDEKSY_ARTYKULU_BRW()
{
    const PricedSubject subject{.procedure = "Indeksy_Artykulu_Brw",
                                .title = "Indywidualne ceny dla grup kontrahentów",
                                .heading = ART.NAZWA,
                                .ownerColumn = CENINDV.ID_ARTYKULU,
                                .owner = ART.ID_ARTYKULU,
                                .partnerColumn = CENINDV.ID_GRUPY,
                                .partnerName = {"Grupa cenowa", CENINDV.NAZWA_GRUPY, "", 30},
                                .pick = pickGroup,
                                .form = pricing::editGroupsPrice,
                                .warehouse = ART.ID_MAGAZYNU};
    IndividualPrices{CENINDV, CENIND, subject}.Run();
}

void CENNIK_ARTYKULU_BRW()
{
    const PricedSubject subject{.procedure = "Cennik_Artykulu_brw",
                                .title = "Indywidualne ceny kontrahenta na artykuły",
                                .heading = KON.NAZWA,
                                .ownerColumn = CENKONV.ID_KONTRAHENTA,
                                .owner = KON.ID_KONTRAHENTA,
                                .partnerColumn = CENKONV.ID_ARTYKULU,
                                .partnerName = {"Artykuł", CENKONV.NAZWA, "", 30},
                                .pick = pickForContractor,
                                .form = pricing::editContractorsPrice,
                                .purchase = KON.DOSTAWCA == 1 && KON.ODBIORCA == 0};
    IndividualPrices{CENKONV, CENKON, subject}.Run();
}

void pricing::showGroupsArticlePrices()
{
    const PricedSubject subject{.procedure = "Cennik_Grupy_Brw",
                                .title = "Indywidualne ceny grupy na artykuły",
                                .heading = GRU.NAZWA,
                                .ownerColumn = CENINDV.ID_GRUPY,
                                .owner = GRU.ID_GRUPY,
                                .partnerColumn = CENINDV.ID_ARTYKULU,
                                .partnerName = {"Artykuł", CENINDV.NAZWA, "", 30},
                                .pick = pickForGroup,
                                .form = pricing::editGroupsPrice};
    IndividualPrices{CENINDV, CENIND, subject}.Run();
}
