// A template's list of contractors needs both of them.
#include "platform/testing/checks/checks.hpp"

namespace checks {
namespace {
std::vector<Check> checksOfTemplates()
{
    const std::string links = "TORVAN_LISTY_SZABLONOW_DOKSER";
    return {
        {"a link outlives template", missing(links, "ID_SZABLONU", "DOKUMENT_HANDLOWY", "ID_DOKUMENTU_HANDLOWEGO")},
        {"a template's link outlives list", missing(links, "ID_LISTY", "TORVAN_LISTA_OBIEKTOW", "ID_LISTY")},
    };
}
const Subject registered{checksOfTemplates};
}
}
