// Warehouse documents without an invoice, and their corrections.
#include "platform/procedures/rights/rights.hpp"
#include "platform/procedures/warehouse/documents.hpp"
#include "platform/testing/random/work.hpp"

namespace random_work {
namespace {
using namespace sample;

class WarehouseWork final : public Work {
public:
    using Work::Work;
    // Cancelling is never refused.
    bool step() override
    {
        ref id = any("select ID_DOK_MAGAZYNOWEGO from DOKUMENT_MAGAZYNOWY where SEMAFOR = {} and +ID_DOKUMENTU_HANDLOWEGO is null", user);
        std::size_t choice = roll(10);
        const bool corrects = isCorrection(id);
        if (id && choice == 0) {
            if (corrects) db.call("HX_AnulujKorekteDokMag", id, user);
            else clerk.cancel(id);
            return true;
        }
        return attempt([&] {
            if (!id || (choice == 1 && roll(3) == 0)) begin();
            else if (choice <= 3 && corrects) db.call("HX_ZatwierdzKorekteDokMag", id, TODAY(), "", "", user);
            else if (choice == 3 && isReceipt(id)) saveWithPrices(id);
            else if (choice <= 3) clerk.approve(id, roll(4) == 0);
            else if (choice == 4 && corrects) chooseReturn(id);
            else if (choice <= 6 && !corrects) clerk.add(id, {someArticle(id), someQuantity(), decimal(1 + roll(20))});
            else edit(any("select ID_POZ_DOK_MAG from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_MAGAZYNOWEGO = {}", id));
        });
    }
private:
    decimal someQuantity() { return decimal(roll(400)) / 10; }
    bool isCorrection(ref id) { return db.value<bool>("select DOK_KOREKTY from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO = {}", id); }
    bool isReceipt(ref id) { return warehouse::readDocument(db, id).RODZAJ_DOKUMENTU == "PZ"; }
    void saveWithPrices(ref receipt)
    {
        const WorkingAs rights{user};
        db.atomic([&] { warehouse::approve(db, receipt, {.prices = roll(2) ? warehouse::allPrices : warehouse::purchasePrices}); });
    }
    ref someArticle(ref document)
    {
        return any("select a.ID_ARTYKULU from ARTYKUL a, DOKUMENT_MAGAZYNOWY d where d.ID_DOK_MAGAZYNOWEGO = {}"
                   " and a.ID_MAGAZYNU = d.ID_MAGAZYNU and a.PLU in ({}, {}, {}) union all select {}",
                   document, cement, paint, soldOut, paint);
    }
    void begin()
    {
        constexpr ref types[] = {type::PZ, type::PZ, type::WZ, type::WZ, type::MW, type::RW};
        ref approved = any("select ID_DOK_MAGAZYNOWEGO from DOKUMENT_MAGAZYNOWY where DATA = {}", TODAY());
        std::size_t choice = roll(15);
        if (choice < std::size(types)) clerk.open(types[choice], {.user = user});
        else if (choice >= 12) db.call("HX_DodajKorekteDokMag", approved, TODAY(), user, 0);
        else if (choice <= 10 && isCorrection(approved))
            db.call(choice < 9 ? "HX_PoprawKorekteDokMag" : "HX_UsunKorekteDokMag", approved, user);
        else if (choice < 10) clerk.change(approved, user);
        else if (choice == 10) clerk.remove(approved, user);
        else clerk.order({{paint, decimal(1 + roll(3))}});
    }
    void chooseReturn(ref correction)
    {
        ref position = any("select ID_POZ_DOK_MAG from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_MAGAZYNOWEGO = {}", correction);
        ref row = any("select ID_ZWROTU from ZWROT_DO_DOSTAWY where ID_POZ_ROZCH_KOR = {}", position);
        if (!row) return;
        db.execute("update ZWROT_DO_DOSTAWY set ILOSC_ZWRACANA = min(ILOSC, {}) where ID_ZWROTU = {}", someQuantity(), row);
        clerk.setQuantity(position, db.value<decimal>("select round(total(ILOSC - ILOSC_ZWRACANA), 6) from ZWROT_DO_DOSTAWY"
                                                      " where ID_POZ_ROZCH_KOR = {}",
                                                      position));
    }
    void edit(ref position)
    {
        decimal quantity = roll(4) ? someQuantity() : 0;
        if (position && roll(2)) clerk.setQuantity(position, quantity);
        else db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set ILOSC = {} where ID_POZ_DOK_MAG = {}", quantity, position);
    }
};
const Subject registered{"warehouse", make<WarehouseWork>};
}
}
