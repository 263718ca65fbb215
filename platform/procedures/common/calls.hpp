// The long calls that all subjects share.
#pragma once
#include "platform/engine/server.hpp"

// Adds a line to the log of changes.
struct HX_ZapiszDoLogu : Group {
    static constexpr auto procedure = "HX_ZapiszDoLogu";
    COLUMN(ref,       company);
    COLUMN(ref,       warehouse);
    COLUMN(ref,       user);
    COLUMN(ref,       row);
    COLUMN(Text<30>,  table);
    COLUMN(int32,     request);
    COLUMN(Text<100>, label);
    COLUMN(int32,     unused);
    COLUMN(Text<255>, description, "optional");
};

// Refuses a number that a document of the year already bears; year 0 = this one.
struct WU_SprawdzUnikalnoscNumeru : Group {
    static constexpr auto procedure = "WU_SprawdzUnikalnoscNumeru";
    COLUMN(ref,      company);
    COLUMN(ref,      warehouse);
    COLUMN(Text<30>, number);
    COLUMN(int32,    family);
    COLUMN(ref,      type);
    COLUMN(int32,    unused, "optional");
    COLUMN(ref,      contractor, "optional");
    COLUMN(int32,    year, "optional");
};
