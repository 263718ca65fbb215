#include "dokument/warehouse/positioncalls.hpp"
#include "dokument/warehouse.hpp"
#include "platform/procedures/sessions/unsaved.hpp"
#include "platform/procedures/warehouse/calls.hpp"
#include "platform/services/amounts.hpp"
#include "platform/services/dates.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/artykul.hpp"
#include "platform/tables/dokument_magazynowy.hpp"
#include "platform/tables/globals.hpp"
#include "platform/tables/jednostka.hpp"
#include "platform/tables/pozycja_dokumentu_magazynowego.hpp"
#include "platform/values/pictures.hpp"

namespace position_calls {
namespace {

// The procedures take a discount as its size and a sign.
int32 signOf(decimal discount)
{
    constexpr int32 negative = 0, positive = 2;
    return discount < 0 ? negative : positive;
}

std::string withdrawal() { return POBIERZPARAMKONF("s", "FIFO_LIFO"); }

bool warnsOf(text limit) { return settingIs("s", "OstrzegajMinMax", "Min i Max") || settingIs("s", "OstrzegajMinMax", limit); }

// What the article's positions move once the document, or the invoice with all of its documents, is approved. What was approved before
// a change is in the stock already.
decimal movedByDocument()
{
    const auto sum = [](text table, ref except) {
        return one<decimal>("select sum(ILOSC) from " + std::string(table)
                                + " where ID_DOK_MAGAZYNOWEGO in (select ID_DOK_MAGAZYNOWEGO from DOKUMENT_MAGAZYNOWY where"
                                  " ID_DOK_MAGAZYNOWEGO={} or ID_DOKUMENTU_HANDLOWEGO={}) and +ID_ARTYKULU={} and RODZAJ_POZYCJI={}"
                                  " and ID_POZ_DOK_MAG is not {}",
                            POZDMAG.ID_DOK_MAGAZYNOWEGO, DOKMAG.ID_DOKUMENTU_HANDLOWEGO, POZDMAG.ID_ARTYKULU, POZDMAG.RODZAJ_POZYCJI,
                            except);
    };
    return POZDMAG.ILOSC + sum("POZYCJA_DOKUMENTU_MAGAZYNOWEGO", POZDMAG.ID_POZ_DOK_MAG) - sum("T_POZYCJA_MAG", 0);
}

decimal beyondLimit()
{
    const decimal limit = isReceipt() ? ART.STAN_MAKSYMALNY : ART.STAN_MINIMALNY;
    if (limit <= 0 || !warnsOf(isReceipt() ? "Max" : "Min")) return 0;
    return isReceipt() ? ART.STAN + movedByDocument() - limit : limit - ART.STAN + movedByDocument();
}

}

bool documentIs(text kind) { return DOKMAG.RODZAJ_DOKUMENTU == kind; }
bool documentIsGross() { return DOKMAG.BRUTTO_NETTO == "Brutto"; }
bool isReceipt() { return POZDMAG.RODZAJ_POZYCJI == "P"; }
decimal availableQuantity() { return Decimal<6>(ART.STAN - ART.ILOSC_EDYTOWANA - ART.ZAREZERWOWANO); }
decimal disposedQuantity() { return Decimal<6>(POZDMAG.WYDANO + POZDMAG.ZAREZERWOWANO); }
const char* pictureOfUnits(bool divisible) { return divisible ? "@n-16_`4" : "@n-16_"; }
std::string spokenQuantity(decimal quantity) { return replaced(textOf(toValue(Decimal<4>(quantity))), ".", ","); }

bool readUnit(ref id, text abbreviation)
{
    auto found = tryRows<std::string, decimal, int32>("call HX_PobierzJednostkeArtykulu({},{},{},{})", id, GLO::ID_FIRMY, ART.ID_ARTYKULU,
                                                      abbreviation);
    if (found.failed) MSG_OSTRZEZENIE(FILEERRORMSG());
    if (found.empty()) return false;
    std::tie(JED.SKROT, JED.PRZELICZNIK, JED.PODZIELNA) = found[0];
    return true;
}

bool readTypedUnit(text abbreviation)
{
    return readUnit(0, abbreviation) && JED.PRZELICZNIK > 0
           && one<bool>("select top 1 1 from " + savedRows("JEDNOSTKA") + " where SKROT={} and (ID_ARTYKULU={} or ID_JEDNOSTKI={})",
                        JED.SKROT, ART.ID_ARTYKULU, ART.ID_JEDNOSTKI);
}

std::string stockLimitQuestion(text unit, decimal factor)
{
    const Decimal<4> beyond = beyondLimit() / factor;
    if (beyond <= 0) return "";
    return std::string("Zatwierdzenie pozycji spowoduje przekroczenie stanu ") + (isReceipt() ? "maksymalnego" : "minimalnego")
           + (may("ArtykOgladStanow", ART.ID_MAGAZYNU) ? " o " + spokenQuantity(beyond) + " " + CLIP(unit) : "")
           + ".|Czy kontynuować wystawianie dokumentu?";
}

bool stockHasLimits()
{
    return DOKMAG.TRYBREJESTRACJI == Registration::ordinary && ART.RODZAJ != "Usługa" && !POZDMAG.RODZAJ_POZYCJI.blank();
}

bool quickChangeAgreed(decimal before)
{
    const decimal more = POZDMAG.ILOSC - before;
    if (more <= 0) return true;
    if (DOKMAG.ID_DOK_MAGAZYNOWEGO != POZDMAG.ID_DOK_MAGAZYNOWEGO && DOKMAG.read(POZDMAG.ID_DOK_MAGAZYNOWEGO)) return true;
    if (ART.read(POZDMAG.ID_ARTYKULU) || !stockHasLimits() || beyondLimit() > more) return true;
    readUnit(ART.ID_JEDNOSTKI, "");
    const std::string question = stockLimitQuestion(JED.SKROT);
    return question.empty() || confirmed(question);
}

bool storeNew(bool isNew, decimal documentDiscount, ref delivery)
{
    const auto& p = POZDMAG;
    const std::optional<ref> id = tryOne<ref>(call(QZ_ZatwierdzPozycje{.document = p.ID_DOK_MAGAZYNOWEGO,
                                                                       .invoice = p.ID_DOK_HANDLOWEGO,
                                                                       .article = p.ID_ARTYKULU,
                                                                       .direction = p.RODZAJ_POZYCJI,
                                                                       .unit = CLIP(p.JEDNOSTKA),
                                                                       .factor = p.PRZELICZNIK,
                                                                       .quantity = p.ILOSC,
                                                                       .vatCode = p.KOD_VAT,
                                                                       .net = p.CENA_NETTO,
                                                                       .gross = p.CENA_BRUTTO,
                                                                       .currencyNet = p.CENA_NETTO_WAL,
                                                                       .currencyGross = p.CENA_BRUTTO_WAL,
                                                                       .discount = std::fabs(p.RABAT),
                                                                       .discountSign = signOf(p.RABAT),
                                                                       .documentDiscount = std::fabs(documentDiscount),
                                                                       .documentDiscountSign = signOf(documentDiscount),
                                                                       .withdrawal = withdrawal(),
                                                                       .isNew = isNew,
                                                                       .packagingIssued = p.OPAKOWANIA_WYDANO,
                                                                       .packagingReceived = p.OPAKOWANIA_PRZYJETO,
                                                                       .parcel = p.NR_PACZKI,
                                                                       .delivery = delivery,
                                                                       .priceSource = p.ZNACZNIK_CENY,
                                                                       .marginPrice = p.CZB_MARZA,
                                                                       .belowCost = p.ZGODA_NA_CENE == 1}));
    if (id) POZDMAG.ID_POZ_DOK_MAG = *id;
    return id.has_value();
}

bool storeChange(text action, decimal previousQuantity, bool agreedBelowCost)
{
    const auto& p = POZDMAG;
    return !EXECSQL(call(QZ_ZatwierdzZmianePozycji{.document = p.ID_DOK_MAGAZYNOWEGO,
                                                   .position = p.ID_POZ_DOK_MAG,
                                                   .direction = p.RODZAJ_POZYCJI,
                                                   .unit = CLIP(p.JEDNOSTKA),
                                                   .factor = p.PRZELICZNIK,
                                                   .vatCode = p.KOD_VAT,
                                                   .net = p.CENA_NETTO,
                                                   .gross = p.CENA_BRUTTO,
                                                   .currencyNet = p.CENA_NETTO_WAL,
                                                   .currencyGross = p.CENA_BRUTTO_WAL,
                                                   .discount = std::fabs(p.RABAT),
                                                   .discountSign = signOf(p.RABAT),
                                                   .packagingIssued = p.OPAKOWANIA_WYDANO,
                                                   .packagingReceived = p.OPAKOWANIA_PRZYJETO,
                                                   .quantity = p.ILOSC,
                                                   .previousQuantity = previousQuantity,
                                                   .withdrawal = withdrawal(),
                                                   .action = action,
                                                   .parcel = p.NR_PACZKI,
                                                   .priceSource = p.ZNACZNIK_CENY,
                                                   .marginPrice = p.CZB_MARZA,
                                                   .belowCost = agreedBelowCost}));
}

bool cancelStored()
{
    return !EXECSQL("CALL QZ_AnulujPozycje({},{},{},{})", POZDMAG.ID_POZ_DOK_MAG, POZDMAG.RODZAJ_POZYCJI, POZDMAG.RODZAJ_ARTYKULU,
                    withdrawal());
}

}
