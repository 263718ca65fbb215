#include "dokument/retail.hpp"
#include "platform/services/vestran/messages.hpp"

void WYSTAWRODOZAZNACZONYCHDOK(byte marks)
{
    constexpr byte packaging = 1, nothingLinked = 2;
    if (SprzedazWiazana(DocumentFamily(marks), TODAY(), packaging, 0, 0, 0) == nothingLinked)
        MSG_INFORMACJA("Brak opakowań powiązanych z asortymentami na pozycjach zaznaczonych dokumentów.");
}
