// The database as procedures, functions and the layers above see it. Texts are the system's own SQL; what
// the engine below cannot take as it stands, it rewrites on the way (dialect.hpp).
// A `ref` of 0 is written as null, so "ID_X = {}" then finds no row; "ID_X is {}" finds the rows that have none.
#pragma once
#include "platform/values/fields.hpp"
#include <functional>
#include <memory>
#include <source_location>
#include <span>
#include <tuple>

// A procedure refuses: all it did is undone, the caller gets error 90 with the text.
struct Refusal : std::runtime_error {
    using runtime_error::runtime_error;
    Refusal(text t) : runtime_error(std::string(t)) {}
    // What a caller may go by, since nothing hangs on the words.
    enum Kind : byte {
        other,
        held  // somebody has the record open
    };
    Refusal(Kind kind, text t) : runtime_error(std::string(t)), kind(kind) {}
    Kind kind = other;
};
// The work stays, and the caller still gets error 90 with the text.
struct Done : std::runtime_error {
    using runtime_error::runtime_error;
    Done(text t) : runtime_error(std::string(t)) {}
};
// The database itself failed: a broken text, a unique key taken, a full disk.
struct DatabaseError : std::runtime_error {
    using runtime_error::runtime_error;
};

// A result, read whole before the caller goes on.
struct Rows {
    std::vector<std::string> names;
    std::vector<std::vector<Value>> rows;
    int code = 0;  // return code of a procedure
    bool empty() const { return rows.empty(); }
    template <class... V> static Rows of(const V&... values) { return Rows{{}, {{toValue(values)...}}}; }
    template <class... V> void add(const V&... values) { rows.push_back({toValue(values)...}); }
};

class Server {
public:
    // Opens the file, makes it when it is missing, and brings its tables up to date. Throws DatabaseError with
    // a text for the user. ":memory:" keeps nothing.
    explicit Server(const std::string& file);
    ~Server();

    // Any statement or "call NAME(…)". `bound` serves "&name" and "&name[OUT]".
    using Bound = std::function<Value*(text name)>;
    Rows run(text sql, const Bound& bound = {});

    template <class... V> Rows query(text sql, const V&... values) { return run(sqlText(sql, values...)); }
    template <class... T, class... V> std::vector<std::tuple<T...>> select(text sql, const V&... values)
    {
        Rows found = query(sql, values...);
        std::vector<std::tuple<T...>> typed;
        typed.reserve(found.rows.size());
        for (const auto& row : found.rows)
            typed.push_back([&]<std::size_t... I>(std::index_sequence<I...>) {
                return std::tuple<T...>{fromValue<T>(row.at(I))...};
            }(std::index_sequence_for<T...>()));
        return typed;
    }
    // First column of the first row; the empty value when there is none.
    template <class T, class... V> T value(text sql, const V&... values)
    {
        Rows found = query(sql, values...);
        return found.rows.empty() ? T() : fromValue<T>(found.rows[0].at(0));
    }
    // Rows as groups, columns by name.
    template <std::derived_from<Group> G, class... V> std::vector<G> records(text sql, const V&... values)
    {
        Rows found = query(sql, values...);
        std::vector<G> all(found.rows.size());
        for (std::size_t i = 0; i < all.size(); ++i) read(found, i, all[i]);
        return all;
    }
    template <class... V> std::int64_t execute(text sql, const V&... values)  // rows changed
    {
        query(sql, values...);
        return changes();
    }
    // Inserts the fields that the table has, except its own id and kept columns; answers the new id.
    ref insert(text table, const Record& fields);
    template <class... V> Rows call(text procedure, const V&... arguments) { return callWith(procedure, {toValue(arguments)...}); }
    Rows callWith(text procedure, std::vector<Value> arguments);
    // All or nothing; nested ones are part of the outer one. The outermost takes the write lock at once.
    void atomic(const std::function<void()>& work);
    bool inTransaction() const;
    // The transaction under way will survive a power cut; others survive only the end of the program.
    void commitDurably();
    std::int64_t changes() const;  // rows of the last insert, update or delete
    ref lastId() const;            // id that the last insert gave; 0 when it added no row

