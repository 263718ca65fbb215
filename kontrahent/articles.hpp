// Articles: their lists, their filter and their form.
// A window procedure takes its request from GLOBALREQUEST and leaves 1 (completed) or 2 (cancelled) in GLOBALRESPONSE.
#pragma once
#include "kontrahent/chosen.hpp"
#include <optional>

// The list. Request 4 picks: the article is left in ART, or a condition on the marked ones in GLO::ARTYKUL_RESPONSE.
// On the thread GLO::ARTYKUL_THREAD it serves the document form on GLO::ARTYKUL_CALL_THREAD and stays open.
void ARTYKUL_BRW();
// What its caller has prepared in GLO::KONTEKST, GLO::KONTEKST_ARTYKULU and PARAMETRYRPORTUG, which are empty from then on.
struct ArticleRequest {
    static ArticleRequest take();
    std::string condition, word;
    ref contractor;
};
// That of the form that waits for an article. The shared values would travel with each event, also to a card that is open over the list, and
// what nobody takes there the next window takes for its own.
extern std::optional<ArticleRequest> articleAwaited;
// What the list answers to that form, which takes it; nothing = the person has chosen nothing yet.
extern std::optional<Chosen> answerOfArticleList;

// The short list for picking, in the mode named by GLO::KONTEKST; starts on ART2 and leaves the article there.
void SUROWCE_BRW(ref warehouse = 0);

// --- The filter: conditions over ARTYKUL as alias A, empty = all
// The window; its condition counts when the response is 1.
std::string FILTRARTYKULU();
// From the criteria kept in FA.
std::string BUDUJFILTRARTYKULU();
// FA as XML; an empty text sets its defaults.
std::string POBIERZFA();
void USTAWFA(text xml);
// Picks a saved filter into FA: 1 and its condition, or 2.
byte WYBIERZFILTRF8ZLISTY(std::string& condition);

// --- The form of the article in ART; request 6 views
// Request 1 adds, 2 changes, 10 and 11 copy, 12 changes what is not restricted.
void ARTYKUL_UPD();
// Edits the pattern of generated barcodes (digits, # and K) and the counter of that numbering; response 1 = accepted.
void FORMATKODUKRESKOWEGO(std::string& format, int32 numbering);
// That window on the company's format, before barcodes are generated. true = accepted, and a changed one is stored.
bool confirmBarcodeFormat();
// The articles may not stand on that branch of the tree and the user was told, or the user gave it up.
bool branchRefused(ref branch);
// The articles would lose prices in that category, for it lacks their columns, and the user gave it up. `articles` is SQL after "in".
bool lossOfPricesRefused(ref category, const std::string& articles);
