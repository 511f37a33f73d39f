#include "base/random.h"

#include <random>

namespace base {
namespace {

using Generator = std::linear_congruential_engine<uint64_t, 6364136223846793005, 1442695040888963407, 0>;

Generator& generator()
{
    thread_local Generator generator(std::random_device{}());
    return generator;
}

} // namespace

void seedRandom(uint64_t seed)
{
    generator().seed(seed);
}

int32_t random31()
{
    return static_cast<int32_t>(generator()() >> 33); // the high bits are the good ones
}

} // namespace base
