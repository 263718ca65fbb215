// Operations that the company adds to lists: choosing one, their menu items and their editor.
#include "platform/common/dialogs/editors.hpp"
#include "platform/common/extensions/definitions.hpp"
#include "platform/kadris/browse.hpp"
#include "platform/services/conditions.hpp"
#include "platform/services/extensions/operations.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/operacja_dodatkowa.hpp"

namespace {

BUFFER(OperacjaDodatkowa, OPD);

constexpr text listChoices = "Artykuły|#ART_BRW|Kontrahenci|#KONTR_BRW|Dokumenty magazynowe|#DOKMAG_BRW"
                             "|Pozycje dokumentu magazynowego|#POZ_DOKMAG"
                             "|Dokumenty handlowe|#DOKHAN_BRW|Pozycje dokumentu handlowego|#POZ_DOKHAN|Zamówienia|#ZAM_BRW"
                             "|Pozycje zamówienia|#POZ_ZAM|Program lojalnościowy|#PROGRAM_LOJAL";

// "druk ety" means "Drukowanie etykiet".
std::string holdingEachWord(text typed)
{
    Conditions all;
    for (const std::string& word : split(typed, ' ')) all.when(!word.empty(), "A.NAZWA like {}", "%" + likeEscaped(word) + "%");
    return all.sql();
}

class OperationForm final : public WINDOWMANAGER {
public:
    OperationForm() : WINDOWMANAGER("Operacja_Dodatkowa_Upd", "Operacja dodatkowa")
    {
        edits(OPD);
        Shortcut.setChoices(digitKeys(Key::Ctrl));
        layout(column(form(Name, Code, Shortcut), Script, ScriptHint, LockHint, row(Unmark, Reload, stretch()), Buttons));
    }
private:
    void PrimeFields() override
    {
        OPD.KOD = "WLASNA_" + std::to_string(one<int32>("select max(ID_OPERACJI) from OPERACJA_DODATKOWA") + 1);
        OPD.ODSWIEZ_LISTE = 1;
    }

    byte check()
    {
        std::string others =
            sqlText("select 1 from OPERACJA_DODATKOWA where KONTEKST={} and ID_OPERACJI<>{}", OPD.KONTEKST, std::int64_t(OPD.ID_OPERACJI));
        if (one<bool>(others + sqlText(" and KOD={}", OPD.KOD))) return refuse("Ten kod ma już inna operacja tej listy!", Code);
        if (OPD.KLAWISZ && one<bool>(others + sqlText(" and KLAWISZ={}", OPD.KLAWISZ)))
            return refuse("Ten klawisz ma już inna operacja tej listy!", Shortcut);
        return goOn;
    }

    Entry Name{*this, "&Nazwa", OPD.NAZWA, {.required = true, .width = 50}};
    Entry Code{*this, "&Kod", OPD.KOD, {.required = true, .width = 30}};
    DropList Shortcut{*this, "K&lawisz", OPD.KLAWISZ};
    Memo Script{*this, "&Treść SQL, wykonywana dla każdego zaznaczonego zapisu", OPD.TRESC, {.lines = 10, .required = true, .width = 90}};
    Label ScriptHint{*this, scriptHint};
    Label LockHint{*this, "Dopóki treść zapisuje zmiany, inne stanowiska czekają. Wiele zapisów zmieniaj przez zaznaczenie."};
    Check Unmark{*this, "Po wykonaniu &usuń zaznaczenie", OPD.KASUJ_ZAZNACZENIE};
    Check Reload{*this, "Po wykonaniu &odśwież listę", OPD.ODSWIEZ_LISTE};
    FormButtons Buttons{*this, &OperationForm::check};
};

// Realizing an order is the daily work of its list, so it leads the others.
constexpr text isRealization = "A.KOD like '%ZAM_R'";

class Operations final : public WINDOWMANAGER {
public:
    explicit Operations(text listKey) : WINDOWMANAGER("Operacje_Dodatkowe", "Operacje dodatkowe"), listKey(listKey)
    {
        Owner.hidden = Request == selectRecord;
        if (may(extensionsRight)) Defined.form = {only(extensionsRight), [] { OperationForm{}.Run(); }};
        Buttons.Insert.hidden = Buttons.Change.hidden = Buttons.Delete.hidden = !Defined.form;
        Buttons.Select.caption = "&Wykonaj";
        Sort.Order.hidden = Sort.Direction.hidden = true;
        Sort.kept = false;
        Defined.emptyText = "Brak operacji dodatkowych";
        layout(column(row(Owner, Sort, stretch()), Defined, Buttons));
    }
private:
    void Open() override
    {
        WINDOWMANAGER::Open();
        Defined.locateWhere(isRealization);
    }
    void fill(Row&) { shortcut = OPD.KLAWISZ ? keyName(OPD.KLAWISZ) : ""; }

    Text<30> listKey;
    std::string shortcut;
    DropList Owner{*this, "&Lista", listKey, listChoices, {.key = Key::F6}};
    Browse Defined{*this,
                   OPD,
                   {{"Nazwa", OPD.NAZWA}, {"Klawisz", shortcut, "", 10}},
                   {.sorts = {{.name = "nazwa", .fields = {OPD.NAZWA}, .locator = Locator::Contains, .search = holdingEachWord}},
                    .range = {{OPD.KONTEKST, listKey}},
                    .row = &Operations::fill}};
    SortBox Sort{*this, Defined};
    ListButtons Buttons{*this, Defined};
};

}

std::string OPERACJE_DODATKOWE(text listKey)
{
    GLOBALREQUEST = selectRecord;
    return Operations{listKey}.Run() == completed ? std::string(OPD.KOD) : "";
}

void editAdditionalOperations()
{
    if (mayOrWarned(extensionsRight)) Operations{"ART_BRW"}.Run();
}

void POPUPADDOPERACJEDODATKOWE(text listKey, POPUPCLASS& popup)
{
    auto defined = records<OperacjaDodatkowa>("select KOD, NAZWA, KLAWISZ from OPERACJA_DODATKOWA A where KONTEKST={} order by not "
                                                  + std::string(isRealization) + ", NAZWA",
                                              listKey);
    if (!defined.empty()) popup.ADDITEM("Operacje dodatkowe", "OperacjeDodatkowe", 1);
    for (const OperacjaDodatkowa& operation : defined)
        popup.ADDITEM(operation.NAZWA, operation.KOD, 2).key = operation.KLAWISZ ? keyName(operation.KLAWISZ) : "";
    popup.separator();
}
