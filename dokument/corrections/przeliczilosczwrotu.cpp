#include "dokument/corrections.hpp"
#include "platform/kadris/window.hpp"

namespace {

constexpr int amountWidth = 14;

class PrzeliczZwrot final : public WINDOWMANAGER {
public:
    PrzeliczZwrot(decimal quantityBefore, decimal quantityAfter, text picture, text unitName, decimal quantityIssued)
        : WINDOWMANAGER("PrzeliczIloscZwrotu", "Przeliczanie ilości zwracanej/po korekcie"), after(quantityAfter), before(quantityBefore),
          issued(quantityIssued), returned(quantityBefore - quantityAfter), unit(unitName)
    {
        for (Entry* entry : {&Before, &Issued, &Returned, &After}) entry->picture = picture.empty() ? "@n16_`4" : picture;
        FirstField = &Returned;
        layout(column(form(row(Before, Unit), Issued, Returned, After), Buttons));
    }
    Decimal<4> after;
private:
    byte takeReturned()
    {
        const bool tooMuch = returned > before, negative = returned < 0;
        if (tooMuch || negative) returned = 0;
        after = before - returned;
        if (negative) return refuse("Ilość zwracana nie może być ujemna!", Returned);
        return tooMuch ? refuse("Ilość zwracana nie może być większa niż ilość przed korektą!", Returned) : goOn;
    }
    byte check() { return after < issued ? refuse("Ilość po korekcie nie może być mniejsza niż rozchodowano!", Returned) : goOn; }

    Decimal<4> before, issued, returned;
    Text<10> unit;

    Entry Before{*this, "Ilość przed korektą", before, {.readOnly = true, .skipped = true, .width = amountWidth}};
    Label Unit{*this, "", unit};
    Entry Issued{*this, "Rozchodowano", issued, {.readOnly = true, .skipped = true, .width = amountWidth}};
    Entry Returned{*this, "&Ilość zwracana", returned, {.accepted = &PrzeliczZwrot::takeReturned, .bold = true, .width = amountWidth}};
    Entry After{*this, "Ilość po korekcie", after, {.readOnly = true, .skipped = true, .width = amountWidth}};
    FormButtons Buttons{*this, &PrzeliczZwrot::check, "&Zatwierdź"};
};

}

decimal PrzeliczIloscZwrotu(decimal before, decimal after, text picture, text unit, decimal issued)
{
    PrzeliczZwrot window(before, after, picture, unit, issued);
    return window.Run() == completed ? +window.after : -1;
}
