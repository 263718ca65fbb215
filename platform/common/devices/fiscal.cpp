#include "platform/common/devices/fiscal.hpp"
#include "platform/common/devices/simulation.hpp"
#include "platform/common/devices/slips.hpp"
#include "platform/common/printouts/contents.hpp"
#include "platform/common/printouts/files.hpp"
#include "platform/common/printouts/words.hpp"
#include "platform/kadris/window.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/messages.hpp"
#include <fmt/format.h>

using simulation::devices, simulation::Devices, simulation::record;
namespace slips = simulation::slips;

namespace {
using Slip = WydrukFiskalny;
constexpr int32 lastLine = 0;

struct PrinterFault : Refusal {
    explicit PrinterFault(text what) : Refusal("SYMULACJA drukarki fiskalnej: " + std::string(what)) {}
};

// Lines count from 1; `lastLine` is the end of the slip.
void printerPasses(int32 line)
{
    const Devices printer = devices();
    if (printer.DRUKARKA == Devices::noPrinter) throw Refusal("Nie wybrano drukarki fiskalnej!");
    if (printer.AWARIA == Devices::atLine && line >= std::max(printer.LINIA_AWARII, 1))
        throw PrinterFault(fmt::format("awaria przy drukowaniu linii {}.", std::max(printer.LINIA_AWARII, 1)));
    if (printer.AWARIA == Devices::atEnd && line == lastLine) throw PrinterFault("awaria przy zamykaniu wydruku.");
}

std::string openBillOf(ref document)
{
    return sqlText(" where ID_DOKUMENTU_HANDLOWEGO={} and RODZAJ={} and STAN={}", document, byte(Slip::sale), byte(Slip::open));
}

Slip openBill(ref document)
{
    const auto found = database().records<Slip>("select * from WYDRUK_FISKALNY" + openBillOf(document));
    if (found.empty()) throw PrinterFault("brak otwartego paragonu.");
    return found[0];
}

void breakOff(ref document)
{
    if (!database().value<bool>("select 1 from WYDRUK_FISKALNY" + openBillOf(document))) return;
    database().execute("update WYDRUK_FISKALNY set STAN={}, TRESC=TRESC || {}" + openBillOf(document), byte(Slip::cancelled),
                       slips::brokenOff());
}

void markFiscalised(ref document)
{
    database().execute("update DOKUMENT_HANDLOWY set FISKALNY_OK=1 where ID_DOKUMENTU_HANDLOWEGO={}", document);
    database().commitDurably();
}

// In the caller's transaction.
Slip printWhole(ref id, bool invoice)
{
    const auto document = commercialDocument(id);
    if (document.FLAGA_STANU != 0) throw Refusal("Nie można zafiskalizować niezatwierdzonego dokumentu!");
    printerPasses(database().value<int32>("select max(1, count(*)) from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_HANDLOWEGO={}", id));
    printerPasses(lastLine);
    const bool again = database().value<bool>("select 1 from WYDRUK_FISKALNY where ID_DOKUMENTU_HANDLOWEGO={} and RODZAJ={} and STAN={}",
                                              id, byte(Slip::sale), byte(Slip::finished));
    Slip slip{.ID_DOKUMENTU_HANDLOWEGO = id,
              .BRUTTO = decimal(document.WARTOSC_BRUTTO),
              .RODZAJ = again ? Slip::repeatedSale : Slip::sale,
              .TRESC = (invoice ? slips::head("FAKTURA") + slips::buyer(document) : slips::head("PARAGON")) + slips::lines(document)
                       + slips::sums(document)};
    slip.ID_WYDRUKU = record(slip);
    markFiscalised(id);
    return slip;
}

// A whole slip that the printer has spoilt stays on the roll.
void recordSpoilt(ref document)
{
    record({.ID_DOKUMENTU_HANDLOWEGO = document, .STAN = Slip::cancelled, .TRESC = slips::head("PARAGON") + slips::brokenOff()});
}

int32 printApproved(ref document, bool invoice, bool shown)
{
    return doneOrWarned([&] {
        std::string path;
        try {
            database().atomic([&] {
                const Slip slip = printWhole(document, invoice);
                if (!shown) return;
                path = documentPath(fmt::format("Symulacja wydruku {:06}", std::int64_t(slip.ID_WYDRUKU)), "txt");
                writeFile(path, slip.TRESC);
            });
        } catch (const PrinterFault&) {
            recordSpoilt(document);
            throw;
        }
        if (shown) display().openOutside(path);
    });
}

BillEnd endSale(const SaleSteps& steps, const std::function<void(ref document)>& print, void (*undone)(ref document) = nullptr)
{
    const ref document = DOKH.ID_DOKUMENTU_HANDLOWEGO;
    if (!steps.takePayments()) return BillEnd::notPaid;
    BillEnd failure = BillEnd::notPaid;
    const auto printOrFail = [&] {
        try {
            print(document);
        } catch (const PrinterFault&) {
            failure = BillEnd::printerFailed;
            throw;
        }
    };
    const auto recordFailure = [&] {
        if (undone && failure == BillEnd::printerFailed) undone(document);
    };
    return bookWithCard({.paid = {document}, .book = steps.approve, .print = printOrFail, .undone = recordFailure}) == Settling::done
               ? BillEnd::finished
               : failure;
}

void closeBill(ref id)
{
    const Slip bill = openBill(id);
    const auto document = commercialDocument(id);
    printerPasses(lastLine);
    if (ROUND(bill.BRUTTO - document.WARTOSC_BRUTTO, 0.01) != 0)
        throw PrinterFault("suma paragonu " + amountText(bill.BRUTTO) + " różni się od wartości dokumentu "
                           + amountText(document.WARTOSC_BRUTTO) + ".");
    database().execute("update WYDRUK_FISKALNY set STAN={}, TRESC=TRESC || {} where ID_WYDRUKU={}", byte(Slip::finished),
                       slips::sums(document), bill.ID_WYDRUKU);
    markFiscalised(id);
}

}

