#include "platform/common/dictionaries/pickers.hpp"
#include "platform/kadris/browse.hpp"
#include "platform/procedures/sessions/unsaved.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/jednostka.hpp"

decimal WYBIERZJEDNOSTKEARTYKULU(ref article, ref storageUnit, decimal storageQuantity, decimal quantity, decimal factor, text unit)
{
    const decimal stored = storageQuantity != 0 ? storageQuantity : quantity * factor;
    const auto inUnit = [&] { return toPlaces(JED.PRZELICZNIK != 0 ? stored / JED.PRZELICZNIK : stored, 4); };
    const std::string units = sqlText("(A.ID_ARTYKULU={} or A.ID_JEDNOSTKI={})", article, storageUnit);
    JED.read(one<ref>("select ID_JEDNOSTKI from JEDNOSTKA A where " + units + sqlText(" and A.SKROT={}", unit)));

    Decimal<4> shown;
    GLOBALREQUEST = selectRecord;
    Picker picker(
        "WybierzJednostkeArtykulu", "Jednostki artykułu", JED,
        {{"Skrót", JED.SKROT}, {"Nazwa", JED.NAZWA, "", 24}, {"Przelicznik", JED.PRZELICZNIK, "@n14_`4"}, {"Ilość", shown, "@n-16_`4"}},
        {.sorts = {{"skrót", {JED.SKROT}}}, .filter = units, .row = [&](Row&) { shown = inUnit(); }});
    picker.Rows.setSource(savedRows("JEDNOSTKA"));
    return picker.Run() == completed ? inUnit() : quantity;
}
