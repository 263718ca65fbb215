// The life of a commercial document. Its positions are those of its warehouse documents (documents.hpp); totals, VAT (vat.hpp),
// settlement and loyalty points follow from them, in one step that ends every edit, whichever window made it.
//
// `approve` is that step. It counts the entries of the VAT register; table, header and settlement are their sums. A serial document
// (serial.cpp) is a copy of its template, approved in the same transaction or undone whole and logged. An invoice for receipts only repeats
// them, and neither can be changed without the other (receipts.hpp). A correction (corrections.cpp) corrects each of the warehouse
// documents, repeats the costs and bears the difference; that of an advance only lowers the payment, which the rest of its chain then taxes
// again. Tests make invoices with `InvoiceClerk` (sample/invoices.hpp).
#pragma once
#include "platform/procedures/warehouse/documents.hpp"
#include "platform/tables/kurs_waluty.hpp"

namespace invoices {
using enum EditState::State;
using enum Registration::Mode;
inline constexpr int typedRate = KursWaluty::ofDocument;  // ID_BANKU: the rate is not the listed one
// Each warehouse document under such an invoice has one; another invoice is taxed whole.
inline bool hasTaxPoints(int registration, text signature)
{
    return registration == ordinary || (registration == deferred && signature == "FZUE");
}
inline bool movesGoods(int registration) { return registration == ordinary || registration == deferred; }

struct Invoice : Group {
    COLUMN(ref,      ID_DOKUMENTU_HANDLOWEGO);
    COLUMN(ref,      ID_FIRMY);
    COLUMN(ref,      ID_MAGAZYNU);
    COLUMN(ref,      ID_TYPU);
    COLUMN(Text<5>,  signature, "= (select SYGNATURA from TYP_DOKUMENTU_HANDLOWEGO t where t.ID_TYPU = h.ID_TYPU)");
    COLUMN(Text<5>,  firstSignature, "= (select t.SYGNATURA from DOKUMENT_HANDLOWY o cross join TYP_DOKUMENTU_HANDLOWEGO t on t.ID_TYPU = o.ID_TYPU"
                                     " where o.ID_DOKUMENTU_HANDLOWEGO = coalesce(h.ID_DOK_ORYGINALNEGO, h.ID_DOKUMENTU_HANDLOWEGO))");
    COLUMN(Text<2>,  TYP_DOKUMENTU);
    COLUMN(int32,    AUTONUMER);
    COLUMN(Text<30>, NUMER);
    COLUMN(date,     DATA_WYSTAWIENIA);
    COLUMN(date,     DATA_SPRZEDAZY);
    COLUMN(date,     DATA_WPLYWU);
    COLUMN(date,     DATA_OTRZYMANIA);
    COLUMN(date,     TERMIN_PLAT);
    COLUMN(ref,      ID_KONTRAHENTA);
    COLUMN(ref,      payer, "= coalesce(ID_PLATNIKA, ID_KONTRAHENTA)");
    COLUMN(ref,      ID_PRACOWNIKA);
    COLUMN(ref,      ID_UZYTKOWNIKA);
    COLUMN(Text<6>,  OBLICZANIE_WG_CEN);
    COLUMN(Text<50>, FORMA_PLATNOSCI);
    COLUMN(decimal,  ownGross, "= case DOK_WAL when 1 then WARTOSC_BRUTTO_WAL else WARTOSC_BRUTTO end");  // "own": in its currency
    COLUMN(decimal,  paidAtOnce, "= round(case DOK_WAL when 1 then ZAPLACONO_WAL else ZAPLACONO end - ZALICZKA, 2)");
    COLUMN(decimal,  ZALICZKA);
    COLUMN(byte,     DOK_WAL);
    COLUMN(Text<3>,  SYM_WAL);
    COLUMN(decimal,  PRZELICZNIK_WAL);
    COLUMN(date,     DATA_KURS_WAL);
    COLUMN(decimal,  costRate, "= case when PRZELICZNIK_WAL_PZ > 0 then PRZELICZNIK_WAL_PZ else PRZELICZNIK_WAL end");
    COLUMN(byte,     TRYBREJESTRACJI);
    COLUMN(byte,     FLAGA_STANU);
    COLUMN(ref,      SEMAFOR);
    COLUMN(byte,     DOK_KOREKTY);
    COLUMN(ref,      ID_DOK_ORYGINALNEGO);
    COLUMN(ref,      ID_OST_KOREKTY);
    COLUMN(ref,      ID_FZAL_ORG);
    COLUMN(ref,      ID_FZAL_OST);
    COLUMN(byte,     FISKALNY_OK);
    COLUMN(byte,     POZ_KOSZTOWE_BAZOWE);
    COLUMN(byte,     WEWNETRZNY);
    COLUMN(byte,     MARZOWY);
    COLUMN(byte,     ODWROTNY);
    COLUMN(byte,     ZALICZKA_ODROCZONA);
    COLUMN(byte,     PROPORCJA_ZAL_AUTO_NETTO_BRUTTO);

