// What a list asks before it opens the document in DOKMAG; neither the dispatcher nor the form does. A refusal is told.
#pragma once

bool mayViewWarehouseDocument();
bool mayChangeWarehouseDocument();
