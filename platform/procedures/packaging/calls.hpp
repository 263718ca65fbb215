// The long calls of linked sale and packaging.
#pragma once
#include "platform/engine/server.hpp"

struct HX_ArtykulyWiazaneNaDokument : Group {
    static constexpr auto procedure = "HX_ArtykulyWiazaneNaDokument";
    COLUMN(ref,   company);
    COLUMN(ref,   warehouse);
    COLUMN(int32, family);
    COLUMN(ref,   invoice);
    COLUMN(ref,   document);
    COLUMN(ref,   contractor);
    COLUMN(date,  day);
    COLUMN(ref,   user);
};

// Both leave their documents open and answer a row for each: its id, 1 for a new one, a message.
struct HX_PZdlaRO : Group {
    static constexpr auto procedure = "HX_PZdlaRO";
    enum Quantity { ofDocuments = 1, missingInStock = 2 };
    COLUMN(ref,     company);
    COLUMN(ref,     warehouse);
    COLUMN(ref,     employee);
    COLUMN(ref,     user);
    COLUMN(int32,   marks);
    COLUMN(date,    day);
    COLUMN(int32,   quantity);
    COLUMN(bool,    invoicesFollow);
    COLUMN(Text<6>, mode);
};

struct HX_FakturadlaRO : Group {
    static constexpr auto procedure = "HX_FakturadlaRO";
    COLUMN(ref,     company);
    COLUMN(ref,     warehouse);
    COLUMN(ref,     employee);
    COLUMN(ref,     user);
    COLUMN(int32,   marks);
    COLUMN(date,    day);
    COLUMN(int32,   quantity);
    COLUMN(Text<6>, mode);
};
