// A light picker for windows that cannot call the contractors' own list, or must keep KON as it is.
#include "kontrahent/dictionaries.hpp"
#include "kontrahent/dictionaries/distinguisher.hpp"
#include "platform/kadris/browse.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/settings.hpp"
#include "platform/tables/kontrahent.hpp"

namespace {

class Kontrahent1 final : public WINDOWMANAGER {
public:
    explicit Kontrahent1(ref start)
        : WINDOWMANAGER("Kontrahent1_Brw", "Wybierz kontrahenta"), start(start > 0                 ? start
                                                                         : KON1.ID_KONTRAHENTA > 0 ? KON1.ID_KONTRAHENTA
                                                                                                   : KON.ID_KONTRAHENTA)
    {
        help("kar_kon.htm");
        Sort.kept = false;
        layout(column(row(Heading, stretch(), Sort), Contractors, Buttons));
        FirstField = &Contractors;
    }
private:
    void Open() override
    {
        WINDOWMANAGER::Open();
        Contractors.setFilter(contractorAccess(), "access");
        takeOrderOfMainList();
        if (start <= 0 || !Contractors.locate(start)) Contractors.first();
    }
    void maskSearch()
    {
        const bool byDistinguisher = Contractors.sorts[std::size_t(Contractors.sortNumber() - 1)].name == "wyróżnik";
        Sort.Search.picture = byDistinguisher ? distinguisherPicture() : "";
    }
    void takeOrderOfMainList()
    {
        std::string saved = POBIERZPARAMETROKNA("Kontrahent_Brw", "sortowanie");
        for (std::size_t place = 0; place < Contractors.sorts.size(); ++place)
            if (same(Contractors.sorts[place].name, saved)) Contractors.SetSort(int(place) + 1);
    }

    const ref start;
    Label Heading{*this, "Lista kontrahentów", {.bold = true}};
    Browse Contractors{*this,
                       KON1,
                       {{"Numer", KON1.ID_KONTRAHENTA, "", 7},
                        {"Konto FK", KON1.KOD_KONTRAHENTA, "", 8},
                        {"Nazwa kontrahenta", KON1.NAZWA, "", 32},
                        {"NIP", KON1.NIP, "", 14},
                        {"Miasto", KON1.MIEJSCOWOSC, "", 16},
                        {"Kod poczt.", KON1.KOD_POCZTOWY, "", 9},
                        {"Ulica, lokal", KON1.ULICA_LOKAL, "", 22},
                        {"Wyróżnik", KON1.WYROZNIK, "", 12}},
                       {.sorts = {{"nazwa", {KON1.NAZWA}},
                                  {"nazwa (intuicja)", {KON1.NAZWA}, Locator::Contains},
                                  {"nip", {KON1.NIP}},
                                  {"miejscowość", {KON1.MIEJSCOWOSC}},
                                  {"kod pocztowy", {KON1.KOD_POCZTOWY}},
                                  {"numer", {KON1.ID_KONTRAHENTA}, Locator::WhileTyping},
                                  {"wyróżnik", {KON1.WYROZNIK}},
                                  {"nazwa+nip+adres", {KON1.KLUCZ}, Locator::Contains},
                                  {"konto FK", {KON1.KOD_KONTRAHENTA}, Locator::WhileTyping}},
                        .range = {{KON1.ID_FIRMY, GLO::ID_FIRMY}},
                        .filter = "(KON1:ZABLOKOWANY=0)"}};
    SortBox Sort{*this, Contractors, &Kontrahent1::maskSearch};
    ListButtons Buttons{*this, Contractors};
};

}

void KONTRAHENT1_BRW(ref start) { Kontrahent1{start}.Run(); }
