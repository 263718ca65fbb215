#include "platform/procedures/outside/provider.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/outside/practice.hpp"

namespace outside {
namespace {
Provider* connected = nullptr;
}

void useProvider(Provider* provider) { connected = provider; }

Provider* providerOf(Server& db, ref company)
{
    static Practice practice;
    if (connected) return connected;
    return same(companySetting(db, company, "UslugiZewnetrzne"), "Próba") ? &practice : nullptr;
}

Provider& requireProvider(Server& db, ref company, text notDone)
{
    if (Provider* provider = providerOf(db, company)) return *provider;
    throw Refusal("Program nie jest połączony z dostawcą tej usługi.|" + std::string(notDone));
}

}
