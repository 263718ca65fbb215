// The positions that a user has put aside. The kind of a document is "ZAM", "DM" or "DH".
#pragma once
#include "platform/engine/server.hpp"

namespace clipboard {

enum class DocumentKind { order, warehouseDocument, invoice };
inline DocumentKind kindOf(text name)
{
    if (same(name, "ZAM")) return DocumentKind::order;
    if (same(name, "DM")) return DocumentKind::warehouseDocument;
    if (same(name, "DH")) return DocumentKind::invoice;
    throw Refusal("Nieznany rodzaj dokumentu: " + CLIP(name) + "!");
}

std::string valuationOf(Server&, DocumentKind, ref document);  // Z = purchase prices, else S
}
