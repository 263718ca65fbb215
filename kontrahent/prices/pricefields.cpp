#include "kontrahent/prices/pricefields.hpp"
#include "platform/services/vestran/amounts.hpp"

namespace pricing {

namespace {
constexpr auto pricePicture = "@n14_`2";
constexpr decimal grosz = 0.01;
}

std::string columnsQuery() { return sqlText("select NAZWA, ID_CENY from CENA where ID_FIRMY={} order by KOLEJNOSC, NAZWA", GLO::ID_FIRMY); }

NetAndGross::NetAndGross(Window& window, Decimal<4>& net, Decimal<4>& gross, Handler changed)
    : Component(window), Net(window, "Cena &netto", net, {.accepted = [this] { setNet(this->net); }, .picture = pricePicture}),
      Gross(window, "Cena &brutto", gross, {.accepted = [this] { takeGross(); }, .picture = pricePicture}), net(net), gross(gross),
      changed(std::move(changed))
{}

// Saving accepts both fields again; a pair that agrees from either side must survive that.
void NetAndGross::setNet(decimal value)
{
    net = value;
    if (OBLICZNETTO(gross, vatCode, grosz) != net) gross = OBLICZBRUTTO(net, vatCode, grosz);
    changed(owner);
}

void NetAndGross::takeGross()
{
    if (OBLICZBRUTTO(net, vatCode, grosz) != gross) net = OBLICZNETTO(gross, vatCode, grosz);
    changed(owner);
}

void offerCurrencies(DropList& list)
{
    std::vector<Choice> choices =
        choicesOf(sqlText("select SYM_WALUTY, SYM_WALUTY from WALUTY where SYM_WALUTY<>{} order by 1", GLO::WAL_BAZOWA));
    choices.insert(choices.begin(), {GLO::WAL_BAZOWA, ""});
    list.setChoices(std::move(choices));
}

}
