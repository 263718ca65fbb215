// Packaging is lent with goods, taken back and invoiced. What is left open, the work on warehouse documents and invoices finishes.
#include "platform/procedures/packaging/calls.hpp"
#include "platform/procedures/settlements/settlements.hpp"
#include "platform/sample/invoices.hpp"
#include "platform/tables/zaznaczone.hpp"
#include "platform/testing/random/work.hpp"

namespace random_work {
namespace {
using namespace sample;

class PackagingWork final : public Work {
public:
    using Work::Work;
    bool step() override
    {
        return attempt([&] { db.atomic([&] { act(); }); });
    }
private:
    void act()
    {
        const Header header{.contractor = roll(2) ? customer : regularCustomer, .user = user};
        switch (roll(8)) {
        case 0:
        case 1: return void(clerk.document(type::RO, {{pallet, decimal(1 + roll(3))}}, header));
        case 2: return void(clerk.document(type::RO, {{pallet, -decimal(1 + roll(3))}}, header));
        case 3: return lendWith(clerk.issue({{bricks, decimal(1 + roll(20))}}, header));
        case 4: return payDeposit();
        case 5: return roll(3) == 0 ? removeInvoice() : void(clerk.receipt({{pallet, 10}}, {.user = user}));
        default: invoice();
        }
    }

    void mark(int kind, ref id, ref second = 0)
    {
        db.execute("insert into ZAZNACZONE (UZYCIE, ID, ID2, ID_SESJI) values ({}, {}, {}, {})", kind, id, second, user);
    }
    void unmark(int kind) { db.execute("delete from ZAZNACZONE where UZYCIE = {} and ID_SESJI = {}", kind, user); }

    void approveAll(const Rows& generated)
    {
        for (const auto& row : generated.rows) clerk.approve(fromValue<ref>(row.at(0)));
    }

    void lendWith(ref issue)
    {
        unmark(MarkKind::linkedArticles);
        mark(MarkKind::linkedArticles, pallet, issue);
        approveAll(db.call("HX_OpakowaniaNaDokumenty", company, 1, issue, TODAY(), user));
    }

    void payDeposit()
    {
        const ref deposit = any("select ID_ROZRACHUNKU from ROZRACHUNEK where TYP_DOK = 'm' and POZOSTALO > 0");
        if (deposit) settlements::pay(db, deposit, decimal(10 + roll(100)), {}, {.till = till, .user = user});
    }

    void invoice()
    {
        unmark(MarkKind::warehouseDocuments);
        for (auto [ro] : db.select<ref>("select ID_DOK_MAGAZYNOWEGO from DOKUMENT_MAGAZYNOWY where RODZAJ_DOKUMENTU = 'RO'"
                                        " and FLAGA_STANU = EditState::atRest and ID_FAKTURY_RO = 0 order by 1 desc limit {}",
                                        int(1 + roll(4))))
            mark(MarkKind::warehouseDocuments, ro);
        const int32 quantity = roll(2) ? HX_PZdlaRO::ofDocuments : HX_PZdlaRO::missingInStock;
        const char* mode = roll(2) ? "Netto" : "Brutto";
        approveAll(db.run(call(HX_PZdlaRO{.company = company,
                                          .user = user,
                                          .marks = MarkKind::warehouseDocuments,
                                          .day = TODAY(),
                                          .quantity = quantity,
                                          .invoicesFollow = true,
                                          .mode = mode})));
        const Rows made = db.run(call(HX_FakturadlaRO{.company = company,
                                                      .warehouse = mainWarehouse,
                                                      .user = user,
                                                      .marks = MarkKind::warehouseDocuments,
                                                      .day = TODAY(),
                                                      .mode = mode}));
        for (const auto& row : made.rows) {
            const ref id = fromValue<ref>(row.at(0));
            if (roll(6) == 0) biller.cancel(id);
            else if (roll(6) > 0) biller.approve(id);
        }
        unmark(MarkKind::warehouseDocuments);
    }

    void removeInvoice()
    {
        const ref id =
            any("select ID_DOKUMENTU_HANDLOWEGO from DOKUMENT_HANDLOWY where FLAGA_STANU = EditState::atRest and ID_DOKUMENTU_HANDLOWEGO in"
                " (select ID_FAKTURY_RO from DOKUMENT_MAGAZYNOWY)");
        if (id) biller.remove(id, roll(2), user);
    }

    InvoiceClerk biller{db};
};
const Subject registered{"packaging", make<PackagingWork>};
}
}
