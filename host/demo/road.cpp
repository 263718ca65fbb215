#include "host/demo/road.hpp"
#include "host/host.hpp"
#include "platform/desk/desk.hpp"

void walkWarehouseRoad(const std::string&, const std::function<void(const std::string&)>& tell)
{
    Desk desk(runHost);
    desk.picture("01-logowanie");
    desk.key(Key::F10);
    tell("Logowanie");
    desk.hostMenu("Magazyny");
    desk.picture("02-magazyny");
    tell("Lista magazynów");
}
