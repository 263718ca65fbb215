// Saved filters: their list and the form that names one.
#include "platform/common/dialogs/period.hpp"
#include "platform/kadris/browse.hpp"
#include "platform/services/filters.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/torvan_definicja_filtra.hpp"

namespace {

constexpr byte loadFilter = 14;
constexpr text idField = "ID_FILTRAF8";

class FiltrUpd final : public WINDOWMANAGER {
public:
    // Without `criteria` only the name changes.
    FiltrUpd(text listKey, const Record& criteria)
        : WINDOWMANAGER("FiltrAplikacji_Upd", "Zapis filtra"), listKey(listKey), criteria(criteria)
    {
        edits(MDF);
        layout(column(form(Name), Buttons));
    }
private:
    byte check()
    {
        if (one<bool>("select 1 from TORVAN_DEFINICJA_FILTRA where NAZWA_KONTEKSTU={} and NAZWA={} and ID_FILTRA<>{}", listKey, MDF.NAZWA,
                      std::int64_t(MDF.ID_FILTRA)))
            return refuse("Filtr o tej nazwie już istnieje!", Name);
        MDF.NAZWA_KONTEKSTU = listKey;
        if (Request == insertRecord) MDF.ID_UZYTKOWNIKA = GLO::ID_UZYTKOWNIKA;
        if (criteria) MDF.GRUPA = GRUPADOXML(criteria);
        return goOn;
    }

    std::string listKey;
    Record criteria;
    Entry Name{*this, "&Nazwa filtra", MDF.NAZWA, {.required = true, .width = 40}};
    FormButtons Buttons{*this, &FiltrUpd::check};
};

void renameFilter() { FiltrUpd{MDF.NAZWA_KONTEKSTU, {}}.Run(); }

}

void FILTRAPLIKACJI_UPD(text listKey, const Record& criteria)
{
    Field id = criteria.field(idField);
    if (GLOBALREQUEST != changeRecord || !id || MDF.read(id.asNumber()) != 0 || MDF.NAZWA_KONTEKSTU != listKey) {
        MDF.clear();
        GLOBALREQUEST = insertRecord;
    }
    if (FiltrUpd{listKey, criteria}.Run() == completed && id) id.set(toValue(MDF.ID_FILTRA));
}

void LISTAFILTROWAPLIKACJI_BRW(text listKey, const Record& criteria)
{
    if (GLOBALREQUEST == loadFilter) GLOBALREQUEST = selectRecord;
    bool choosing = GLOBALREQUEST == selectRecord;
    Picker list{
        "ListaFiltrowAplikacji_Brw",
        "Zapisane filtry",
        MDF,
        {{"Nazwa", MDF.NAZWA}},
        {.sorts = {{"nazwa", {MDF.NAZWA}}}, .filter = sqlText("A.NAZWA_KONTEKSTU={}", listKey), .form = {forEverybody, renameFilter}}};
    list.Buttons.Insert.hidden = true;
    list.Rows.emptyText = "Brak zapisanych filtrów. Zapisuje się je w oknie filtra.";
    if (list.Run() != completed || !choosing) return;
    criteria.clear();  // a field that the filter is too old to know must not keep its last value
    XMLDOGRUPY(MDF.GRUPA, criteria);
    Period::renewAll(criteria);
    if (Field id = criteria.field(idField)) id.set(toValue(MDF.ID_FILTRA));
}
