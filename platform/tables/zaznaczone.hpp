// A mark; a second one of the same kind, user and ids adds no row. Some statements rely on ID as the third column.
// Marks are not in the file: each program has its own, and marking waits for nobody.
#pragma once
#include "platform/tables/record.hpp"

// UZYCIE: what is marked. The same numbers say what an operation, a printout, an attachment or a log is about.
struct MarkKind {
    // clang-format off
    enum Kind : int32 {
        warehouseDocuments = 1, orderLog = 2, commercialDocuments = 4, settlements = 5, turnoverArticles = 10,
        warehousePositions = 11, allWarehousePositions = 21, commercialPositions = 14, allCommercialPositions = 24,
        articles = 102, linkedArticles = 103, selectedArticles = 104, articleQuantities = 106,
        documentCodes = 113, orderCodes = 114, customsCodes = 115, productionCodes = 116,
        contractors = 120, warehouses = 122, loyaltyEntries = 125,
        positionsToRealize = 201, orders = 202, generatorTypes = 203, orderPositions = 212, historyOrders = 216,
        reservationRows = 236, reservationQuantities = 262, clipboardRows = 270,
        generatorContractors = 240, generatorArticles = 241, generatorWarehouses = 1244,
        shopOrders = 288, bufferLines = 500, bufferTransmissions = 501, cartonGoods = 550, cartons = 551,
    };
    // clang-format on
};

struct Zaznaczone : Group {
    static constexpr auto table = "ZAZNACZONE";
    COLUMN(ref,        ID_AUTO, "key session");  // order of marking
    COLUMN(int32,      UZYCIE);                // a MarkKind
    COLUMN(ref,        ID);
    COLUMN(ref,        ID2, "zero");
    COLUMN(ref,        ID_SESJI);              // a user
    COLUMN(Decimal<6>, ILOSC, "null");  // NULL counts as 1
    // The only one: marking all of a long list costs each key as much again.
    static constexpr TableKey keys[] = {{"ZAZNACZONE_ID", "UZYCIE, ID, ID_SESJI, ID2", TableKey::UniqueIgnore}};
};
