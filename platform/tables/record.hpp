// Record buffers: one a thread, with the operations of their table.
#pragma once
#include "platform/engine/schema.hpp"
#include "platform/engine/server.hpp"

// The codes of a column are an `enum` beside it, and stand in statements as any value.
template <class E>
requires std::is_enum_v<E> && std::is_convertible_v<E, std::int64_t> Value toValue(E code) { return std::int64_t(code); }

// Reads and writes the rows of one table through one buffer. Failures answer 90 and leave their text in
// FILEERRORMSG.
class FILEMANAGER {
public:
    FILEMANAGER(Record buffer, const TableInfo& (*table)(), const char* prefix);
    ~FILEMANAGER();
    FILEMANAGER(const FILEMANAGER&) = delete;
    FILEMANAGER& operator=(const FILEMANAGER&) = delete;

    const TableInfo& table() const { return table_ ? *table_ : *(table_ = &describe()); }
    text prefix() const { return prefix_; }
    Record record() const { return buffer; }
    Field id() const;                                                                       // the row's own id
    std::string source() const { return name.empty() ? std::string(table().name) : name; }  // what statements read
    void SETNAME(text table);                                                               // another table of the same shape

    // The row whose named fields equal those of the buffer; without names its own id. 0 = found, 35 = no such
    // row, which leaves the buffer as it was.
    template <class... Fields> byte fetch(Fields&... fields) { return fetchBy({Field(fields)...}); }
    byte read(ref id);
    // The rows whose named fields equal those of the buffer, in the order of their ids: set(JED.ID_FIRMY); while (!next()) …
    template <class... Fields> void set(Fields&... fields) { walkBy({Field(fields)...}); }
    byte next();  // 0 = a row, 1 = end, 90 = failed

    void clear();  // empty, with the defaults of the dictionary
    // After both the buffer holds the row as it is stored, with its id and what the database has filled in.
    byte insert();
    byte update();  // writes what differs from the row as it was last read
    byte remove();
    short saveBuffer();
    void restoreBuffer(short);  // and forgets the copy
    void keep();                // the present content counts as read
private:
    byte fetchBy(std::vector<Field>);
    void walkBy(std::vector<Field>);
    std::string selection(const std::string& condition) const;
    std::string identity(const std::vector<Value>& row) const;
    std::string target() const;
    bool holdsRowAsRead() const;
    bool load(const std::string& condition);
    void take(const std::vector<Value>& row);
    Record buffer;
    const TableInfo& (*describe)();
    mutable const TableInfo* table_ = nullptr;
    const char* prefix_;
    std::string name;
    std::vector<Value> asRead;
    std::vector<std::vector<Value>> saved;
    Rows walk;
    std::size_t walked = 0;
};

template <class T> class Buffer : public T, public FILEMANAGER {
public:
    using FILEMANAGER::table;
    explicit Buffer(const char* prefix) : FILEMANAGER(Record(static_cast<T&>(*this)), &tableOf<T>, prefix) {}
    Buffer& operator=(const T& row)
    {
        static_cast<T&>(*this) = row;
        return *this;
    }
    Buffer& operator=(const Buffer& other)
    {
        static_cast<T&>(*this) = other;
        return *this;
    }
};

std::string& fileError();  // this thread's last failure, in SQL or a file manager
std::string FILEERRORMSG();

// This thread's buffer by its prefix, null when there is none.
FILEMANAGER* bufferNamed(text prefix);
const FILEMANAGER* bufferOf(const Field&);  // that has this field among its own

struct BufferRegistration {
    BufferRegistration(const char* prefix, FILEMANAGER& (*buffer)());
};
// The build writes this line for every name that a table's header declares: extern thread_local Buffer<Jednostka> JED, JED1;
#define BUFFER(TYPE, NAME)                                                                                                                 \
    thread_local Buffer<TYPE> NAME{#NAME};                                                                                                 \
    static const BufferRegistration registeredBuffer##NAME                                                                                 \
    {                                                                                                                                      \
#NAME, []() -> FILEMANAGER& { return NAME; }                                                                                       \
    }
