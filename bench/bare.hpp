// What work on many lines is measured against: machines differ, and a busy one is slow at everything.
#pragma once
#include "platform/engine/server.hpp"
#include <ctime>

inline double processorMilliseconds() { return 1000.0 * double(std::clock()) / CLOCKS_PER_SEC; }

// Processor time of storing so many bare positions, each with its link to a delivery. Nothing of them stays.
inline double barePositions(Server& db, int lines)
{
    struct Undo {};
    const double from = processorMilliseconds();
    try {
        db.atomic([&] {
            for (int i = 0; i < lines; ++i) {
                db.execute("insert into POZYCJA_DOKUMENTU_MAGAZYNOWEGO (ID_ARTYKULU, RODZAJ_POZYCJI, RODZAJ_ARTYKULU, ILOSC)"
                           " values ({}, 'R', 'T', 1)",
                           i + 1);
                db.execute("insert into TABELA_POWIAZAN_POZYCJI (ID_POZ_DOK_ROZCH, ID_POZ_DOK_PRZYCH, ILOSC) values ({}, {}, 1)",
                           db.lastId(), i + 1);
            }
            throw Undo();
        });
    } catch (const Undo&) {}
    return processorMilliseconds() - from;
}
