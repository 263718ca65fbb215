// Corrections of commercial documents.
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
        if (roll(6) > 0) return attempt([&] { roll(3) ? changePosition(id) : biller.approve(id); });
        biller.cancel(id);
        return true;
    }
private:
    void begin()
    {
        const std::string today = "select ID_DOKUMENTU_HANDLOWEGO from DOKUMENT_HANDLOWY where DATA_WYSTAWIENIA = {} and FLAGA_STANU = 0";
        const ref correction = any(today + " and DOK_KOREKTY = 1", TODAY());
        if (!correction || roll(3)) biller.correct(any(today, TODAY()), user);
        else if (roll(6) > 0) biller.change(correction, user);
        else biller.remove(correction, false, user);
    }

    void changePosition(ref correction)
    {
        const ref position = any("select ID_POZ_DOK_MAG from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_HANDLOWEGO = {}", correction);
        const char* changes[] = {"ILOSC = {}", "RABAT = -{}", "KOD_VAT = case {} when 0 then '8' else '23' end"};
        db.execute(std::string("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set ") + changes[roll(3)] + " where ID_POZ_DOK_MAG = {}",
                   int(roll(3)), position);
    }

    sample::InvoiceClerk biller{db};
};
const Subject registered{"corrections", make<CorrectionWork>};
}
}
