// From the article in ART to a new position: the steps that the dispatchers of documents and orders share.
#pragma once
#include "dokument/warehouse.hpp"
#include "platform/values/family.hpp"
#include <optional>

// The contractor's price of an article.
struct PositionOffer : Group {
    COLUMN(ref,         ID_CENY);
    COLUMN(Decimal<4>,  CENA_NETTO);
    COLUMN(Decimal<4>,  CENA_BRUTTO);
    COLUMN(Decimal<2>,  RABAT);
    COLUMN(Text<10>,    JEDNOSTKA);
    COLUMN(Decimal<6>,  PRZELICZNIK);
    COLUMN(Text<30>,    NAZWA_CENY);
    COLUMN(ref,         ID_POZYCJI);  // of the same article on the document
    COLUMN(int32,       PODZIELNA);
    COLUMN(Text<3>,     SYM_WAL);
    COLUMN(std::string, OPIS);
    COLUMN(Text<1>,     ZNACZNIK_CENY);
};

enum class TradeSide { none, purchase, sale };

struct OfferTerms {
    TradeSide unit;  // whose usual unit is proposed, unless a barcode brought one
    ref contractor;
    bool lastPrice;  // the user's setting OstatCenaDlaKontr may apply
    ref warehouseDocument;
    bool salePrice;
    date day;
    text currency = "";
    bool mayLack = false;  // an article without a price is not told
};
// Nothing: there is none, and the user was told. Leaves the unit's id in JED.
std::optional<PositionOffer> findOffer(const OfferTerms&);

// What the barcode by which the article was chosen says of it.
std::string descriptionOfCode();

// The article's own warning, when it has one. False = the user does not want it after all.
bool passesArticleWarning();

// The code that the article in ART gets on the warehouse document in DOKMAG. Nothing: it may not come there, and the user was told.
std::optional<std::string> vatCodeIfAdmitted();
// For an issue of the article in ART: asks for its delivery when it demands one that nobody has chosen. False = given up.
bool deliveryChosenIfNeeded(date);

enum class RepeatedArticle { add, leave, change };
RepeatedArticle askAboutRepeated(text question = "Towar/Usługa występuje już na dokumencie.|Dodać?");

// --- For positions of warehouse and commercial documents, in POZDMAG
// A new one of the document in DOKMAG, with all but VAT code and prices.
void primePosition(const PositionOffer&);
void priceInBaseCurrency(const PositionOffer&, date day);  // of the position's unit
// Which one to change instead of adding the article again: the highlighted one when it is of that article.
ref repeatedPosition(const PositionOffer&, bool highlightedIsOfDocument);
// What the quick sale or the barcode presets. Source 1 lets the form store the position without showing.
void presetQuantityOf(DocumentFamily, ArticleSource& source, decimal& quantity, decimal& grossPrice);
// The article in ART was chosen in its list by a label of the scales that holds the amount to pay: the quantity, or the price of one piece
// that is sold.
void takeAmountOfLabel(TradeSide, bool byGross, decimal& quantity, decimal& grossPrice);
// So that the document's list finds the row in any of its orders.
void leavePositionForList();

// What came with an article (delivery, barcode, instance code) must not reach the next one, also when no form has taken it.
struct ForgetsArticle {
    ForgetsArticle() = default;
    ForgetsArticle(const ForgetsArticle&) = delete;
    ~ForgetsArticle();
};
