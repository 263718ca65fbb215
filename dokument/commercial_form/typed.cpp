#include "dokument/commercial_form/typed.hpp"
#include <cmath>

namespace commercial_form {
namespace {

constexpr text key = "Dokument_Handlowy_Wpisane";

}

void TypedValues::open()
{
    if (!edit.resumed || !edit.adding() || edit.purpose == Purpose::duplicate || windowNumber(key, "dokument") != documentId()) return;
    kept = {POBIERZPARAMETROKNA(key, "numer"), windowNumber(key, "wplata") * grosz};
    if (DOKH.NUMER.blank()) DOKH.NUMER = kept.first;
    payment.resumeWith(kept.second);
}

void TypedValues::prepare()
{
    if (!edit.adding() || !edit.stored()) return;
    const std::pair now{DOKH.NUMER == autoNumber ? "" : CLIP(DOKH.NUMER), payment.typed()};
    if (std::exchange(kept, now) != now) keep(documentId(), now.first, now.second);
}

// The id of a document that was given up goes to the next one.
void TypedValues::close()
{
    if (edit.adding() && edit.stored() && windowNumber(key, "dokument") == documentId()) keep({}, "", 0);
}

void TypedValues::keep(ref document, text number, decimal paid)
{
    ZAPISZPARAMETROKNA(key, "dokument", std::int64_t(document));
    ZAPISZPARAMETROKNA(key, "numer", number);
    ZAPISZPARAMETROKNA(key, "wplata", std::int64_t(std::llround(paid / grosz)));
}

}
