// How a sale price follows from its price column and from a promotion: the same for lists, labels and documents.
#pragma once
#include "platform/procedures/common/amounts.hpp"

struct Artykul;
struct Cena;
struct CenaArtykulu;

namespace prices {
Amount rounded(const Amount&, const Cena& column);  // to the column's places; to 0.01 without a column
Amount inForce(const Amount&,
               const Cena& column);  // as goods are sold: a column that rounds to more than 0.01 does so with typed prices too
// The stored price, unless the column is computed from another, in which the article has `base`.
Amount inColumn(const Cena& column, const CenaArtykulu& stored, const CenaArtykulu& base, decimal vatRate);
bool inPromotion(const Artykul&, date day);
// `usual` is the price in the article's default column. A percentage, negative for a discount, outranks the fixed prices.
Amount promoted(const Artykul&, const Cena& column, const Amount& usual);

struct ColumnPrice {
    ref column;
    Amount price, exact;  // in force, and before that was rounded
    std::string currency, name, remarks;
};
std::vector<Cena> readColumns(Server&);  // in their order
std::vector<ColumnPrice> columnsOf(Server&, ref article, const std::vector<Cena>& columns);
std::vector<ColumnPrice> columnsOf(Server&, ref article);
Amount priceInColumn(Server&, ref article, ref column);   // 0 when the article has none
Amount inBaseCurrency(Server&, ref article, ref column);  // the same at the rate that the price keeps
}
