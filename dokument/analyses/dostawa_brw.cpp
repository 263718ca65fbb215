// How and where the goods of a warehouse document or an order travel.
#include "dokument/analyses.hpp"
#include "dokument/warehouse.hpp"
#include "platform/common/dictionaries/pickers.hpp"
#include "platform/kadris/browse.hpp"
#include "platform/kadris/keptbuffers.hpp"
#include "platform/kadris/picking.hpp"
#include "platform/services/session.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/dostawa_v.hpp"
#include "platform/tables/forma_dostawy.hpp"
#include "platform/tables/kontrahent.hpp"
#include "platform/tables/miejsce_dostawy.hpp"
#include "zelkorin/contractors.hpp"

namespace {

constexpr int32 pickUpPoint = 1;

struct Parent {
    ref id;
    bool isOrder;
    ref contractor;
    std::string condition() const { return sqlText(isOrder ? "ID_ZAMOWIENIA = {}" : "ID_DOK_MAGAZYNOWEGO = {}", id); }
    bool hasShipping() const { return tryOne<int>("select count(*) from DOSTAWA where " + condition()) != 0; }
};

text addressType(int32 type) { return type == pickUpPoint ? "adres punktu odbioru" : "adres wysyłki"; }

Setup mapButton()
{
    return {.hidden = CLIP(POBIERZPARAMKONF("s", "URLLokNaMapie")).empty(), .icon = "mapalokalizator", .tip = "Lokalizuj na mapie."};
}

template <class Address> void showOnMap(const Address& a)
{
    LOKALIZUJNAMAPIE(a.ULICA_LOKAL, a.KOD_POCZTOWY, a.MIEJSCOWOSC, "", a.SYM_KRAJU);
}

byte lastCollected = 0;
const OfUser ofShippingForm{lastCollected};

class ShippingForm final : public WINDOWMANAGER {
public:
    explicit ShippingForm(const Parent& parent) : WINDOWMANAGER("Dostawa_upd", ""), parent(parent)
    {
        edits(DOS);
        for (Entry* entry : {&Planned.Value, &CollectionDay.Value, &CollectionTime}) remembers(*entry, Key::Ctrl + 'H');
        Collected.onKey(Key::Ctrl + 'H', [] { DOS.ODEBRANO = lastCollected; });
        Way.typing = Contractor.typing = false;
        Way.Pick.tip = "Wybierz formę dostawy";
        Contractor.Pick.tip = "Zmień kontrahenta, dla którego wybierzesz adres dostawy";
        layout(column(form(Way, Contractor),
                      group("Adres", form(row(Country, Postcode, stretch()), City, Street, Type), row(ChooseAddress, Map, stretch())),
                      group("Terminy", form(row(Planned, stretch()), row(CollectionDay, CollectionTime, Collected, stretch()))), Buttons));
    }
private:
    void PrimeFields() override
    {
        (parent.isOrder ? DOS.ID_ZAMOWIENIA : DOS.ID_DOK_MAGAZYNOWEGO) = parent.id;
        DOS.DATA_PLANOWANA = TODAY();
        DOS.DATA_ODBIORU = TODAY() + 1;
    }
    void Open() override
    {
        WINDOWMANAGER::Open();
        way = one<std::string>("select NAZWA from FORMA_DOSTAWY where ID_FORMY_DOSTAWY = {}", DOS.ID_FORMY_DOSTAWY);
        takePlace(DOS.ID_MIEJSCA_DOSTAWY);
        if (!place.ID_KONTRAHENTA) takeContractor(parent.contractor);
        if (Request == viewRecord) Way.Value.disabled = Contractor.Value.disabled = ChooseAddress.disabled = Map.disabled = true;
    }
    void Ask() override
    {
        title = Request == insertRecord ? "Dodawanie adresu dostawy"
                : Request == viewRecord ? "Podgląd adresu dostawy"
                                        : "Zmiana adresu dostawy";
    }
    byte TakeCompleted() override
    {
        lastCollected = DOS.ODEBRANO;
        return WINDOWMANAGER::TakeCompleted();
    }

    void takeContractor(ref id)
    {
        contractor = id;
        contractorName = one<std::string>("select NAZWA from KONTRAHENT where ID_KONTRAHENTA = {}", id);
    }
    void takePlace(ref id)
    {
        const auto found = records<MiejsceDostawy>("select * from MIEJSCE_DOSTAWY where ID_MIEJSCA_DOSTAWY = {}", id);
        place = found.empty() ? MiejsceDostawy() : found[0];
        DOS.ID_MIEJSCA_DOSTAWY = place.ID_MIEJSCA_DOSTAWY;
        type = found.empty() ? "" : addressType(place.TYP_ADRESU);
        if (place.ID_KONTRAHENTA) takeContractor(place.ID_KONTRAHENTA);
    }
    void pickWay()
    {
        if (!picked(FORMA_DOSTAWY_BRW, GLO::ID_FIRMY)) return;
        DOS.ID_FORMY_DOSTAWY = FORD.ID_FORMY_DOSTAWY;
        way = FORD.NAZWA;
    }
    void pickContractor()
    {
        if (!pickOneContractor()) return;
        takeContractor(KON.ID_KONTRAHENTA);
        if (place.ID_KONTRAHENTA != contractor) takePlace(0);
    }
    void pickPlace()
    {
        if (picked(MIEJSCE_DOSTAWY_BRW, GLO::ID_FIRMY, contractor)) takePlace(MIED.ID_MIEJSCA_DOSTAWY);
    }
    byte check()
    {
        if (!DOS.ID_FORMY_DOSTAWY) return refuse("Proszę wybrać formę dostawy!", Way.Pick);
        if (DOS.ID_MIEJSCA_DOSTAWY) return goOn;
        post(&ShippingForm::pickPlace);
        return refuse("Proszę wybrać adres dostawy!", ChooseAddress);
    }

