#include "platform/kadris/window.hpp"
#include "platform/procedures/settlements/credit.hpp"
#include "platform/services/amounts.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/services/texts.hpp"
#include "platform/tables/kontrahent.hpp"
#include "platform/tables/settingkeys.hpp"

namespace {

using enum Kontrahent::Blocking;

class LimitKupiecki final : public WINDOWMANAGER {
public:
    explicit LimitKupiecki(ref payer) : WINDOWMANAGER("LimitKupiecki", "Limit kupiecki"), payer(payer)
    {
        FirstField = &Close;
        layout(column(form(Name, Rule, Limit, Owed, Overdue, Issues, Advances, Left), row(stretch(), Close)));
    }
private:
    byte Init() override
    {
        if (!mayOrWarned("ORozrK") || !mayOrWarned("DostDoNal")) return notifyLevel;
        auto terms = database().select<std::string, byte, decimal, int32>(
            "select NAZWA, BLOKOWANIE, LIMIT_KUPIECKI, DNI_PO_TERMINIE from KONTRAHENT A where "
            + DODAJKOMPONENTFILTRA(sqlText("ID_KONTRAHENTA={}", payer), contractorAccess()));
        if (terms.empty()) return refuse("Płatnik nie istnieje lub brak uprawnień na jego oglądanie!");
        int32 grace = 0;
        std::tie(name, blocking, limit, grace) = terms[0];
        blocking = std::min<byte>(blocking, allAboveLimitOrOverdue);
        rule = split(blockingChoices, '|')[2 * blocking];  // each is followed by its code
        readDebts(grace);
        showWhatIsLeft();
        return WINDOWMANAGER::Init();
    }

    void readDebts(int32 grace)
    {
        const credit::Used used = credit::usedBy(database(), payer, TODAY() - grace);
        owed = used.owed;
        overdue = used.overdue;
        Issues.hidden = !settingIs("s", "WliczajWZDoLimitu");
        if (!Issues.hidden) issues = credit::issuesToInvoice(database(), payer);
        advances = std::clamp(issues, 0.0, credit::paidBefore(database(), payer));
        Advances.hidden = advances == 0;
    }

    // As the check answers that blocks a sale.
    void showWhatIsLeft()
    {
        left = database().value<decimal>("select dbo.HX_Func_PodajLimitKontrDoWykorz({},0,0,0,{},{})", payer, TODAY(), !Issues.hidden);
        Limit.hidden = blocking < overdueAboveLimit;
        Left.hidden = Limit.hidden && left > 0;
        if (left <= 0) Left.style.colour = rgb(192, 0, 0);
    }

    static Setup amount() { return {.picture = "@n-16_`2", .readOnly = true, .skipped = true}; }

    ref payer;
    std::string name, rule;
    byte blocking = unblocked;
    decimal limit = 0, owed = 0, overdue = 0, issues = 0, advances = 0, left = 0;
    Entry Name{*this, "Płatnik", name, {.readOnly = true, .skipped = true, .width = 40}};
    Entry Rule{*this, "Blokowanie sprzedaży", rule, {.readOnly = true, .skipped = true, .width = 40}};
    Entry Limit{*this, "Limit kupiecki", limit, amount()};
    Entry Owed{*this, "Należności", owed, amount()};
    Entry Overdue{*this, "w tym przeterminowane", overdue, amount()};
    Entry Issues{*this, "Niezafakturowane WZ", issues, amount()};
    Entry Advances{*this, "w tym opłacone zaliczkami", advances, amount()};
    Entry Left{*this, "Do wykorzystania", left, amount()};
    Button Close{*this, command::close, &LimitKupiecki::closes};
};

}

void LIMITKUPIECKI(byte, ref contractor, ref payer, decimal, decimal) { LimitKupiecki{payer > 0 ? payer : contractor}.Run(); }
