#include "zelkorin/library.hpp"
#include "kontrahent/library.hpp"

Library ZELKORIN{"ZELKORIN",
                 {&VESTRAN, &HALVETO, &KONTRAHENT, &MIRSALO, &QUENTIS, &GRISTAN, &FOLMERA, &KADRIS, &PELDOR, &LORVISK, &TEMBRIX, &DARVONE}};
