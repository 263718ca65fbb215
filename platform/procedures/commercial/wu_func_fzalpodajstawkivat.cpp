// The VAT codes of an advance invoice for a drop list: "22|7|0".
#include "platform/engine/server.hpp"

namespace {
std::string codes(Server& db, ref invoice)
{
    std::string list;
    for (auto [code] : db.select<std::string>("select distinct p.KOD_VAT from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p left join STAWKA_VAT v"
                                              " on v.KOD_VAT = p.KOD_VAT where p.ID_DOK_HANDLOWEGO = {} order by v.STAWKA desc, p.KOD_VAT",
                                              std::int64_t(invoice)))
        list += (list.empty() ? "" : "|") + CLIP(code);
    return list;
}
const ScalarFunction registered{"WU_Func_FzalPodajStawkiVAT", codes};
}
