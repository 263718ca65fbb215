// What a list asks before it opens the document in DOKMAG; neither the dispatcher nor the form does. A refusal is told.
#pragma once

void viewWarehouseDocument();  // in the window of its kind
bool mayOpenWarehouseCorrections();
bool mayChangeWarehouseDocument();
