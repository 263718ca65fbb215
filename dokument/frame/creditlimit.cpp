// The contractor's credit limit: read when the contractor is chosen, then held against each change of a position.
#include "dokument/frame.hpp"
#include "platform/services/vestran/messages.hpp"
#include "platform/services/vestran/rights.hpp"
#include "platform/services/vestran/settings.hpp"
#include "platform/services/vestran/sql.hpp"
#include "platform/tables/record.hpp"

namespace {

bool hasSlot(byte kind) { return kind >= LimitKind::warehouseIssue && kind <= LimitKind::commercial; }
bool exempt(byte kind) { return kind == LimitKind::order && !settingIs("s", "LimitDokZam"); }
bool passwordLifts() { return settingIs("s", "BlokFuncHaslo"); }

void ZapamietajLimitKupiecki(byte kind, decimal left)
{
    if (hasSlot(kind)) PozostalyLimitKupiecki[kind] = left;
}

byte lift(byte kind, byte& lifted)
{
    ZapamietajLimitKupiecki(kind, unlimitedCredit);
    lifted = 1;
    return 1;
}

byte liftOrBlock(byte kind, byte& lifted)
{
    if (passwordLifts() && HASLOFUNKCJI("LIMIT_KUPIECKI")) return lift(kind, lifted);
    text blocked = kind == LimitKind::warehouseIssue ? "Wydanie z magazynu zablokowane!"
                   : kind == LimitKind::order        ? "Wystawienie pozycji zamówienia zablokowane!"
                                                     : "Sprzedaż zablokowana!";
    MSG_OSTRZEZENIE("Przekroczono limit kupiecki!|" + std::string(blocked));
    return 0;
}

}

byte KontrolaLimituKupieckiego(ref contractor, byte object, date day, byte kind, ref document, decimal amount, byte silent, byte& lifted)
{
    if (exempt(kind)) return 1;
    bool issuesCount = settingIs("s", "WliczajWZDoLimitu");
    if (!issuesCount && object == LimitObject::warehouseDocument) return lift(kind, lifted);

    auto read = tryOne<decimal>("select dbo.HX_Func_PodajLimitKontrDoWykorz ({},{},{},{},{},{})", contractor, document, object, amount, day,
                                issuesCount);
    Decimal<2> left = read.value_or(0);
    ZapamietajLimitKupiecki(kind, left);
    if (left > 0 || silent == 1) return 1;
    if (read) return liftOrBlock(kind, lifted);
    MSG_OSTRZEZENIE("Nie można sprawdzić limitu kupieckiego!|" + FILEERRORMSG());
    return 0;
}

byte KontrolaLimituKupieckiegoKwoty(byte kind, byte& lifted, decimal newAmount, decimal oldAmount)
{
    Decimal<2> rise = newAmount - oldAmount;
    Decimal<2> left = hasSlot(kind) ? PozostalyLimitKupiecki[kind] : Decimal<2>();
    if (rise <= 0 || rise <= left || exempt(kind)) return 1;
    if (passwordLifts()) return liftOrBlock(kind, lifted);
    MSG_OSTRZEZENIE("Kwota limitu kupieckiego wynosi " + textOf(toValue(left)) + ".|Kwota transakcji " + textOf(toValue(rise)));
    return 0;
}
