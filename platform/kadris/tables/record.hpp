// Record buffers: one a thread, with the operations of their table.
#pragma once
#include "platform/server/engine/schema.hpp"
#include "platform/server/engine/server.hpp"

// Reads and writes the rows of one table through one buffer. Failures answer 90 and leave their text in
// FILEERRORMSG.
class FILEMANAGER {
public:
    FILEMANAGER(Record buffer, const TableInfo& (*table)(), const char* prefix);
    FILEMANAGER(const FILEMANAGER&) = delete;
    FILEMANAGER& operator=(const FILEMANAGER&) = delete;
    ~FILEMANAGER();

    const TableInfo& table() const { return table_ ? *table_ : *(table_ = &describe()); }
    text prefix() const { return prefix_; }
    Record record() const { return buffer; }
    Field id() const;                                // the row's own id
    void SETNAME(text table);                        // another table of the same shape

    // The row whose named fields equal those of the buffer; without names its own id. 0 = found. What is not
    // found leaves the buffer as it was.
    template <class... Fields> byte fetch(Fields&... fields) { return fetchBy({Field(fields)...}); }
    byte read(ref id);
    // Rows in the order of the fields, those before `fixed` equal to the buffer's: set(JED.ID_FIRMY); while (!next()) …
    template <class... Fields> void set(Fields&... fields) { walkBy({Field(fields)...}); }
    byte next();                                     // 0 = a row, 1 = end, 90 = failed

    void clear();                                    // empty, with the defaults of the dictionary
    byte insert();                                   // brings back the id
    byte update();                                   // writes what differs from the row as it was last read
    byte remove();
    short saveBuffer();
    bool sameAsBuffer(short) const;
    void restoreBuffer(short);                       // and forgets the copy
    void keep();                                     // the present content counts as read
private:
    byte fetchBy(std::vector<Field>);
    void walkBy(std::vector<Field>);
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
    Buffer& operator=(const T& row) { static_cast<T&>(*this) = row; return *this; }
    Buffer& operator=(const Buffer& other) { static_cast<T&>(*this) = other; return *this; }
};

std::string& fileError();                            // this thread's last failure, in SQL or a file manager
std::string FILEERRORMSG();

// The buffer of this thread that holds the field, null when it stands elsewhere; and this thread's buffer by its
// prefix, null when there is none.
const FILEMANAGER* bufferOf(const Field&);
FILEMANAGER* bufferNamed(text prefix);

struct BufferRegistration { BufferRegistration(const char* prefix, FILEMANAGER& (*buffer)()); };
// A buffer without a table of its own.
#define BUFFER(TYPE, NAME) \
    thread_local Buffer<TYPE> NAME{#NAME}; \
    static const BufferRegistration registered##NAME{#NAME, []() -> FILEMANAGER& { return NAME; }}
#define BUFFERS_1(T, A) BUFFER(T, A)
#define BUFFERS_2(T, A, ...) BUFFER(T, A); BUFFERS_1(T, __VA_ARGS__)
#define BUFFERS_3(T, A, ...) BUFFER(T, A); BUFFERS_2(T, __VA_ARGS__)
#define BUFFERS_4(T, A, ...) BUFFER(T, A); BUFFERS_3(T, __VA_ARGS__)
#define BUFFERS_5(T, A, ...) BUFFER(T, A); BUFFERS_4(T, __VA_ARGS__)
#define BUFFERS_PICK(A, B, C, D, E, NAME, ...) NAME
// In the table's own source; the header declares them: extern thread_local Buffer<Jednostka> JED, JED1;
#define BUFFERS(TYPE, ...) TABLE(TYPE); BUFFERS_PICK(__VA_ARGS__, BUFFERS_5, BUFFERS_4, BUFFERS_3, BUFFERS_2, BUFFERS_1)(TYPE, __VA_ARGS__)
