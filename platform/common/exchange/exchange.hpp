// Documents and their positions in XML files.
#pragma once
#include "platform/values/family.hpp"

// The positions are those of `id`, the documents the marked ones; for warehouse documents and orders.
enum class Exchange : int32 { exportPositions = 0, importPositions = 1, importDocuments = 2, exportDocuments = 3 };
void IMPORT_EKSPORT_POZYCJE(DocumentFamily, ref id, Exchange);

enum class XmlDocuments : int32 { commercial = 1, orders = 2 };
void XMLEXPORT(XmlDocuments);  // the marked ones
void XMLIMPORT(XmlDocuments);
