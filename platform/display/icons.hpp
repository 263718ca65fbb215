// Icons by the names that windows use: letter case, a leading ~ and the extension mean nothing.
#pragma once
#include "platform/values/texts.hpp"
#include <QIcon>

namespace qt {

QIcon iconNamed(text name);  // null for an unknown name
std::vector<std::string> iconNames();

}
