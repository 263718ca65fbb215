#include "platform/kadris/tables/wydruk_fiskalny.hpp"

TABLE(WydrukFiskalny);
