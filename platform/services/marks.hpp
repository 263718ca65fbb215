// Rows that the current user has marked, in table ZAZNACZONE. A failure is shown in a warning.
#pragma once
#include "platform/values/numbers.hpp"
#include "platform/values/texts.hpp"
#include <functional>

// The same numbers say what an operation, a printout, an attachment or a log is about.
namespace MarkKind {
constexpr int32 warehouseDocuments = 1, orderLog = 2, commercialDocuments = 4, settlements = 5, turnoverArticles = 10;
constexpr int32 warehousePositions = 11, allWarehousePositions = 21, commercialPositions = 14, allCommercialPositions = 24;
constexpr int32 articles = 102, linkedArticles = 103, selectedArticles = 104, articleQuantities = 106;
constexpr int32 documentCodes = 113, orderCodes = 114, customsCodes = 115, productionCodes = 116;
constexpr int32 contractors = 120, warehouses = 122, loyaltyEntries = 125;
constexpr int32 positionsToRealize = 201, orders = 202, generatorTypes = 203, orderPositions = 212, historyOrders = 216;
constexpr int32 reservationRows = 236, reservationQuantities = 262;
constexpr int32 generatorContractors = 240, generatorArticles = 241, generatorWarehouses = 1244;
constexpr int32 shopOrders = 288, bufferLines = 500, bufferTransmissions = 501, cartonGoods = 550, cartons = 551;
}

void ZAZNACZSQL(int32 kind, ref id, ref id2 = 0);
void ODZNACZSQL(int32 kind, ref id);
void ODZNACZALLSQL(int32 kind);
int32 ILEZAZNACZONYCH(int32 kind);
bool isMarked(int32 kind, ref id);
std::vector<ref> markedIds(int32 kind);         // in order of marking
std::vector<ref> markedOr(int32 kind, ref id);  // the marked ones, else `id`, else none
std::string markedSelect(int32 kind);           // "select ID from ZAZNACZONE where …", to stand in "in (…)"

// Mark, or turn the marks of, exactly the rows of `select`; `keyColumn` ("A.ID_ARTYKULU") is one of its columns.
// They answer how many are marked afterwards. Many rows take several steps, and `goesOn` is asked between them: false ends the work and
// removes all marks of the kind, earlier ones too.
using MarkingStep = std::function<bool(std::int64_t done, std::int64_t all)>;
int32 ZAZNACZALLSQL(int32 kind, text select, text keyColumn, const MarkingStep& goesOn = {});
int32 INWERSJASQL(int32 kind, text select, text keyColumn, const MarkingStep& goesOn = {});
