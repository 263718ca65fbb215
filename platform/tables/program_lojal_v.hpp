// The register with names.
#pragma once
#include "platform/tables/program_lojal.hpp"

struct ProgramLojalV : ProgramLojal {
    static constexpr auto table = "PROGRAM_LOJAL_V";
    static constexpr auto from = "from PROGRAM_LOJAL a";
};
extern thread_local Buffer<ProgramLojalV> PRGLV;
