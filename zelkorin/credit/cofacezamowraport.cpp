// Orders a credit report.
#include "platform/common/dialogs/outside.hpp"
#include "platform/procedures/credit/credit.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/globals.hpp"
#include "zelkorin/credit/reports.hpp"

namespace {

class ZamowRaport final : public WINDOWMANAGER {
public:
    ZamowRaport(ref contractor, bool rated)
        : WINDOWMANAGER("CofaceZamowRaport", "Zamówienie raportu w COFACE"), contractor(contractor), rated(rated)
    {
        Buttons.Cancel.caption = "&Rezygnuj";
        layout(column(
            Practice,
            tabs(Pages, tab(Page, group("Dostępność raportu i data ostatniego badania (dla trybu natychmiastowy)", row(Available, Studied)),
                            group("Tryb realizacji", row(Normal, Express, Flash, Immediate)), form(Number), Comment)),
            Buttons));
    }
    ref ordered;
private:
    byte Init() override
    {
        const auto found = tryRows<std::string, bool>("call HX_Coface_ZamowRaportPre({})", contractor);
        if (found.failed) return refuse(FILEERRORMSG());
        bool atOnce = false;
        if (rated && !found.empty()) std::tie(studied, atOnce) = found[0];
        available = atOnce ? "TAK" : "NIE";
        Available.style.colour = atOnce ? rgb(0, 128, 0) : rgb(255, 0, 0);
        return WINDOWMANAGER::Init();
    }

    byte order()
    {
        const bool waits =
            one<bool>("select top 1 1 from KONTRAHENT_WIARYGODNOSC_ZAMOWIENIA where ID_KONTRAHENTA={} and TRYB_REALIZACJI={} and STATUS={}",
                      contractor, mode, credit::inPreparation);
        if (waits && !confirmed("Zamówiono już raport o trybie realizacji " + mode + ".|Czy chcesz zamówić raport mimo to?"))
            return notifyLevel;
        ordered = tryOne<ref>("call HX_Coface_ZamowRaport({}, {}, {}, 'text/html', {}, {})", contractor, number, comment, mode,
                              GLO::ID_UZYTKOWNIKA)
                      .value_or(ref());
        return ordered ? goOn : refuse(FILEERRORMSG());
    }

    const ref contractor;
    const bool rated;
    std::string available, studied, mode = "Normalny";
    Text<50> number;
    Text<199> comment;
    Label Practice{*this, "PRÓBA: nic nie zostanie zamówione.", {.bold = true, .hidden = practiceNotice().empty()}};
    Sheet Pages{*this};
    Tab Page{*this, "&1) Dane raportu"};
    Entry Available{*this, "Dostępny", available, {.readOnly = true, .width = 5}},
        Studied{*this, "Data badania", studied, {.readOnly = true, .width = 12}};
    Radio Normal{*this, "normalny", mode, "Normalny"}, Express{*this, "ekspresowy", mode, "Ekspresowy"};
    Radio Flash{*this, "błyskawiczny", mode, "Błyskawiczny"},
        Immediate{*this, "natychmiastowy", mode, "Natychmiastowy", {.disabled = !rated}};
    Entry Number{*this, "&Nr wewnętrzny", number, {.width = 30}};
    Memo Comment{*this, "&Komentarz", comment};
    FormButtons Buttons{*this, &ZamowRaport::order, "&Zatwierdź"};
};

}

ref CofaceZamowRaport(ref contractor, byte rated)
{
    ZamowRaport window(contractor, rated);
    window.Run();
    return window.ordered;
}
