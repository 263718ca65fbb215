#include "dokument/corrections.hpp"
#include "dokument/frame/positionoffer.hpp"
#include "dokument/warehouse/pozycja_dokumentu_magazynowego_upd/form.hpp"
#include "kontrahent/articles/codelookup.hpp"
#include "platform/common/dictionaries/pickers.hpp"
#include "platform/common/printouts/files.hpp"
#include "platform/kadris/picking.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/scanner.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/jednostka.hpp"
#include "platform/values/wholeunits.hpp"

namespace position_form {

// The label of another article says nothing about this position. One that holds the amount to pay tells the quantity by the position's price.
decimal Form::scannedQuantity(text code) const
{
    BARCODE_INFO info;
    if (GETBARCODEINFO(code, info) == 1 && info.NTYPE == BarcodeType::inStore) {
        const auto match = matchCode(ART.ID_MAGAZYNU, code, info);
        if (!match || (match->chosen.article && match->chosen.article != ART.ID_ARTYKULU)) return 0;
        if (match->chosen.article)
            info.NQUANTITY = toPlaces(portionOf(match->chosen, sideOfValuation(DOKMAG.WYCENA)).storageUnits / POZDMAG.PRZELICZNIK, 4);
    }
    if (info.NQUANTITY == 0 && info.NAMOUNT > 0 && amounts.grossAfterDiscount() > 0)
        return toPlaces(info.NAMOUNT / amounts.grossAfterDiscount(), JednostkaPodzielna ? amounts.ILOSC.places : 0);
    return info.NTYPE == BarcodeType::inStore || info.NTYPE == BarcodeType::nothing ? info.NQUANTITY : 0;
}

void Form::takeScan(text code)
{
    const decimal quantity = scannedQuantity(code);
    if (viewing()) return;
    if (quantity <= 0 || !Quantity.enabled())
        return MSG_OSTRZEZENIE("Trwa edycja pozycji. Zeskanowany towar nie został dodany do dokumentu!");
    amounts.ILOSC = quantity;
    recompute();
}

void Form::readUnits()
{
    if (readUnit(ART.ID_JEDNOSTKI, "")) {
        JED_SKROT_ART = JED.SKROT;
        JednMagPodzielna = JED.PODZIELNA == 1;
    }
    if (readUnit(0, POZDMAG.JEDNOSTKA)) JednostkaPodzielna = JED.PODZIELNA == 1;
}

void Form::showAvailable() { ILOSC_DOSTEPNA = mayHere("ArtykOgladStanow") ? availableQuantity() : 0; }

void Form::arrangeQuantities()
{
    const bool correctsIssue = call.KorektaDokumentu && isIssue(), correctsInvoice = call.KorektaDokumentu && isCommercial();
    Quantity.forbidden = StorageQuantity.forbidden =
        (correctsIssue || correctsInvoice) && !viewing() ? lacking("KorDokHandlIlosc", ART.ID_MAGAZYNU) : std::string();
    const bool forbidden = viewing() || !Quantity.forbidden.empty();
    const bool fixed = POZDMAG.FLAGA_STANU == EditState::attached;
    Quantity.disabled = StorageQuantity.disabled = !viewing() && (fixed || returnsSetQuantity);
    ChooseUnit.disabled = Unit.readOnly = forbidden || fixed || MPOdlozony || call.KorektaDokumentu;
    PRZELICZ_ZWROT.hidden = !call.KorektaDokumentu || forbidden;
    PRZELICZ_ZWROT.disabled = !Quantity.enabled();
    ZWROT_DO_DOSTAW.hidden = !correctsIssue || forbidden;
    // Half a box may come of a quantity typed in pieces, and must not look like a whole one.
    Quantity.picture = pictureOfUnits(JednostkaPodzielna || !isWhole(amounts.ILOSC));
    StorageQuantity.picture = pictureOfUnits(JednMagPodzielna || !isWhole(POZDMAG.ILOSC));
}

byte Form::takeQuantity()
{
    if (!runSlots("ILZ2")) return notifyLevel;
    recompute();
    return goOn;
}

// Its factor, price and quantity come with a typed unit as with one that is chosen.
byte Form::takeUnit()
{
    const std::string typed = CLIP(POZDMAG.JEDNOSTKA);
    if (!readTypedUnit(typed)) return refuse("Artykuł nie ma jednostki " + typed + "!", Unit);
    if (JED.PRZELICZNIK == POZDMAG.PRZELICZNIK && JED.SKROT == POZDMAG.JEDNOSTKA) return goOn;
    changeUnit();
    return goOn;
}

// To the one in JED, with the quantity that stands in the form.
void Form::changeUnit()
{
    POZDMAG.JEDNOSTKA = JED.SKROT;
    POZDMAG.PRZELICZNIK = JED.PRZELICZNIK;
    JednostkaPodzielna = JED.PODZIELNA == 1;
    if (POZDMAG.ZNACZNIK_CENY != "m" && (adding() || standsAtListPrice())) takeListPrice();
    recompute();
    fetchSalePrices();
}

void Form::chooseUnit()
{
    if (acceptTyped()) return;
    const auto quantity = pickedValue(WYBIERZJEDNOSTKEARTYKULU, ART.ID_ARTYKULU, ART.ID_JEDNOSTKI, POZDMAG.ILOSC, amounts.ILOSC,
                                      POZDMAG.PRZELICZNIK, POZDMAG.JEDNOSTKA);
    if (!quantity) return;
    amounts.ILOSC = *quantity;
    changeUnit();
    select(StorageQuantity);
}

// --- Returns of a correction

void Form::askReturnedQuantity()
{
    Update();
    auto found = rows<decimal, decimal>("select k.ILOSC, p.WYDANO+p.ZAREZERWOWANO from POZYCJA_DOKUMENTU_MAGAZYNOWEGO k"
                                        " join POZYCJA_DOKUMENTU_MAGAZYNOWEGO p on p.ID_POZ_DOK_MAG=k.ID_OST_KOREKTY"
                                        " where k.ID_POZ_DOK_MAG={}",
                                        POZDMAG.ID_POZ_KORYGOWANEJ);
    found.resize(1);
    const Decimal<4> before = std::get<0>(found[0]) / POZDMAG.PRZELICZNIK, disposed = std::get<1>(found[0]) / POZDMAG.PRZELICZNIK;
    if (amounts.ILOSC > before)
        return MSG_OSTRZEZENIE("Przelicznik zwrotu umożliwia określnie ilości po korekcie gdy towar jest zwracany.|Wprowadzona obecnie "
                               "ilość po korekcie jest większa niż przed korektą a więc w tym przypadku nie ma zwrotu towaru!");
    const decimal after = PrzeliczIloscZwrotu(before, amounts.ILOSC, Quantity.picture, POZDMAG.JEDNOSTKA, disposed);
    if (after < 0) return;
    amounts.ILOSC = after;
    select(Quantity);
    post(Event::Accepted, Quantity);
}

void Form::askReturnsToDeliveries()
{
    constexpr byte accepted = 1, cleared = 2;
    do {
        const bool setBefore = returnsSetQuantity;
        const byte answer = ZWROTDODOSTAW(POZDMAG.ID_POZ_DOK_MAG);
        if (answer == cleared) clearReturns();
        returnsSetQuantity = answer == accepted || hasReturns();
        if (!answer && !setBefore && !returnsSetQuantity) return;  // given up: the typed quantity stands
        ZwrotyDoWycofania = ZwrotyDoWycofania || returnsSetQuantity;
        POZDMAG.ILOSC = one<decimal>("select isnull(sum(ILOSC-ILOSC_ZWRACANA), {}) from ZWROT_DO_DOSTAWY where ID_POZ_ROZCH_KOR={}",
                                     POZDMAG.ILOSC, POZDMAG.ID_POZ_DOK_MAG);
        takeStorageQuantity();
    } while (!runSlots("ILZ2"));
    takeStorageQuantity();
}

bool Form::hasReturns()
{
    return one<bool>("select 1 from ZWROT_DO_DOSTAWY where ID_POZ_ROZCH_KOR={} and ILOSC_ZWRACANA>0", POZDMAG.ID_POZ_DOK_MAG);
}

void Form::clearReturns() { runOrWarn("update ZWROT_DO_DOSTAWY set ILOSC_ZWRACANA=0 where ID_POZ_ROZCH_KOR={}", POZDMAG.ID_POZ_DOK_MAG); }

}
