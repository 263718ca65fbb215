// Documents and their positions in XML files.
#pragma once
#include "platform/values/numbers.hpp"

// kind 1 = warehouse documents, 2 = orders. direction: 0 export the positions of `id`, 1 import positions into it, 2 import documents,
// 3 export the marked documents.
void IMPORT_EKSPORT_POZYCJE(int32 kind, ref id, int32 direction);

enum class XmlDocuments : int32 { commercial = 1, orders = 2 };
void XMLEXPORT(XmlDocuments);  // the marked ones
void XMLIMPORT(XmlDocuments);
