#include "platform/common/tasks.hpp"
#include "platform/kadris/window.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/nostrel_zadanie.hpp"

namespace {
class TaskForm final : public WINDOWMANAGER {
public:
    TaskForm() : WINDOWMANAGER("Nostrel_Upd", "Zadanie")
    {
        edits(ZAD);
        layout(column(form(Subject, row(Day, Hour, stretch()), Employee, Contractor, Description, Done), Buttons));
    }
private:
    byte Init() override { return Request == viewRecord || mayOrWarned("EZadania") ? WINDOWMANAGER::Init() : notifyLevel; }

    void PrimeFields() override
    {
        if (!ZAD.DATA) ZAD.DATA = TODAY();
        if (!ZAD.ID_PRACOWNIKA) ZAD.ID_PRACOWNIKA = GLO::ID_PRACOWNIKA;
    }

    void Open() override
    {
        WINDOWMANAGER::Open();
        Employee.setChoices(choicesOf(sqlText(
            "select NAZWISKO+' '+IMIE_1, ID_PRACOWNIKA from PRACOWNIK where ID_FIRMY={} order by NAZWISKO, IMIE_1", GLO::ID_FIRMY)));
        contractor = one<std::string>("select NAZWA from KONTRAHENT where ID_KONTRAHENTA={}", ZAD.ID_KONTRAHENTA);
        Contractor.hidden = contractor.empty();
    }

    std::string contractor;
    Entry Subject{*this, "&Temat", ZAD.TEMAT, {.required = true, .width = 50}};
    DateEntry Day{*this, "T&ermin", ZAD.DATA, {.required = true}};
    Entry Hour{*this, "&Godzina", ZAD.GODZINA};
    DropList Employee{*this, "&Pracownik", ZAD.ID_PRACOWNIKA};
    Entry Contractor{*this, "Kontrahent", contractor, {.readOnly = true, .skipped = true, .width = 50}};
    Memo Description{*this, "&Opis", ZAD.OPIS, {.lines = 5, .width = 50}};
    Check Done{*this, "Z&robione", ZAD.WYKONANE};
    FormButtons Buttons{*this};
};

class TaskSettings final : public WINDOWMANAGER {
public:
    TaskSettings() : WINDOWMANAGER("NostrelKonfig", "Zadania NOSTREL") { layout(column(AfterMailing, Buttons)); }
private:
    int32 afterMailing = settingNumber("u", "nostrelkonfgensms");
    Check AfterMailing{*this, "&Twórz zadanie po każdej wysyłce SMS", afterMailing};
    FormButtons Buttons{*this, [this] { USTAWPARAMKONF("u", "nostrelkonfgensms", std::to_string(afterMailing)); }};
};
}

void editTask()
{
    const bool deleting = GLOBALREQUEST == deleteRecord;
    const ref id = ZAD.ID_ZADANIA;
    if (TaskForm().Run() == completed && deleting) runOrWarn("delete from NOSTREL_INTER_KONTAKT where ID_ZADANIA={}", id);
}

void NOSTREL_DODAJ_SRC(date day, int32 clock, ref employee)
{
    const NewTask given = GENNOSTREL;
    ZAD.clear();
    ZAD.DATA = day;
    ZAD.GODZINA = clock;
    ZAD.ID_PRACOWNIKA = employee;
    ZAD.ID_KONTRAHENTA = given.ID_KONTRAHENTA;
    ZAD.TEMAT = given.TEMAT;
    ZAD.OPIS = given.OPIS;
    GLOBALREQUEST = insertRecord;
    if (TaskForm().Run() == completed && given.ID_KONTAKTU)
        runOrWarn("insert into NOSTREL_INTER_KONTAKT (ID_ZADANIA, ID_KONTAKTU) values ({},{})", ZAD.ID_ZADANIA, given.ID_KONTAKTU);
}

void NOSTRELKONFIG(byte) { TaskSettings().Run(); }
