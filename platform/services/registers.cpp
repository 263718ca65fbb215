#include "platform/services/registers.hpp"
#include <stdexcept>

const Register& registerOf(text table)
{
    for (const Register& known : registers)
        if (same(known.table, table)) return known;
    throw std::logic_error("Nieznana kartoteka: " + std::string(table));
}
