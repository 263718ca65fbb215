#include "dokument/frame/headerparts.hpp"
#include "dokument/order_form/pozycja_zamowienia_upd/form.hpp"
#include "kontrahent/dictionaries.hpp"
#include "platform/kadris/picking.hpp"
#include "platform/services/additionalfields.hpp"
#include "platform/services/descriptions.hpp"
#include "platform/services/extensions/slots.hpp"
#include "platform/services/extensions/tables.hpp"
#include "platform/services/texts.hpp"
#include "platform/tables/opis_dok_poz_fin.hpp"
#include "platform/tables/produkt_wariant.hpp"
#include "platform/values/pictures.hpp"

namespace order_form {

ForecastPosition forecastOf(decimal net, decimal gross, ref delivery)
{
    return {.day = ZAM.DATA,
            .registrationMode = ZAM.TRYBREJESTRACJI,
            .delivery = delivery,
            .ofOrder = 1,
            .position = POZZ.ID_POZYCJI_ZAMOWIENIA,
            .warehouse = ZAM.ID_MAGAZYNU,
            .document = orderId(),
            .article = POZZ.ID_ARTYKULU,
            .factor = POZZ.PRZELICZNIK,
            .quantity = POZZ.ZAMOWIONO,
            .net = net,
            .gross = gross,
            .transaction = std::string(tradeLetter()),
            .side = fromCustomer() ? "R" : "P",
            .valuation = fromCustomer() ? "S" : "Z",
            .calculation = ZAM.OBLICZANIE_WG_CEN};
}

PositionForm::PositionForm(Draft given, Way way, byte& limitLifted)
    : WINDOWMANAGER("pozycja_zamowienia_upd", "Edycja pozycji zamówienia"), draft(std::move(given)), way(way), limitLifted(limitLifted)
{
    if (draft.adding()) title = "Dodawanie pozycji zamówienia";
    help("mag_zam.htm");
    onKey(Key::Ctrl + Key::Shift + Key::F12, [] { EDYTUJSLOTY("POZ_ZAM", "XGZP"); });
    Tables.accepted = [] { TABELE_DODATKOWE(positionTable, POZZ.ID_POZYCJI_ZAMOWIENIA); };
    Save.standard = Fields.skipped = Tables.skipped = true;
    takesScans([](text) { MSG_OSTRZEZENIE("Trwa edycja pozycji. Zeskanowany towar nie został dodany do dokumentu!"); });
    Variant.typing = Delivery.typing = false;
    layout(column(form(Name, row(Index, Available)),
                  tabs(Pages, tab(Basic, Quantity, Price, form(Variant)),
                       tab(Other, Description, row(Standard, stretch()), row(form(Delivery), AnyDelivery))),
                  row(Layout, Preview, Fields, Tables, Margin, stretch(), Save, Cancel)));
}

byte PositionForm::Init()
{
    STAN = position_calls::availableQuantity();
    if (!way.atOnce) return slots.allow("O1") ? WINDOWMANAGER::Init() : notifyLevel;
    if (valid() && ZapiszPozycjeZamowienia()) Response = completed;
    return notifyLevel;
}

void PositionForm::Open()
{
    WINDOWMANAGER::Open();
    Layout.hidden = Preview.hidden = !maySeePrices();
    Available.hidden = !may("ArtykOgladStanow", ART.ID_MAGAZYNU);
    compact = Layout.hidden || settingIs("u", "FormPozZam", "bez cen");
    Tables.hidden = draft.adding() || SPRAWDZTABELEDODATKOWE(positionTable) <= 0;
    showVariant();
    Delivery.Value.hidden = AnyDelivery.hidden = !draft.reserves();
    showDelivery();
    FirstField = &Quantity.Ordered;
}

void PositionForm::Reset()
{
    Price.Whole.hidden = compact;
    Margin.hidden = compact || !fromCustomer();
    Variant.Value.hidden = compact || ART.RODZAJ != "Produkt";
    Layout.icon = compact ? "dn" : "up";
    Layout.caption = compact ? "Rozwiń" : "Zwiń";
}

byte PositionForm::TakeWindowEvent()
{
    const Event taken = event();
    const byte answer = WINDOWMANAGER::TakeWindowEvent();
    if (taken == Event::Opened && !slots.allow("O2")) finish(cancelled);
    return answer;
}

byte PositionForm::TakeCloseEvent()
{
    if (Response != 0) return goOn;
    const auto* field = dynamic_cast<const Entry*>(focused());
    if ((field && field->touched()) || draft.changed()) {
        if (!givesUpChanges(*this, Save, "Wartości w pozycji zamówienia uległy zmianie.|Czy chcesz zapisać wprowadzone zmiany?")
            || !slots.allow("A1"))
            return notifyLevel;
    }
    slots.tell("A2", false);
    return goOn;
}

void PositionForm::switchLayout()
{
    if (acceptTyped()) return;
    compact = !compact;
    USTAWPARAMKONF("u", "FormPozZam", compact ? "bez cen" : "z cenami");
    select(Quantity.Ordered);
}

void PositionForm::addStandardDescription()
{
    Description.update();
    if (picked(OPIS_DOK_POZ_BRW, orderType(), DescriptionOf::orderPosition)) POZZ.OPIS = DODAJTEKSTJESLINIEMA(POZZ.OPIS, ODPF.OPIS);
    select(Description);
}

void PositionForm::chooseDelivery()
{
    Chosen chosen = draft.chosen;
    if (acceptTyped() || !::chooseDelivery(chosen, TODAY())) return;
    draft.chosen.delivery = POZZ.ID_POZ_DOSTAWY = chosen.delivery;
    draft.chosen.instanceCode = chosen.instanceCode;
    showDelivery();
}

void PositionForm::takeFromAnyDelivery()
{
    draft.chosen.delivery = POZZ.ID_POZ_DOSTAWY = 0;
    draft.chosen.instanceCode.clear();
    showDelivery();
}

void PositionForm::showDelivery()
{
    delivery = !POZZ.ID_POZ_DOSTAWY ? "każdej" : "usuniętej (towar z każdej)";
    for (const auto& [number, day, batch] :
         rows<std::string, date, std::string>("select d.NUMER, d.DATA, p.NR_SERII from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p"
                                              " join DOKUMENT_MAGAZYNOWY d on d.ID_DOK_MAGAZYNOWEGO=p.ID_DOK_MAGAZYNOWEGO"
                                              " where p.ID_POZ_DOK_MAG={}",
                                              POZZ.ID_POZ_DOSTAWY))
        delivery = CLIP(number) + " z dnia " + format(toValue(day), "@d17") + (CLIP(batch).empty() ? "" : ", seria " + CLIP(batch));
}

void PositionForm::chooseVariant()
{
    if (acceptTyped() || !picked(DEFINICJAWARIANTOWPRODUKTU, selectRecord, ART.ID_ARTYKULU_PROD ? ART.ID_ARTYKULU_PROD : ART.ID_ARTYKULU))
        return;
    POZZ.ID_WARIANTU = PROW.ID_WARIANTU;
    showVariant();
}

void PositionForm::showVariant()
{
    NAZWA_WARIANTU = one<std::string>("select NAZWA from PRODUKT_WARIANT where ID_WARIANTU={}", POZZ.ID_WARIANTU);
}

ForecastPosition PositionForm::forecast() const
{
    return forecastOf(draft.inBase(draft.WART_NETTO), draft.inBase(draft.WART_BRUTTO), draft.chosen.delivery);
}

void PositionForm::showMargin()
{
    if (!acceptTyped()) PokazPrognozeMarzyPozycji(forecast());
}

void PositionForm::editFields()
{
    if (!acceptTyped()) KLASYFIKATORY_OKNO(positionTable, positionKey, POZZ.ID_POZYCJI_ZAMOWIENIA, draft.fields, request());
}

}
