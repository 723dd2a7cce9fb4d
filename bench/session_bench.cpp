// A crowded fight: 5,000 movement packets, as many as a second brings.
#include <benchmark/benchmark.h>

#include "engine/net/packet_writer.h"
#include "src/Network/build_settings.h"
#include "src/Network/channel.h"

namespace {

// All 5,000 packets are encrypted one by one with the default key and joined before the timing
// starts, so the loop measures only the receiving side.
void frame_a_second_of_fighting(benchmark::State& state) {
    Bytes wire;
    for (u32 i = 0; i < 5000; ++i)
        append(wire, BytesView(TeaEncryption::encrypt(packet_of(u8(3), i, zeros<19>), build_settings.default_key)));
    Bytes packet;
    for (auto _ : state) {
        Channel channel;
        // Encryption has to be on before the bytes come in.
        channel.start_encryption();
        channel.receive(wire);
        while (channel.next_packet(packet)) benchmark::DoNotOptimize(packet.data());
    }
}
BENCHMARK(frame_a_second_of_fighting)->Unit(benchmark::kMillisecond);

}  // namespace

BENCHMARK_MAIN();
