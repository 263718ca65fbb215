// The lock under which one user edits a row of a register: SEMAFOR names the user, FLAGA_STANU what is being done.
#pragma once
#include "platform/engine/server.hpp"

struct RowCall : Group {
    COLUMN(std::string, table);
    COLUMN(ref,         row);
    COLUMN(ref,         user);
};

struct LockedTable {
    text name, keyColumn, noun;

    // Refuses a row that is gone, or that another user holds: the refusal is of the kind `held`, and its text ends with "(Lock)".
    void requireFree(Server&, ref row, ref user) const;
    void requireFree(Server&, const RowCall&) const;       // and one that another program of his holds, and a call that names another table
    void requireNoForm(Server&, ref row, ref user) const;  // nor may the user himself have its form open, which would not know of a change
};
inline constexpr LockedTable articleLocks{"ARTYKUL", "ID_ARTYKULU", "Artykuł"};
inline constexpr LockedTable contractorLocks{"KONTRAHENT", "ID_KONTRAHENTA", "Kontrahent"};
