// The Union's register of VAT numbers, asked over SOAP at the address of the setting URLVies.
#pragma once
#include "platform/values/texts.hpp"
#include <chrono>

struct ViesAnswer {
    Text<3> KODKRAJU;
    Text<30> NIP, DATAZAPYTANIA;
    bool active = false;
    Text<50> CZYAKTYWNYTEKST;
    Text<200> NAZWA, ADRES;
};

// Other windows work meanwhile. Anything but a clear yes or no throws a Refusal that says why the number was not checked.
ViesAnswer NQ_SprawdzNipKontrahentaVIES(text number, text country, std::chrono::milliseconds patience = std::chrono::seconds(10));
