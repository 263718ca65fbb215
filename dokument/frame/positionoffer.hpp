// From the article in ART to a new position: the steps that the dispatchers of documents and orders share.
#pragma once
#include "dokument/warehouse.hpp"
#include "platform/procedures/prices/terms.hpp"
#include "platform/values/family.hpp"
#include <optional>

// What was chosen of the article in ART, in the unit that the position takes.
prices::Portion portionOf(const Chosen&, TradeSide);

// The article's own warning, when it has one. False = the user does not want it after all.
bool passesArticleWarning();

// The code that the article in ART gets on the warehouse document in DOKMAG. Nothing: it may not come there, and the user was told.
std::optional<std::string> vatCodeIfAdmitted();
// For an issue of the article in ART: asks for its delivery when it demands one that nobody has chosen. False = given up.
bool deliveryChosenIfNeeded(Chosen&, date);
// Whether the position is stored without its form: one that comes with its article, or a quick sale, which is one of them if nobody has
// said more. What is measured must be asked for.
bool storedAtOnce(DocumentFamily, ArticleSource, Chosen&);

enum class RepeatedArticle { add, leave, change };
RepeatedArticle askAboutRepeated(text question = "Towar/Usługa występuje już na dokumencie.|Dodać?");

// --- For positions of warehouse and commercial documents, in POZDMAG
// A new one of the document in DOKMAG, and of the invoice in DOKH, if there is one.
void primePosition(const prices::Terms&, const Chosen&, const prices::Portion&);
ref presentPosition();  // of the article in ART, on the document in DOKMAG
// Which one to change instead of adding the article again: the highlighted one when it is of that article.
ref repeatedPosition(ref present, bool highlightedIsOfDocument);
// The form of returnable packaging for such a new one.
void addPackaging(FormMode, text currency, decimal rate, bool atOnce, const Chosen&, PackagingDirection);
// So that the document's list finds the row in any of its orders.
void leavePositionForList();
