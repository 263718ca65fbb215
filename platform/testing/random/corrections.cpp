// Corrections of commercial documents.
#include "platform/procedures/commercial/invoices.hpp"
#include "platform/procedures/warehouse/totals.hpp"
#include "platform/sample/invoices.hpp"
#include "platform/testing/random/work.hpp"

namespace random_work {
namespace {
class CorrectionWork final : public Work {
public:
    using Work::Work;
    // Cancelling a change is never refused.
    bool step() override
    {
        const ref id = any("select ID_DOKUMENTU_HANDLOWEGO from DOKUMENT_HANDLOWY where SEMAFOR = {} and DOK_KOREKTY = 1", user);
        if (!id) return attempt([&] { begin(); });
        if (roll(6) > 0) return attempt([&] { roll(3) ? edit(id) : biller.approve(id); });
        biller.cancel(id);
        return true;
    }
private:
    void begin()
    {
        const std::string today =
            "select ID_DOKUMENTU_HANDLOWEGO from DOKUMENT_HANDLOWY where DATA_WYSTAWIENIA = {} and FLAGA_STANU = EditState::atRest";
        const ref correction = any(today + " and DOK_KOREKTY = 1", TODAY());
        const ref unusual = any(
            today + " and (ID_FZAL_ORG > 0 or ID_DOKUMENTU_HANDLOWEGO in (select ID_DOKUMENTU_HANDLOWEGO from KOSZT_DOK_HANDL))", TODAY());
        if (!correction || roll(3)) biller.correct(unusual && roll(2) ? unusual : any(today, TODAY()), user);
        else if (roll(6) > 0) biller.change(correction, user);
        else biller.remove(correction, false, user);
    }

    void edit(ref correction)
    {
        const invoices::Invoice h = invoices::readInvoice(db, correction);
        const ref cost = any("select ID_KOSZTU from KOSZT_DOK_HANDL" + h.where());
        if (h.refundsAdvance()) return void(db.call("HX_ZmniejszZaliczke", correction, user, decimal(roll(3) * roll(200)) / 100));
        switch (roll(8)) {
        case 0: return void(db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set ILOSC = 0 where ID_DOK_HANDLOWEGO = {}", correction));
        case 1:
            return void(db.call("HX_KopiaDataVAT_DokMag", correction,
                                any("select ID_DOK_MAGAZYNOWEGO from DOKUMENT_MAGAZYNOWY" + h.where()), TODAY() - roll(3), TODAY(),
                                4 + decimal(roll(99)) / 100, h.currency()));
        case 2:
        case 3:
            if (cost) return changeCost(cost, int(roll(3)));
            [[fallthrough]];
        default: changePosition(correction);
        }
    }

    void changeCost(ref cost, int quantity)
    {
        db.execute("update KOSZT_DOK_HANDL set ILOSC = {}, WARTOSC_NETTO = {}, WARTOSC_BRUTTO = {} where ID_KOSZTU = {}", quantity,
                   quantity * 7, quantity * 8.61, cost);
    }

    void changePosition(ref correction)
    {
        const ref position = any("select ID_POZ_DOK_MAG from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_HANDLOWEGO = {}", correction);
        const char* changes[] = {"ILOSC = {}", "RABAT = -{}", "KOD_VAT = case {} when 0 then '8' else '23' end"};
        db.execute(std::string("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set ") + changes[roll(3)] + " where ID_POZ_DOK_MAG = {}",
                   int(roll(3)), position);
        warehouse::completePrices(db, "POZYCJA_DOKUMENTU_MAGAZYNOWEGO", sqlText("p.ID_POZ_DOK_MAG = {}", position),
                                  invoices::readInvoice(db, correction).OBLICZANIE_WG_CEN);
    }

    sample::InvoiceClerk biller{db};
};
const Subject registered{"corrections", make<CorrectionWork>};
}
}
