#pragma once
#include "platform/values/fields.hpp"

// How deep the node of the list's tree lies, from 1, while the list has a document added. The less the node says about the document,
// the earlier the field in which the form begins.
inline thread_local int32 treeLevelOfNewInvoice = 0;
