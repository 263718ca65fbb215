// The company's file as people treat it: opened while others write in it, moved, replaced, copied over.
#pragma once
#include "platform/engine/server.hpp"

// While it lives, opening a file on this thread tells what takes long, and waits for a busy one as long as `tell` answers true. Nothing but a
// wait can be given up: an update and a check go on to their end.
class PatientOpening {
public:
    using Tell = std::function<bool(text what, bool waits)>;
    explicit PatientOpening(Tell);
    ~PatientOpening();
    PatientOpening(const PatientOpening&) = delete;
};

// What somebody has done to the company's file around the running programs, for the user; empty = nothing. From then on nothing is accepted.
std::string faultOfFile(Server&);
// Keeps beside its place all that a file held when it was moved or replaced, and tells where.
std::string keepLastState(Server&);
