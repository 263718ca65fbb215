#include "dokument/frame.hpp"
#include "platform/kadris/window.hpp"

void OKNOBEZSENSU()
{
    WINDOWMANAGER window("OknoBezSensu", "");
    window.invisible = true;
    window.post(Event::Close);
    window.Run();
}
