// Services outside the program.
#pragma once
#include "platform/values/numbers.hpp"
#include <string>

bool ISINTERNETCONNECTION();  // also brings GLO::ISINTERNETCONNECTION up to date
bool onlineOrTold();
std::string practiceNotice();  // the first line of a message that would else claim a real answer; empty outside practice

struct GrupaGUS {
    std::string status;  // "OK", "EXIT" or what went wrong
    std::string regon, nip, name, province, town, street, postcode, district, country, email, phone;
};
byte PODAJDANEGUS(GrupaGUS&);  // lets the user find a firm in the state's register; 1 = `status` tells the outcome
