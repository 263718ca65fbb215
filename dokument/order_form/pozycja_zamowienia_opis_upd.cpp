#include "dokument/order_form/order.hpp"
#include "platform/common/dialogs/otherswork.hpp"
#include "platform/kadris/picking.hpp"
#include "platform/services/descriptions.hpp"
#include "platform/services/texts.hpp"
#include "platform/tables/artykul.hpp"
#include "platform/tables/opis_dok_poz_fin.hpp"
#include "platform/tables/pozycja_zamowienia.hpp"

namespace order_form {
namespace {

class Description final : public WINDOWMANAGER {
public:
    explicit Description(text marked) : WINDOWMANAGER("pozycja_zamowienia_opis_upd", "Edycja opisu pozycji zamówienia"), marked(marked)
    {
        if (Request == viewRecord) title = "Podgląd opisu pozycji zamówienia";
        Standard.hidden = Request == viewRecord;
        ART.read(POZZ.ID_ARTYKULU);
        help("mag_zam.htm");
        layout(column(form(Name, Index), Words, row(Standard, Buttons)));
    }
private:
    void addStandard()
    {
        Update();
        if (picked(OPIS_DOK_POZ_BRW, orderType(), DescriptionOf::orderPosition)) description = DODAJTEKSTJESLINIEMA(description, ODPF.OPIS);
        select(Words);
    }
    byte store()
    {
        if (marked.empty()) return storeChange();
        if (!confirmed("Czy wykonać zmianę dla zaznaczonych pozycji dokumentu?")) return notifyLevel;
        return runOrWarn("update POZYCJA_ZAMOWIENIA set OPIS={} where ID_POZYCJI_ZAMOWIENIA in (" + marked + ")", CLIP(description))
                   ? goOn
                   : notifyLevel;
    }
    byte storeChange()
    {
        const std::string row = sqlText(" where ID_POZYCJI_ZAMOWIENIA={}", position);
        const auto changes = changesOver("POZYCJA_ZAMOWIENIA" + row, {{"OPIS", "Opis", toValue(atOpening), toValue(CLIP(description))}});
        if (!changes) return notifyLevel;
        return changes->empty() || runOrWarn("update POZYCJA_ZAMOWIENIA set " + *changes + row) ? goOn : notifyLevel;
    }

    const std::string marked;
    const ref position = POZZ.ID_POZYCJI_ZAMOWIENIA;
    Text<500> description = POZZ.OPIS;
    const std::string atOpening = CLIP(description);

    Entry Name{*this, "Nazwa asortymenu", ART.NAZWA, {.bold = true, .readOnly = true, .skipped = true}};
    Entry Index{*this, "Indeks katalogowy", ART.INDEKS_KATALOGOWY, {.readOnly = true, .skipped = true}};
    Memo Words{*this, "&Opis", description, {.lines = 6, .width = 60}};
    Button Standard{*this, "&Wstaw opis", &Description::addStandard, {.icon = "folder", .skipped = true}};
    FormButtons Buttons{*this, &Description::store};
};

}

void pozycja_zamowienia_opis_upd(byte request, text marked)
{
    GLOBALREQUEST = request == viewRecord ? viewRecord : changeRecord;
    Description{marked}.Run();
}

}
