// Whether the user has marked a row.
#include "platform/engine/server.hpp"

namespace {

int32 isMarked(Server& db, int32 kind, ref user, ref id)
{
    return db.value<bool>("select 1 from ZAZNACZONE where UZYCIE={} and ID_SESJI={} and ID={}", kind, user, id);
}
const ScalarFunction registered{"WU_Func_CzyZaznaczony", isMarked};

}
