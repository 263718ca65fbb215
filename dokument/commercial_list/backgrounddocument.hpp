// Every position of a commercial document is also one of a warehouse document kept behind it: one for each warehouse's goods, one for
// its services.
#pragma once

// Finds or makes the one for the article in ART on the document in DOKH, and leaves it in DOKMAG. False = refused and told.
bool takeBackgroundDocument();
