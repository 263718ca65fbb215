#include "platform/kadris/withheld.hpp"

void withhold(Row& row, std::initializer_list<Field> fields)
{
    for (const Field& field : fields) {
        field.clear();
        row[field].shown = "";
    }
}
