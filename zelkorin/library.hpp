// The host starts the contractors library with ZELKORIN.INIT before its first window and stops it with ZELKORIN.KILL after the last.
#pragma once
#include "platform/kadris/library.hpp"

extern Library ZELKORIN;
