#include "dokument/frame/priceterms.hpp"
#include "platform/services/amounts.hpp"

decimal PriceTerms::toOtherBasis(decimal amount, text vatCode, decimal roundedTo) const
{
    return gross ? OBLICZNETTO(amount, vatCode, roundedTo) : OBLICZBRUTTO(amount, vatCode, roundedTo);
}

bool PriceTerms::takeOtherPrice(Decimal<4>& price, Decimal<4> other, text vatCode) const
{
    price = gross ? OBLICZBRUTTO(other, vatCode, step) : OBLICZNETTO(other, vatCode, step);
    return Decimal<4>(toOtherBasis(price, vatCode, step)) == other;
}

text priceSourceName(text letter)
{
    constexpr std::pair<text, text> sources[] = {{"m", "Modyfikowana ręcznie"},           {"k", "Kartotekowa"},
                                                 {"i", "Indywidualna dla kontrahenta"},   {"o", "Ostatnia dla kontrahenta"},
                                                 {"g", "Indywidualna dla grupy cenowej"}, {"p", "Promocyjna"}};
    for (auto [own, name] : sources)
        if (own == letter) return name;
    return "";
}
