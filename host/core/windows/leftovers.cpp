// What programs that no longer run have left open or locked, for an administrator to take over.
#include "host/core/windows/windows.hpp"
#include "platform/kadris/lists.hpp"
#include "platform/kadris/window.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/session.hpp"
#include "platform/services/sql.hpp"

namespace {

struct Leftover : Group {
    COLUMN(std::string, TABELA);
    COLUMN(ref,         ID);
    COLUMN(std::string, RODZAJ);
    COLUMN(std::string, NAZWA);
    COLUMN(std::string, UZYTKOWNIK);
    COLUMN(std::string, STAN);
};

class Leftovers final : public WINDOWMANAGER {
public:
    Leftovers() : WINDOWMANAGER("Porzucone_Brw", "Porzucona praca")
    {
        Rows.emptyText = "Nikt nie zostawił niezakończonej pracy";
        layout(column(Hint, Rows, row(Take, Refresh, stretch(), Close)));
    }
private:
    byte Init() override
    {
        if (!mayOrWarned("Konfig")) return notifyLevel;
        read();
        return WINDOWMANAGER::Init();
    }
    void Reset() override { Take.disabled = all.empty(); }

    void read()
    {
        auto found = tryRecords<Leftover>(
            "select b.TABELA, b.ID, b.RODZAJ, b.NAZWA, u.NAZWA as UZYTKOWNIK, case b.FLAGA_STANU when EditState::atRest then 'wydruk'"
            " when EditState::changed then 'poprawianie' when Zamowienie::beingRealized then 'realizacja' else 'dodawanie' end as STAN"
            " from HX_Func_PorzuconeBlokady() b left join UZYTKOWNIK u on u.ID_UZYTKOWNIKA=b.ID_UZYTKOWNIKA"
            " order by u.NAZWA, b.RODZAJ, b.ID");
        if (found.failed) MSG_OSTRZEZENIE(FILEERRORMSG());
        all.assign(found.begin(), found.end());
        Rows.reload();
    }

    void takeOver()
    {
        const Leftover chosen = current;
        if (!confirmed("Czy przejąć pracę użytkownika " + chosen.UZYTKOWNIK + "?|" + chosen.RODZAJ + " " + chosen.NAZWA)) return;
        const std::size_t before = DOKNIEZATWQ.size();
        if (runOrWarn("call HX_PrzejmijBlokade({},{},{})", chosen.TABELA, chosen.ID, GLO::ID_UZYTKOWNIKA)) {
            readUnapproved();
            MSG_INFORMACJA(DOKNIEZATWQ.size() > before
                               ? "Dokument należy teraz do Ciebie.|Otwórz go na jego liście przyciskiem Popraw, a potem zapisz albo anuluj."
                               : "Blokada została zdjęta.");
        }
        read();
    }

    std::vector<Leftover> all;
    Leftover current;
    Label Hint{*this, "Dokumenty i kartoteki otwarte przez programy, które już nie działają:"};
    MemoryList Rows{*this,
                    all,
                    current,
                    {{"Użytkownik", current.UZYTKOWNIK, "", 22},
                     {"Rodzaj", current.RODZAJ, "", 22},
                     {"Numer lub nazwa", current.NAZWA, "", 32},
                     {"Przerwana czynność", current.STAN, "", 18}}};
    Button Take{*this, "&Przejmij", &Leftovers::takeOver, {.icon = "wybierz", .key = Key::F2}};
    Button Refresh{*this, "&Odśwież", &Leftovers::read, {.icon = "refresh2", .key = Key::F5}};
    Button Close{*this, command::close, [this] { finish(cancelled); }};
};

}

void showLeftovers() { Leftovers().Run(); }
