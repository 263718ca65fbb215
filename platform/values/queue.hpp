// Rows in memory.
#pragma once
#include <algorithm>
#include <vector>

template <class Row> class Queue : public std::vector<Row> {
public:
    using std::vector<Row>::vector;
    template <class Member, class Key> Row* find(Member Row::*field, const Key& key)
    {
        for (Row& row : *this)
            if (row.*field == key) return &row;
        return nullptr;
    }
    template <class Member, class Key> bool remove(Member Row::*field, const Key& key)
    {
        return std::erase_if(*this, [&](const Row& row) { return row.*field == key; }) > 0;
    }
    template <class Member> void sort(Member Row::*field)
    {
        std::stable_sort(this->begin(), this->end(), [&](const Row& a, const Row& b) { return a.*field < b.*field; });
    }
};
