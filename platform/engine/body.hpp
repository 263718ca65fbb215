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

}

struct Server::Body {
    std::string file;
    engine::Connection connection;
    std::unordered_map<std::string, engine::Statement> prepared;  // by shape; one that runs is taken out meanwhile
    int depth = 0;                                                // of `atomic`
    int writing = 0;                                              // statements under way that write
    bool durable = false;
    std::int64_t changes = 0;
    ref lastId;
    std::exception_ptr thrown;  // by a function that SQLite called, until its statement has ended
    std::chrono::steady_clock::time_point waitingSince;

    sqlite3* handle() const { return connection.get(); }
    engine::Statement prepare(text sqliteText);
    Rows step(sqlite3_stmt*);
    Rows native(const std::string& sqliteText);  // not translated, not kept
    void control(const char* sqliteText);        // begin, commit and their kin
    [[noreturn]] void fail(text sql);
};

namespace engine {

// files.cpp
void open(Server&);
std::string failureText(sqlite3*, const std::string& file, text sql);

// schema.cpp
void bringUpToDate(Server&);
constexpr int applicationId = 0x54525641;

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
