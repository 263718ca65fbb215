// Tables that the company added to a register ("Artykul", "Kontrahent", "Dokument_magazynowy" …). Their rows stand in
// TABELA_DODATKOWA_WIERSZ, columns P1 to P30, linked by ID_NADRZEDNEGO.
#pragma once
#include "platform/values/numbers.hpp"
#include "platform/values/texts.hpp"

class POPUPCLASS;

constexpr std::size_t mostTableColumns = 30;

int32 SPRAWDZTABELEDODATKOWE(text table, ref id = 0);  // how many the register has
// `id` becomes 0 when the table is unknown. `linkType` "tekst" = the link is a text; `linkColumn` is the register's column
// that gives it; `tableName` can stand after "from".
void PODAJNAZWYTABDOD(ref& id, std::string& caption, std::string& linkType, std::string& linkColumn, std::string& tableName);
std::vector<std::string> columnsOfTable(ref tableId);                   // captions of P1, P2 …
std::string formatOfColumns(const std::vector<std::string>& captions);  // for TABELA_DODATKOWA.FORMAT
std::string linkOf(ref tableId, ref recordId);                          // ID_NADRZEDNEGO of the rows of that record

// --- Windows
void POPUPADDTABELEDODATKOWE(text table, POPUPCLASS& popup);                                              // items named by the tables' ids
void TABELE_DODATKOWE(text table, ref id, byte request = 0, text selectText = "", text sortColumn = "");  // request 6 only shows
byte TESTUJKLAWISZTABEL(text table, ref id, int32 keyCode);                                               // 1 = that key opened one
// Asks for criteria on an additional table. Response 1: a condition over alias A of up to 499 characters, and `tableId`.
std::string TABELA_DODATKOWA_UPD(ref& tableId, text table);
