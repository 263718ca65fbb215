// Several programs work on one file. Each open Server is one of them, and is known to run until it closes or dies.
// Statements can ask too:
//   this_program()        its number, which no other ever had
//   runs_elsewhere(N)     1 while N is another program that runs
//   written_by_window()   1 in a window's own statement, 0 in a procedure
//   held_by(NAME)         before a trigger's `raise`: its refusal names who has the row open
//   unsaved_form()        "ARTYKUL 15" on the thread of an open form that changes rows before it is saved, else empty
//
// Locks: SEMAFOR names the user; triggers (tables/blokada.hpp) note which running program holds the row and keep all others off its lock. A
// procedure that goes on with a row that is locked already calls `holdHere` (procedures/common/holders.hpp). What a dead program left is
// taken up at its user's next login, or by an administrator (procedures/sessions/).
//
// Looking never waits: a procedure takes the write lock with its first write, and starts over if another program was quicker, so up to that
// write it must do nothing outside the database. Marks (ZAZNACZONE) live in the program, not in the file, and so do the views over them; no
// trigger can name them. A long job writes in batches with `letOthersWrite` between them, or tells the user beforehand that others must
// wait.
#pragma once
#include "platform/engine/server.hpp"

// Whether another program has committed anything since this was last asked.
bool changedElsewhere(Server&);

// For what is not worth waiting for, such as the place of a window: the statements run together, now if nobody else is writing, else
// with a later call or when the database closes. Throws only for other failures.
void writeWhenFree(Server&, std::vector<std::string> statements);

// For work that can as well be done later: a transaction of its own now, or nothing while this or another program is writing.
void writeIfFree(Server&, const std::function<void()>& work);

// As `atomic`, but takes the write lock only with the first write, so that work which only reads waits for nobody, and nobody for it.
// Up to that write the work may run twice.
void lockingLate(Server&, const std::function<void()>& work);

// Between the transactions of a long job: lets the programs that wait have their turn.
void letOthersWrite();

// While it lives, statements count as a window's.
class ByWindow {
public:
    explicit ByWindow(Server&);
    ~ByWindow();
    ByWindow(const ByWindow&) = delete;
private:
    Server& db;
};
bool isByWindow(Server&);  // also in a procedure that a window called

// While it lives, triggers note what its thread changes in the rows that hang on an article or a contractor (tables/t_kartoteka.hpp).
class UnsavedForm {
public:
    UnsavedForm(text table, ref row);
    ~UnsavedForm();
    UnsavedForm(const UnsavedForm&) = delete;
    static std::string nameOf(text table, ref row);
private:
    const std::string outer;
};

// Whether the path lies on a file system of another machine, by a table of mounts in the form of /proc/self/mounts.
bool isOnNetwork(const std::string& path, const std::string& mounts = "/proc/self/mounts");
