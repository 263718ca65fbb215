// Builds the SQL condition of a filter from its criteria. A criterion that is not set adds nothing.
//   Conditions all;  all.begins("A.NAZWA", FK.NAZWA).equals("A.ID_GRUPY", FK.ID_GRUP).when(FK.UE, "A.UE=1");  return all.sql();
#pragma once
#include "platform/values/fields.hpp"

class Conditions {
public:
    // Each {} takes the next value as a literal; without values the text stands as it is. It brings its own brackets.
    template <class... V> Conditions& add(text condition, const V&... values) { return append(sqlText(condition, values...)); }
    template <class... V> Conditions& when(bool applies, text condition, const V&... values)
    {
        return applies ? add(condition, values...) : *this;
    }
    Conditions& oneOf(int chosen, std::initializer_list<text> conditions);  // from 1; any other number adds nothing

    // Blank texts and the id 0 are not set. The user's % and _ stay wildcards.
    Conditions& begins(text column, text value);
    Conditions& holds(text column, text value);
    Conditions& equals(text column, text value);
    Conditions& equals(text column, ref id);
    // With only the lower bound given, all from there on.
    template <class T> Conditions& between(bool applies, text column, const T& from, const T& to)
    {
        if (to == T() && to < from) return when(applies, std::string(column) + " >= {}", from);
        return when(applies, std::string(column) + " between {} and {}", from, to);
    }
    // "A.ID in (select … from …" + " where (inner))", unless `inner` is empty.
    Conditions& among(text column, text select, const Conditions& inner);
    // The same for a column of `select` that has a key. Few rows lead to those of the list, read as a "cross join" tells; when there are many,
    // each row of the list is tested, and the joins take what order suits that.
    Conditions& linked(text column, text select, const Conditions& inner, int few = 3000);
    // The opposite: no row of `select` names that of the list.
    Conditions& unlinked(text column, text select, const Conditions& inner);

    Conditions& joinedBy(text word);  // "or", "and": stands before each that is added from now on
    bool empty() const { return all.empty(); }
    const std::string& sql() const { return all; }
private:
    Conditions& append(text condition);
    std::string all, joint = " and ";
};

// True of a row whose `column` is among the links, "select … as LINK from …". Each row is tested, so these may be many.
std::string testedAmong(text column, text links);

// The condition for whoever reads all rows anyway: in the order of the table that is several times quicker than in that of a key, and a
// warehouse or a firm leads nowhere else. What is tested row by row, as by `linked`, is then
// found once.
std::string readingAll(text condition);

// "between … and …" of the dates that all lists show; every date while no range is chosen.
std::string withinGlobalDates();
