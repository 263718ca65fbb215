#include "kontrahent/prices.hpp"
#include "kontrahent/prices/pricefields.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"

namespace {

class AktualizacjaCen final : public WINDOWMANAGER {
public:
    explicit AktualizacjaCen(ref warehouse) : WINDOWMANAGER("Aktualizuj_Ceny_Cross", "Aktualizacja cen"), warehouse(warehouse)
    {
        std::vector<Choice> columns = choicesOf(pricing::columnsQuery());
        Target.setChoices(choicesOf(pricing::storedColumnsQuery()));
        columns.push_back({"Cena promocyjna", promotion});
        Source.setChoices(columns);
        Source.choose(1);
        layout(column(Heading, form(Source, Target), Buttons));
    }
private:
    static constexpr int promotion = -1;

    byte Init() override
    {
        return mayOrWarned("ArtykCenES", "Brak uprawnień na zmianę cen!", warehouse) ? WINDOWMANAGER::Init() : notifyLevel;
    }
    byte copy()
    {
        if (target == 0 || target == source) return refuse("Proszę wybrać cenę do zmiany, inną niż wzorcowa!", Target);
        const auto count = pricing::changeOfArticles(sqlText("call HX_KopiujCenyArtykulow({},{},{},{})", warehouse,
                                                             source == promotion ? ref() : source, target, GLO::ID_UZYTKOWNIKA));
        if (!count) return refuse(FILEERRORMSG());
        MSG_INFORMACJA("Liczba zmienionych cen: " + std::to_string(*count));
        return goOn;
    }

    const ref warehouse;
    ref source, target;
    Label Heading{*this, "Ceny zaznaczonych artykułów", {.bold = true}};
    DropList Source{*this, "Cena &wzorcowa", source};
    DropList Target{*this, "Cena &do zmiany", target};
    FormButtons Buttons{*this, &AktualizacjaCen::copy, "&Zatwierdź"};
};

}

void AKTUALIZUJ_CENY_CROSS(ref warehouse) { AktualizacjaCen{warehouse}.Run(); }
