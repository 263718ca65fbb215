#include "platform/procedures/commercial/receipts.hpp"
#include "platform/procedures/common/holders.hpp"
#include "platform/procedures/common/rows.hpp"

namespace invoices::receipts {
namespace {
// The position of a receipt that its invoice has otherwise, each as its last correction has left it.
struct Difference {
    std::string receipt, article;
};
std::optional<Difference> difference(Server& db, ref invoice, const std::string& receipts)
{
    const auto differs = [](const std::string& column) { return "c." + column + " is not r." + column; };
    const auto value = [](const std::string& row) {
        return "position_value(" + row + ".CENA_BRUTTO, " + row + ".RABAT, " + row + ".RABAT2, 2, " + row + ".ILOSC, " + row
               + ".PRZELICZNIK)";
    };
    const auto found = db.select<std::string, std::string>(
        "select h.NUMER, a.NAZWA from POZYCJA_DOKUMENTU_MAGAZYNOWEGO o"
        " cross join DOKUMENT_HANDLOWY h on h.ID_DOKUMENTU_HANDLOWEGO = o.ID_DOK_HANDLOWEGO"
        " cross join POZYCJA_DOKUMENTU_MAGAZYNOWEGO r on r.ID_POZ_DOK_MAG = coalesce(o.ID_OST_KOREKTY, o.ID_POZ_DOK_MAG)"
        " cross join ARTYKUL a on a.ID_ARTYKULU = r.ID_ARTYKULU"
        " left join POZYCJA_DOKUMENTU_MAGAZYNOWEGO i on i.ID_POZ_OBROTOWEJ = o.ID_POZ_DOK_MAG and +i.ID_DOK_HANDLOWEGO = {}"
        " left join POZYCJA_DOKUMENTU_MAGAZYNOWEGO c on c.ID_POZ_DOK_MAG = coalesce(i.ID_OST_KOREKTY, i.ID_POZ_DOK_MAG)"
        " where o.ID_POW_KOREKTY is not null and o.ID_DOK_HANDLOWEGO in "
            + receipts + " and (ifnull(c.ILOSC, 0) <> r.ILOSC or (r.ILOSC <> 0 and (" + differs("ID_ARTYKULU") + " or " + differs("KOD_VAT")
            + " or " + value("c") + " <> " + value("r") + "))) limit 1",
        invoice);
    if (found.empty()) return {};
    return Difference{CLIP(std::get<0>(found[0])), CLIP(std::get<1>(found[0]))};
}

std::string only(ref document) { return sqlText("({})", document); }

// Or one of its corrections.
void refuseWhileEdited(Server& db, ref first, const std::string& refusal)
{
    for (const ref holder :
         readIds(db, "select SEMAFOR from DOKUMENT_HANDLOWY where ID_DOK_ORYGINALNEGO = {} and +FLAGA_STANU <> EditState::atRest", first))
        throw Refusal(Refusal::held, refusal + heldBy(db, holder) + "!");
}

// The first of its chain, as it is the one that names the receipts. One that is still being entered is checked when it is approved.
struct Repeating {
    ref id;
    std::string number;
};
std::vector<Repeating> invoicesFor(Server& db, ref receipt)
{
    std::vector<Repeating> all;
    for (auto [id, number] : db.select<ref, std::string>(
             "select distinct h.ID_DOKUMENTU_HANDLOWEGO, h.NUMER from POZYCJA_DOKUMENTU_MAGAZYNOWEGO o"
             " cross join POZYCJA_DOKUMENTU_MAGAZYNOWEGO i on i.ID_POZ_OBROTOWEJ = o.ID_POZ_DOK_MAG"
             " cross join DOKUMENT_HANDLOWY h on h.ID_DOKUMENTU_HANDLOWEGO = i.ID_DOK_HANDLOWEGO where o.ID_DOK_HANDLOWEGO = {}"
             " and h.FLAGA_STANU <> EditState::added",
             receipt))
        all.push_back({id, CLIP(number)});
    return all;
}

// What is typed there now may be given up again.
void refuseOpen(Server& db, const Repeating& invoice)
{
    refuseWhileEdited(db, invoice.id, "Faktura " + invoice.number + " do tego paragonu jest właśnie poprawiana albo korygowana");
}

void refuseUnlikeReceipts(Server& db, const Invoice& h)
{
    const ref first = h.ID_DOK_ORYGINALNEGO;
    const auto receipts = db.select<ref, std::string>(
        "select distinct h.ID_DOKUMENTU_HANDLOWEGO, h.NUMER from POZYCJA_DOKUMENTU_MAGAZYNOWEGO i"
        " cross join POZYCJA_DOKUMENTU_MAGAZYNOWEGO o on o.ID_POZ_DOK_MAG = i.ID_POZ_OBROTOWEJ"
        " cross join DOKUMENT_HANDLOWY h on h.ID_DOKUMENTU_HANDLOWEGO = o.ID_DOK_HANDLOWEGO where i.ID_DOK_HANDLOWEGO = {}",
        first);
    if (receipts.empty()) return;
    if (anyRow(db, "from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_HANDLOWEGO = {} and ID_POZ_OBROTOWEJ is null and ILOSC <> 0", first))
        throw Refusal("Faktura do paragonu może zawierać tylko jego pozycje!");
    std::string all = "(0";
    for (const auto& [id, number] : receipts) {
        refuseOpenCorrection(db, id, number);
        all += sqlText(", {}", id);
    }
    if (const auto unlike = difference(db, first, all + ")"))
        throw Refusal("Faktura musi zgadzać się z paragonem " + unlike->receipt + ", a różni się pozycja " + unlike->article
                      + "!|Ilość, cenę i stawkę VAT proszę najpierw skorygować na paragonie, a potem tak samo na fakturze.");
}
}

void refuseOpenCorrection(Server& db, ref receipt, text number)
{
    refuseWhileEdited(db, receipt, "Paragon " + CLIP(number) + " jest właśnie poprawiany albo korygowany");
}

void refuseDisagreement(Server& db, const Invoice& h)
{
    if (h.ID_OST_KOREKTY != h.id()) return;  // such an edit changes no amounts
    if (h.TRYBREJESTRACJI == nonTurnover) return refuseUnlikeReceipts(db, h);
    if (h.signature != "PR") return;
    for (const Repeating& invoice : invoicesFor(db, h.id())) {
        refuseOpen(db, invoice);
        if (difference(db, invoice.id, only(h.id())))
            throw Refusal("Pozycji paragonu nie można zmienić, ponieważ wystawiono do niego fakturę " + invoice.number
                          + "!|Proszę skorygować paragon i fakturę albo najpierw usunąć fakturę.");
    }
}

void refuseRepeated(Server& db, const Invoice& correction)
{
    const ref receipt = correction.ID_DOK_ORYGINALNEGO;
    for (const Repeating& invoice : invoicesFor(db, receipt)) {
        refuseOpen(db, invoice);
        if (!difference(db, invoice.id, only(receipt)))
            throw Refusal("Tę korektę paragonu uwzględnia już faktura " + invoice.number
                          + "!|Proszę najpierw usunąć tę fakturę albo jej ostatnią korektę.");
    }
}

namespace {
std::string invoiceToCorrect(Server& db, ref receipt)
{
    for (const Repeating& invoice : invoicesFor(db, receipt))
        if (difference(db, invoice.id, only(receipt))) return invoice.number;
    return "";
}
const ScalarFunction registered{"HX_Func_FakturaNiezgodnaZParagonem", invoiceToCorrect};
}
}
