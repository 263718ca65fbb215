#include "platform/common/tasks.hpp"
#include "host/core/windows/contractorwindow.hpp"
#include "host/core/windows/windows.hpp"
#include "platform/tables/kontrahent.hpp"
#include "platform/tables/nostrel_zadanie.hpp"
#include "platform/tables/pracownik.hpp"

namespace {
class Tasks final : public ContractorWindow {
public:
    Tasks() : ContractorWindow("Nostrel_Brw", "Zadania", "NOSTREL")
    {
        Rows.emptyText = "Brak zadań";
        Rows.Popup.add(Done);
        Buttons.needRows({&Done});
        onKey(Key::F5, [this] { Rows.reload(); });
        layout(column(row(Sort, stretch(), OnlyOpen), Rows, Description,
                      row(Buttons.Insert, Buttons.Change, Buttons.Delete, Done, stretch(), Buttons.Close)));
    }
private:
    void Reset() override
    {
        Rows.setFilter(sqlText("coalesce(B.ID_FIRMY, C.ID_FIRMY, {})={}", GLO::ID_FIRMY, GLO::ID_FIRMY), "company");
        Rows.setFilter(ofContractor("A.ID_KONTRAHENTA"), "contractor");
        Rows.setFilter(onlyOpen ? "A.WYKONANE=0" : "", "open");
    }

    void fill(Row& row)
    {
        state = ZAD.WYKONANE ? "tak" : "";
        if (!ZAD.WYKONANE && ZAD.DATA < TODAY()) row.colour = rgb(192, 0, 0);
    }

    void edit()
    {
        if (GLOBALREQUEST == insertRecord) ZAD.ID_KONTRAHENTA = contractor;
        editTask();
    }

    void toggleDone()
    {
        if (!mayOrWarned("EZadania")) return;
        if (runOrWarn("update NOSTREL_ZADANIE set WYKONANE={} where ID_ZADANIA={}", !ZAD.WYKONANE, ZAD.ID_ZADANIA)) Rows.reload();
    }

    byte onlyOpen = 1;
    std::string state;
    Browse Rows{*this,
                ZAD,
                {{"Termin", ZAD.DATA},
                 {"Godzina", ZAD.GODZINA},
                 {"Temat", ZAD.TEMAT, "", 44},
                 {"Kontrahent", KON1.NAZWA, "", 24},
                 {"Pracownik", PRA1.NAZWISKO, "", 16},
                 {"Zrobione", state, "", 8}},
                {.sorts = {{"termin", {ZAD.DATA, ZAD.GODZINA}}, {"temat (intuicja)", {ZAD.TEMAT}, Locator::Contains}},
                 .joins = {{KON1, "B.ID_KONTRAHENTA=A.ID_KONTRAHENTA"}, {PRA1, "C.ID_PRACOWNIKA=A.ID_PRACOWNIKA"}},
                 .row = &Tasks::fill,
                 .form = {only("EZadania"), &Tasks::edit}}};
    SortBox Sort{*this, Rows};
    Check OnlyOpen{*this, "Tylko &niezrobione", onlyOpen};
    Memo Description{*this, "", ZAD.OPIS, {.lines = 3, .readOnly = true, .skipped = true}};
    ListButtons Buttons{*this, Rows};
    Button Done{*this,
                "Z&robione",
                &Tasks::toggleDone,
                {.icon = "32grechk", .key = Key::F4, .tip = "Oznacza zadanie jako zrobione lub cofa to oznaczenie"}};
};
}

void showTasks() { Tasks().Run(); }
