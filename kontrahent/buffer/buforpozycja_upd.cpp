// One line of a transmission: its unit, quantities, series and description.
#include "kontrahent/buffer/intake.hpp"
#include "platform/common/dictionaries/pickers.hpp"
#include "platform/kadris/picking.hpp"
#include "platform/kadris/window.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/artykul.hpp"
#include "platform/tables/jednostka.hpp"
#include "platform/values/wholeunits.hpp"

namespace goods_buffer {
namespace {

class LineForm final : public WINDOWMANAGER {
public:
    LineForm() : WINDOWMANAGER("BuforPozycja_Upd", "")
    {
        title = Request == insertRecord ? "Dodawanie pozycji" : Request == changeRecord ? "Edycja pozycji" : "Podgląd pozycji";
        edits(BUFP);
        help("kar_towpom_miar.htm");
        Unit.typing = false;
        FirstField = &Quantity;
        for (Entry* entry : {&Series, &Expiry.Value, static_cast<Entry*>(&Description)}) remembers(*entry);
        layout(column(row(Heading, Name, stretch()),
                      tabs(Pages, tab(Basic, form(Unit, Quantity, ToSettle)), tab(Batch, form(Series, Expiry)), tab(Notes, Description)),
                      Buttons));
    }
private:
    void Open() override
    {
        WINDOWMANAGER::Open();
        for (auto [abbreviation, factor, divisible] : rows<std::string, decimal, bool>("call HX_PobierzJednostkeArtykulu({},{},{},'')",
                                                                                       ART.ID_JEDNOSTKI, GLO::ID_FIRMY, ART.ID_ARTYKULU))
            std::tie(storageUnit, storageDivisible) = std::pair(abbreviation, divisible);
        netOfOne = BUFP.CENA_NETTO / factor();
        grossOfOne = BUFP.CENA_BRUTTO / factor();
        showQuantities();
    }

    decimal factor() const { return BUFP.PRZELICZNIK > 0 ? +BUFP.PRZELICZNIK : 1; }

    // A part of an indivisible unit is shown as it is: that is the fault to mend.
    void showQuantities()
    {
        const auto unit = rows<std::string, decimal, bool>("call HX_PobierzJednostkeArtykulu(0,{},{},{})", GLO::ID_FIRMY, ART.ID_ARTYKULU,
                                                           BUFP.JEDNOSTKA);
        quantity = BUFP.ILOSC / factor();
        toSettle = BUFP.DO_ROZLICZENIA / factor();
        shown = {quantity, toSettle};
        const bool whole = !unit.empty() && !std::get<2>(unit[0]) && isWhole(quantity) && isWhole(toSettle);
        Quantity.picture = ToSettle.picture = whole ? "@n16_" : "@n16_`4";
    }

    // What is settled stays settled: the rest follows the quantity.
    void followQuantity() { toSettle = std::max(0.0, quantity - (BUFP.ILOSC - BUFP.DO_ROZLICZENIA) / factor()); }

    // Figures that were only shown must not move by their rounding.
    void takeQuantities()
    {
        if (quantity != shown.first) BUFP.ILOSC = quantity * factor();
        if (toSettle != shown.second) BUFP.DO_ROZLICZENIA = toSettle * factor();
        shown = {quantity, toSettle};
    }

    void chooseUnit()
    {
        if (acceptTyped()) return;
        takeQuantities();
        const auto chosen =
            pickedValue(WYBIERZJEDNOSTKEARTYKULU, ART.ID_ARTYKULU, ART.ID_JEDNOSTKI, BUFP.ILOSC, quantity, factor(), BUFP.JEDNOSTKA);
        if (!chosen) return;
        const decimal settled = BUFP.ILOSC - BUFP.DO_ROZLICZENIA;
        BUFP.JEDNOSTKA = JED.SKROT;
        BUFP.PRZELICZNIK = JED.PRZELICZNIK;
        BUFP.CENA_NETTO = netOfOne * factor();
        BUFP.CENA_BRUTTO = grossOfOne * factor();
        if (toPlaces(BUFP.ILOSC / factor(), 4) != toPlaces(*chosen, 4)) BUFP.ILOSC = *chosen * factor();
        BUFP.DO_ROZLICZENIA = std::max(0.0, BUFP.ILOSC - settled);
        showQuantities();
    }

    byte refusePart(decimal typed, Entry& at)
    {
        return refuse("Nie można wprowadzić " + replaced(textOf(typed), ".", ",")
                          + " ilości asortymentu,|ponieważ podstawowa jednostka magazynowania " + CLIP(storageUnit) + " jest niepodzielna!",
                      at);
    }

    byte check()
    {
        takeQuantities();
        if (!storageDivisible && !isWhole(BUFP.ILOSC)) return refusePart(quantity, Quantity);
        if (!storageDivisible && !isWhole(BUFP.DO_ROZLICZENIA)) return refusePart(toSettle, ToSettle);
        if (BUFP.DO_ROZLICZENIA > BUFP.ILOSC) return refuse("Ilość do rozliczenia nie może być większa od ilości pierwotnej!", Quantity);
        BUFP.POZ_OK = one<bool>("select dbo.HX_FUNC_CzyPoprawnaIloscNaPozycji({},{},{},{})", ART.ID_ARTYKULU, BUFP.JEDNOSTKA,
                                BUFP.DO_ROZLICZENIA, toSettle);
        return goOn;
    }

    Decimal<4> quantity, toSettle;
    std::pair<decimal, decimal> shown;
    std::string storageUnit;
    bool storageDivisible = false;
    decimal netOfOne = 0, grossOfOne = 0;  // a storage unit, exactly: the price of a unit that was chosen by mistake is rounded

    Label Heading{*this, "Pozycja transmisji:"};
    Label Name{*this, "", ART.NAZWA, {.bold = true}};
    Sheet Pages{*this};
    Tab Basic{*this, "&1) Dane podstawowe"}, Batch{*this, "&2) Nr serii, data ważności"}, Notes{*this, "&3) Opis"};
    PickEntry Unit{*this, "&Jednostka", BUFP.JEDNOSTKA, &LineForm::chooseUnit, {.tip = "Wybierz jednostkę"}};
    Entry Quantity{*this, "&Ilość", quantity, {.accepted = &LineForm::followQuantity, .bold = true, .width = 16}};
    Entry ToSettle{*this, "&Do rozliczenia", toSettle, {.width = 16}};
    Entry Series{*this, "&Nr serii", BUFP.NR_SERII, {.width = 50}};
    DateEntry Expiry{*this, "Data &ważności", BUFP.DATA_WAZNOSCI};
    Memo Description{*this, "", BUFP.OPIS, {.lines = 4, .tip = "Opis", .width = 50}};
    FormButtons Buttons{*this, &LineForm::check};
};

}

void BuforPozycja_Upd() { LineForm{}.Run(); }

}
