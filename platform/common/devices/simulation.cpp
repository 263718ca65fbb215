#include "platform/common/devices/simulation.hpp"
#include "platform/common/printouts/words.hpp"
#include "platform/tables/globals.hpp"

namespace simulation {

Devices devices()
{
    const auto found = database().records<Devices>("select * from URZADZENIA_SYMULOWANE where ID_FIRMY={}", GLO::ID_FIRMY);
    return found.empty() ? Devices{} : found[0];
}

void connect(Devices d)
{
    database().execute("insert or replace into URZADZENIA_SYMULOWANE (ID_FIRMY, DRUKARKA, AWARIA, LINIA_AWARII, TERMINAL)"
                       " values ({}, {}, {}, {}, {})",
                       GLO::ID_FIRMY, d.DRUKARKA, d.AWARIA, d.LINIA_AWARII, d.TERMINAL);
}

ref record(Entry entry)
{
    entry.ID_FIRMY = GLO::ID_FIRMY;
    entry.ID_UZYTKOWNIKA = GLO::ID_UZYTKOWNIKA;
    entry.DATA = TODAY();
    return database().insert(Entry::table, entry);
}

std::string nameOf(const Entry& entry)
{
    switch (entry.RODZAJ) {
    case Entry::drawer: return "szuflada";
    case Entry::payout: return "wypłata";
    case Entry::card: return entry.STAN == Entry::cancelled ? "odmowa terminala" : entry.BRUTTO < 0 ? "zwrot na kartę" : "karta";
    case Entry::repeatedSale: return "ponowny wydruk";
    default: return entry.STAN == Entry::open ? "paragon otwarty" : entry.STAN == Entry::cancelled ? "paragon anulowany" : "sprzedaż";
    }
}

std::string rollSummary()
{
    std::string lines;
    for (const Entry& entry : database().records<Entry>("select * from WYDRUK_FISKALNY where ID_FIRMY={} order by 1", GLO::ID_FIRMY))
        lines += nameOf(entry) + " " + amountText(entry.BRUTTO) + "\n";
    return lines;
}

}
