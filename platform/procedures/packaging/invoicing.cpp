// Packaging that will not come back is sold as its reference goods: a receipt brings them into stock, an invoice takes them out.
#include "platform/procedures/commercial/documents.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/packaging/calls.hpp"
#include "platform/procedures/prices/prices.hpp"
#include "platform/procedures/settlements/settlements.hpp"
#include "platform/procedures/warehouse/stock.hpp"
#include "platform/values/pictures.hpp"
#include <map>

namespace {
using namespace warehouse;

std::string positionsOfMarked(int marks, ref user)
{
    return "from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p cross join DOKUMENT_MAGAZYNOWY d on d.ID_DOK_MAGAZYNOWEGO = p.ID_DOK_MAGAZYNOWEGO"
           " cross join ARTYKUL a on a.ID_ARTYKULU = p.ID_ARTYKULU left join ARTYKUL g on g.ID_ARTYKULU = a.ID_OPAKOWANIA_REF"
           " where p.ILOSC > 0 and p.ID_DOK_MAGAZYNOWEGO in "
           + marked(marks, user);
}

// What a contractor has kept, as goods; negative when more came back than went out.
struct Kept : Group {
    COLUMN(ref,     contractor, "= d.ID_KONTRAHENTA");
    COLUMN(ref,     goods, "= g.ID_ARTYKULU");
    COLUMN(ref,     place, "= g.ID_MAGAZYNU");
    COLUMN(decimal, quantity, "= round(sum(case p.RODZAJ_POZYCJI when 'R' then p.ILOSC else -p.ILOSC end), 6)");
};
std::vector<Kept> keptPackaging(Server& db, int marks, ref user, text condition = "1")
{
    std::vector<Kept> kept =
        readAll<Kept>(db, positionsOfMarked(marks, user) + " and " + std::string(condition) + " group by 1, 2 order by 1, 2");
    std::erase_if(kept, [](const Kept& one) { return one.quantity == 0; });
    return kept;
}

// The unmarked document by which a part of what would be invoiced has come back already; empty = he still has all of it.
std::string returnLeftOut(Server& db, const Kept& kept, int marks, ref user)
{
    const std::string ofContractor =
        " from DOKUMENT_MAGAZYNOWY d cross join POZYCJA_DOKUMENTU_MAGAZYNOWEGO p on p.ID_DOK_MAGAZYNOWEGO = d.ID_DOK_MAGAZYNOWEGO"
        " cross join ARTYKUL a on a.ID_ARTYKULU = p.ID_ARTYKULU where d.ID_KONTRAHENTA = {} and d.RODZAJ_DOKUMENTU = 'RO'"
        " and d.FLAGA_STANU = EditState::atRest and not d.ID_FAKTURY_RO and a.ID_OPAKOWANIA_REF = {}";
    const decimal held = db.value<decimal>("select round(total(iif(p.RODZAJ_POZYCJI = 'R', p.ILOSC, -p.ILOSC)), 6)" + ofContractor,
                                           kept.contractor, kept.goods);
    return held >= kept.quantity ? ""
                                 : CLIP(db.value<std::string>("select d.NUMER" + ofContractor
                                                                  + " and p.RODZAJ_POZYCJI = 'P'"
                                                                    " and p.ILOSC > 0 and d.ID_DOK_MAGAZYNOWEGO not in "
                                                                  + marked(marks, user) + " order by d.DATA desc, 1 desc limit 1",
                                                              kept.contractor, kept.goods));
}

// Empty = there is none.
std::string obstacle(Server& db, int marks, ref user)
{
    const auto documents = db.select<std::string, bool, bool>(
        "select rtrim(NUMER), RODZAJ_DOKUMENTU = 'RO' and FLAGA_STANU = EditState::atRest, ID_FAKTURY_RO > 0 from DOKUMENT_MAGAZYNOWY"
        " where ID_DOK_MAGAZYNOWEGO in "
        + marked(marks, user));
    if (documents.empty()) return "Nie zaznaczono dokumentów RO!";
    for (const auto& [number, approved, invoiced] : documents) {
        if (!approved) return "Dokument " + number + " nie jest zatwierdzonym dokumentem RO!";
        if (invoiced) return "Dokument " + number + " został już zafakturowany!";
    }
    if (ref article = db.value<ref>("select p.ID_ARTYKULU " + positionsOfMarked(marks, user) + " and g.ID_ARTYKULU is null"))
        return "Opakowanie " + articleName(db, article) + " nie ma wskazanego opakowania referencyjnego!";
    const std::vector<Kept> kept = keptPackaging(db, marks, user);
    // Its deposit would lapse with the others, and nothing on the invoice would make up for it.
    for (const Kept& one : kept)
        if (one.quantity < 0)
            return "Na zaznaczonych dokumentach RO przyjęto więcej opakowań " + articleName(db, one.goods)
                   + " niż wydano!|Proszę zaznaczyć także dokumenty, którymi je wydano.";
    for (const Kept& one : kept)
        if (const std::string number = returnLeftOut(db, one, marks, user); !number.empty())
            return "Część opakowań " + articleName(db, one.goods) + " została już zwrócona!|Proszę zaznaczyć także dokument " + number
                   + ".";
    return kept.empty() ? "Wszystkie opakowania z zaznaczonych dokumentów RO zostały zwrócone." : "";
}

void refuseObstacle(Server& db, int marks, ref user)
{
    if (const std::string why = obstacle(db, marks, user); !why.empty()) throw Refusal(why);
}

void addGoods(Server& db, const Document& d, ref goods, decimal quantity)
{
    addPosition(db, d, prices::atListPrice(db, d, goods, Quantity::inStorageUnits(quantity)).value_or(NewPosition{goods, quantity}));
}

struct Marked : Group {
    COLUMN(ref,   user);
    COLUMN(int32, marks);
};
Rows check(Server& db, const Marked& a) { return Rows::of(Text<255>(obstacle(db, a.marks, a.user))); }

ref addReceipt(Server& db, const HX_PZdlaRO& a, const Kept& kept)
{
    Document header = headerOfType(db, typeWithSignature(db, a.company, "PZ"));
    header.ID_MAGAZYNU = kept.place;
    header.ID_KONTRAHENTA = kept.contractor;
    header.ID_PRACOWNIKA = a.employee;
    header.ID_UZYTKOWNIKA = a.user;
    header.DATA = a.day;
    header.BRUTTO_NETTO = isGross(a.mode) ? "Brutto" : "Netto";
    return addDocument(db, header);
}

// One for each contractor and warehouse. What a receipt has brought in already, for an invoice that was given up, does not come again.
Rows receive(Server& db, const HX_PZdlaRO& a)
{
    constexpr text notReceived =
        "not exists (select 1 from OPAKOWANIA_PRZYJETE r cross join DOKUMENT_MAGAZYNOWY z"
        " on z.ID_DOK_MAGAZYNOWEGO = r.ID_PZ where r.ID_RO = d.ID_DOK_MAGAZYNOWEGO and z.ID_MAGAZYNU = g.ID_MAGAZYNU)";
    const bool byStock = a.quantity == HX_PZdlaRO::missingInStock;
    refuseObstacle(db, a.marks, a.user);
    std::map<std::pair<std::int64_t, std::int64_t>, ref> receipts;
    std::map<ref, decimal> inStock;
    Rows made;
    for (const Kept& kept : keptPackaging(db, a.marks, a.user, byStock ? "1" : notReceived)) {
        const decimal usable = byStock ? sumOf(freeDeliveries(db, kept.goods)) : 0;
        decimal& left = inStock.try_emplace(kept.goods, usable).first->second;
        const decimal missing = quantityOf(kept.quantity - left);
        left = std::max(0.0, -missing);
        if (missing <= 0) continue;
        ref& receipt = receipts[{kept.contractor, kept.place}];
        if (!receipt) made.add(receipt = addReceipt(db, a, kept), +added, "");
        addGoods(db, readDocument(db, receipt), kept.goods, missing);
    }
    for (const auto& [of, receipt] : receipts)
        db.execute("insert into OPAKOWANIA_PRZYJETE (ID_RO, ID_PZ) select distinct p.ID_DOK_MAGAZYNOWEGO, {} "
                       + positionsOfMarked(a.marks, a.user) + " and d.ID_KONTRAHENTA = {} and g.ID_MAGAZYNU = {}",
                   receipt, of.first, of.second);
    if (made.empty() && !a.invoicesFollow) made.add(0, 0, "Stan opakowań referencyjnych jest wystarczający. Nie utworzono dokumentu PZ.");
    return made;
}

ref addInvoice(Server& db, const HX_FakturadlaRO& a, ref contractor)
{
    const ref type = db.value<ref>("select ID_TYPU from TYP_DOKUMENTU_HANDLOWEGO where ID_FIRMY = {} and SYGNATURA = 'FV'", a.company);
    const ref id = invoices::add(db, {.type = type, .warehouse = a.warehouse, .contractor = contractor, .user = a.user, .day = a.day});
    for (auto [form, days] :
         db.select<std::string, int>("select FORMA_PLATNOSCI, TERMIN_NALEZNOSCI from KONTRAHENT where ID_KONTRAHENTA = {}", contractor))
        updateRow(db, "DOKUMENT_HANDLOWY", id,
                  {{"OBLICZANIE_WG_CEN", isGross(a.mode) ? "Brutto" : "Netto"},
                   {"ID_PRACOWNIKA", a.employee},
                   {"FORMA_PLATNOSCI", CLIP(form)},
                   {"TERMIN_PLAT", a.day + days}});
    db.execute("update DOKUMENT_MAGAZYNOWY set ID_FAKTURY_RO = {} where +ID_KONTRAHENTA = {} and ID_DOK_MAGAZYNOWEGO in "
                   + marked(a.marks, a.user),
               id, contractor);
    return id;
}

// Empty = no money is held.
std::string noteOfPaidDeposit(Server& db, ref invoice)
{
    const decimal held = settlements::paidDeposits(db, invoice);
    if (held == 0) return "";
    return "Faktura zastąpi kaucję za opakowania.|"
           + std::string(held > 0 ? "Kaucja wpłacona przez kontrahenta zostanie zaliczona na jej poczet: "
                                  : "Kaucja wypłacona kontrahentowi powiększy kwotę do zapłaty: ")
           + format(toValue(std::abs(held)), "@n14_`2");
}

// One for each contractor. Short stock refuses all: an RO is never invoiced in part.
Rows invoice(Server& db, const HX_FakturadlaRO& a)
{
    std::map<ref, ref> ofContractor;
    Rows made;
    refuseObstacle(db, a.marks, a.user);
    for (const Kept& kept : keptPackaging(db, a.marks, a.user)) {
        if (sumOf(freeDeliveries(db, kept.goods)) < kept.quantity)
            throw Refusal("Brak wystarczającej ilości opakowania referencyjnego " + articleName(db, kept.goods)
                          + "!|Proszę najpierw wygenerować PZ.");
        ref& id = ofContractor[kept.contractor];
        if (!id) {
            id = addInvoice(db, a, kept.contractor);
            made.add(id, +added, noteOfPaidDeposit(db, id));
        }
        addGoods(db, invoices::documentFor(db, invoices::readInvoice(db, id), kept.place, false), kept.goods, kept.quantity);
    }
    return made;
}

const Procedure registered[] = {{"HX_KontrolaRO", check}, {receive}, {invoice}};
}
