/*
 * Throws the marshalling exception, naming the message whose field failed its check.
 */
#include "protocol/fields.h"

#include "net/protocol/names.h"

void kestal::gsp::refuse(const aio::Protocol& message)
{
    throw GNET::Marshal::Exception("a field of " + aio::nameOf(message) + " fails its check");
}
