// The storage locations of a warehouse. Articles keep a location's code, so nothing depends on its row.
#include "kontrahent/dictionaries.hpp"
#include "platform/kadris/browse.hpp"
#include "platform/tables/lokalizacja.hpp"

namespace {

class LocationForm final : public WINDOWMANAGER {
public:
    LocationForm() : WINDOWMANAGER("Lokalizacja_Upd", "")
    {
        title = Request == insertRecord ? "Zapis zostanie dodany" : "Zapis zostanie zmieniony";
        help("Lokalizacja_Upd");
        edits(LOK);
        for (Entry* entry : {&Code, &Description}) remembers(*entry, Key::Ctrl + 'H');
        layout(column(group("Dane podstawowe", form(Code, Description)), Buttons));
    }
private:
    Entry Code{*this, "&Lokalizacja", LOK.LOKALIZACJA};
    Entry Description{*this, "&Opis", LOK.OPIS, {.width = 50}};
    FormButtons Buttons{*this};
};

void editLocation() { LocationForm{}.Run(); }

}

void LOKALIZACJA_BRW(ref warehouse)
{
    Picker list{"Lokalizacja_Brw",
                "Lokalizacje",
                LOK,
                {{"Lokalizacja", LOK.LOKALIZACJA, "", 20}, {"Opis", LOK.OPIS, "", 50}},
                {.sorts = {{"lokalizacja", {LOK.LOKALIZACJA}}, {"opis", {LOK.OPIS}}},
                 .range = {{LOK.ID_MAGAZYNU, warehouse}},
                 .form = {{.add = "EArtyk", .change = "EArtyk", .remove = "Konfig", .place = warehouse}, editLocation}}};
    list.help("kar_asort.htm");
    list.registeredAs("Lokalizacje");
    list.onKey(Key::F5, [&] { list.Rows.reload(); });
    list.Rows.Popup.add(
        "Eksport do Excela", [&] { EXPORTBROWSERTOEXCEL(list.Rows); }, "export");
    list.Run();
}
