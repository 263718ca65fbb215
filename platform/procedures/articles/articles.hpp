// What the procedures of the register of articles share.
#pragma once
#include "platform/procedures/common/amounts.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/tables/numeracja.hpp"

namespace articles {
using Series = Numeracja::Kind;
using Numeracja::barcode, Numeracja::catalogueIndex, Numeracja::tradeIndex;

// To stand after "in": the user's marks of the kind, or with kind 0 the one article.
std::string chosen(ref article, int kind, ref user);

struct Counter {
    Series series;
    ref company, warehouse, category;
};
std::int64_t lastNumber(Server&, const Counter&);
void setLastNumber(Server&, const Counter&, std::int64_t);

struct Numbered {
    std::string shown;
    std::int64_t number = 0;
};
using IsTaken = std::function<bool(const std::string&)>;
// The mask with its run of # replaced by the next number that is not taken. The second moves the counter there.
Numbered peekByMask(Server&, const Counter&, text mask, const IsTaken&);
Numbered nextByMask(Server&, const Counter&, text mask, const IsTaken&);
// The next indexes by the masks of the article's category; one without a running number stays as it is.
void giveIndexes(Server&, ref article);

// SQL over an article `a`: the barcode that stands for one storage unit. Its usual one may bring along a box, or several pieces.
inline const std::string codeOfOne =
    "iif(exists(select 1 from KOD_KRESKOWY k where k.ID_ARTYKULU = a.ID_ARTYKULU and k.KOD_KRESKOWY = a.KOD_KRESKOWY"
    " and (k.ID_JEDNOSTKI <> a.ID_JEDNOSTKI or k.DOM_ILOSC not in (0, 1))),"
    " coalesce((select min(k.KOD_KRESKOWY) from KOD_KRESKOWY k where k.ID_ARTYKULU = a.ID_ARTYKULU"
    " and coalesce(k.ID_JEDNOSTKI, a.ID_JEDNOSTKI) = a.ID_JEDNOSTKI and k.DOM_ILOSC in (0, 1)), ''), a.KOD_KRESKOWY)";

// For a new copy of the article's row: its units, which that names already, and its first substitute, as they were last saved.
void copyUnits(Server&, ref article, ref copy);
// For an article that comes from another warehouse or a file: scales and scanners know it in its warehouse by its PLU and its barcode.
void dropTakenCodes(Server&, ref article);

// The prices in the article's purchase currency follow by the day's rate, when one is known.
void setPurchasePrice(Server&, ref article, const Amount& price);

// IND_KAT_TOWAR_ZAST as the list of substitutes has it now.
void nameFirstSubstitute(Server&, ref article);
std::vector<ref> substitutedBy(Server&, ref article);  // the articles that list it
void dropUnusedPhotos(Server&, text index);            // when no article bears the index

constexpr ref fundByUnit = 1;             // the promotion fund whose articles must have its unit
std::string bareUnit(text abbreviation);  // "szt." and "szt" are one unit
}
