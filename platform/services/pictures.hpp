// Files in BLOB fields, and pictures of articles.
#pragma once
#include "platform/values/fields.hpp"

class POPUPCLASS;

bool PLIKTOBLOB(text path, Blob& blob);         // false leaves the blob as it was
int32 BLOBTOPLIK(const Blob& blob, text path);  // 0 = written

// Pictures of articles stand in ARTYKUL_BLOB, or as files under the folder of setting LokalSiecZdjecArt when there is one.
std::string pictureName(text name);                  // of a file or folder: as near as can be, but unable to lead out of its place
std::string picturePath(text index, text fileName);  // empty = pictures are kept in the database
Blob pictureOf(ref blobId);                          // empty when it is missing
std::vector<ref> picturesOf(text index);             // the default one first

// --- Windows. The table is "ARTYKUL_BLOB".
// Pictures of article `id`, on a thread of its own. Obeys event 1024 with GLO::KONTEKST "Pokaż", "Ukryj", "Zamknij" or a
// catalogue index; posts to `caller` 1034 previous, 1035 next, 1036 closed. Called by a form on its own thread with request 2, it also changes them.
void ZDJECIA_VIEWER(text table, ref id, int32 caller);
// Items "PrzegladZdjecia" and "ZaznaczZdjecia", which the list carries out, and those of ZDJECIAOPERACJEGRUPOWE.
void POPUPADDZDJECIA(POPUPCLASS& popup, text table);
void ZDJECIAOPERACJEGRUPOWE(text operation, text table, int32 kind);
