// The company's mask of contractors' distinguishers: # is a digit, ? any character.
#pragma once
#include "platform/services/settings.hpp"

inline std::string distinguisherMask() { return CLIP(POBIERZPARAMKONF("s", "MaskaWyrKontr")); }
inline std::string distinguisherPicture() { return distinguisherMask().empty() ? "" : "@k" + distinguisherMask() + "kb"; }
