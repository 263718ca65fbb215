// Does the first advance invoice of the chain have a VAT code that the document lacks?
#include "platform/engine/server.hpp"

namespace {
bool codeChanged(Server& db, ref invoice, ref first)
{
    const std::string codes = "select KOD_VAT from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_HANDLOWEGO = {}";
    return invoice && first && !db.query(codes + " except " + codes, first, invoice).empty();
}
const ScalarFunction registered{"WU_Func_CzyZaliczkowaPoZmianieVAT", codeChanged};
}
