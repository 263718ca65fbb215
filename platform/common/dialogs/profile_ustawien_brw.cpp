#include "platform/common/dialogs/dialogs.hpp"
#include "platform/kadris/browse.hpp"
#include "platform/services/filters.hpp"
#include "platform/tables/torvan_profile_ustawien.hpp"

namespace {

void editProfile() { editName("Profile_Ustawien_Upd", "Profil ustawień", PUX, PUX.NAZWA); }

}

void PROFILE_USTAWIEN_BRW(text type)
{
    Text<10> kind = type;
    Picker{"Profile_Ustawien_Brw",
           "Profile ustawień",
           PUX,
           {{"Nazwa", PUX.NAZWA}},
           {.sorts = {{"nazwa", {PUX.NAZWA}}}, .range = {{PUX.RODZAJ, kind}}, .form = {forEverybody, editProfile}}}
        .Run();
}
