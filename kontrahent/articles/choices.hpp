// The values that fields of an article may take, as drop lists are given them.
#pragma once
#include "platform/values/texts.hpp"

namespace article_choices {
constexpr text usualWithdrawal = "DOMYSLNIE";
constexpr text withdrawals =
    "zastosuj domyślne ustawienia|#DOMYSLNIE|FIFO|#FIFO|LIFO|#LIFO|data ważności, FIFO|#DWFIFO|data ważności, LIFO|#DWLIFO";
constexpr text reverseCharges = "nie|#0|odwrotny bez limitu|#1|odwrotny z limitem|#2";
constexpr text weightUnits = " |g|dkg|kg|t", lengthUnits = " |mm|cm|dm|m";
}
