// The address of a map that shows a place: the company's pattern with its parts put in, or followed by them when it names none.
#include "platform/procedures/common/rows.hpp"
#include "platform/values/address.hpp"

namespace {

std::string mapAddress(Server& db, ref company, std::string street, std::string postcode, std::string city, std::string province,
                       std::string country)
{
    const std::string pattern = CLIP(companySetting(db, company, "URLLokNaMapie"));
    if (pattern.empty()) return "";
    const std::pair<text, text> parts[] = {
        {"{ulica}", street}, {"{kod}", postcode}, {"{miasto}", city}, {"{wojewodztwo}", province}, {"{kraj}", country},
    };
    std::string address = pattern, place;
    for (const auto& [name, part] : parts) {
        address = replaced(address, name, percentEncoded(part));
        if (!part.empty()) place += (place.empty() ? "" : ",") + percentEncoded(part);
    }
    return address == pattern ? pattern + place : address;
}
const ScalarFunction registered{"WU_Func_URL_Lokalizator", mapAddress};

}
