#include "dokument/frame/pricing.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include "platform/tables/dokument_magazynowy.hpp"
#include "platform/tables/globals.hpp"
#include <algorithm>

// A form shows its header before that is stored.
prices::Deal dealInForm()
{
    warehouse::Document d;
    Record(d).copyFrom(DOKMAG.record());
    if (!DOKH.ID_DOKUMENTU_HANDLOWEGO) return prices::dealOf(database(), d, GLO::ID_UZYTKOWNIKA);
    d.ID_KONTRAHENTA = DOKH.ID_KONTRAHENTA;
    prices::InvoiceTerms invoice;
    Record(invoice).copyFrom(DOKH.record());
    return prices::dealOf(database(), d, invoice, GLO::ID_UZYTKOWNIKA);
}

std::optional<prices::Terms> termsOf(const prices::Deal& deal, const prices::Given& given, bool mayLack)
{
    std::string why = "Nie znaleziono pozycji w cenniku sprzedaży/zakupu dla wybranego kontrahenta/artykułu!";
    try {
        auto terms = prices::Quotations(database(), deal.contractor, sqlText("({})", given.article)).terms(deal, given);
        if (terms || mayLack) return terms;
    } catch (const Refusal& refusal) {
        why = refusal.what();
    }
    MSG_OSTRZEZENIE(why);
    return std::nullopt;
}

prices::Offer offerOf(const ChosenPrice& chosen)
{
    using enum prices::Kind;
    constexpr prices::Kind special[] = {promotion, lastPrice, contractorList, group};
    const auto kind = std::ranges::find_if(special, [&](prices::Kind kind) { return prices::Offer{kind}.source() == chosen.source; });
    return {kind == std::end(special) ? column : *kind, 0, {chosen.net, chosen.gross}, chosen.discount, CLIP(chosen.currency), chosen.name};
}
