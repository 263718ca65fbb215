#include "platform/siblings/gristan/fiscal.hpp"
#include "platform/runtime/threads.hpp"
#include "platform/services/vestran/messages.hpp"
#include "platform/siblings/halveto/contents.hpp"
#include "platform/siblings/halveto/files.hpp"
#include "platform/siblings/halveto/words.hpp"
#include "platform/tables/wydruk_fiskalny.hpp"
#include <fmt/format.h>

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

std::string slipOf(const DokumentHandlowy& document, bool invoice, ref number)
{
    Tape tape;
    const auto party = [&](const Paper::Party& who) { tape.centred(joined({who.role, who.name, who.details}, "\n")); };
    party(companyAddress(document.ID_FIRMY).as(""));
    tape.pair(dateText(TODAY()), fmt::format("wydruk nr {}", std::int64_t(number)));
    tape.centred(joined({invoice ? "FAKTURA" : "PARAGON", document.NUMER}, "\n"));
    if (invoice) party(contractorAddress(document.ID_KONTRAHENTA).as("Nabywca:"));
    tape.rule();

    const Items items = itemsOf(document);
    for (const Item& item : items.present) {
        tape.pair(item.name, vatText(item.vatCode));
        const std::string discount = item.discount ? fmt::format(" ({}%)", quantityText(item.discount)) : "";
        tape.pair(fmt::format("  {} {} x {}{}", quantityText(item.quantity), item.unit, priceText(item.price), discount),
                  amountText(item.value));
    }
    if (!items.gross) tape.centred("ceny netto");
    tape.rule();

    const auto vat = vatOf(document, items);
    for (const VatLine& line : vat) {
        tape.pair("Sprzedaż " + vatText(line.code), amountText(line.net + line.vat));
        tape.pair("  w tym VAT", amountText(line.vat));
    }
    tape.pair("SUMA", amountText(grossOf(vat)));
    tape.pair("Płatność", document.FORMA_PLATNOSCI);
    tape.rule();
    tape.centred("Wydruk do pliku, bez urządzenia fiskalnego");
    return tape.printed;
}

int32 print(ref id, bool invoice)
{
    return doneOrWarned([&] {
        const auto document = commercialDocument(id);
        if (document.FLAGA_STANU != 0) throw Refusal("Nie można zafiskalizować niezatwierdzonego dokumentu!");
        std::string path;
        database().atomic([&] {
            WydrukFiskalny slip;
            slip.ID_DOKUMENTU_HANDLOWEGO = id;
            slip.DATA = TODAY();
            slip.BRUTTO = decimal(document.WARTOSC_BRUTTO);
            const ref number = database().insert(WydrukFiskalny::table, slip);
            database().execute("update DOKUMENT_HANDLOWY set FISKALNY_OK=1 where ID_DOKUMENTU_HANDLOWEGO={}", id);
            path = documentPath(fmt::format("Wydruk fiskalny {:06}", std::int64_t(number)), "txt");
            writeFile(path, slipOf(document, invoice, number));
        });
        display().openOutside(path);
    });
}
}

void XFPRNSETHWND(int32) {}  // its messages stand over the calling thread's window by themselves

void OPENDRAWER() { MSG_INFORMACJA("Szuflada kasowa otwarta."); }

int32 XPRINTFISCALBILL(int32, ref document) { return print(document, false); }

// A fiscalised invoice can no longer be changed, so the user decides; on "no" the caller prints an ordinary one.
int32 XPRINTFISCALINVOICE(int32, ref document)
{
    const bool fiscalised = database().value<bool>("select FISKALNY_OK from DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO={}", document);
    if (fiscalised || !confirmed("Czy wydrukować fakturę na drukarce fiskalnej?")) return 0;
    return print(document, true);
}
