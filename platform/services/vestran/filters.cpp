#include "platform/services/vestran/filters.hpp"
#include "platform/values/xml.hpp"

std::string GRUPADOXML(const Record& group) { return toXml(group); }
void XMLDOGRUPY(text xml, const Record& group) { fromXml(xml, group); }
