// The file and the filter of cartons.
#pragma once
#include "kontrahent/buffer/target.hpp"

namespace goods_buffer {
// The whole file or nothing; its cartons become the marked ones. False = it failed, and the user was told.
bool importCartons(const std::string& path, ref warehouse);
void exportCarton(ref carton, text barcode);  // asks where to

// A condition on the cartons. `buildOnly`: from the criteria last accepted, without the window.
std::string FiltrKartonow(byte buildOnly, Target::Side);
void clearCartonCriteria();
}
