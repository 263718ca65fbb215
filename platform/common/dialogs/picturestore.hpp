// Changing the pictures of the articles that bear a catalogue index. A failure throws.
#pragma once
#include "platform/values/fields.hpp"

// One that was read from a file of the same name before is replaced.
void storePicture(text index, const std::string& fileName, Blob picture);
void removePicture(text index, ref picture);  // a file in the network folder stays
void makeDefaultPicture(text index, ref picture);
void writePicture(const Blob& picture, const std::string& path);  // with the folders that lead to it
