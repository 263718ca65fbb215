#include "dokument/payments/prepayments.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/sql.hpp"
#include <algorithm>

namespace {

std::vector<Column> columnsOf(Prepayment& row, bool ofOrder, bool described)
{
    const Column number{"Numer płatności", row.number, "", 15}, amount{"Kwota", row.amount, "@n-14_`2", 11},
        currency{"Wal.", row.currency, "", 4};
    if (ofOrder) return {number, amount, currency, {"Numer faktury", row.invoice, "", 13}, {"Numer zamówienia", row.order, "", 15}};
    std::vector<Column> columns{number, {"Data", row.day}, amount, currency};
    if (described) columns.push_back({"Opis", row.description, "", 22});
    return columns;
}
}

Prepayments::Prepayments(WINDOWMANAGER& window, Document of, std::function<decimal(const Prepayment&)> howMuch)
    : Component(window), document(std::move(of)), howMuch(std::move(howMuch)), Whose(window, "Pokazuj dokumenty"),
      OfPayer(window, "&płatnika", whose, "p", {.accepted = {this, &Prepayments::readFree}}),
      OfContractor(window, "&kontrahenta", whose, "k", {.accepted = {this, &Prepayments::readFree}}),
      Kinds(window, {.changed = {this, &Prepayments::readFree}}), Advances(window, "&1) Zaliczki"),
      Others(window, document.isOrder ? "&2) Płatności (Varno)" : "&2) Inne płatności (Varno)"),
      Link(window, "&Dołącz  >>", {this, &Prepayments::link}, {.key = Key::Insert}),
      Unlink(window, "<<  &Odłącz", {this, &Prepayments::unlink}, {.key = Key::Delete}),
      Free(window, free, freeRow, columnsOf(freeRow, document.isOrder, true)),
      Linked(window, linked, linkedRow, columnsOf(linkedRow, document.isOrder, false))
{
    Free.emptyText = "Brak nierozliczonych płatności";
    Linked.emptyText = "Brak skojarzonych płatności";
    static_cast<Control&>(Free).lines = static_cast<Control&>(Linked).lines = 10;
    if (document.viewOnly) return;
    Free.dragIdentifier = Linked.dropIdentifiers = "l1_drag";
    Linked.dragIdentifier = Free.dropIdentifiers = "l2_drag";
    Free.chosen = Linked.dropped = {this, &Prepayments::link};
    Free.dropped = {this, &Prepayments::unlink};
}

Node Prepayments::place()
{
    Node buttons = row(Unlink, stretch());
    buttons.parts.insert(buttons.parts.end(), furtherButtons.begin(), furtherButtons.end());
    return row(group("Płatności nierozliczone", row(Whose, OfPayer, OfContractor, stretch()), tabs(Kinds, tab(Advances), tab(Others)), Free,
                     row(stretch(), Link)),
               group(document.isOrder ? "Płatności skojarzone z zamówieniem" : "Rozliczenia skojarzone z dokumentem", Linked, buttons));
}

void Prepayments::open()
{
    readFree();
    readLinked();
}

void Prepayments::prepare()
{
    Link.disabled = document.viewOnly || free.empty();
    Unlink.disabled = document.viewOnly || linked.empty();
}

const Prepayment* Prepayments::highlightedLink() { return linked.empty() ? nullptr : &linkedRow; }

void Prepayments::readFree()
{
    const auto kind = Kinds.front() == 2 ? Prepayment::Kind::other : Prepayment::Kind::advance;
    free.clear();
    for (auto& [number, amount, settlement, currency, invoice, order, day, description] :
         rows<std::string, decimal, ref, std::string, std::string, std::string, date, std::string>(
             "select * from dbo.HX_Func_PodajZaliczkiPlatnika({},{},{},{},{},{})", int(kind), document.isOrder ? "z" : "f",
             whose == "p" ? document.payer : document.contractor, document.id, document.sale ? "s" : "z", document.currency))
        free.push_back({settlement, number, invoice, order, day, std::abs(amount), currency, description, kind});
    Free.reload();
}

void Prepayments::readLinked()
{
    const auto found = tryRows<std::string, decimal, ref, std::string, std::string, std::string, byte, date>(
        "select * from dbo.HX_Func_PodajZaliczkiFaktury({},{},{},{})", document.isOrder ? "z" : "f", document.payer, document.id,
        document.sale ? "s" : "z");
    if (found.failed) return MSG_OSTRZEZENIE(FILEERRORMSG());
    const auto symbol = [](text currency) { return same(currency, GLO::WAL_BAZOWA) ? "" : CLIP(currency); };
    linked.clear();
    linkedSum = 0;
    for (auto& [number, amount, settlement, currency, invoice, order, kind, day] : found) {
        if (document.isOrder && symbol(currency) != symbol(document.currency)) continue;
        linked.push_back({settlement, number, invoice, order, day, std::abs(amount), currency, "", Prepayment::Kind(kind)});
        linkedSum += std::abs(amount);
    }
    Linked.reload();
}

void Prepayments::highlight(MemoryList& list, const std::vector<Prepayment>& among, ref settlement)
{
    const auto found = std::ranges::find(among, settlement, &Prepayment::settlement);
    list.selectRow(found == among.end() ? 0 : int(found - among.begin()));
}

void Prepayments::link()
{
    if (free.empty()) return;
    const Prepayment payment = freeRow;
    const Decimal<2> amount = howMuch(payment);
    if (amount <= 0) return;
    const int family = document.isOrder ? 2 : 1;
    if (amount == payment.amount)
        runOrWarn("call HX_PodlaczZaliczkeDo({},{},{},{},{})", document.id, amount, payment.settlement, family, GLO::ID_UZYTKOWNIKA);
    else
        runOrWarn("call HX_PodlaczZaliczkeZRozbiciemDo({},{},{},{},{},{})", document.id, payment.amount, amount, payment.settlement, family,
                  GLO::ID_UZYTKOWNIKA);
    open();
    highlight(Linked, linked, payment.settlement);
}

void Prepayments::unlink()
{
    if (linked.empty()) return;
    const ref settlement = linkedRow.settlement;
    if (!runOrWarn("call HX_OdlaczZaliczkeOd({},{},{},{})", document.id, document.isOrder ? "z" : "f", settlement, GLO::ID_UZYTKOWNIKA))
        return;
    open();
    highlight(Free, free, settlement);
}
