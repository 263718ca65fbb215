// The order to a bank to pay what is left of a settlement. For a receivable it is the form that the contractor pays by.
#include "platform/common/printouts/contents.hpp"
#include "platform/common/printouts/papers.hpp"
#include "platform/common/printouts/words.hpp"
#include "platform/procedures/contractors/accounts.hpp"
#include "platform/services/documentrights.hpp"
#include "platform/tables/globals.hpp"
#include "platform/tables/rozrachunek.hpp"

namespace {
// The wanted account, else the first in the currency.
std::string accountOf(const std::string& table, const std::string& owner, ref wanted, text currency)
{
    for (auto [bank, check, number] : database().select<std::string, std::string, std::string>(
             "select top 1 b.NAZWA, a.LK, a.NUMER_RACHUNKU from " + table + " a left join BANKI b on b.ID_BANKU=a.ID_BANKU where " + owner
                 + " order by a.ID_RACHUNKU is not {}, iif(a.SYM_WAL='', {}, a.SYM_WAL)<>{}, a.ID_RACHUNKU",
             wanted, GLO::WAL_BAZOWA, currency))
        return joined({accountText(check, number), bank}, ", ");
    return "(brak w kartotece)";
}
}

Paper transferOrderPaper(ref id)
{
    const auto found = database().records<Rozrachunek>("select * from ROZRACHUNEK where ID_ROZRACHUNKU={}", id);
    if (found.empty()) throw Refusal("Nie znaleziono rozrachunku!");
    const Rozrachunek& due = found[0];
    const DokumentHandlowy document = due.TYP_DOK == "h" ? commercialDocument(due.ID_DOKUMENTU) : DokumentHandlowyV();
    const text right = due.RODZAJ == "Z" ? "DostDoZob" : "DostDoNal";
    const bool ofKnownInvoice = document.ID_DOKUMENTU_HANDLOWEGO && mayPrintPrices(document);
    if (!ofKnownInvoice && !may(right, 0)) throw Refusal(withMissingRight("Brak uprawnień na oglądanie rozrachunków!", right));
    const bool foreign = !due.SYM_WAL.blank() && due.SYM_WAL != GLO::WAL_BAZOWA, wePay = due.RODZAJ == "Z";
    const std::string currency = CLIP(foreign ? due.SYM_WAL : GLO::WAL_BAZOWA);
    const decimal amount = foreign ? due.POZOSTALO_WAL : due.POZOSTALO;
    if (amount <= 0) throw Refusal("Dokument " + CLIP(due.NUMER) + " jest już rozliczony!");

    const bool sale = document.TYP_DOKUMENTU == "s";
    const std::string ours = accountOf("RACHUNEK_FIRMY", sqlText("a.ID_FIRMY={}", due.ID_FIRMY),
                                       sale && document.ID_RACHUNKU ? document.ID_RACHUNKU : GLO::ID_KONTA_BANKOWEGO, currency);
    const std::string theirs =
        accountOf("RACHUNEK_KONTRAHENTA", sqlText("a.ID_KONTRAHENTA={} and not ", due.ID_PLATNIKA) + isOurAccount("a"),
                  sale ? ref() : document.ID_RACHUNKU, currency);
    const Address company = companyAddress(due.ID_FIRMY), contractor = contractorAddress(due.ID_PLATNIKA);

    // The supplier knows his document by his own number.
    const std::string subject = CLIP(wePay && !sale && !document.NUMER_PARAGONU.blank() ? document.NUMER_PARAGONU : due.NUMER);
    Paper paper{"Polecenie przelewu", CLIP(due.NUMER)};
    paper.facts = {{"Data wydruku", dateText(TODAY())}, {"Termin płatności", dateText(due.TERMIN_PLATNOSCI)}};
    paper.parties = {(wePay ? contractor : company).as("Odbiorca"), (wePay ? company : contractor).as("Zleceniodawca")};
    paper.total = {"Kwota", amountText(amount) + " " + currency};
    paper.notes = {{"Słownie", inWords(amount, currency)},
                   {"Na rachunek", wePay ? theirs : ours},
                   {"Z rachunku", wePay ? ours : theirs},
                   {"Tytułem", "Zapłata za " + subject + " z dnia " + dateText(due.DATA)}};
    paper.signatures = {{"Pieczęć, data i podpis zleceniodawcy", ""}};
    return paper;
}
