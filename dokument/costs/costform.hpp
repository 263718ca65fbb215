#pragma once

// The form of the cost component in KOSDH, of the document in DOKH. A correction may bring its quantity to 0.
void Koszt_dok_han_upd(bool ofCorrection);