    ref id() const { return ID_DOKUMENTU_HANDLOWEGO; }
    std::string where() const { return sqlText(" where ID_DOKUMENTU_HANDLOWEGO = {}", id()); }
    // Of a correction: the positions `p` that it corrects.
    std::string correctedPositions() const
    {
        return "p.ID_DOK_MAGAZYNOWEGO in (select ID_DOK_KORYGOWANEGO from DOKUMENT_MAGAZYNOWY" + where() + " and DOK_KOREKTY = 1)";
    }
    std::string correctedCosts() const { return " where ID_KOSZTU in (select ID_KOSZTU_KORYGOWANEGO from KOSZT_DOK_HANDL" + where() + ")"; }
    std::string currency() const { return DOK_WAL ? CLIP(SYM_WAL) : ""; }
    bool sells() const { return TYP_DOKUMENTU != "z"; }
    bool isOpen() const { return FLAGA_STANU != warehouse::atRest; }
    bool isRegistered() const { return movesGoods(TRYBREJESTRACJI) || TRYBREJESTRACJI == advance; }
    bool hasSettlement() const { return isRegistered() && !(sells() && WEWNETRZNY); }
    bool isAdvance() const { return TRYBREJESTRACJI == advance && !DOK_KOREKTY; }
    bool refundsAdvance() const { return TRYBREJESTRACJI == advance && DOK_KOREKTY; }
    bool isFinal() const { return TRYBREJESTRACJI == ordinary && ID_FZAL_ORG && !DOK_KOREKTY; }
    bool isCorrected() const { return ID_OST_KOREKTY && ID_OST_KOREKTY != id(); }
    bool inCorrectionChain() const { return DOK_KOREKTY || isCorrected(); }
    // The buyer accounts for the VAT himself: the supplier gets the net value. A farmer gets his flat refund whatever is marked.
    bool isSelfAssessed() const { return !sells() && firstSignature != "FR" && (ODWROTNY || WEWNETRZNY || firstSignature == "FZUE"); }
    numbering::Subject subject(int kind = numbering::commercialDocument) const
    {
        return {kind, ID_FIRMY, ID_MAGAZYNU, ID_TYPU, DATA_WYSTAWIENIA};
    }
};

inline constexpr text onlyDescription = "Dokument posiada korektę, dlatego można zmienić tylko jego dane opisowe!";
inline constexpr text positionsStand = "Zmiana specyfikacji dokumentu nie jest możliwa!";

// Both refuse a document that is gone or not as asked. A user of 0 is anybody.
Invoice readInvoice(Server&, ref id);
Invoice openInvoice(Server&, ref id, ref user = 0);

// What is paid on the spot, or by card, is not lent to anybody, unless the company checks that too. Forms ask before they store the header.
bool needsCredit(Server&, const Invoice&);

// Whether an open correction changes quantities, prices or costs, or an advance. One that doesn't needs a remark, and its form asks then.
bool changesAmounts(Server&, const Invoice&);

struct NewInvoice {
    ref type, warehouse, contractor, user;
    date day;
    std::string place;
};
ref add(Server&, const NewInvoice&);  // open for the user, without a number
// By the format when that is automatic, else the one typed; a purchase gets its distinguisher too.
void giveNumber(Server&, ref invoice, const numbering::Format&, text typed = {});
void renumberByHand(Server&, ref invoice, text number);

void beginChange(Server&, ref invoice, ref user);  // from a warehouse document: refuses what only its remarks may change in
void lock(Server&, ref invoice, ref user);         // the same without those refusals, for its own form
void cancelChange(Server&, ref invoice);           // of its warehouse documents too; nothing when none is pending
// Ends the edit of a numbered document and of its warehouse documents. A correction's header gets "after less before".
void approve(Server&, ref invoice, const warehouse::Approval& = {});
// The same from the form of a warehouse document, which has just been approved.
void approveWithDocument(Server&, ref invoice, bool limitLifted = false);
// What an open invoice asks of its payer's credit. What had left before was held against it then, where issues count. Elsewhere it still is,
// unless he has been blocked since; but nobody counts as overdue then: the goods are gone, and he gets his invoice.
enum class CreditCheck : byte { none, limit, whole };
CreditCheck creditCheck(Server&, ref invoice, ref payer);
void remove(Server&, ref invoice, ref user);  // its approved warehouse documents stay, not invoiced
}
