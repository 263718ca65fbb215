// Who works, in which company and warehouse.
#pragma once
#include "platform/values/numbers.hpp"
#include <functional>
#include <string>
#include <vector>

// Fills the session values and queues and empties all that was remembered of the session before. Called again when
// the company or the warehouse changes. Throws DatabaseError with a text for the user when one of the three is unknown.
void login(ref user, ref company, ref warehouse);

// What the windows of a user keep for each other, as his filters: blank again when somebody else, or another company, follows.
//   OrderCriteria GLOFZ;
//   const OfUser ordersFilter{GLOFZ};
class OfUser {
public:
    template <class T> explicit OfUser(T& kept) : OfUser(std::function<void()>([&kept] { kept = T(); })) {}
    explicit OfUser(std::function<void()> forget);
};

// Fills Q_STATUSY and GLO::KOLEJKASTATUSOWZAMOWIEN; 1 = there are states.
byte INICJUJKOLEJKESTATUSOW(byte = 0);

void forgetConfiguration();  // but not what windows remember
void readUnapproved();       // fills DOKNIEZATWQ
// Forgets the rights and settings that another program may have changed meanwhile. Looks once after each wait for the user.
void followOtherPrograms();
void refreshSession();     // reads VAT rates, accounts and filters of access again
bool sessionBlocked();     // the user has been blocked since logging in: no right holds, and nothing can be written
void refuseBlockedUser();  // throws a Refusal
// Stores what a window remembers, without waiting for another program. False = failed, with FILEERRORMSG.
bool storeWindowState(std::vector<std::string> statements);
