#include "platform/kadris/listed.hpp"
#include "platform/kadris/view.hpp"
#include "platform/tables/globals.hpp"

std::string listedCondition(FILEMANAGER& buffer)
{
    VIEWMANAGER view(buffer);
    view.setFilter(PARAMETRYRPORTUG.WARUNEK);
    view.setSqlFilter(PARAMETRYRPORTUG.FILTR);
    return "(" + view.condition() + ")";
}
