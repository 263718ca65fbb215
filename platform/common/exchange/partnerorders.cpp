// Orders to a partner, and his answers.
#include "platform/common/exchange/partner.hpp"
#include "platform/common/printouts/contents.hpp"
#include "platform/common/printouts/files.hpp"
#include "platform/common/printouts/words.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/services/csv.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/texts.hpp"
#include "platform/tables/globals.hpp"
#include "platform/tables/zamowienie_v.hpp"
#include "platform/values/foreign.hpp"
#include <fmt/format.h>
#include <map>

namespace {
constexpr text textFiles = "Pliki tekstowe (*.csv *.txt)";

// As the partner's answer names them.
std::string goodsOf(const Item& item)
{
    const auto cells = csvRows("goods;" + simpleCell(item.index) + ";" + simpleCell(item.unit), ';')[0].cells;
    return cells[1] + ";" + cells[2];
}

using Confirmed = std::map<std::string, decimal>;  // by index and unit

ref orderNumbered(text number, std::size_t line)
{
    const auto found =
        readIds(database(), "select ID_ZAMOWIENIA from ZAMOWIENIE where ID_MAGAZYNU={} and NUMER={}", GLO::ID_MAGAZYNU, number);
    if (found.size() != 1) throw Refusal(fmt::format("Wiersz {}: numer {} nie wskazuje jednego zamówienia!", line, number));
    return found[0];
}

std::map<ref, Confirmed> answersIn(text file)
{
    std::map<ref, Confirmed> answers;
    for (const auto& [line, fields] : csvRecords(file)) {
        const auto quantity = fields.size() < 4 || fields[2].empty() ? std::nullopt : foreignPrice(fields[2]);
        if (!quantity || *quantity < 0)
            throw Refusal(fmt::format("Wiersz {} nie ma postaci numer zamówienia;indeks;ilość;jednostka!", line));
        answers[orderNumbered(fields[0], line)][fields[1] + ";" + fields[3]] += *quantity;
    }
    return answers;
}

// What differs from the order; empty = nothing.
std::string differences(const ZamowienieV& order, Confirmed confirmed)
{
    Confirmed ordered;
    for (const Item& item : itemsOf(order).present) ordered[goodsOf(item)] += item.quantity;
    for (const auto& [goods, quantity] : confirmed)
        if (!ordered.contains(goods)) throw Refusal(fmt::format("Na zamówieniu {} nie ma pozycji {}!", CLIP(order.NUMER), goods));
    std::string all;
    for (const auto& [goods, quantity] : ordered) {
        const auto named = split(goods, ';');
        if (toPlaces(confirmed[goods] - quantity, 4) != 0)
            all = joined(
                {all, fmt::format("{}: {} z {} {}", named.front(), quantityText(confirmed[goods]), quantityText(quantity), named.back())},
                ", ");
    }
    return all;
}

// True = confirmed whole.
bool note(ref id, const Confirmed& confirmed)
{
    const ZamowienieV order = orderDocument(id);
    const std::string otherwise = differences(order, confirmed);
    const Text<1000> comment = otherwise.empty() ? "Partner potwierdził całe zamówienie." : "Partner potwierdził inne ilości. " + otherwise;
    insertRow(database(), "ZAMOWIENIE_STATUS",
              {{"ID_ZAMOWIENIA", id},
               {"LITERA", order.STAN_ZAM},
               {"KOMENTARZ", comment},
               {"DATA_CZAS", database().value<double>("select getdate()")},
               {"ID_UZYTKOWNIKA", GLO::ID_UZYTKOWNIKA}});
    return otherwise.empty();
}
}

void ORDERCE()
{
    doneOrWarned([] {
        std::string lines;
        for (ref id : markedIds(MarkKind::orders)) {
            const ZamowienieV order = orderDocument(id);
            for (const Item& item : itemsOf(order).present)
                lines += fmt::format("{};{};{};{};{}\r\n", simpleCell(order.NUMER), simpleCell(item.index),
                                     textOf(toPlaces(item.quantity, 4)), simpleCell(item.unit), simpleCell(item.name));
        }
        if (lines.empty()) throw Refusal("Nie zaznaczono żadnych zamówień!");
        const std::string path = chooseFile("Zamówienia dla partnera", FileChoice::Save, documentPath("Zamówienia", "csv"), textFiles);
        if (path.empty()) return;
        writeFile(path, lines);
        ODZNACZALLSQL(MarkKind::orders);
        MSG_INFORMACJA("Zapisano plik " + path);
    });
}

void FEEDBACKCE()
{
    if (!mayOrWarned("EZam", "Brak uprawnień na edycję zamówień!")) return;
    const std::string path = chooseFile("Potwierdzenia partnera", FileChoice::Open, GLO::CUDOCUMENTS, textFiles);
    if (path.empty()) return;
    doneOrWarned([&] {
        const auto answers = answersIn(readFile(path));
        std::ptrdiff_t whole = 0;
        database().atomic(
            [&] { whole = std::ranges::count_if(answers, [](const auto& answer) { return note(answer.first, answer.second); }); });
        MSG_INFORMACJA(
            fmt::format("Zamówień potwierdzonych w całości: {}, z innymi ilościami: {}.|Szczegóły są w historii statusów zamówień.", whole,
                        std::ssize(answers) - whole));
    });
}
