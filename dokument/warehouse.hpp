// Warehouse documents: their list, their form and the form of a position.
#pragma once
#include "kontrahent/chosen.hpp"
#include "platform/values/family.hpp"
#include "platform/values/fields.hpp"

// Modes of a document form, which it hands on to the forms of its positions.
enum class FormMode : int16 { create = 1, change = 2, view = 10, resume = 11 };
inline Value toValue(FormMode mode) { return std::int64_t(mode); }
// The first two are also the FLAGA_STANU of a document that is being edited, or was left so.
constexpr bool isEditing(FormMode mode) { return mode == FormMode::create || mode == FormMode::change; }

// What the window that adds a document knows of it.
struct NewDocument {
    std::string type;  // its signature
    ref contractor;
    bool domesticInCurrency = false;
    byte advance = 0;     // 1 = an advance invoice, 10 = deferred
    ref firstAdvance;     // of the chain that an advance or a final invoice continues
    int32 treeLevel = 0;  // of the node from which a list adds an invoice: there the form begins
};
// What a list adds to its request.
struct DocumentRequest {
    NewDocument added;
    bool atPresentPrices = false;  // the positions of a changed document get them
};

// Set by a document form before it calls a position dispatcher, and read back afterwards.
struct PositionContext {
    DocumentFamily family = DocumentFamily::none;
    byte limitLifted = 0;  // 1 = the credit limit no longer applies to the document
    TypedAhead next;       // empty again once an article is chosen
};
extern constinit thread_local PositionContext KontekstPozycjiDokumentu;

// The list. Context: empty = the current warehouse; a warehouse id; for advance invoices "id_fzal_sel", "id_fzal_org",
// "id_fzal_del" or "FZAL" and a warehouse id. GLO::KONTEKST may hold a condition on the contractor.
void DOKUMENT_MAGAZYNOWY_BRW(text context = "");
// Adds (request 1), changes (2) or deletes (3) the document in DOKMAG, after all checks.
void DOKUMENT_MAGAZYNOWY_UPD_PRE(const DocumentRequest& = {});
// Sets all stock to zero.
void ZERUJSTAN();

// The form of the document in DOKMAG; response 1 = saved or approved.
void POZYCJE_DOKUMENTU_MAGAZYNOWEGO_BRW(FormMode mode, byte descriptiveOnly = 0, const NewDocument& = {});

// Where a dispatcher takes a new position's article from: the user picks it, or it was chosen already and goes on without a window, if
// it can.
enum class ArticleSource : byte {
    list = 0,
    buffer = 1,
    bufferEvenIfRepeated = 2,  // without the warning of a repeated article
    retailQuantity = 10,       // the retail desk gives the quantity of packaging: below 0 what came back
};
// Which of the two quantities of packaging a given one is.
enum class PackagingDirection : byte { none = 0, issued = 1, received = 2 };

// Adds a position to DOKMAG (request 1) or hands the one in POZDOKMAGV to its form. 1 = the marked articles were added at once.
byte POZYCJA_DOKUMENTU_MAGAZYNOWEGO_UPD_PRE(FormMode mode, ArticleSource source = ArticleSource::list, const Chosen& chosen = {});
// The form of the position in POZDMAG: request 1 adds, 2 changes, 3 deletes; response 1 = done on the server.
// `ZapiszOdRazu` 1 stores a valid position without showing the window, a corrected one with quantity 0. The unit and the quantity of what
// was chosen for a new one stand in POZDMAG.
void POZYCJA_DOKUMENTU_MAGAZYNOWEGO_UPD(FormMode TrybDokumentu, ref IdCeny = 0, text NazwaCeny = "", byte KorektaDokumentu = 0,
                                        text SymbolWaluty = "", decimal KursWaluty = 0, text TekstPomijany = "", byte ZapiszOdRazu = 0,
                                        const Chosen& chosen = {});
// The same for returnable packaging. A chosen article is stored with `quantity` of the position's unit, without the window.
void POZYCJA_DOKUMENTU_MAGAZYNOWEGO_OP(FormMode mode, ref unused = 0, text currency = "", decimal rate = 0,
                                       ArticleSource source = ArticleSource::list, decimal quantity = 0,
                                       PackagingDirection direction = PackagingDirection::none, ref delivery = 0);
