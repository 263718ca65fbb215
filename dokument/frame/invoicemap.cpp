// While an invoice is edited, a new position joins the warehouse document that already carries its warehouse and kind.
#include "dokument/frame.hpp"
#include "platform/services/session.hpp"
#include "platform/services/sql.hpp"
#include <algorithm>

namespace {

struct Carrier {
    ref invoice, warehouse, warehouseDocument;
    Text<1> kind;
    byte correction;
    bool operator==(const Carrier&) const = default;
};
Queue<Carrier> DMFakturyQ;
const OfUser invoiceMap{DMFakturyQ};

text goodsOrServices(text kind) { return same(kind, "U") ? "U" : "T"; }

}

ref PodajDMFaktury(ref invoice, ref warehouse, text kind)
{
    for (const Carrier& entry : DMFakturyQ)
        if (entry.invoice == invoice && entry.warehouse == warehouse && entry.kind == goodsOrServices(kind) && !entry.correction)
            return entry.warehouseDocument;
    return 0;
}

void DodajDMFaktury(ref invoice, ref warehouse, ref warehouseDocument, byte correction, text kind)
{
    DMFakturyQ.push_back({invoice, warehouse, warehouseDocument, kind, correction});
}

void CZYSCDMFAKTURY(ref invoice) { DMFakturyQ.remove(&Carrier::invoice, invoice); }

// One that this edit has attached tells of an earlier delivery, and takes no new goods.
void LADUJDMFAKTURY(ref invoice)
{
    auto carriers = rows<ref, ref, std::string, byte>(
        "select p.id_dok_magazynowego, dm.id_magazynu, p.rodzaj_artykulu, isnull(dm.dok_korekty,0) from pozycja_dokumentu_magazynowego p "
        "inner join dokument_magazynowy dm on (p.id_dok_magazynowego = dm.id_dok_magazynowego) where p.id_dok_handlowego = {} "
        "and dm.id_dok_magazynowego = isnull(dm.id_ost_korekty, dm.id_dok_magazynowego) "
        "and not exists (select 1 from t_dokument_magazynowy t where t.id_dok_magazynowego = dm.id_dok_magazynowego "
        "and t.id_dokumentu_handlowego is null) "
        "group by p.id_dok_magazynowego, dm.id_magazynu, p.rodzaj_artykulu, isnull(dm.dok_korekty,0)",
        invoice);
    for (auto& [document, warehouse, kind, correction] : carriers) {
        const Carrier found{invoice, warehouse, document, goodsOrServices(kind), correction};
        if (!PodajDMFaktury(invoice, warehouse, kind) && !std::ranges::count(DMFakturyQ, found)) DMFakturyQ.push_back(found);
    }
}
