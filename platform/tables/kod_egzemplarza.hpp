// An instance code of a position; exactly one of the four owners is set.
#pragma once
#include "platform/tables/record.hpp"
#include "platform/tables/states.hpp"

struct KodEgzemplarza : Group {
    static constexpr auto table = "KOD_EGZEMPLARZA";
    COLUMN(ref,       ID_KODU, "key");
    COLUMN(Text<100>, KOD_EGZEMPLARZA);
    COLUMN(Text<100>, KOD_POPRZEDNI);  // before the pending change
    COLUMN(ref,       ID_POZYCJI_ZAMOWIENIA);
    COLUMN(ref,       ID_POZYCJI_DOK_MAG);
    COLUMN(ref,       ID_POZYCJI_SADU);
    enum CodeState : byte { deleted = 3 };  // in the open edit of its owner
    COLUMN(byte,      FLAGA_STANU);              // an EditState, or that
    COLUMN(ref,       ID_POZYCJI_ZLECENIA);
    static constexpr TableKey keys[] = {
        {"IND_KODEGZ_KOD", "KOD_EGZEMPLARZA"},          {"IND_KODEGZ_POZ_ZAM", "ID_POZYCJI_ZAMOWIENIA"},
        {"IND_KODGEZ_POZDOKMAG", "ID_POZYCJI_DOK_MAG"}, {"IND_KODEGZ_POZ_SADU", "ID_POZYCJI_SADU"},
        {"IND_KODEGZ_POZ_ZLEC", "ID_POZYCJI_ZLECENIA"},
    };
};
extern thread_local Buffer<KodEgzemplarza> KODE;
