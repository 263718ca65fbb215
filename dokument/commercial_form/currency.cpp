#include "dokument/commercial_form/currency.hpp"
#include "platform/common/dictionaries/pickers.hpp"
#include "platform/kadris/picking.hpp"
#include "platform/procedures/commercial/invoices.hpp"
#include "platform/services/amounts.hpp"
#include "platform/services/answers.hpp"
#include "platform/services/dates.hpp"
#include "platform/tables/kontrahent.hpp"
#include "platform/tables/waluty.hpp"

namespace commercial_form {
namespace {

constexpr int32 centralBankOfEurope = -1;  // ID_BANKU
using invoices::typedRate;

bool alwaysForeign() { return typeIs("FW", "FUE", "FZUE"); }
bool mayBeForeign() { return typeIs("FV", "FZ"); }
bool vatByTaxPoints() { return DOKH.DATA_WYSTAWIENIA >= dateOf(2014, 1, 1) && inState(Registration::ordinary); }
decimal tableRate(date day) { return WAL_POBIERZPRZELICZNIK("", CLIP(DOKH.SYM_WAL), day, 0, &DOKH.ID_BANKU); }

}

Currency::Currency(Window& window, Edit& edit, FormSlots& slots, PositionList& list, BankAccount& account)
    : Component(window), edit(edit), slots(slots), list(list), account(account)
{
    Symbol.typing = false;
}

void Currency::prepare()
{
    Foreign.hidden = Domestic.hidden = edit.overDocument();
    Foreign.disabled = !edit.fresh() || !mayBeForeign() || continuesChain();
    Domestic.disabled = !edit.fresh() || !inCurrency() || !typeIs("FV", "FW") || continuesChain();
    Rates.hidden = !inCurrency();
    Rates.disabled = edit.frozen();
    Symbol.Value.disabled = fixed();
    Symbol.Value.caption = DOKH.ID_BANKU == typedRate             ? "Waluta (kurs wpisany)"
                           : DOKH.ID_BANKU == centralBankOfEurope ? "Waluta (kurs ECB)"
                                                                  : "Waluta (kurs NBP)";
    VatRate.hidden = VatRateDay.Value.hidden = vatByTaxPoints();
    ByTaxPoints.hidden = !vatByTaxPoints();
}

void Currency::followType()
{
    if (edit.overDocument() || (!alwaysForeign() && !mayBeForeign())) DOKH.DOK_WAL = 0;
    else if (alwaysForeign()) DOKH.DOK_WAL = 1;
    WalutaDokumentu();
}

void Currency::takeRatesOf(date day) const
{
    if (DOKH.ID_BANKU == typedRate && DOKH.DATA_KURS_WAL_PZ == day && DOKH.PRZELICZNIK_WAL_PZ > 0) return;
    DOKH.DATA_KURS_WAL = DOKH.DATA_KURS_WAL_PZ = day;
    DOKH.PRZELICZNIK_WAL = DOKH.PRZELICZNIK_WAL_PZ = tableRate(day);
}

void Currency::WalutaDokumentu(text symbol)
{
    if (!inCurrency() || (!symbol.empty() && DOKH.SYM_WAL != symbol)) DOKH.ID_BANKU = 0;
    if (!inCurrency()) {
        DOKH.SYM_WAL.clear();
        DOKH.PRZELICZNIK_WAL = DOKH.PRZELICZNIK_WAL_PZ = 0;
        DOKH.DATA_KURS_WAL = DOKH.DATA_KURS_WAL_PZ = 0;
    } else {
        if (!symbol.empty()) DOKH.SYM_WAL = symbol;
        if (DOKH.SYM_WAL.blank()) DOKH.SYM_WAL = POBIERZPARAMKONF("s", "WalDomDokWal");
        takeRatesOf(settingIs("s", "PropKursDzienRob") ? PODAJOSTATNIDZIENROBOCZY(DOKH.DATA_WYSTAWIENIA) : DOKH.DATA_WYSTAWIENIA);
    }
    DOKH.DOK_WAL_KRAJOWY = inCurrency() && (typeIs("FZ") || (typeIs("FV", "FW") && DOKH.DOK_WAL_KRAJOWY));
    if (isSale() && !continuesChain() && !GLO::KOLRACHBANK.empty()) account.proposeAnew();
}

void Currency::offerContractors()
{
    if (!offerCurrency() && followCountry()) ZapiszKursWaluty();
}

bool Currency::offerCurrency()
{
    const std::string own = CLIP(KON.DOM_SYM_WAL);
    const bool mayFollow = edit.adding() && !edit.overDocument() && !fixed() && DOKH.ZALICZKA == 0 && (alwaysForeign() || mayBeForeign());
    if (!isSale() || !mayFollow || (!own.empty() && DOKH.SYM_WAL == own)) return false;
    leaveFormerContractors();
    if (own.empty() || GLO::WAL_BAZOWA == own || DOKH.SYM_WAL == own
        || !confirmed("Kontrahent ma ustawioną domyślną walutę do dokumentów sprzedaży.|Czy ustawić walutę kontrahenta na dokumencie?"))
        return false;
    brought = Brought{.foreign = DOKH.DOK_WAL, .domestic = DOKH.DOK_WAL_KRAJOWY, .former = CLIP(DOKH.SYM_WAL), .symbol = own};
    const decimal formerRate = DOKH.PRZELICZNIK_WAL_PZ;
    DOKH.DOK_WAL = 1;
    followCountry();
    WalutaDokumentu(own);
    convertPrices(formerRate);
    ZapiszKursWaluty();
    return true;
}

// An invoice in a currency is taxed at 0 % unless it is a domestic one. True = that has changed.
bool Currency::followCountry()
{
    if (!inCurrency() || !typeIs("FV") || fixed()) return false;
    const bool polish = KON.SYM_KRAJU == "PL";
    if (polish == (DOKH.DOK_WAL_KRAJOWY == 1) || (!polish && !domesticForBuyer)) return false;
    domesticForBuyer = polish && confirmed("Czy dla dokumentu walutowego z kontrahentem o symbolu kraju PL ustawić znacznik Krajowy?");
    return std::exchange(DOKH.DOK_WAL_KRAJOWY, domesticForBuyer) != domesticForBuyer;
}

// The currency that he has brought goes with him.
void Currency::leaveFormerContractors()
{
    const auto was = std::exchange(brought, {});
    if (!was || DOKH.SYM_WAL != was->symbol) return;
    const decimal formerRate = DOKH.PRZELICZNIK_WAL_PZ;
    DOKH.DOK_WAL = was->foreign;
    DOKH.DOK_WAL_KRAJOWY = was->domestic;
    WalutaDokumentu(was->former);
    if (inCurrency()) convertPrices(formerRate);
    ZapiszKursWaluty();
}

bool Currency::proposeRates() const
{
    if (!inCurrency() || DOKH.DATA_WYSTAWIENIA == 0 || !settingIs("s", "PropKursDzienRob")) return false;
    const date day = PODAJOSTATNIDZIENROBOCZY(DOKH.DATA_WYSTAWIENIA);
    if (tableRate(day) <= 0 && DOKH.PRZELICZNIK_WAL_PZ > 0) return false;  // without any, the one to be typed is of this day
    takeRatesOf(day);
    return true;
}

void Currency::followTaxPoints()
{
    if (!inCurrency() || !hasTaxPoints()) return;
    for (auto [rate, day] :
         rows<decimal, date>("select przelicznik_wal_vat, DATA_KURS_WAL_VAT from dbo.WU_Func_PodajMomentVAT({},'ostatni')", documentId())) {
        if (rate == 0) continue;
        DOKH.PRZELICZNIK_WAL = rate;
        DOKH.DATA_KURS_WAL = day;
    }
}

void Currency::takeFromSlot()
{
    if (vatByTaxPoints() || DOKH.PRZELICZNIK_WAL == 0) DOKH.PRZELICZNIK_WAL = DOKH.PRZELICZNIK_WAL_PZ;
    if (owner.isOpen()) record(DOKH.PRZELICZNIK_WAL_PZ, DOKH.DATA_KURS_WAL_PZ);
}

void Currency::computeBasePrices() const
{
    if (inCurrency() && DOKH.PRZELICZNIK_WAL_PZ > 0 && !edit.frozen())
        runOrWarn("call HX_WyliczCenyBazowe({},0,{},{},{})", documentId(), DOKH.OBLICZANIE_WG_CEN, DOKH.PRZELICZNIK_WAL_PZ,
                  DOKH.POZ_KOSZTOWE_BAZOWE);
}

void Currency::ZapiszKursWaluty()
{
    if (!edit.stored()) return;
    edit.store();
    if (edit.taxPointsByHand) edit.taxPointsSettled = false;  // they stay, unless the currency is another
    else edit.unsettleTaxPoints();
    computeBasePrices();
    list.refresh();
}

bool Currency::named()
{
    if (inCurrency() && DOKH.SYM_WAL.blank()) return invalid("Proszę wprowadzić walutę dla dokumentu!", &Symbol.Pick);
    return !inCurrency() || DOKH.PRZELICZNIK_WAL_PZ > 0 || invalid("Kurs waluty musi być większy od zera!", &CostRate);
}

bool Currency::mayChangeSymbol() const
{
    if (edit.changing()
        && one<bool>("select ROZLICZONY > Rozrachunek::open from DOKUMENT_HANDLOWY_V where ID_DOKUMENTU_HANDLOWEGO={}", documentId()))
        return refused("Rozrachunek edytowanego dokumentu jest już rozliczony.|Brak możliwości zmiany waluty dokumentu.");
    if (DOKH.ZALICZKA != 0) return refused("Z dokumentem skojarzono płatności w jego walucie.|Brak możliwości zmiany waluty dokumentu.");
    return !list.any() || edit.mayChangePositions();
}

void Currency::convertPrices(decimal formerRate) const
{
    if (list.any())
        runOrWarn("call HX_PrzeliczCenyWalutoweDokHan({},{},{},{},{})", documentId(), DOKH.OBLICZANIE_WG_CEN, formerRate,
                  DOKH.PRZELICZNIK_WAL_PZ, isSale() ? 2 : 4);
}

void Currency::choose()
{
    WAL.SYM_WALUTY = DOKH.SYM_WAL;
    if (!picked(WALUTY_BRW)) return;
    const std::string chosen = CLIP(WAL.SYM_WALUTY);
    const bool another = !DOKH.SYM_WAL.blank() && DOKH.SYM_WAL != chosen;
    if (another && !mayChangeSymbol()) return;
    const auto converts = another && list.any() ? answered("Czy przeliczyć ceny walutowe na pozycjach dokumentu?") : false;
    if (!converts) return;
    const decimal formerRate = DOKH.PRZELICZNIK_WAL_PZ;
    if (!slots.allow("WWD2")) return;
    DOKH.SYM_WAL = chosen;
    DOKH.ID_BANKU = 0;
    takeRatesOf(DOKH.DATA_KURS_WAL);
    if (isSale() && !GLO::KOLRACHBANK.empty()) account.proposeAnew();
    if (*converts) convertPrices(formerRate);
    ZapiszKursWaluty();
    if (DOKH.PRZELICZNIK_WAL_PZ <= 0 || DOKH.PRZELICZNIK_WAL_PZ == 1) owner.select(CostRate);
    if (DOKH.PRZELICZNIK_WAL_PZ > 0) rated(owner);
}

void Currency::domesticToggled()
{
    if (typeIs("FZ") && !DOKH.DOK_WAL_KRAJOWY) DOKH.DOK_WAL = 0;
    WalutaDokumentu();
}

// A rate that is not the table's stays on this document, marked as typed.
void Currency::record(decimal rate, date day)
{
    const decimal listed = tableRate(day);
    if (rate > 0 && Decimal<6>(rate) != Decimal<6>(listed)) DOKH.ID_BANKU = typedRate;
    ZapiszKursWaluty();
}

void Currency::vatRateTyped()
{
    if (DOKH.PRZELICZNIK_WAL != DOKH.PRZELICZNIK_WAL_PZ
        && confirmed("Czy zmienić kurs " + std::string(isSale() ? "WZ" : "PZ") + " na "
                     + replaced(textOf(toValue(DOKH.PRZELICZNIK_WAL)), ".", ",") + "?"))
        DOKH.PRZELICZNIK_WAL_PZ = DOKH.PRZELICZNIK_WAL;
    record(DOKH.PRZELICZNIK_WAL, DOKH.DATA_KURS_WAL);
}

void Currency::vatRateDayTyped()
{
    if (DOKH.DATA_KURS_WAL <= 0) return;
    if (!confirmed("Czy pobrać aktualny przelicznik z tabeli kursów walut?")) return record(DOKH.PRZELICZNIK_WAL, DOKH.DATA_KURS_WAL);
    DOKH.PRZELICZNIK_WAL = tableRate(DOKH.DATA_KURS_WAL);
    ZapiszKursWaluty();
}

// The hidden VAT rate stands in until the tax points have theirs.
void Currency::costRateTyped()
{
    if (vatByTaxPoints() || DOKH.PRZELICZNIK_WAL == 0) DOKH.PRZELICZNIK_WAL = DOKH.PRZELICZNIK_WAL_PZ;
    record(DOKH.PRZELICZNIK_WAL_PZ, DOKH.DATA_KURS_WAL_PZ);
    rated(owner);
}

void Currency::costRateDayTyped()
{
    const bool asForVat = DOKH.DATA_KURS_WAL_PZ == DOKH.DATA_KURS_WAL && DOKH.PRZELICZNIK_WAL_PZ == DOKH.PRZELICZNIK_WAL;
    if (DOKH.DATA_KURS_WAL_PZ <= 0 || asForVat || !confirmed("Czy ustawić aktualny kurs waluty dla pola " + CostRate.caption + "?")) return;
    DOKH.ID_BANKU = 0;
    if (vatByTaxPoints()) takeRatesOf(DOKH.DATA_KURS_WAL_PZ);
    else DOKH.PRZELICZNIK_WAL_PZ = tableRate(DOKH.DATA_KURS_WAL_PZ);
    ZapiszKursWaluty();
}

}
