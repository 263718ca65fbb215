#include "platform/tables/record.hpp"
#include "platform/engine/programs.hpp"
#include <algorithm>
#include <map>

namespace {

constexpr byte done = 0, atEnd = 1, noSuchRow = 35, failed = 90;
constexpr auto rowIsGone = "Zapis nie istnieje. Mógł zostać usunięty przez innego użytkownika.";

std::map<std::string, FILEMANAGER& (*)()>& buffersByPrefix()
{
    static std::map<std::string, FILEMANAGER& (*)()> all;
    return all;
}

// Those that this thread has touched.
std::vector<const FILEMANAGER*>& buffersInUse()
{
    thread_local std::vector<const FILEMANAGER*> all;
    return all;
}

template <class Work> byte attempt(Work work)
{
    try {
        ByWindow byWindow(database());
        return work();
    } catch (const std::runtime_error& failure) {
        fileError() = failure.what();
        return failed;
    }
}

void append(std::string& list, text separator, text item)
{
    if (!list.empty()) list += separator;
    list += item;
}

std::string equation(const ColumnInfo& column, const Value& value)
{
    return std::string(column.name) + "=" + literalOf(storedValue(column, value));
}

// As a condition: a field that holds none finds the rows that have none.
std::string equality(const ColumnInfo& column, const Value& value)
{
    bool none = std::holds_alternative<std::monostate>(storedValue(column, value));
    return none ? std::string(column.name) + " is null" : equation(column, value);
}

std::size_t placeOf(const TableInfo& table, const ColumnInfo& column) { return std::size_t(&column - table.layout->columns.data()); }

// What tells one row from the others: its id, else a unique key, else all that it holds.
std::vector<const ColumnInfo*> identifyingColumns(const TableInfo& table)
{
    if (const ColumnInfo* id = table.id()) return {id};
    std::vector<const ColumnInfo*> columns;
    auto unique = std::ranges::find_if(table.keys, [](const TableKey& key) { return key.sort != TableKey::Index; });
    if (unique == table.keys.end())
        for (const ColumnInfo& column : table.layout->columns) columns.push_back(&column);
    else
        for (const std::string& name : split(replaced(replaced(unique->columns, " desc", ""), " ", ""), ','))
            columns.push_back(findColumn(table, name));
    return columns;
}

std::string matching(const FILEMANAGER& file, const std::vector<Field>& fields)
{
    std::string condition;
    for (const Field& field : fields) {
        const ColumnInfo* column = findColumn(file.table(), file.record().nameOf(field));
        if (!column) throw std::logic_error("Pole nie należy do bufora " + std::string(file.prefix()) + ".");
        append(condition, " and ", equality(*column, field.value()));
    }
    return condition;
}

bool identical(const Value& a, const Value& b) { return a.index() == b.index() && literalOf(a) == literalOf(b); }

std::string assignments(const TableInfo& table, const std::vector<Value>& before, const std::vector<Value>& after)
{
    const TableInfo& written = *findTable(table.writes);
    std::string list;
    for (std::size_t i = 0; i < after.size(); ++i) {
        if (identical(before[i], after[i])) continue;
        const ColumnInfo* column = findColumn(written, table.layout->columns[i].name);
        if (column && !hasNote(*column, "kept")) append(list, ",", equation(*column, after[i]));
    }
    return list;
}

}

FILEMANAGER::FILEMANAGER(Record buffer, const TableInfo& (*table)(), const char* prefix) : buffer(buffer), describe(table), prefix_(prefix)
{
    buffersInUse().push_back(this);
}

FILEMANAGER::~FILEMANAGER() { std::erase(buffersInUse(), this); }

Field FILEMANAGER::id() const
{
    const ColumnInfo* column = table().id();
    return column ? buffer.field(placeOf(table(), *column)) : Field();
}

void FILEMANAGER::SETNAME(text table)
{
    auto inName = [](unsigned char c) { return std::isalnum(c) || c == '_' || c == '.'; };
    name = CLIP(table);
    asRead.clear();
    if (std::ranges::all_of(name, inName)) return;
    name.clear();
    throw DatabaseError("Niepoprawna nazwa tabeli: " + std::string(table));
}

std::string FILEMANAGER::selection(const std::string& condition) const
{
    std::string columns;
    for (const ColumnInfo& column : buffer.layout().columns) append(columns, ",", column.name);
    return "select " + columns + " from " + (source()) + (condition.empty() ? "" : " where " + condition);
}

std::string FILEMANAGER::identity(const std::vector<Value>& row) const
{
    std::string condition;
    for (const ColumnInfo* column : identifyingColumns(table()))
        append(condition, " and ", equality(*column, row[placeOf(table(), *column)]));
    return condition;
}

std::string FILEMANAGER::target() const
{
    if (table().writes.empty()) throw DatabaseError("Danych " + std::string(table().name) + " nie można zmieniać.");
    return name.empty() || table().isView() ? std::string(table().writes) : name;
}

