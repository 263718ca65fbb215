#include "platform/common/printouts/settings.hpp"
#include "platform/common/printouts/printouts.hpp"
#include "platform/kadris/window.hpp"
#include "platform/services/sql.hpp"
#include <algorithm>

namespace {
constexpr int32 mostCopies = 9;

class PrintoutSettings final : public WINDOWMANAGER {
public:
    explicit PrintoutSettings(int32 printout) : WINDOWMANAGER("Ustawienia_Wydruku", "Ustawienia wydruku"), printout(printout)
    {
        Copies.low = 1;
        Copies.high = mostCopies;
        layout(column(form(Printer, Copies), Buttons));
    }
private:
    byte check()
    {
        if (copies < 1 || copies > mostCopies) return refuse("Liczba kopii musi wynosić od 1 do 9!", Copies);
        const bool stored = runOrWarn("insert or replace into INTER_RAPORT_UZYTKOWNIK (ID_RAPORTU, ID_UZYTKOWNIKA, DRUKARKA, IL_KOPII)"
                                      " values ({},{},{},{})",
                                      printout, GLO::ID_UZYTKOWNIKA, printer, copies);
        return stored ? goOn : notifyLevel;
    }
    const int32 printout;
    std::string printer = DRUKARKADOMYSLNA();
    int32 copies = copiesOf(printout);
    Entry Printer{*this, "Drukarka", printer, {.readOnly = true, .skipped = true, .width = 20}};
    Spin Copies{*this, "&Kopie", copies, {.picture = "@n2"}};
    FormButtons Buttons{*this, &PrintoutSettings::check};
};
}

int32 copiesOf(int32 printout)
{
    return std::clamp(
        one<int32>("select IL_KOPII from INTER_RAPORT_UZYTKOWNIK where ID_RAPORTU={} and ID_UZYTKOWNIKA={}", printout, GLO::ID_UZYTKOWNIKA),
        1, mostCopies);
}

void editPrintoutSettings(int32 printout) { PrintoutSettings(printout).Run(); }
