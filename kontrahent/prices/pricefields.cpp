#include "kontrahent/prices/pricefields.hpp"
#include "platform/services/amounts.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/artykul.hpp"
#include "platform/tables/cena_artykulu.hpp"

namespace pricing {

namespace {
constexpr auto pricePicture = "@n14_`2";
}

std::string columnsQuery() { return sqlText("select NAZWA, ID_CENY from CENA where ID_FIRMY={} order by KOLEJNOSC, NAZWA", GLO::ID_FIRMY); }

std::string storedColumnsQuery()
{
    return sqlText("select NAZWA, ID_CENY from CENA where ID_FIRMY={} and isnull(ID_CENY_ZAL,0)=0 order by KOLEJNOSC, NAZWA",
                   GLO::ID_FIRMY);
}

prices::SaleVat saleVatOf(const Artykul& article)
{
    return {POBIERZSTAWKEVAT(article.VAT_SPRZEDAZY), article.MARZOWY ? decimal(article.CENA_ZAKUPU_BRUTTO) : 0};
}

bool countsOnGross(const Artykul& article) { return article.MARZOWY || settingIs("s", "AlgOblCenSprz", "Brutto"); }

Profit profitOf(const Artykul& article, const CenaArtykulu& terms, const Amount& price)
{
    const bool gross = countsOnGross(article);
    return {gross ? price.gross : price.net,
            WAL_WYLICZCENEZAKUPU(article.SYM_WAL, gross ? article.CENA_ZAKUPU_BRUTTO : article.CENA_ZAKUPU_NETTO,
                                 gross ? article.C_ZAKUPU_BRUTTO_WAL : article.C_ZAKUPU_NETTO_WAL, terms.SYM_WAL, terms.PRZELICZNIK_WAL,
                                 terms.OBL_WG_CEN_ZAK)};
}

NetAndGross::NetAndGross(Window& window, Decimal<4>& net, Decimal<4>& gross, Handler changed)
    : Component(window), Net(window, "Cena &netto", net, {.accepted = [this] { setNet(this->net); }, .picture = pricePicture}),
      Gross(window, "Cena &brutto", gross, {.accepted = [this] { setGross(this->gross); }, .picture = pricePicture}), net(net),
      gross(gross), changed(std::move(changed))
{}

std::optional<int32> changeOfArticles(text call)
{
    const auto answer = runSql(call);
    if (!answer) return std::nullopt;
    const auto& first = answer->rows.at(0);
    if (first.size() > 1 && !textOf(first[1]).empty()) MSG_OSTRZEZENIE(textOf(first[1]));
    return int32(numberOf(first[0]));
}

// Saving accepts both fields again; a pair that agrees from either side must survive that.
void NetAndGross::setNet(decimal value)
{
    net = value;
    if (!Net.readOnly && !vat.agrees({net, gross})) {
        gross = vat.grossOf(net);
        grossTyped = false;
    }
    changed(owner);
}

void NetAndGross::setGross(decimal value)
{
    gross = value;
    if (!Gross.readOnly && !vat.agrees({net, gross})) {
        net = vat.netOf(gross);
        grossTyped = true;
    }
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
