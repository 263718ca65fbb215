// Fields of a record by name: what schema, reading, writing, lists, forms and XML have in common.
#pragma once
#include "platform/values/numbers.hpp"
#include "platform/values/texts.hpp"
#include <array>
#include <cstddef>
#include <initializer_list>
#include <limits>
#include <stdexcept>
#include <type_traits>
#include <variant>
#include <vector>

struct Blob {
    std::string bytes;
    bool operator==(const Blob&) const = default;
};
using Texts10 = std::array<std::string, 10>;  // additional fields; as one value each stands on a line

// What the database, literals and pictures exchange. monostate = NULL.
using Value = std::variant<std::monostate, std::int64_t, double, std::string, Blob>;
std::string textOf(const Value&);     // plain: 12.5, no grouping; NULL is empty
double numberOf(const Value&);        // the leading number of a text; none = 0
std::string literalOf(const Value&);  // as it stands in an SQL text
Value toValue(const Texts10&);
Texts10 textsOf(const Value&);

enum class Kind : byte { Integer, Real, Decimal, Date, Time, Text, Ref, Blob };

struct Type {
    Kind kind;
    int length;  // characters of a text
    int places;  // of a decimal
    Value (*get)(const void*);
    void (*set)(void*, const Value&);  // NULL gives the empty value
};

inline Value toValue(const Value& v) { return v; }
inline Value toValue(ref id) { return id == 0 ? Value{} : Value{std::int64_t(id)}; }
inline Value toValue(date d) { return std::int64_t(int32(d)); }
inline Value toValue(timeOfDay t) { return std::int64_t(int32(t)); }
inline Value toValue(const Blob& b) { return b.bytes.empty() ? Value{} : Value{b}; }
inline Value toValue(text t) { return std::string(t); }
inline Value toValue(const std::string& t) { return t; }
inline Value toValue(const char* t) { return std::string(t); }
template <int N> Value toValue(const Text<N>& t) { return static_cast<const std::string&>(t); }
template <int P> Value toValue(Decimal<P> d) { return double(d); }
template <std::integral T> Value toValue(T n) { return std::int64_t(n); }
template <std::floating_point T> Value toValue(T n) { return double(n); }

// Whether the type can hold the whole part of the number.
template <class T> bool canHold(double number)
{
    if constexpr (std::is_same_v<T, ref>) return canHold<std::int64_t>(number);
    else if constexpr (std::is_same_v<T, date> || std::is_same_v<T, timeOfDay>) return canHold<int32>(number);
    else if constexpr (std::is_integral_v<T>)
        return number > double(std::numeric_limits<T>::min()) - 1 && number < double(std::numeric_limits<T>::max()) + 1;
    else return true;
}

template <class T> T fromValue(const Value& v)
{
    if constexpr (std::is_same_v<T, Value>) return v;
    else if constexpr (std::is_same_v<T, Blob>) {
        auto* blob = std::get_if<Blob>(&v);
        return blob ? *blob : Blob{textOf(v)};
    } else if constexpr (std::is_same_v<T, Texts10>) return textsOf(v);
    else if constexpr (std::is_base_of_v<std::string, T>) return T(textOf(v));
    else if constexpr (std::is_same_v<T, bool>) return numberOf(v) != 0;
    else if constexpr (std::is_floating_point_v<T>) return T(numberOf(v));
    else if (auto* whole = std::get_if<std::int64_t>(&v)) return T(*whole);
    else if (double number = numberOf(v); canHold<T>(number)) return T(number);
    else return T();
}

template <class T> struct Traits {
    static constexpr Kind kind = std::is_floating_point_v<T> ? Kind::Real : Kind::Integer;
    static constexpr int length = 0, places = 0;
};
template <> struct Traits<ref> {
    static constexpr Kind kind = Kind::Ref;
    static constexpr int length = 0, places = 0;
};
template <> struct Traits<date> {
    static constexpr Kind kind = Kind::Date;
    static constexpr int length = 0, places = 0;
};
template <> struct Traits<timeOfDay> {
    static constexpr Kind kind = Kind::Time;
    static constexpr int length = 0, places = 0;
};
template <> struct Traits<Blob> {
    static constexpr Kind kind = Kind::Blob;
    static constexpr int length = 0, places = 0;
};
template <> struct Traits<Texts10> {
    static constexpr Kind kind = Kind::Text;
    static constexpr int length = 0, places = 0;
};
template <> struct Traits<std::string> {
    static constexpr Kind kind = Kind::Text;
    static constexpr int length = 0, places = 0;
};
template <int N> struct Traits<Text<N>> {
    static constexpr Kind kind = Kind::Text;
    static constexpr int length = N, places = 0;
};
template <int P> struct Traits<Decimal<P>> {
    static constexpr Kind kind = Kind::Decimal;
    static constexpr int length = 0, places = P;
};

