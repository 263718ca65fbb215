#include "dokument/payments.hpp"
#include "platform/common/dictionaries/pickers.hpp"
#include "platform/kadris/picking.hpp"
#include "platform/services/amounts.hpp"
#include "platform/services/messages.hpp"
#include "platform/tables/waluty.hpp"

namespace {
class RateWindow final : public WINDOWMANAGER {
public:
    RateWindow(text prompt, text locked) : WINDOWMANAGER("PodajKursWalutyDlaDokMag", "Kurs waluty")
    {
        help("han_dok.htm");
        if (!CLIP(prompt).empty()) Prompt.caption = prompt;
        std::size_t place = 0;
        for (Entry* field : {&Currency.Value, &Rate, &Day.Value}) {
            field->disabled = place < locked.size() && locked[place] == '1';
            ++place;
        }
        layout(column(Prompt, form(Currency, Rate, Day), Buttons));
    }

    Text<3> SYM_WAL;
    Decimal<8> WAL_PRZELICZNIK;
    date DATAKURSUWAL;
private:
    void readRate() { WAL_PRZELICZNIK = WAL_POBIERZPRZELICZNIK("", SYM_WAL, DATAKURSUWAL); }

    void pickCurrency()
    {
        WAL.SYM_WALUTY = SYM_WAL;
        if (!picked(WALUTY_BRW)) return;
        SYM_WAL = WAL.SYM_WALUTY;
        readRate();
    }

    void takeDay()
    {
        if (acceptingAll || DATAKURSUWAL <= 0) return;
        if (confirmed("Czy pobrać aktualny przelicznik z tabeli kursów walut?")) readRate();
    }

    Label Prompt{*this, "Podaj kurs waluty do obliczeń ", {.bold = true}};
    PickEntry Currency{*this, "&Waluta", SYM_WAL, &RateWindow::pickCurrency, {.readOnly = true, .width = 5}};
    Entry Rate{*this, "&Kurs", WAL_PRZELICZNIK, {.picture = "@n14_`6"}};
    DateEntry Day{*this, "&Data kursu", DATAKURSUWAL, {.accepted = &RateWindow::takeDay}};
    FormButtons Buttons{*this, {}, "&Zatwierdź"};
};
}

byte PODAJKURSWALUTYDLADOKMAG(std::string& currency, decimal& rate, date& day, text prompt, text locked)
{
    GLOBALREQUEST = 0;
    RateWindow window(prompt, locked);
    window.SYM_WAL = currency;
    window.WAL_PRZELICZNIK = rate;
    window.DATAKURSUWAL = day;
    if (window.Run() != completed) return 0;
    currency = CLIP(window.SYM_WAL);
    rate = window.WAL_PRZELICZNIK;
    day = window.DATAKURSUWAL;
    return 1;
}
