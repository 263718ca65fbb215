#include "dokument/frame/moneyrights.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/globals.hpp"

ref financialType(text signature)
{
    return one<ref>("select ID_TYPU from TYP_DOKUMENTU_FINANSOWEGO where SYGNATURA={} and ID_FIRMY={}", signature, GLO::ID_FIRMY);
}

bool mayAddCashDocument(ref cashRegister, bool incoming)
{
    return mayOrWarned("DDokFinKas", "Brak uprawnień na dodawanie kasowych dokumentów finansowych!", cashRegister,
                       financialType(incoming ? "KP" : "KW"));
}

bool mayAddOtherFinancialDocument(bool incoming)
{
    return mayOrWarned("DDokFinPoz", "Brak uprawnień na dodawanie pozostałych dokumentów finansowych!", 0,
                       financialType(incoming ? "IW" : "IY"));
}