template <class T> inline constexpr Type typeOf{Traits<T>::kind, Traits<T>::length, Traits<T>::places,
                                                [](const void* p) { return toValue(*static_cast<const T*>(p)); },
                                                [](void* p, const Value& v) { *static_cast<T*>(p) = fromValue<T>(v); }};

// A place in memory that a control shows or a statement reads or writes.
class Field {
public:
    Field() = default;
    template <class T>
    requires(!std::is_base_of_v<Field, T>) Field(T& variable) : place(&variable), type_(&typeOf<T>) {}
    Field(void* place, const Type& type) : place(place), type_(&type) {}
    explicit operator bool() const { return place; }
    const Type& type() const { return *type_; }
    void* address() const { return place; }
    Value value() const { return type_->get(place); }
    std::string asText() const { return textOf(value()); }
    double asNumber() const { return numberOf(value()); }
    void set(const Value& v) const { type_->set(place, v); }
    void clear() const { set(Value{}); }
    bool operator==(const Field& other) const { return place == other.place; }
private:
    void* place = nullptr;
    const Type* type_ = nullptr;
};

struct ColumnInfo {
    text name;
    const Type* type;
    std::size_t offset;
    text note;  // what the schema needs: "key", "default 1", "= a.NAZWA"
};
struct Layout {
    std::vector<ColumnInfo> columns;
    const ColumnInfo* find(text name) const;  // letter case ignored
};

// Base of record buffers, argument lists and filter criteria. Members stand as COLUMN(type, NAME, "note").
class Group {
protected:
    template <class T> static T declare(void* place, const char* name, const char* note = "")
    {
        if (describing) [[unlikely]]
            addColumn(place, name, typeOf<T>, note);
        return T();
    }
private:
    template <class G> friend const Layout& layoutOf();
    static void addColumn(void* place, const char* name, const Type&, const char* note);
    static void describe(Layout&, void* place, void (*construct)(void*));
    static constinit thread_local Layout* describing;
    static constinit thread_local const std::byte* origin;
};
#define COLUMN(TYPE, NAME, ...) TYPE NAME = Group::declare<TYPE>(&this->NAME, #NAME __VA_OPT__(, ) __VA_ARGS__)

template <class G> const Layout& layoutOf()
{
    static const Layout layout = [] {
        Layout made;
        alignas(G) std::byte place[sizeof(G)];
        Group::describe(made, place, [](void* p) { static_cast<G*>(::new (p) G())->~G(); });
        return made;
    }();
    return layout;
}

// Any group, seen by its fields.
class Record {
public:
    Record() = default;
    template <std::derived_from<Group> G> Record(G& group) : Record(describe(group)) {}
    Record(void* base, const Layout& layout) : base(static_cast<std::byte*>(base)), layout_(&layout) {}
    explicit operator bool() const { return base; }
    const Layout& layout() const { return *layout_; }
    std::size_t size() const { return layout_->columns.size(); }
    Field field(std::size_t place) const;
    Field field(text name) const;     // an empty Field when there is none
    text nameOf(const Field&) const;  // empty when the field is not of this record
    void clear() const;
    void copyFrom(const Record&) const;  // fields of the same name
    std::vector<Value> values() const;
private:
    template <class G> static Record describe(G& group)
    {
        if constexpr (requires { group.record(); }) return group.record();  // a buffer, which is more than its fields
        else return {const_cast<std::remove_const_t<G>*>(&group), layoutOf<std::remove_const_t<G>>()};
    }
    std::byte* base = nullptr;
    const Layout* layout_ = nullptr;
};

// The pattern with each {} replaced by the next value as a literal. No value can end its literal.
std::string fillIn(text pattern, std::initializer_list<Value> values);
template <class... V> std::string sqlText(text pattern, const V&... values)
{
    if constexpr (sizeof...(V) == 0) return std::string(pattern);
    else return fillIn(pattern, {toValue(values)...});
}
