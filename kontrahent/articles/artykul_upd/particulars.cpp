#include "kontrahent/articles/artykul_upd/particulars.hpp"
#include "kontrahent/articles/choices.hpp"
#include "kontrahent/dictionaries.hpp"
#include "platform/common/dictionaries/pickers.hpp"
#include "platform/services/amounts.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/jednostka.hpp"
#include "platform/tables/jednostka_podstawowa.hpp"
#include <utility>

namespace article_form {

byte LongText::check()
{
    if (std::cmp_greater(lengthOf(typed), stored.type().length) && !confirmed(question)) {
        window.select(Typed);
        return notifyLevel;
    }
    stored.set(typed);
    return goOn;
}

// --- Measures, costs and the fund

Node OtherPage::place()
{
    return tab(
        Own, group("Waga, wymiary", form(row(WeightUnit, Weight, stretch()), row(LengthUnit, Height, Width, Depth, stretch()))),
        Description,
        row(group("Koszt gospodarowania odpadami", form(WasteNet, WasteGross)), group("Program lojalnościowy", Loyalty, form(Points))),
        group("Artykuł rolny", row(Fund, ClearFund, stretch())));
}

void OtherPage::open()
{
    WeightUnit.setChoices(article_choices::weightUnits);
    LengthUnit.setChoices(article_choices::lengthUnits);
    editing.clears(Fund, ClearFund.accepted);
    ClearFund.disabled = editing.views();
    takeFund(ART.ID_FPROM);
}

void OtherPage::takeWasteNet()
{
    if (editing.changed(WasteNet)) ART.CENA_B_KGO = OBLICZBRUTTO(ART.CENA_N_KGO, ART.VAT_ZAKUPU);
}

void OtherPage::takeWasteGross()
{
    if (editing.changed(WasteGross)) ART.CENA_N_KGO = OBLICZNETTO(ART.CENA_B_KGO, ART.VAT_ZAKUPU);
}

bool OtherPage::suitsFund(ref fund)
{
    return fund != articles::fundByUnit || runOrWarn("call WU_KontrolaJednostekRR({}, {})", ART.ID_ARTYKULU, ART.ID_JEDNOSTKI);
}

void OtherPage::chooseFund()
{
    ref chosen;
    if (editing.picks(Fund, [&] { chosen = FUNDUSZ_PROMOCJI_ROLNEJ(ART.ID_FPROM); }) && chosen && suitsFund(chosen)) takeFund(chosen);
}

void OtherPage::takeFund(ref fund)
{
    ART.ID_FPROM = fund;
    fundName = fund ? one<std::string>("select NAZWA from FUNDUSZ_PROMOCJI_ART_ROLNYCH where ID_FPROM={}", fund) : "";
}

// --- Other systems

Node SystemsPage::place()
{
    return tab(Own, group("Dostępny w sklepie internetowym Brivel", Nowhere, Everywhere, ForFirms, ForConsumers), Auctions, Active,
               stretch());
}

void SystemsPage::open()
{
    if (settingIs("s", "BrivelArtDostB2CB2B", "Nie")) ForFirms.disabled = ForConsumers.disabled = true;
}

// --- Excise

namespace {

constexpr text tonne = "tona";

struct Fuel {
    text code, described;
    decimal perTonne;  // GJ
};
constexpr Fuel fuels[] = {
    {"2704", "(27,5 GJ / 1000 kg)", 27.5}, {"2702", "(8,6 GJ / 1000 kg)", 8.6}, {"2701", "(23,8 GJ / 1000 kg)", 23.8}};

const Fuel* fuelOfArticle()
{
    const Fuel* found = std::ranges::find_if(fuels, [](const Fuel& fuel) { return contains(ART.KOD_CN, fuel.code); });
    return found == std::end(fuels) ? nullptr : found;
}

std::string codeAndUnit() { return sqlText("{} {}", ART.KOD_CN, ART.ID_JEDNOSTKI); }

// "za 1 tonę"
std::string accusative(text name)
{
    std::string word = LOWER(CLIP(name));
    return word.ends_with('a') ? word.substr(0, word.size() - 1) + "ę" : word;
}

}

Node ExcisePage::place()
{
    return tab(Own, Excisable,
               group(Terms, form(Tonnes, Cn, Measure, row(Rate, RateText), row(Value, ValueText), row(Amount, AmountText)),
                     group("Kalkulator kwoty akcyzy za dowolną jednostkę", row(CalculatedUnit, Calculated, CalculatedText, stretch()))),
               stretch());
}

const ExcisePage::Unit& ExcisePage::storageUnit()
{
    if (std::exchange(storageRead, ART.ID_JEDNOSTKI) != ART.ID_JEDNOSTKI)
        for (auto& [abbreviation, name] :
             rows<std::string, std::string>("select SKROT, NAZWA from JEDNOSTKA where ID_JEDNOSTKI={}", storageRead))
            storage = {articles::bareUnit(abbreviation), name};
    return storage;
}

void ExcisePage::open() { derivedFor = codeAndUnit(); }

void ExcisePage::reset()
{
    // The code and the unit are also changed on other tabs.
    const std::string basis = codeAndUnit();
    const bool outdated = std::exchange(derivedFor, basis) != basis;
    if (ART.AKCYZA && !editing.views() && (outdated || Excisable.inSight())) deriveCalorificValue();
    Terms.disabled = !ART.AKCYZA;
    if (!ART.AKCYZA) {
        rateText = valueText = amountText = calculatedText = "";
        amount = calculatedAmount = 0;
        calculated = {};
        return;
    }
    const std::string perUnit = " za 1 " + accusative(storageUnit().name);
    const Fuel* fuel = fuelOfArticle();
    valueText = CLIP(ART.AKCYZA_JM) + perUnit + " " + std::string(fuel ? fuel->described : "");
    rateText = "PLN za 1 " + CLIP(ART.AKCYZA_JM);
    amountText = "PLN" + perUnit;
    amount = money(ART.AKCYZA_PRZELICZNIK * ART.AKCYZA_STAWKA_ZA_JM);
    if (same(calculated.name, tonne)) calculated.factor = ART.AKCYZA_PRZELICZNIK_JM_JA > 0 ? 1 / ART.AKCYZA_PRZELICZNIK_JM_JA : 0;
    calculatedText = "PLN za 1 " + accusative(calculated.name);
    calculatedAmount = money(ART.AKCYZA_PRZELICZNIK * calculated.factor * ART.AKCYZA_STAWKA_ZA_JM);
}

// What follows from the unit and the code cannot be typed.
void ExcisePage::deriveCalorificValue()
{
    const bool kilograms = same(storageUnit().abbreviation, "kg");
    Tonnes.readOnly = kilograms || same(storageUnit().name, tonne);
    if (Tonnes.readOnly) ART.AKCYZA_PRZELICZNIK_JM_JA = kilograms ? 0.001 : 1;
    const Fuel* fuel = fuelOfArticle();
    Value.readOnly = fuel && ART.AKCYZA_PRZELICZNIK_JM_JA > 0;
    if (Value.readOnly) ART.AKCYZA_PRZELICZNIK = fuel->perTonne * ART.AKCYZA_PRZELICZNIK_JM_JA;
}

void ExcisePage::takeSwitch()
{
    constexpr decimal rateForGigajoule = 1.28;
    ART.AKCYZA_JM = ART.AKCYZA ? "GJ" : "";
    ART.AKCYZA_STAWKA_ZA_JM = ART.AKCYZA ? rateForGigajoule : 0;
    ART.AKCYZA_PRZELICZNIK_JM_JA = ART.AKCYZA ? 1 : 0;
    if (!ART.AKCYZA) ART.AKCYZA_PRZELICZNIK = 0;
}

void ExcisePage::chooseCn()
{
    const std::string before = ART.KOD_CN;
    if (origin.chooseCn(Cn) && ART.KOD_CN != before) ART.AKCYZA_PRZELICZNIK = 0;
}

void ExcisePage::chooseMeasure()
{
    if (editing.picks(Measure, [] { JEDNOSTKI_BRW("0"); })) ART.AKCYZA_JM = JEDPOD.SKROT;
}

void ExcisePage::chooseCalculatorUnit()
{
    auto picker = [this] { WYBIERZJEDNOSTKEARTYKULU(ART.ID_ARTYKULU, ART.ID_JEDNOSTKI, 1, 1, calculated.factor, calculated.abbreviation); };
    if (editing.picks(CalculatedUnit, picker)) calculated = {JED.SKROT, JED.NAZWA, JED.PRZELICZNIK};
}

}
