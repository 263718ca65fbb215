#include "platform/services/subjects.hpp"
#include "platform/procedures/common/documentnames.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/sql.hpp"

// The number that a position shows is that of its document.
std::string subjectOf(const Record& row)
{
    auto held = [&](text column) {
        const Field field = column == "NUMER" && row.field("ID_ARTYKULU") ? Field() : row.field(column);
        return field && field.type().kind == Kind::Text ? CLIP(field.asText()) : std::string();
    };
    for (text column : {"NUMER", "NAZWA", "NAZWISKO", "TEMAT", "OPIS", "SYMBOL", "KOD"})
        if (const std::string name = held(column); !name.empty()) {
            const std::string contractor = column == "NUMER" ? held("KONTRAHENT") : column == "NAZWISKO" ? held("IMIE_1") : "";
            return contractor.empty() ? name : name + ", " + contractor;
        }
    for (std::size_t place = 0; place < row.size(); ++place)
        if (row.field(place).type().kind == Kind::Text && !CLIP(row.field(place).asText()).empty()) return CLIP(row.field(place).asText());
    return "";
}

std::string namesOf(text table)
{
    const text bare = table.substr(0, table.find(' '));
    const TableInfo* info = findTable(bare);
    return info && findColumn(*info, "NUMER") && !findColumn(*info, "ID_ARTYKULU") ? documentNames(bare) : "NAZWA";
}

std::string subjectsOf(text table, text condition, text name)
{
    constexpr int named = 5;
    const std::string from = " from " + std::string(table) + " where " + std::string(condition);
    std::string all;
    for (auto [one] : rows<std::string>("select " + (name.empty() ? namesOf(table) : std::string(name)) + from + " order by 1 limit "
                                        + std::to_string(named)))
        all += (all.empty() ? "" : ", ") + CLIP(one);
    const int more = one<int>("select count(*)" + from) - named;
    return more > 0 ? all + " i jeszcze " + std::to_string(more) : all;
}

bool confirmedFor(text question, text subject)
{
    return confirmed(subject.empty() ? std::string(question) : std::string(question) + "|" + std::string(subject));
}
