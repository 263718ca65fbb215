#include "platform/common/devices/slips.hpp"
#include "platform/common/printouts/contents.hpp"
#include "platform/common/printouts/words.hpp"
#include "platform/tables/globals.hpp"
#include <fmt/format.h>

namespace simulation::slips {
namespace {
constexpr std::size_t tapeWidth = 42;

class Tape {
public:
    void centred(text lines)
    {
        for (const std::string& line : split(lines, '\n')) {
            const std::size_t blank = lengthOf(line) > tapeWidth ? cut(line, tapeWidth).rfind(' ') : line.npos;
            printed += CLIP(fmt::format("{:^{}}", line.substr(0, blank), tapeWidth)) + "\n";
            if (blank != line.npos) centred(line.substr(blank + 1));
        }
    }
    void pair(text left, text right)
    {
        printed += fmt::format("{} {:>{}}\n", left, right, tapeWidth - std::min(tapeWidth - 1, lengthOf(left) + 1));
    }
    void rule() { printed += std::string(tapeWidth, '-') + "\n"; }
    std::string printed;
};

constexpr text warning = "SYMULACJA - WYDRUK NIEFISKALNY";

bool isPackaging(const BILL_ITEM& item) { return item.NMODE >= BILL_ITEM::packagingIssued; }
bool takesOff(const BILL_ITEM& item)
{
    return item.NMODE >= (isPackaging(item) ? BILL_ITEM::packagingIssued + BILL_ITEM::packagingTakenOff : BILL_ITEM::takenOff);
}

void party(Tape& tape, const Paper::Party& who) { tape.centred(joined({who.role, who.name, who.details}, "\n")); }

void payments(Tape& tape, const DokumentHandlowy& document)
{
    decimal paid = 0;
    for (const auto& [form, amount, currency, inCurrency] : database().select<std::string, decimal, std::string, decimal>(
             "select FORMA_PLAT, KWOTA, SYM_WAL, KWOTA_WAL from ZAPLATA_WIELO_WAL where ID_DOKUMENTU_HANDLOWEGO={} order by ID_ZAPLATY",
             document.ID_DOKUMENTU_HANDLOWEGO)) {
        tape.pair(CLIP(currency).empty() ? CLIP(form) : fmt::format("{} {} {}", CLIP(form), amountText(inCurrency), CLIP(currency)),
                  amountText(amount));
        paid += amount;
    }
    if (paid == 0) tape.pair("Płatność", document.FORMA_PLATNOSCI);
    if (const decimal change = ROUND(paid - document.WARTOSC_BRUTTO, 0.01); paid > 0 && change > 0) tape.pair("Reszta", amountText(change));
}
}

std::string head(text title)
{
    Tape tape;
    tape.centred(warning);
    party(tape, companyAddress(GLO::ID_FIRMY).as(""));
    tape.pair(title, dateText(TODAY()));
    tape.rule();
    return tape.printed;
}

std::string foot()
{
    Tape tape;
    tape.rule();
    tape.centred(warning);
    return tape.printed;
}

decimal changeOfSum(const BILL_ITEM& item)
{
    const bool returned = isPackaging(item) && (item.NMODE - BILL_ITEM::packagingIssued) % BILL_ITEM::packagingTakenOff == 1;
    return returned != takesOff(item) ? -item.NXBRUTTO : item.NXBRUTTO;
}

std::string line(const BILL_ITEM& item)
{
    Tape tape;
    if (takesOff(item)) tape.centred("STORNO");
    tape.pair(item.CNAME, item.NVAT == BILL_ITEM::exempt ? "ZW" : item.NVAT == BILL_ITEM::notTaxed ? "NP" : quantityText(item.NVAT) + "%");
    tape.pair(fmt::format("  {} {} x {}", quantityText(item.NQUANTITY), item.CUNIT, priceText(item.NXPRICE)),
              amountText(changeOfSum(item)));
    return tape.printed;
}

std::string lines(const DokumentHandlowy& document)
{
    Tape tape;
    const Items items = itemsOf(document);
    for (const Item& item : items.present) {
        tape.pair(item.name, vatText(item.vatCode));
        const std::string discount = item.discount ? fmt::format(" ({}%)", quantityText(item.discount)) : "";
        tape.pair(fmt::format("  {} {} x {}{}", quantityText(item.quantity), item.unit, priceText(item.price), discount),
                  amountText(item.value));
    }
    if (!items.gross) tape.centred("ceny netto");
    return tape.printed;
}

std::string buyer(const DokumentHandlowy& document)
{
    Tape tape;
    party(tape, contractorAddress(document.ID_KONTRAHENTA, document).as("Nabywca:"));
    tape.rule();
    return tape.printed;
}

std::string sums(const DokumentHandlowy& document)
{
    Tape tape;
    tape.rule();
    for (const VatLine& rate : vatOf(document, itemsOf(document))) {
        tape.pair("Sprzedaż " + vatText(rate.code), amountText(rate.net + rate.vat));
        tape.pair("  w tym VAT", amountText(rate.vat));
    }
    tape.pair("SUMA", amountText(document.DOK_WAL ? document.WARTOSC_BRUTTO_WAL : document.WARTOSC_BRUTTO));
    payments(tape, document);
    tape.pair("Dokument", document.NUMER);
    return tape.printed + foot();
}

std::string brokenOff()
{
    Tape tape;
    tape.centred("*** ANULOWANY ***");
    return tape.printed + foot();
}

std::string note(text title, decimal amount)
{
    Tape tape;
    tape.pair("Kwota", amountText(amount));
    return head(title) + tape.printed + foot();
}

}
