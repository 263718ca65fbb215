#include "platform/common/printouts/labels.hpp"
#include "platform/common/printouts/contents.hpp"
#include "platform/common/printouts/files.hpp"
#include "platform/common/printouts/pdf.hpp"
#include "platform/common/printouts/words.hpp"
#include "platform/procedures/articles/articles.hpp"
#include "platform/procedures/sessions/unsaved.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/messages.hpp"
#include "platform/tables/globals.hpp"
#include "platform/tables/zamowienie_v.hpp"
#include <fmt/format.h>
#include <set>

namespace {
// The common sheet of 24 labels, 70 × 37 mm.
constexpr int columns = 3, lines = 8;
constexpr double labelWidth = 70, labelHeight = 37, inset = 4.5, innerWidth = labelWidth - 2 * inset;
constexpr int manyLabels = 10 * columns * lines, mostLabels = 100 * columns * lines;

struct Sticker {
    std::string name, details, price, barcode;
    decimal copies = 1;
};

Sticker addressLabel(const Address& address) { return {address.name(), address.lines()}; }

// For a shelf: the price in force, whatever a document paid. `unit` empty = the storage unit.
Sticker articleLabel(ref article, text unit = "")
{
    const auto found = database().select<std::string, std::string, std::string, ref, std::string, decimal, bool, std::string>(
        "select a.NAZWA_CALA, a.INDEKS_KATALOGOWY, " + articles::codeOfOne
            + ", a.ID_MAGAZYNU, j.SKROT, j.PRZELICZNIK, j.ID_JEDNOSTKI=a.ID_JEDNOSTKI,"
              " (select top 1 k.KOD_KRESKOWY from KOD_KRESKOWY k where k.ID_ARTYKULU=a.ID_ARTYKULU and k.ID_JEDNOSTKI=j.ID_JEDNOSTKI"
              " and k.DOM_ILOSC in (0, 1))"
              " from ARTYKUL a left join JEDNOSTKA j on j.ID_JEDNOSTKI=coalesce("
              "  (select top 1 u.ID_JEDNOSTKI from JEDNOSTKA u where u.ID_ARTYKULU=a.ID_ARTYKULU and u.SKROT={}), a.ID_JEDNOSTKI)"
              " where a.ID_ARTYKULU={}",
        unit, article);
    if (found.empty()) return {.copies = 0};
    const auto& [name, index, code, warehouse, abbreviation, factor, storageUnit, unitCode] = found[0];
    // A box must not scan as the single piece inside it.
    Sticker label{name, index, "", !storageUnit && !abbreviation.empty() ? unitCode : CLIP(code).empty() ? index : code};
    if (const decimal price = shelfPrice(article, warehouse, storageUnit || factor == 0 ? 1 : factor))
        label.price =
            joined({joined({amountText(price), GLO::WAL_BAZOWA == "PLN" ? "zł" : text(GLO::WAL_BAZOWA)}, " "), abbreviation}, "/");
    return label;
}

void draw(Pdf& pdf, const Sticker& label, double x, double y)
{
    constexpr double priceLine = 8.5, barsLine = 15, barsHeight = 10.5;
    const double below = y + pdf.write(label.name, x, y, innerWidth, {.size = 9, .bold = true, .lines = 2});
    if (label.barcode.empty() && label.price.empty()) {
        pdf.write(label.details, x, below + 1.5, innerWidth, {.size = 9, .lines = 2});
        return;
    }
    constexpr Pdf::Font priceFont{.size = 12, .bold = true, .align = Pdf::Right};
    pdf.write(label.details, x, y + priceLine + 1.5, innerWidth - pdf.widthOf(label.price, priceFont) - 1, {.size = 7, .lines = 1});
    pdf.write(label.price, x, y + priceLine, innerWidth, priceFont);
    pdf.barcode(CLIP(label.barcode), {x, y + barsLine, innerWidth, barsHeight});
    pdf.write(label.barcode, x, y + barsLine + barsHeight + 0.3, innerWidth, {.size = 7, .align = Pdf::Centre, .lines = 1});
}

decimal countOf(const std::vector<Sticker>& labels)
{
    decimal count = 0;
    for (const Sticker& label : labels) count += label.copies;
    return count;
}

// Nobody labels each screw of a delivery.
void offerOneEach(std::vector<Sticker>& labels)
{
    const decimal count = countOf(labels);
    if (count <= manyLabels || std::ranges::none_of(labels, [](const Sticker& label) { return label.copies > 1; })
        || !confirmed(
            fmt::format("Liczba etykiet, po jednej na sztukę: {}.|Czy wydrukować tylko po jednej na artykuł?", quantityText(count))))
        return;
    std::set<std::pair<std::string, std::string>> seen;
    for (Sticker& label : labels) label.copies = label.copies > 0 && seen.emplace(label.name, label.barcode).second;
}

void print(text title, std::vector<Sticker> labels)
{
    offerOneEach(labels);
    const decimal count = countOf(labels);
    if (count == 0) throw Refusal("Brak etykiet do wydrukowania!");
    if (count > mostLabels)
        throw Refusal(
            fmt::format("Za dużo etykiet: {}!|Naraz można wydrukować najwyżej {}.", quantityText(count), quantityText(mostLabels)));

    Pdf pdf;
    int place = 0;
    for (const Sticker& label : labels)
        for (int copy = 0; copy < label.copies; ++copy, ++place) {
            if (place % (columns * lines) == 0) pdf.addPage();
            draw(pdf, label, place % columns * labelWidth + inset, place / columns % lines * labelHeight + inset);
        }
    showDocument(title, "pdf", pdf.bytes(title));
}

void addLabels(std::vector<Sticker>& labels, const Items& items)
{
    for (const Item& item : items.present) {
        if (item.quantity <= 0 || item.service) continue;
        Sticker label = articleLabel(item.article, item.unit);
        label.copies = std::ceil(toPlaces(item.quantity, 4));
        labels.push_back(label);
    }
}

void addAddress(std::vector<Sticker>& labels, const Address& place, ref contractor)
{
    if (!place.lines().empty()) labels.push_back(addressLabel(place));
    else if (contractor) labels.push_back(addressLabel(contractorAddress(contractor)));
}

ref shippedUnder(ref invoice)
{
    return database().value<ref>("select min(m.ID_DOK_MAGAZYNOWEGO) from DOKUMENT_MAGAZYNOWY m join DOSTAWA_V d"
                                 " on d.ID_DOK_MAGAZYNOWEGO=m.ID_DOK_MAGAZYNOWEGO where m.ID_DOKUMENTU_HANDLOWEGO={}",
                                 invoice);
}

// A label hangs on the shelf long after somebody has given up the price that he was just trying.
void printLabels(byte address, const std::function<void(std::vector<Sticker>&)>& list)
{
    doneOrWarned([&] {
        std::vector<Sticker> labels;
        asSaved(database(), [&] { list(labels); });
        print(address ? "Etykiety adresowe" : "Etykiety artykułów", labels);
    });
}
}