// A buffer may have been given another row by assignment. Without an id nothing shows that: its key may be what is edited.
bool FILEMANAGER::holdsRowAsRead() const
{
    const ColumnInfo* column = table().id();
    return !asRead.empty() && (!column || identical(asRead[placeOf(table(), *column)], id().value()));
}

void FILEMANAGER::take(const std::vector<Value>& row)
{
    for (std::size_t i = 0; i < row.size(); ++i) buffer.field(i).set(row[i]);
    keep();
}

bool FILEMANAGER::load(const std::string& condition)
{
    Rows found = database().run(selection(condition) + " limit 1");
    if (!found.empty()) take(found.rows[0]);
    return !found.empty();
}

byte FILEMANAGER::fetchBy(std::vector<Field> fields)
{
    return attempt([&] { return load(fields.empty() ? identity(buffer.values()) : matching(*this, fields)) ? done : noSuchRow; });
}

byte FILEMANAGER::read(ref id)
{
    const ColumnInfo* column = table().id();
    if (!column) throw std::logic_error("Tabela " + std::string(table().name) + " nie ma identyfikatora.");
    return attempt([&] { return id != 0 && load(equation(*column, toValue(id))) ? done : noSuchRow; });
}

void FILEMANAGER::walkBy(std::vector<Field> fields)
{
    std::string order;
    for (const ColumnInfo* column : identifyingColumns(table())) append(order, ",", column->name);
    walk = {};
    walked = 0;
    walk.code = attempt([&] {
        walk = database().run(selection(matching(*this, fields)) + " order by " + order);
        return done;
    });
}

byte FILEMANAGER::next()
{
    if (walk.code == failed) return failed;
    if (walked == walk.rows.size()) return atEnd;
    take(walk.rows[walked++]);
    return done;
}

void FILEMANAGER::clear()
{
    for (std::size_t i = 0; i < buffer.size(); ++i) {
        text preset = noteAfter(buffer.layout().columns[i], "default");
        buffer.field(i).set(preset.empty() ? Value{} : toValue(preset));
    }
    asRead.clear();
}

byte FILEMANAGER::insert()
{
    return attempt([&] {
        ref made = database().insert(target(), buffer);
        if (Field own = id()) own.set(toValue(made));
        keep();
        load(identity(asRead));
        return done;
    });
}

byte FILEMANAGER::update()
{
    return attempt([&] {
        const std::string written = target();
        const std::vector<Value> wanted = buffer.values();
        std::vector<Value> before = asRead;
        if (!holdsRowAsRead()) {
            Rows stored = database().run(selection(identity(wanted)));
            if (stored.empty()) throw Refusal(rowIsGone);
            before = stored.rows[0];
        }
        std::string changed = assignments(table(), before, wanted);
        if (changed.empty()) return done;
        database().run("update " + written + " set " + changed + " where " + identity(before));
        if (database().changes() == 0) throw Refusal(rowIsGone);
        if (!load(identity(wanted))) keep();
        return done;
    });
}

byte FILEMANAGER::remove()
{
    return attempt([&] {
        database().run("delete from " + target() + " where " + identity(buffer.values()));
        if (database().changes() == 0) throw Refusal(rowIsGone);
        asRead.clear();
        return done;
    });
}

// A copy is the buffer's values followed by those of the row as it was read; an empty one is a free place.
short FILEMANAGER::saveBuffer()
{
    auto place = std::ranges::find_if(saved, [](const auto& copy) { return copy.empty(); });
    if (place == saved.end()) place = saved.emplace(place);
    *place = buffer.values();
    place->insert(place->end(), asRead.begin(), asRead.end());
    return short(place - saved.begin() + 1);
}

void FILEMANAGER::restoreBuffer(short number)
{
    std::vector<Value> copy;
    copy.swap(saved.at(std::size_t(number - 1)));
    if (copy.empty()) return;
    for (std::size_t i = 0; i < buffer.size(); ++i) buffer.field(i).set(copy[i]);
    asRead.assign(copy.begin() + std::ptrdiff_t(buffer.size()), copy.end());
}

void FILEMANAGER::keep() { asRead = buffer.values(); }

std::string& fileError()
{
    thread_local std::string last;
    return last;
}

std::string FILEERRORMSG() { return fileError(); }

FILEMANAGER* bufferNamed(text prefix)
{
    auto found = buffersByPrefix().find(UPPER(prefix));
    return found == buffersByPrefix().end() ? nullptr : &found->second();
}

const FILEMANAGER* bufferOf(const Field& field)
{
    const auto& all = buffersInUse();
    const auto found = std::ranges::find_if(all, [&](const FILEMANAGER* one) {
        const Record record = one->record();
        const bool between = record.field(0).address() <= field.address() && field.address() <= record.field(record.size() - 1).address();
        return between && !record.nameOf(field).empty();
    });
    return found == all.end() ? nullptr : *found;
}

BufferRegistration::BufferRegistration(const char* prefix, FILEMANAGER& (*buffer)()) { buffersByPrefix()[prefix] = buffer; }
