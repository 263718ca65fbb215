// What the engine's own sources share.
#pragma once
#include "platform/engine/server.hpp"
#include "platform/engine/tokens.hpp"
#include <chrono>
#include <sqlite3.h>

namespace engine {

struct Closer {
    void operator()(sqlite3* connection) const { sqlite3_close_v2(connection); }
    void operator()(sqlite3_stmt* statement) const { sqlite3_finalize(statement); }
};
using Connection = std::unique_ptr<sqlite3, Closer>;
using Statement = std::unique_ptr<sqlite3_stmt, Closer>;

constexpr std::chrono::microseconds nap{250};  // between two tries for the write lock

// This program among those that have the file open.
class Presence {
public:
    Presence();
    ~Presence();
    Presence(const Presence&) = delete;
    void watch(const std::string& file);  // from here on it sees the others
    void announce();                      // and from here on they see it
    std::int64_t number() const { return own; }
    int file() const { return descriptor; }  // the one that was opened, wherever it is now
    bool runsElsewhere(std::int64_t program) const;
    bool anyOtherRuns() const;
    bool isFileHeld() const;                           // by anything that reads it through SQLite
    bool isIndexHeld(const std::string& index) const;  // that of a log
    // One program at a time does what is to be done once.
    class Turn {
    public:
        explicit Turn(const Presence&);
        ~Turn();
        Turn(const Turn&) = delete;
    private:
        int descriptor;
    };
private:
    std::int64_t own;
    int descriptor = -1;
};

class Counted {
public:
    explicit Counted(int& counter) : counter(++counter) {}
    ~Counted() { --counter; }
private:
    int& counter;
};

}

struct Server::Body {
    std::string file;
    engine::Presence presence;  // outlives the connection
    engine::Connection connection;
    std::unordered_map<std::string, engine::Statement> prepared;  // by shape; empty while it runs
    engine::Tokens tokens;                                        // of the last statement: room for those of the next
    int depth = 0;                                                // of `atomic`
    int writing = 0;                                              // statements under way that write
    int procedures = 0;                                           // under way, one inside the other
    int byWindow = 0;
    bool tentative = false;  // the transaction has asked for no lock, and starts over if it cannot write at once
    bool durable = false;
    std::string heldBy;                  // of a trigger's refusal under way
    std::vector<std::string> notices;    // what inner procedures were `Done` with
    std::vector<std::string> postponed;  // statements of `writeWhenFree`
    std::int64_t dataVersion = 0;
    std::int64_t changes = 0;
    std::int64_t changesBesides = 0;  // by postponed statements, which no list shows
    ref lastId;
    std::exception_ptr thrown;  // by a function that SQLite called, until its statement has ended
    std::chrono::steady_clock::time_point waitingSince;
    std::uint32_t changeCounter = 0;             // as last seen in the file's header
    std::uint64_t logInode = 0, indexInode = 0;  // of the file's log and its index
    bool logMayEnd = false;                      // what it holds may go into the file after this transaction

    bool onDisk() const { return file != ":memory:"; }
    sqlite3* handle() const { return connection.get(); }
    bool isWindowsOwn() const { return byWindow > 0 && procedures == 0; }
    engine::Statement prepare(text sqliteText);
    Rows step(sqlite3_stmt*);
    Rows native(const std::string& sqliteText);  // not kept; only the names of codes are translated
    Rows control(const char* sqliteText);        // begin, commit and their kin
    [[noreturn]] void fail(text sql);
};

namespace engine {

// server.cpp
bool unlessOthersWrite(Server&, const std::function<void()>& work);  // false = nothing was done

// programs.cpp
bool tellOpening(text what, bool waits = false);  // false = nobody waits for it
void addProgramFunctions(Server::Body&);
void writePostponed(Server&);

// files.cpp
void noteDamage(const std::string& file, const std::string& why = "");  // tells all programs, until the file proves sound at an opening
std::string notedDamage(const std::string& file);
bool isNotedDamaged(const std::string& file);
std::string damagedText(const std::string& file);
void keepCopy(sqlite3* source, const std::string& copy);  // as last committed, whole or not at all
Connection connect(const std::string& file);
void open(Server&);
std::string failureText(sqlite3*, const std::string& file, text sql);

// replaced.cpp
std::string faultOfFile(Server::Body&);  // why it takes nothing any more; empty = it does
std::string faultOfLog(Server::Body&);   // the same of what was written last; only for who writes, or can't read
void outdateCopies(Server&);             // so that one is told from the open file when it is put over it
void keepLog(Server::Body&);             // last in each transaction that writes; after its commit comes
void endLog(Server::Body&);              // in place of SQLite's own checkpoints
bool isLogOfFile(const Server::Body&);   // false = they were copied at different moments; while no program runs
std::uint64_t inodeOf(const std::string& file);

// schema.cpp
bool isSortedAsHere(Server::Body&);  // by the collation of this machine
void bringUpToDate(Server&);
void joinOthers(Server::Body&);  // from here on they see this program, unless one has just made the file too new for it
void makeOwnTables(Server::Body&);
constexpr int firstApplicationId = 0x54525641, mostEditions = 10000;  // a file's application id is the first plus its edition

// builtins.cpp, like.cpp
void addBuiltins(sqlite3*);
void addLike(sqlite3*);
text textOf(sqlite3_value*);
Value valueOf(sqlite3_value*);
void answer(sqlite3_context*, const Value&);
constexpr int pure = SQLITE_UTF8 | SQLITE_DETERMINISTIC | SQLITE_INNOCUOUS;

// functions.cpp
void addRegisteredFunctions(Server&);
void checkTableFunction(text name, std::size_t arguments);  // other names pass

// procedures.cpp
bool isCall(const Tokens&);
Rows runCall(Server&, const Tokens&, const Server::Bound&);
void checkCall(const Tokens&);

}