void LPRNFROMDOCM(byte address)
{
    printLabels(address, [&](std::vector<Sticker>& labels) {
        for (ref id : markedIds(MarkKind::warehouseDocuments)) {
            const auto document = warehouseDocument(id);
            if (address) addAddress(labels, deliveryAddress(id), document.ID_KONTRAHENTA);
            else addLabels(labels, itemsOf(document));
        }
    });
}

void LPRNFROMDOCH(byte address)
{
    printLabels(address, [&](std::vector<Sticker>& labels) {
        for (ref id : markedIds(MarkKind::commercialDocuments)) {
            const auto document = commercialDocument(id);
            if (address) addAddress(labels, deliveryAddress(shippedUnder(id)), document.ID_KONTRAHENTA);
            else addLabels(labels, itemsOf(document));
        }
    });
}

void LPRNFROMORDER(byte address)
{
    printLabels(address, [&](std::vector<Sticker>& labels) {
        for (ref id : markedIds(MarkKind::orders)) {
            const auto order = orderDocument(id);
            if (address) addAddress(labels, deliveryAddress(id, "ID_ZAMOWIENIA"), order.ID_KONTRAHENTA);
            else addLabels(labels, itemsOf(order));
        }
    });
}

void LPRNFROMKART(byte address)
{
    printLabels(address, [&](std::vector<Sticker>& labels) {
        for (ref id : markedIds(address ? MarkKind::contractors : MarkKind::articles))
            labels.push_back(address ? addressLabel(contractorAddress(id)) : articleLabel(id));
    });
}
