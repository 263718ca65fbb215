#include "platform/services/desktop.hpp"
#include "platform/runtime/threads.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/states.hpp"
#include <map>

namespace {

std::map<std::string, int32> openLists;
std::map<std::pair<std::int64_t, std::string>, int32> openRecords;  // with the thread, whose end frees them

std::string holderOf(ref user, int32 state)
{
    std::string name = database().value<std::string>("select NAZWA from UZYTKOWNIK where ID_UZYTKOWNIKA={}", user);
    return (state == EditState::added ? "dodaje go " : "poprawia go ") + (name.empty() ? "nieznany użytkownik" : name);
}

}

void registerWindow(text key, int32 thread) { openLists[folded(key)] = thread; }

int32 WEZOKNO(text key)
{
    auto found = openLists.find(folded(key));
    return found != openLists.end() && running(found->second) ? found->second : 0;
}

// The same list opened from a form runs on another thread, and must not take the key of the one that stays open.
void SKASUJOKNO(text key)
{
    int32 owner = WEZOKNO(key);
    if (owner == 0 || owner == THREAD()) openLists.erase(folded(key));
}

bool ISKOO(ref id, text key)
{
    auto found = openRecords.find({id, folded(key)});
    return found != openRecords.end() && (found->second == THREAD() || running(found->second));
}

void ADDKOO(ref id, text key) { openRecords[{id, folded(key)}] = THREAD(); }
void DELKOO(ref id, text key) { openRecords.erase({id, folded(key)}); }

void POKAZSTATUSDOK(text kind, ref semafor, int32 state, byte posted, byte locked, byte toPost)
{
    if (kind.starts_with('1')) return hostStatus(rowStatusZone, kind.size() == 1 ? "" : "Etykieta: " + std::string(kind.substr(1)));
    std::string said;
    auto say = [&](text words) { said.append(said.empty() ? std::string(kind) + ": " : ", ").append(words); };
    if (semafor != 0) say(holderOf(semafor, state));
    if (locked) say("zablokowany");
    if (posted) say("zaksięgowany");
    else if (toPost) say("do księgowania");
    hostStatus(rowStatusZone, said);
}
