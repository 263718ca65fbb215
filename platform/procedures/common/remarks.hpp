// Remarks are made of several parts: a type's usual one, a contractor's, what a person has typed.
#pragma once
#include "platform/values/texts.hpp"

// Without the part and what has parted it from the others.
inline std::string withoutRemark(std::string remarks, text part)
{
    const std::size_t at = part.empty() ? std::string::npos : remarks.find(part);
    if (at == std::string::npos) return remarks;
    remarks.erase(at, part.size());
    for (text between : {"\r\n", " "}) {
        const bool before = text(remarks).substr(0, at).ends_with(between);
        if (!before && !text(remarks).substr(at).starts_with(between)) continue;
        remarks.erase(before ? at - between.size() : at, between.size());
        break;
    }
    return CLIP(remarks);
}
