#include "platform/nostrel/tasks.hpp"
#include "platform/kadris/tables/nostrel_zadanie.hpp"
#include "platform/kadris/window.hpp"
#include "platform/vestran/sql.hpp"

namespace {
class TaskForm final : public WINDOWMANAGER {
public:
    explicit TaskForm(Buffer<NostrelZadanie>& task) : WINDOWMANAGER("Nostrel_Upd", "Zadanie"), task(task)
    {
        edits(task);
        layout(column(form(Subject, row(Day, Hour, stretch()), Employee, Contractor, Description, Done), Buttons));
    }
private:
    void PrimeFields() override
    {
        if (!task.DATA) task.DATA = TODAY();
        if (!task.ID_PRACOWNIKA) task.ID_PRACOWNIKA = GLO::ID_PRACOWNIKA;
    }

    void Open() override
    {
        WINDOWMANAGER::Open();
        Employee.setChoices(choicesOf(sqlText(
            "select NAZWISKO+' '+IMIE_1, ID_PRACOWNIKA from PRACOWNIK where ID_FIRMY={} order by NAZWISKO, IMIE_1", GLO::ID_FIRMY)));
        contractor = one<std::string>("select NAZWA from KONTRAHENT where ID_KONTRAHENTA={}", task.ID_KONTRAHENTA);
        Contractor.hidden = contractor.empty();
    }

    Buffer<NostrelZadanie>& task;
    std::string contractor;
    Entry Subject{*this, "&Temat", task.TEMAT, {.required = true, .width = 50}};
    DateEntry Day{*this, "T&ermin", task.DATA, {.required = true}};
    Entry Hour{*this, "&Godzina", task.GODZINA};
    DropList Employee{*this, "&Pracownik", task.ID_PRACOWNIKA};
    Entry Contractor{*this, "Kontrahent", contractor, {.readOnly = true, .skipped = true, .width = 50}};
    Memo Description{*this, "&Opis", task.OPIS, {.lines = 5, .width = 50}};
    Check Done{*this, "Z&robione", task.WYKONANE};
    FormButtons Buttons{*this};
};
}

void editTask(Buffer<NostrelZadanie>& task)
{
    const bool deleting = GLOBALREQUEST == deleteRecord;
    const ref id = task.ID_ZADANIA;
    if (TaskForm(task).Run() == completed && deleting) runOrWarn("delete from NOSTREL_INTER_KONTAKT where ID_ZADANIA={}", id);
}

void NOSTREL_DODAJ_SRC(date day, int32 clock, ref employee)
{
    const NewTask given = GENNOSTREL;
    Buffer<NostrelZadanie> task{"NOWEZAD"};
    task.DATA = day;
    task.GODZINA = clock;
    task.ID_PRACOWNIKA = employee;
    task.ID_KONTRAHENTA = given.ID_KONTRAHENTA;
    task.TEMAT = given.TEMAT;
    task.OPIS = given.OPIS;
    GLOBALREQUEST = insertRecord;
    if (TaskForm(task).Run() == completed && given.ID_KONTAKTU)
        runOrWarn("insert into NOSTREL_INTER_KONTAKT (ID_ZADANIA, ID_KONTAKTU) values ({},{})", task.ID_ZADANIA, given.ID_KONTAKTU);
}
