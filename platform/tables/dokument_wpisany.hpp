// What an open form has of a commercial document beyond its row. It goes with the end of the edit.
#pragma once
#include "platform/tables/record.hpp"

struct DokumentWpisany : Group {
    static constexpr auto table = "DOKUMENT_WPISANY";
    COLUMN(ref,         ID_DOKUMENTU_HANDLOWEGO);
    COLUMN(std::string, WARTOSCI);
    static constexpr TableKey keys[] = {{"PK_DOKUMENT_WPISANY", "ID_DOKUMENTU_HANDLOWEGO", TableKey::Unique}};
    static constexpr const char* triggers[] = {
        "DOKWPIS_APPROVED after update of FLAGA_STANU on DOKUMENT_HANDLOWY when new.FLAGA_STANU = EditState::atRest and"
        " old.FLAGA_STANU <> EditState::atRest begin delete from DOKUMENT_WPISANY where ID_DOKUMENTU_HANDLOWEGO ="
        " new.ID_DOKUMENTU_HANDLOWEGO; end",
        "DOKWPIS_DELETED after delete on DOKUMENT_HANDLOWY when old.FLAGA_STANU <> EditState::atRest begin"
        " delete from DOKUMENT_WPISANY where ID_DOKUMENTU_HANDLOWEGO = old.ID_DOKUMENTU_HANDLOWEGO; end",
    };
};