    static Setup shownOnly(int width) { return {.readOnly = true, .skipped = true, .width = width}; }

    const Parent parent;
    const KeptBuffers ofCaller{KON};
    ref contractor;
    MiejsceDostawy place;
    std::string way, contractorName, type;
    PickEntry Way{*this, "&Forma dostawy", way, &ShippingForm::pickWay, {.width = 44}};
    PickEntry Contractor{*this, "&Kontrahent", contractorName, &ShippingForm::pickContractor, {.width = 44}};
    Entry Country{*this, "Kraj", place.SYM_KRAJU, shownOnly(4)};
    Entry Postcode{*this, "Kod", place.KOD_POCZTOWY, shownOnly(10)};
    Entry City{*this, "Miejscowość", place.MIEJSCOWOSC, shownOnly(44)};
    Entry Street{*this, "Ulica, lokal", place.ULICA_LOKAL, shownOnly(44)};
    Entry Type{*this, "Typ adresu", type, shownOnly(44)};
    Button ChooseAddress{*this, "&Wybierz adres", &ShippingForm::pickPlace, {.icon = "wybierz", .key = Key::Ctrl + 'A'}};
    Button Map{*this, "", [this] { showOnMap(place); }, mapButton()};
    DateEntry Planned{*this, "Data &planowana", DOS.DATA_PLANOWANA};
    DateEntry CollectionDay{*this, "Data &odbioru", DOS.DATA_ODBIORU};
    Entry CollectionTime{*this, "&Godzina", DOS.GODZINA_ODBIORU};
    Check Collected{*this, "Od&ebrano", DOS.ODEBRANO};
    FormButtons Buttons{*this, &ShippingForm::check};
};

class ShippingList final : public WINDOWMANAGER {
public:
    ShippingList(const Parent& parent, bool viewing)
        : WINDOWMANAGER("Dostawa_Brw", parent.isOrder ? "Adres dostawy zamówienia" : "Adres dostawy dokumentu magazynowego"), parent(parent)
    {
        Rows.before = &ShippingList::allowOne;
        Rows.after = &ShippingList::leaveIfEmpty;
        Buttons.readOnly = viewing;
        Buttons.View.hidden = false;
        Buttons.needRows({&Map});
        layout(
            column(Rows, row(Buttons.Insert, Buttons.Change, Buttons.Delete, Buttons.View, Buttons.Select, Map, stretch(), Buttons.Close)));
    }
private:
    void Open() override
    {
        WINDOWMANAGER::Open();
        if (!Buttons.readOnly && !parent.hasShipping()) post([this] { Rows.Ask(insertRecord); });
    }
    void fill(Row& row)
    {
        type = addressType(DOSV.TYP_ADRESU);
        if (DOSV.ODEBRANO) row[DOSV.ODEBRANO].icon = "wybierz";
    }
    byte allowOne(byte request)
    {
        return request == insertRecord && parent.hasShipping() ? refuse("Dokument może mieć tylko jeden adres dostawy!") : goOn;
    }
    void DOSTAWA_UPD()
    {
        if (GLOBALREQUEST == insertRecord) DOS.clear();
        else if (DOS.read(DOSV.ID_DOSTAWY)) return;
        if (ShippingForm{parent}.Run() == completed) DOSV.read(DOS.ID_DOSTAWY);
    }
    void leaveIfEmpty(byte request, byte response)
    {
        if (request == insertRecord && response != completed) closes();
    }

    const Parent parent;
    std::string type;
    Browse Rows{*this,
                DOSV,
                {{"O", DOSV.ODEBRANO, Column::iconOnly},
                 {"Forma", DOSV.NAZWA_FORMY, "", 14},
                 {"Kontrahent", DOSV.NAZWA_KONTRAHENTA, "", 16},
                 {"Kraj", DOSV.SYM_KRAJU},
                 {"Kod", DOSV.KOD_POCZTOWY, "", 7},
                 {"Miejscowość", DOSV.MIEJSCOWOSC, "", 12},
                 {"Ulica, lokal", DOSV.ULICA_LOKAL, "", 14},
                 {"Firma", DOSV.FIRMA, "", 10},
                 {"Osoba", DOSV.ODBIORCA, "", 10},
                 {"Tel.", DOSV.TEL, "", 10},
                 {"Typ adresu", type, "", 16},
                 {"Opis", DOSV.OPIS, "", 10}},
                {.filter = "A." + parent.condition(), .row = &ShippingList::fill, .form = {askedByWindow, &ShippingList::DOSTAWA_UPD}}};
    ListButtons Buttons{*this, Rows};
    Button Map{*this, "", [] { showOnMap(DOSV); }, mapButton()};
};

}

void DOSTAWA_BRW(ref document, DocumentFamily family, ref contractor, FormMode mode)
{
    if (document <= 0 || contractor <= 0) return;
    GLOBALREQUEST = 0;
    ShippingList{{document, family == DocumentFamily::order, contractor}, mode == FormMode::view}.Run();
}