byte ISDEFAULTFPRN() { return devices().DRUKARKA != Devices::noPrinter; }
byte ISINVOICEFPRN() { return devices().DRUKARKA == Devices::receiptsAndInvoices; }

void XFPRNSETHWND(int32) {}  // its messages stand over the calling thread's window by themselves

void OPENDRAWER()
{
    if (!ISDEFAULTFPRN()) return MSG_OSTRZEZENIE("Nie wybrano drukarki fiskalnej z szufladą kasową!");
    if (doneOrWarned([] { record({.RODZAJ = Slip::drawer, .TRESC = slips::head("OTWARCIE SZUFLADY") + slips::foot()}); }))
        MSG_INFORMACJA("SYMULACJA: otwarcie szuflady kasowej zostało odnotowane.");
}

int32 XPRINTFISCALBILL(int32, ref document) { return ISDEFAULTFPRN() && printApproved(document, false, true); }

int32 XPRINTFISCALINVOICE(int32, ref document, bool atDesk)
{
    if (!ISINVOICEFPRN() || database().value<bool>("select FISKALNY_OK from DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO={}", document))
        return 0;
    if (!atDesk && !confirmed("Czy wydrukować fakturę na drukarce fiskalnej (SYMULACJA)?")) return 0;
    return printApproved(document, true, !atDesk);
}

void FPRNFROMDOCH(int32)
{
    if (!ISDEFAULTFPRN()) return MSG_OSTRZEZENIE("Nie wybrano drukarki fiskalnej!");
    const auto receipts = database().select<ref>(
        "select ID_DOKUMENTU_HANDLOWEGO from DOKUMENT_HANDLOWY_V where SYGNATURA in ('PR', 'PM') and FLAGA_STANU=EditState::atRest and"
        " FISKALNY_OK=0 and TRYBREJESTRACJI=Registration::ordinary and ID_DOKUMENTU_HANDLOWEGO in ("
        + markedSelect(MarkKind::commercialDocuments) + ") order by 1");
    if (receipts.empty()) return MSG_OSTRZEZENIE("Wśród zaznaczonych dokumentów nie ma paragonów czekających na fiskalizację!");
    int32 printed = 0;
    {
        PleaseWait wait("Seryjne drukowanie paragonów", "Proszę czekać. Trwa drukowanie...", true);
        for (auto [receipt] : receipts) {
            if (!wait.step(printed, std::ssize(receipts)) || !printApproved(receipt, false, false)) break;
            ++printed;
        }
    }
    MSG_INFORMACJA(fmt::format("SYMULACJA: wydrukowano paragonów: {} z {}.", printed, receipts.size()));
}

int32 XPRINTFISCALPAYBACK(int32, decimal amount)
{
    return doneOrWarned([&] {
        printerPasses(1);
        printerPasses(lastLine);
        record({.BRUTTO = amount, .RODZAJ = Slip::payout, .TRESC = slips::note("WYPŁATA Z KASY", amount)});
    });
}

BillEnd PRINTFISCALBILL(int32, const SaleSteps& steps)
{
    const auto print = [](ref document) {
        breakOff(document);
        printWhole(document, false);
    };
    return endSale(steps, print, recordSpoilt);
}

int32 XPOS_PRINTITEM(int32, const BILL_ITEM& item, int32 first)
{
    const ref document = DOKH.ID_DOKUMENTU_HANDLOWEGO;
    return doneOrWarned([&] {
        database().atomic([&] {
            if (first) {
                breakOff(document);
                record({.ID_DOKUMENTU_HANDLOWEGO = document, .STAN = Slip::open, .TRESC = slips::head("PARAGON")});
            }
            const Slip bill = openBill(document);
            printerPasses(bill.LINIE + 1);
            database().execute(
                "update WYDRUK_FISKALNY set LINIE=LINIE + 1, BRUTTO=round(BRUTTO + {}, 2), TRESC=TRESC || {} where ID_WYDRUKU={}",
                slips::changeOfSum(item), slips::line(item), bill.ID_WYDRUKU);
        });
    });
}

BillEnd XPOS_ENDBILL(int32, const SaleSteps& steps) { return endSale(steps, closeBill); }

int32 XPOS_CANCELBILL(int32)
{
    return doneOrWarned([] { breakOff(DOKH.ID_DOKUMENTU_HANDLOWEGO); });
}

bool withdrawFromDevices(ref document)
{
    return doneOrWarned([=] { breakOff(document); }) && voidCardCharge({document});
}
