#include "dokument/retail.hpp"
#include "platform/services/messages.hpp"

void WYSTAWRODOZAZNACZONYCHDOK(byte marks)
{
    if (SprzedazWiazana(DocumentFamily(marks), TODAY(), Linked::packaging, 0, 0, 0) == LinkedOutcome::nothingLinked)
        MSG_INFORMACJA("Brak opakowań powiązanych z asortymentami na pozycjach zaznaczonych dokumentów.");
}
