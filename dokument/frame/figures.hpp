// How lists and forms of documents show figures.
#pragma once

inline constexpr auto amountPicture = "@n-14_`2", quantityPicture = "@n-14_`4";
