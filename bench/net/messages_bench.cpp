/*
 * Times the way of a message from bytes to its handler. Two benchmarks create, decode and delete
 * the same role moves, once with our protocol classes and once with Protobuf. The third sends half
 * a million of them through a real socket: the network side hands each to Owner, which queues it,
 * and the benchmark's thread takes the queue and calls the handler.
 */
#include "bench/net/traffic.h"
#include "net/login/login.h"
#include "net/protocol/handlers.h"
#include "protocol/catalogue.h"
#include "role_move.pb.h"
#include "samples/server/link/gate.h"
#include "samples/server/link/listener.h"

#include <benchmark/benchmark.h>
#include <semaphore>

namespace {

using kestal::gsp::move::SRoleMove;

constexpr size_t kBatch = 1000;

// Keeps the protocols registered while it lives; Protocol::Create looks them up by type.
struct Catalogue {
    Catalogue() { ProtocolDef::RegisterProtocols(); }
    ~Catalogue() { ProtocolDef::UnregisterProtocols(); }
};

void CreateDecodeDelete_Ours(benchmark::State& state)
{
    const Catalogue catalogue;
    GNET::OctetsStream payloads;
    for (const SRoleMove& move : bench::moves(kBatch))
        payloads << move;
    // A batch counts as 1,000 iterations, so the time shown is for one message.
    while (state.KeepRunningBatch(kBatch)) {
        // Each batch reads from a fresh copy of the stream, because reading moves its position to
        // the end.
        for (const GNET::OctetsStream stream = payloads; !stream.eos();)
            aio::Protocol::Create(SRoleMove::PROTOCOL_TYPE)->unmarshal(stream);
    }
    state.SetItemsProcessed(state.iterations());
}
BENCHMARK(CreateDecodeDelete_Ours);

void CreateDecodeDelete_Protobuf(benchmark::State& state)
{
    // A string for each message, since Protobuf doesn't mark where one ends and the next begins.
    std::vector<std::string> payloads;
    for (const SRoleMove& move : bench::moves(kBatch)) {
        compared::RoleMove same;
        same.set_roleid(move.roleid);
        same.mutable_destpos()->set_x(move.destpos.x);
        same.mutable_destpos()->set_y(move.destpos.y);
        payloads.push_back(same.SerializeAsString());
    }
    while (state.KeepRunningBatch(kBatch)) {
        for (const std::string& payload : payloads)
            benchmark::DoNotOptimize(std::make_unique<compared::RoleMove>()->ParseFromString(payload));
    }
    state.SetItemsProcessed(state.iterations());
}
BENCHMARK(CreateDecodeDelete_Protobuf);

/// Takes messages over from the network thread, as the game's connection does.
struct Owner : authc::ILoginUI {
    void dispatch(aio::Manager* manager, aio::SessionId sid, std::unique_ptr<aio::Protocol> protocol) override
    {
        authc::PushProtocol(manager, sid, std::move(protocol));
    }
    void dispatch(aio::Manager*, aio::SessionId, aio::LuaProtocol) override {}
    void onAuthOk(uint32_t, int, int, int) override {}
    void onAuthError(authc::Action, int, const std::string& text) override { throw std::runtime_error(text); }

    // Asks first, then sleeps a millisecond and handles what has been queued. The handlers run on
    // the calling thread, so `done` may read plain variables that they change.
    void runFramesUntil(auto done)
    {
        for (; !done(); authc::ProcessProtocol())
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
};

/// Loopback, RC4, decompression, frames, decoding, the change of threads and the handler.
void FromSocketToHandler(benchmark::State& state)
{
    constexpr size_t kCount = 500'000;
    const Catalogue catalogue;
    authc::startup();
    size_t handled = 0;
    ProtocolHandlers::instance().on<SRoleMove>([&](const SRoleMove&) { ++handled; });

    // Set on the server's thread and polled on this one, hence atomic. It and the semaphore are
    // declared before the server, so they outlive it.
    std::atomic<bool> prepared = false;
    std::binary_semaphore go(0);
    const sample::Listener server([&](sample::Link& link) {
        sample::Gate gate(link, {});
        gate.admit();
        // Sealed before the signal, so that the server's compressing and encrypting is not in the
        // time.
        const base::Bytes wire = link.seal(bench::framesOfMoves(kCount));
        prepared = true;
        go.acquire();
        link.sendSealed(wire);
        gate.receive();
    });
    Owner owner;
    auto login = authc::newLogin({.host = "127.0.0.1", .port = server.port(), .account = "a", .password = "a"}, owner);
    login->start();
    owner.runFramesUntil([&] { return prepared.load(); });

    for (auto _ : state) {
        // The moves are sent once, which is why the benchmark is registered with a single
        // iteration.
        go.release();
        owner.runFramesUntil([&] { return handled == kCount; });
    }
    state.SetItemsProcessed(kCount);
    // The login goes before the network is cleaned up, and the handler before `handled`, to which
    // it refers, is gone.
    login.reset();
    authc::cleanup();
    ProtocolHandlers::instance().clear();
}
BENCHMARK(FromSocketToHandler)->Iterations(1)->UseRealTime()->MeasureProcessCPUTime()->Unit(benchmark::kMillisecond);

} // namespace
