// What the form is for, and what its parts ask of the document in DOKH and its type in TYPDH.
//
// The form has a component for each concern over one `Edit` and the buffer DOKH; each knows only those declared before it in form.cpp.
// TRYBREJESTRACJI alone says whether the document is an advance, a template or deferred. Every change of the positions ends in
// `Totals::SumujDokument`, which the payment follows. `Edit::store` writes the header whenever a procedure is about to read it; a cancel
// gets it back from the server's copy, and `TypedValues` keeps for a resumption what only the approval writes. Over a warehouse document
// the form only registers the invoice, and that form's approval ends both. Windows that forms call around an invoice work on the document
// in DOKH (../payments/, vat/, links/, costs/, packaging/); one that opens another document keeps its caller's with `KeptBuffers`.
#pragma once
#include "dokument/commercial.hpp"
#include "dokument/frame.hpp"
#include "dokument/frame/headerparts.hpp"
#include "dokument/orders.hpp"
#include "dokument/warehouse.hpp"
#include "dokument/warehouse/positioncalls.hpp"
#include "platform/procedures/commercial/invoices.hpp"
#include "platform/procedures/rights/fields.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include "platform/tables/typ_dokumentu_handlowego.hpp"

namespace commercial_form {

constexpr auto money = "@n-17_`2";
constexpr text documentTable = "Dokument_handlowy", documentKey = "id_dokumentu_handlowego", retailContractor = "Sprzedaż detaliczna";

using Purpose = CommercialPurpose;

inline ref documentId() { return DOKH.ID_DOKUMENTU_HANDLOWEGO; }
inline bool isSale() { return DOKH.TYP_DOKUMENTU != "z"; }
inline bool inCurrency() { return DOKH.DOK_WAL == 1; }
template <class... State> bool inState(State... states) { return ((DOKH.TRYBREJESTRACJI == states) || ...); }
template <class... Signature> bool typeIs(Signature... signatures) { return ((TYPDH.SYGNATURA == signatures) || ...); }
inline bool isReceipt() { return typeIs("PR", "PM"); }
inline bool issuedByUs() { return isSale() || typeIs("FR"); }  // a farmer's invoice is written by the buyer
inline bool isAdvance() { return inState(Registration::advance); }
inline bool isFinal() { return DOKH.ID_FZAL_ORG > 0 && inState(Registration::ordinary); }
inline bool continuesChain() { return DOKH.ID_FZAL_ORG > 0 && DOKH.ID_FZAL_ORG != documentId(); }
inline bool hasSettlement()
{
    return inState(Registration::ordinary, Registration::advance, Registration::deferred) && !(isSale() && DOKH.WEWNETRZNY);
}
inline bool isCorrected() { return DOKH.ID_OST_KOREKTY > 0 && DOKH.ID_OST_KOREKTY != documentId(); }
inline bool hasTaxPoints() { return invoices::hasTaxPoints(DOKH.TRYBREJESTRACJI, CLIP(TYPDH.SYGNATURA)); }
inline decimal ownGross() { return inCurrency() ? DOKH.WARTOSC_BRUTTO_WAL : DOKH.WARTOSC_BRUTTO; }
inline bool mayOnThisType(text right) { return may(right, DOKH.ID_MAGAZYNU, DOKH.ID_TYPU); }
inline bool mayType(const Field& column) { return mayWrite(DOKH, column); }
bool sellsToConsumer(text kind, text signature, ref buyer);  // by gross prices, and with a fiscal receipt
inline bool sellsToConsumer() { return sellsToConsumer(DOKH.TYP_DOKUMENTU, TYPDH.SYGNATURA, DOKH.ID_KONTRAHENTA); }
void addRemark(text remark);

// The button's key also works while another tab hides it, and brings its tab forward.
void reachFromAnyTab(Button&);

// For checks: both tell what is wrong and answer false.
bool refused(text why, Control* at);
using ::refused;
bool invalid(text why, Control* at = nullptr);

struct Edit {
    bool adding() const { return mode == FormMode::create; }
    bool changing() const { return mode == FormMode::change; }
    bool viewing() const { return mode == FormMode::view; }
    byte request() const;
    // The warehouse form has opened this one for the document in DOKMAG, whose approval ends both.
    bool overDocument() const { return purpose == Purpose::overDocument; }
    bool unbooked() const { return adding() || overDocument(); }  // its payment is still to be taken
    bool fresh() const { return adding() && documentId() == 0; }  // type and kind can still be chosen
    bool stored() const { return documentId() > 0 && !viewing() && !overDocument(); }
    bool frozen() const { return viewing() || DOKH.FISKALNY_OK == 1 || isCorrected(); }  // positions, prices and dates

    // The positions of an approved invoice are those of its warehouse documents, which ask their own right. A refusal is told.
    bool mayChangePositions() const;

    // The typed header holds at once, with what follows from it for the positions; only the number waits for the approval. False = told.
    bool store() const;
    // After a change of what they were derived from. Those of an approved document stay until the user sets them.
    void unsettleTaxPoints();

    FormMode mode = FormMode::view;  // a resumed document has become `create` or `change`
    Purpose purpose = Purpose::plain;
    bool resumed = false;
    OrderToRealize order;  // from the order list, until it is realized
    bool taxPointsSettled = false, taxPointsByHand = false;
    bool changed = false;  // in a way that the header does not show
    Texts10 additionalFields;
};

}
