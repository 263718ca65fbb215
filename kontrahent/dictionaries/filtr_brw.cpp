// The named filters of one user and one window that FILTR_F8 keeps, and the form of one.
#include "kontrahent/dictionaries.hpp"
#include "platform/kadris/browse.hpp"
#include "platform/tables/filtr_f8.hpp"

namespace {

class FiltrUpd final : public WINDOWMANAGER {
public:
    FiltrUpd() : WINDOWMANAGER("Filtr_upd", "Aktualizacja rekordu")
    {
        edits(FIL);
        remembers(Name);
        Buttons.Cancel.caption = "Rezygnuj";
        layout(column(group("Dane filtru", form(Name)), Buttons));
    }
private:
    void Ask() override { title = Request == viewRecord ? "Podgląd filtru" : Request == insertRecord ? "Nowy filtr" : "Edycja filtru"; }
    Entry Name{*this, "&Nazwa", FIL.NAZWA, {.width = 40}};
    FormButtons Buttons{*this, {}, "Zatwierdź"};
};

}

void FILTR_UPD() { FiltrUpd{}.Run(); }

void FILTR_BRW(ref user, ref window)
{
    Picker list{"Filtr_brw",
                "Lista filtrów",
                FIL,
                {{"Nazwa", FIL.NAZWA}},
                {.sorts = {{"nazwa", {FIL.NAZWA}}},
                 .range = {{FIL.ID_UZYTKOWNIKA, user}, {FIL.ID_OKNA, window}},
                 .form = {forEverybody, FILTR_UPD}}};
    list.help("kar_kon.htm");
    list.Buttons.Close.caption = "Z&amknij";
    list.Run();
}
