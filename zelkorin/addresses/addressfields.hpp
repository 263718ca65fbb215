// The one editor of addresses.
#pragma once
#include "platform/kadris/window.hpp"

// Where a record keeps an address; not every record has a province and a district.
struct AddressOf {
    Field country, postcode, town, street, province = {}, district = {};

    template <class R> static AddressOf record(R& r)
    {
        AddressOf address{r.SYM_KRAJU, r.KOD_POCZTOWY, r.MIEJSCOWOSC, r.ULICA_LOKAL};
        if constexpr (requires { r.WOJEWODZTWO; }) address.province = r.WOJEWODZTWO, address.district = r.POWIAT;
        return address;
    }
    enum class Take : byte { all, filled };
    void take(const AddressOf&, Take = Take::all) const;  // the parts that both have
    void showOnMap() const;
};

bool hasMaps();
Setup mapButton();

class AddressFields : public Component {
    std::string absent;  // what the fields show that the record lacks
public:
    AddressFields(WINDOWMANAGER&, AddressOf);
    Node place() override;
    void open() override;
    void fitPostcodeToCountry();  // after the country was changed otherwise than in its field

    const AddressOf address;
    Handler countryChanged;
    bool fillsDistrict = true;  // from the postcode, as it does the town and the province
    PickEntry Country;
    Entry Postcode, Town, Street;
    PickEntry Province;
    Entry District;
private:
    byte countryTyped();
    void pickCountry();
    void followCountry();
    void postcodeTyped();
    void pastePostcode();
    void pickProvince();

    WINDOWMANAGER& manager;
};
