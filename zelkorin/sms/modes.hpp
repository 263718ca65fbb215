// What the form of a mailing is opened for.
#pragma once
#include "platform/values/numbers.hpp"

enum class MailingMode : byte { add = 1, change = 2, completeCopy = 11 };
