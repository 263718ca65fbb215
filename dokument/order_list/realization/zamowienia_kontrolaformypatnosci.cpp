// The orders on an invoice may ask for another form of payment than it has: the user picks one.
#include "dokument/orders.hpp"
#include "platform/kadris/lists.hpp"
#include "platform/kadris/window.hpp"
#include "platform/services/sql.hpp"

namespace {

struct Terms : Group {
    COLUMN(int32,    NrKol);
    COLUMN(Text<50>, Nazwa);
    COLUMN(Text<50>, FormaPlatnosci);
    COLUMN(int32,    TerminDni);
    COLUMN(date,     TerminData);
};

class TermsChoice final : public WINDOWMANAGER {
public:
    explicit TermsChoice(std::vector<Terms> candidates)
        : WINDOWMANAGER("Zamowienia_KontrolaFormyPatnosci", "Weryfikacja formy płatności"), offered(std::move(candidates))
    {
        Rows.chosen = [this] { finish(completed); };
        layout(column(Heading, Rows, row(stretch(), Choose, Cancel)));
    }
    Terms current;
private:
    std::vector<Terms> offered;
    Label Heading{*this, "Weryfikacja formy i daty płatności dokumentu", {.bold = true}};
    MemoryList Rows{*this,
                    offered,
                    current,
                    {{"Opis formy lub numer zamówienia", current.Nazwa, "", 32},
                     {"Forma płatności", current.FormaPlatnosci, "", 20},
                     {"Termin [dni]", current.TerminDni},
                     {"Data płatności", current.TerminData}}};
    Button Choose{*this, command::choose, [this] { finish(completed); }};
    Button Cancel{*this, command::cancel, [this] { cancels(); }};
};

}

byte ZAMOWIENIA_KONTROLAFORMYPATNOSCI(ref document, ref payer, date day, std::string& paymentForm, int32& days)
{
    constexpr byte nothingToChoose = 2;
    const auto candidates =
        records<Terms>(sqlText("call WU_Func_PodajFormyPlatnosciZamowienNaDH({},{},{},{},{})", document, payer, day, paymentForm, days));
    if (candidates.empty()) return nothingToChoose;
    GLOBALREQUEST = 0;
    TermsChoice window({candidates.begin(), candidates.end()});
    if (window.Run() != completed) return 0;
    paymentForm = CLIP(window.current.FormaPlatnosci);
    days = window.current.TerminDni;
    return 1;
}