    // Throws what `run` would for a broken text, an unknown name or a wrong number of arguments, and runs nothing.
    // {} may stand for values.
    void check(text sql);
    void copyTo(const std::string& file);  // the whole database as last committed; replaces the file's content

    static void read(const Rows&, std::size_t row, const Record& into);

    struct Body;  // of the engine's own sources
    Body& body() { return *own; }
private:
    std::unique_ptr<Body> own;
};

Server& database();                         // the one that the program has open; throws when there is none
void useDatabase(std::unique_ptr<Server>);  // null closes it

// The text as a part of a LIKE pattern in which %, _ and [ match themselves: "NAZWA like {}", likeEscaped(typed) + "%".
std::string likeEscaped(text);

// A step that runs before every outermost transaction or statement that changed rows commits: the place to work off
// what triggers have noted. What it throws undoes the whole transaction.
struct BeforeCommit {
    explicit BeforeCommit(void (*step)(Server&));
};

// --- Long calls name their arguments. The group stands in a header, under the procedure's name:
//   struct QZ_Wydaj : Group { static constexpr auto procedure = "QZ_Wydaj"; COLUMN(ref, article); … };
//   runOrWarn(call(QZ_Wydaj{.article = id, .quantity = 3}));
// The compiler refuses a wrong order; an argument that is left out is empty, whatever default its note gives.
// One with the note "out" goes to the variable that is bound under its name.
template <class A> concept NamedCall = std::derived_from<A, Group> && requires { A::procedure; };
std::string callText(text procedure, const std::vector<Value>& arguments);
template <NamedCall A> std::string call(const A& arguments) { return callText(A::procedure, Record(arguments).values()); }

// --- Procedures: arguments are a group in the order of the call. Notes: "optional" may be left out ("optional default 1"),
// "out" is given back to "&name[OUT]".
class Procedure {
public:
    using Body = std::function<Rows(Server&, std::vector<Value>& arguments)>;
    using Place = std::source_location;
    template <class A> Procedure(const char* name, Rows (*body)(Server&, const A&), const Place& source = Place::current())
        : Procedure(name, layoutOf<A>(), wrap<A>(body), source)
    {}
    template <class A> Procedure(const char* name, Rows (*body)(Server&, A&), const Place& source = Place::current())
        : Procedure(name, layoutOf<A>(), wrap<A>(body), source)
    {}
    template <NamedCall A> Procedure(Rows (*body)(Server&, const A&), const Place& source = Place::current())
        : Procedure(A::procedure, body, source)
    {}
private:
    Procedure(const char* name, const Layout& arguments, Body body, const Place& source);
    template <class A, class F> static Body wrap(F body)
    {
        return [body](Server& db, std::vector<Value>& given) {
            A arguments;
            Record record(arguments);
            for (std::size_t i = 0; i < given.size(); ++i) record.field(i).set(given[i]);
            Rows rows = body(db, arguments);
            given = record.values();
            return rows;
        };
    }
};

// --- Functions of SQL texts: const ScalarFunction registered{"NAME", body}; body takes the server and plain values.
class ScalarFunction {
public:
    using Body = std::function<Value(Server&, std::span<const Value>)>;
    template <class R, class... A> ScalarFunction(const char* name, R (*body)(Server&, A...))
        : ScalarFunction(name, sizeof...(A), [body](Server& db, std::span<const Value> given) {
              return [&]<std::size_t... I>(std::index_sequence<I...>) { return toValue(body(db, fromValue<std::decay_t<A>>(given[I])...)); }
              (std::index_sequence_for<A...>());
          })
    {}
private:
    ScalarFunction(const char* name, int arguments, Body body);
};
// Stands in "from NAME(…)"; columns are named in the order of the rows: "id_art, ilosc".
class TableFunction {
public:
    using Body = std::function<Rows(Server&, std::span<const Value>)>;
    template <class... A> TableFunction(const char* name, const char* columns, Rows (*body)(Server&, A...))
        : TableFunction(name, columns, sizeof...(A), [body](Server& db, std::span<const Value> given) {
              return [&]<std::size_t... I>(std::index_sequence<I...>) { return body(db, fromValue<std::decay_t<A>>(given[I])...); }
              (std::index_sequence_for<A...>());
          })
    {}
private:
    TableFunction(const char* name, const char* columns, int arguments, Body body);
};
