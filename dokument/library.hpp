// The host starts the documents library with DOKUMENT.INIT before its first window and stops it with DOKUMENT.KILL after the last.
#pragma once
#include "platform/kadris/library.hpp"

extern Library DOKUMENT;
