// One invoice for the marked receipts. It repeats their positions, which have moved the stock and borne the VAT already;
// each copy names the position behind it, so that no receipt is invoiced twice.
#include "platform/procedures/commercial/calls.hpp"
#include "platform/procedures/commercial/documents.hpp"
#include "platform/procedures/commercial/receipts.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/values/positionvalue.hpp"

namespace {
using namespace invoices;

struct Receipt : Group {
    COLUMN(ref,      ID_DOKUMENTU_HANDLOWEGO);
    COLUMN(Text<30>, NUMER);
    COLUMN(ref,      ID_KONTRAHENTA);
    COLUMN(ref,      ID_MAGAZYNU);
    COLUMN(byte,     FLAGA_STANU);
    COLUMN(bool,     isReceipt, "= TRYBREJESTRACJI = Registration::ordinary and (select SYGNATURA from TYP_DOKUMENTU_HANDLOWEGO t where"
        " t.ID_TYPU = h.ID_TYPU) = 'PR'");
    COLUMN(bool,     invoiced,
           "= exists (select 1 from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p join POZYCJA_DOKUMENTU_MAGAZYNOWEGO c"
           " on c.ID_POZ_OBROTOWEJ = p.ID_POZ_DOK_MAG where p.ID_DOK_HANDLOWEGO = h.ID_DOKUMENTU_HANDLOWEGO)");
};

std::vector<Receipt> markedReceipts(Server& db, int marks, ref user)
{
    auto found = readAll<Receipt>(db, "from DOKUMENT_HANDLOWY h where ID_DOKUMENTU_HANDLOWEGO in " + marked(marks, user) + " order by 1");
    if (found.empty()) throw Refusal("Nie zaznaczono żadnych dokumentów handlowych!");
    for (const Receipt& one : found) {
        const std::string number = CLIP(one.NUMER);
        if (!one.isReceipt) throw Refusal("Dokument " + number + " nie jest paragonem!");
        if (one.FLAGA_STANU != warehouse::atRest) throw Refusal("Paragon " + number + " nie jest zatwierdzony!");
        receipts::refuseOpenCorrection(db, one.ID_DOKUMENTU_HANDLOWEGO, number);
        if (one.invoiced) throw Refusal("Do paragonu " + number + " wystawiono już fakturę!");
        if (one.ID_KONTRAHENTA != found[0].ID_KONTRAHENTA) throw Refusal("Zaznaczone paragony wystawiono dla różnych kontrahentów!");
        if (one.ID_MAGAZYNU != found[0].ID_MAGAZYNU) throw Refusal("Zaznaczone paragony pochodzą z różnych magazynów!");
    }
    return found;
}

struct Asked : Group {
    COLUMN(int32, count);
    COLUMN(ref,   user);
    COLUMN(int32, marks);
};

Rows check(Server& db, const Asked& a)
{
    markedReceipts(db, a.marks, a.user);
    return {};
}

// As the last correction has left them. The invoice has no discount of its own, so the receipt's joins the position's.
void repeatPositions(Server& db, ref receipt, const Invoice& invoice)
{
    for (auto [original, last, discount, documentDiscount] : db.select<ref, ref, decimal, decimal>(
             "select p.ID_POZ_DOK_MAG, l.ID_POZ_DOK_MAG, l.RABAT, l.RABAT2 from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p"
             " join POZYCJA_DOKUMENTU_MAGAZYNOWEGO l on l.ID_POZ_DOK_MAG = coalesce(p.ID_OST_KOREKTY, p.ID_POZ_DOK_MAG)"
             " where p.ID_DOK_HANDLOWEGO = {} and p.ID_POW_KOREKTY is not null and l.ILOSC > 0 order by 1",
             receipt))
        updateRow(db, "POZYCJA_DOKUMENTU_MAGAZYNOWEGO", copyPosition(db, invoice, last, warehouse::Copied::sameSale),
                  {{"ID_POZ_OBROTOWEJ", original},
                   {"RABAT", PositionValue({.discount = discount, .documentDiscount = documentDiscount}).discount},
                   {"RABAT2", 0}});
}

Rows fill(Server& db, const WU_FakturaNieobrotowaDoWieluParagonow& a)
{
    if (openInvoice(db, a.invoice, a.user).FLAGA_STANU != warehouse::added)
        throw Refusal("Pozycje paragonów można przenieść tylko na nowy dokument!");
    const std::vector<Receipt> receipts = markedReceipts(db, MarkKind::commercialDocuments, a.user);
    std::string numbers;
    for (const Receipt& receipt : receipts) numbers += (numbers.empty() ? "Do paragonów: " : ", ") + CLIP(receipt.NUMER);
    const std::string own =
        CLIP(db.value<std::string>("select UWAGI from DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO = {}", a.invoice));
    updateRow(db, "DOKUMENT_HANDLOWY", a.invoice,
              {{"TRYBREJESTRACJI", +nonTurnover},
               {"OBLICZANIE_WG_CEN", isGross(a.mode) ? "Brutto" : "Netto"},
               {"UWAGI", Text<1000>(own.empty() ? numbers : own + " " + numbers)}});
    for (const Receipt& receipt : receipts) repeatPositions(db, receipt.ID_DOKUMENTU_HANDLOWEGO, readInvoice(db, a.invoice));
    return {};
}

const Procedure registeredCheck{"HX_CzyWystawicFN", check};
const Procedure registered{fill};

}
