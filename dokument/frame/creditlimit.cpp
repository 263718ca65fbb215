// The contractor's credit limit: read when the contractor is chosen, then held against each change of a position.
#include "dokument/frame.hpp"
#include "platform/common/printouts/words.hpp"
#include "platform/procedures/commercial/invoices.hpp"
#include "platform/procedures/warehouse/clearance.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include "platform/tables/dokument_magazynowy.hpp"

namespace {

bool hasSlot(DocumentFamily kind) { return kind != DocumentFamily::none; }
bool exempt(DocumentFamily kind) { return kind == DocumentFamily::order && !settingIs("s", "LimitDokZam"); }
bool passwordLifts() { return settingIs("s", "BlokFuncHaslo"); }

void ZapamietajLimitKupiecki(DocumentFamily kind, decimal left)
{
    if (hasSlot(kind)) PozostalyLimitKupiecki[kind] = left;
}

bool lift(DocumentFamily kind, byte& lifted)
{
    ZapamietajLimitKupiecki(kind, unlimitedCredit);
    lifted = 1;
    return true;
}

bool liftOrBlock(DocumentFamily kind, byte& lifted)
{
    if (passwordLifts() && HASLOFUNKCJI("LIMIT_KUPIECKI")) return lift(kind, lifted);
    text blocked = kind == DocumentFamily::warehouse ? "Wydanie z magazynu zablokowane!"
                   : kind == DocumentFamily::order   ? "Wystawienie pozycji zamówienia zablokowane!"
                                                     : "Sprzedaż zablokowana!";
    MSG_OSTRZEZENIE("Przekroczono limit kupiecki!|" + std::string(blocked));
    return false;
}

}

bool needsCredit()
{
    invoices::Invoice inForm;
    Record(inForm).copyFrom(DOKH.record());
    return invoices::needsCredit(database(), inForm);
}

bool lendingConfirmed(ref document)
{
    warehouse::Document issue;
    Record(issue).copyFrom(DOKMAG.record());
    issue.ID_DOK_MAGAZYNOWEGO = document;
    if (!document) issue.DATA = TODAY();
    return !warehouse::clearance::lendsToDebtor(database(), issue)
           || confirmedAgainstDefault("Ten kontrahent ma zablokowaną sprzedaż albo zalega z zapłatą. Czy mimo to wydać mu towar?");
}

bool KontrolaLimituKupieckiego(ref contractor, LimitObject object, date day, DocumentFamily kind, ref document, decimal amount, bool silent,
                               byte& lifted)
{
    if (exempt(kind)) return true;
    bool issuesCount = settingIs("s", "WliczajWZDoLimitu");
    if (!issuesCount && object == LimitObject::warehouseDocument) return lift(kind, lifted);

    auto read = tryOne<decimal>("select dbo.HX_Func_PodajLimitKontrDoWykorz ({},{},{},{},{},{})", contractor, document, byte(object),
                                amount, day, issuesCount);
    Decimal<2> left = read.value_or(0);
    // What has been taken off a document that was allowed once may come back onto it.
    ZapamietajLimitKupiecki(kind, silent ? std::max<decimal>(left, 0) : +left);
    if (left > 0 || silent) return true;
    if (read) return liftOrBlock(kind, lifted);
    MSG_OSTRZEZENIE("Nie można sprawdzić limitu kupieckiego!|" + FILEERRORMSG());
    return false;
}

bool KontrolaLimituDokHandl(DocumentFamily kind, decimal amount, bool silent, byte& lifted)
{
    using enum invoices::CreditCheck;
    const auto allows = [&](date day, bool silently) {
        return KontrolaLimituKupieckiego(DOKH.ID_PLATNIKA, LimitObject::commercialDocument, day, kind, DOKH.ID_DOKUMENTU_HANDLOWEGO, amount,
                                         silently, lifted);
    };
    const auto check = silent ? whole : invoices::creditCheck(database(), DOKH.ID_DOKUMENTU_HANDLOWEGO, DOKH.ID_PLATNIKA);
    if (check == whole) return allows(DOKH.DATA_SPRZEDAZY, silent);
    if (check == limit && !allows(date(), false)) return false;
    return lifted || allows(DOKH.DATA_SPRZEDAZY, true);  // further goods are held against all that he owes
}

bool KontrolaLimituKupieckiegoKwoty(DocumentFamily kind, byte& lifted, decimal newAmount, decimal oldAmount)
{
    Decimal<2> rise = newAmount - oldAmount;
    Decimal<2> left = hasSlot(kind) ? PozostalyLimitKupiecki[kind] : Decimal<2>();
    if (rise <= 0 || rise <= left || exempt(kind)) return true;
    if (passwordLifts()) return liftOrBlock(kind, lifted);
    MSG_OSTRZEZENIE("Kwota limitu kupieckiego wynosi " + amountText(left) + ".|Kwota transakcji " + amountText(rise));
    return false;
}
