// What is the firm's own. Everybody may look; changing needs right Konfig.
#pragma once

void editFirm();  // name, address, NIP and how it owes VAT
void editVatRates();
void editNumbering();  // formats of numbers, and the next number
