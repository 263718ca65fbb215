// The host starts the articles library with KONTRAHENT.INIT before its first window and stops it with KONTRAHENT.KILL after the last.
#pragma once
#include "platform/kadris/library.hpp"

extern Library KONTRAHENT;
