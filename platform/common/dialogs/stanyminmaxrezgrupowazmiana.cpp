#include "platform/common/dialogs/groupchange.hpp"
#include "platform/kadris/window.hpp"
#include "platform/procedures/rights/fields.hpp"
#include "platform/services/articlerights.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/operations.hpp"
#include "platform/services/sql.hpp"
#include <fmt/format.h>

namespace {

class StanyMinMax final : public WINDOWMANAGER {
public:
    explicit StanyMinMax(int32 kind) : WINDOWMANAGER("StanyMinMaxRezGrupowaZmiana", "Grupowa zmiana stanów granicznych"), kind(kind)
    {
        layout(column(Count, form(row(Minimum, SetMinimum), row(Maximum, SetMaximum)), Hint, Buttons));
    }
private:
    byte Init() override
    {
        count = ILEZAZNACZONYCH(kind);
        if (count == 0) return refuse("Nie zaznaczono żadnych artykułów!");
        return permittedIn(warehousesOfArticles(kind), rightOfColumn("ARTYKUL", "STAN_MINIMALNY")) ? WINDOWMANAGER::Init() : notifyLevel;
    }

    void takeMinimum() { setsMinimum |= minimum != 0; }
    void takeMaximum() { setsMaximum |= maximum != 0; }

    byte store()
    {
        if (!setsMinimum && !setsMaximum) return refuse("Nie wybrano stanu do zmiany!", Minimum);
        if (minimum < 0 || maximum < 0) return refuse("Stan nie może być ujemny!", minimum < 0 ? Minimum : Maximum);
        std::string low = setsMinimum ? sqlText("{}", minimum) : "STAN_MINIMALNY";
        std::string high = setsMaximum ? sqlText("{}", maximum) : "STAN_MAKSYMALNY";
        const std::string free = markedAndFree("ID_ARTYKULU", kind);
        std::string crossed =
            one<std::string>(fmt::format("select top 1 NAZWA from ARTYKUL where {0} and {2}>0 and {1}>{2}", free, low, high));
        if (!crossed.empty()) return refuse("Stan minimalny byłby większy od maksymalnego:|" + crossed, Minimum);
        if (!runOrWarn(fmt::format("update ARTYKUL set STAN_MINIMALNY={}, STAN_MAKSYMALNY={} where {}", low, high, free)))
            return notifyLevel;
        tellSkipped("ARTYKUL", "ID_ARTYKULU", kind);
        return goOn;
    }

    int32 kind, count = 0;
    Decimal<4> minimum, maximum;
    byte setsMinimum = 0, setsMaximum = 0;
    Label Count{*this, "Zaznaczonych artykułów:", count};
    Entry Minimum{*this, "Stan &minimalny", minimum, {.accepted = &StanyMinMax::takeMinimum, .picture = "@n14_`4"}};
    Check SetMinimum{*this, "zmień minimalny", setsMinimum};
    Entry Maximum{*this, "Stan ma&ksymalny", maximum, {.accepted = &StanyMinMax::takeMaximum, .picture = "@n14_`4"}};
    Check SetMaximum{*this, "zmień maksymalny", setsMaximum};
    Label Hint{*this, "Stany w jednostkach magazynowych; 0 oznacza brak ograniczenia."};
    FormButtons Buttons{*this, &StanyMinMax::store};
};

}

void STANYMINMAXREZGRUPOWAZMIANA(int32 kind) { StanyMinMax{kind}.Run(); }
