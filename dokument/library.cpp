#include "dokument/library.hpp"
#include "kontrahent/library.hpp"

Library DOKUMENT{"DOKUMENT",
                 {&KADRIS, &RUSKEL, &GRISTAN, &KONTRAHENT, &VESTRAN, &HALVETO, &MIRSALO, &SAVORN, &JURMEL, &QUENTIS, &FOLMERA, &PRAVELT,
                  &DARVONE, &PELDOR, &NOSTREL, &LORVISK}};
