// A cash register of the company.
#pragma once
#include "platform/tables/record.hpp"

struct Ecr : Group {
    static constexpr auto table = "ECR";
    COLUMN(ref,      ID_ECR, "key");
    COLUMN(ref,      ID_FIRMY);
    COLUMN(Text<50>, NAZWA);
};
extern thread_local Buffer<Ecr> ECR;
