#include "platform/procedures/sms/sms.hpp"

std::string sms::mobileNumber(text written)
{
    constexpr std::size_t digits = 9;
    std::string number = replaced(replaced(written, " ", ""), "-", "");
    if (number.starts_with("+48")) number.erase(0, 3);
    return number.size() == digits && number.find_first_not_of("0123456789") == number.npos ? number : "";
}

namespace {

std::string warning(Server&, std::string number)
{
    if (CLIP(number).empty() || !sms::mobileNumber(number).empty()) return "";
    return "Numer " + CLIP(number) + " nie wygląda na polski numer komórkowy (dziewięć cyfr).";
}

std::string normalised(Server&, std::string number) { return sms::mobileNumber(number); }

const ScalarFunction registered[] = {{"NQ_ufn_SMS_SprawdzNrTel", warning}, {"WU_Func_NrTelKomSMSPL_OK", normalised}};

}
