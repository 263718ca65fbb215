// What each printout says; making one changes nothing. What is missing or hidden from the user throws a Refusal.
#pragma once
#include "platform/common/printouts/paper.hpp"
#include "platform/values/numbers.hpp"

Paper warehousePaper(ref document);
Paper commercialPaper(ref document);
Paper commercialDuplicate(ref document);    // for who has lost the first one
Paper commercialImage(ref document);        // with its prices, whoever files it
Paper paymentPaper(ref financialDocument);  // KP, KW, IW or IY
void closePayment(ref financialDocument);   // before it is printed: what has been shown on paper grows no more
Paper orderPaper(ref order);
Paper excisePaper(ref delivery);
Paper variantPaper(ref variant);  // of a product, with its components
Paper transferOrderPaper(ref settlement);
Paper contractorPaper(ref contractor);

// The rows that PARAMETRYRPORTUG describes.
Paper warehouseListPaper();
Paper commercialListPaper();
Paper orderListPaper();
Paper contractorListPaper();
Paper loyaltyListPaper();
