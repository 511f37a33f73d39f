#pragma once

#include "net/marshal/marshal.h"

#include <cstdint>
#include <string>

namespace kestal::gsp {

/// What every record of schema/messages is: a value whose fields are written and read in their order.
/// A record doesn't check itself while it is written or read; the message that carries it does.
class Record : public GNET::Marshal {
public:
    /// Whether every check holds. A record that has checks hides this one.
    bool _validator_() const { return true; }
};

} // namespace kestal::gsp
