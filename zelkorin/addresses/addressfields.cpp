#include "zelkorin/addresses/addressfields.hpp"
#include "platform/common/dictionaries/countries.hpp"
#include "platform/common/dictionaries/pickers.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/services/texts.hpp"
#include "platform/tables/wojewodztwo.hpp"
#include "zelkorin/contractors.hpp"
#include "zelkorin/contractors/formparts.hpp"

namespace {
constexpr auto polishPostcode = "@k##-###k", anyPostcode = "@s20";
std::string textIn(const Field& field) { return field ? CLIP(field.asText()) : ""; }
}

void AddressOf::take(const AddressOf& other, Take which) const
{
    for (auto part :
         {&AddressOf::country, &AddressOf::postcode, &AddressOf::town, &AddressOf::street, &AddressOf::province, &AddressOf::district})
        if (this->*part && other.*part && (which == Take::all || !textIn(other.*part).empty())) (this->*part).set((other.*part).value());
}

void AddressOf::showOnMap() const { LOKALIZUJNAMAPIE(textIn(street), textIn(postcode), textIn(town), textIn(province), textIn(country)); }

bool hasMaps() { return !CLIP(POBIERZPARAMKONF("s", "URLLokNaMapie")).empty(); }
Setup mapButton() { return {.hidden = !hasMaps(), .icon = "mapalokalizator", .skipped = true, .tip = "Lokalizuj na mapie."}; }

AddressFields::AddressFields(WINDOWMANAGER& window, AddressOf given)
    : Component(window), address(given), Country(window, "K&raj", given.country, {this, &AddressFields::pickCountry},
                                                 {.accepted = {this, &AddressFields::countryTyped}, .width = 4}),
      Postcode(window, "Kod po&cztowy", given.postcode, {.accepted = {this, &AddressFields::postcodeTyped}, .width = 10}),
      Town(window, "&Miejscowość", given.town, {.width = 30}), Street(window, "&Ulica, lokal", given.street, {.width = 30}),
      Province(window, "&Województwo", given.province ? given.province : Field(absent), {this, &AddressFields::pickProvince},
               {.hidden = !given.province, .width = 18}),
      District(window, "&Powiat", given.district ? given.district : Field(absent), {.hidden = !given.district, .width = 14}),
      manager(window)
{
    Postcode.onKey(Key::Ctrl + 'V', {this, &AddressFields::pastePostcode});
}

Node AddressFields::place()
{
    Node fields = form(row(Country, Postcode), Town, Street);
    if (address.province) fields.parts.push_back(row(Province, District));
    return fields;
}

void AddressFields::open() { fitPostcodeToCountry(); }

void AddressFields::followCountry()
{
    fitPostcodeToCountry();
    countryChanged(owner);
}

void AddressFields::fitPostcodeToCountry() { Postcode.picture = same(textIn(address.country), "PL") ? polishPostcode : anyPostcode; }

byte AddressFields::countryTyped()
{
    if (!manager.acceptingAll && !acceptCountry(address.country)) return notifyLevel;
    followCountry();
    return goOn;
}

void AddressFields::pickCountry()
{
    manager.Update();
    if (!pickCountryFor(address.country)) return;
    followCountry();
    owner.select(Postcode);
}

void AddressFields::postcodeTyped()
{
    if (manager.acceptingAll || !address.province || Postcode.empty() || !Town.empty() || !Province.Value.empty()) return;
    const auto found = rows<std::string, std::string, std::string>(
        "select top 1 WOJEWODZTWO, MIASTO, POWIAT from KOD_POCZTOWY where KOD={}", textIn(address.postcode));
    if (found.empty()) return;
    const auto& [province, town, district] = found[0];
    address.province.set(province);
    address.town.set(town);
    if (fillsDistrict) address.district.set(district);
}

// What is pasted stands as it is, whatever the country.
void AddressFields::pastePostcode()
{
    if (Postcode.readOnly) return;
    Postcode.picture = anyPostcode;
    Postcode.type(cut(WYTNIJZNAKIZOPISU(display().pasted()), std::size_t(Postcode.length)));
}

void AddressFields::pickProvince()
{
    manager.Update();
    WOJ.NAZWA = textIn(address.province);
    if (picked(WOJEWODZTWO_BRW)) address.province.set(toValue(WOJ.NAZWA));
}
