#pragma once

#include <type_traits>
#include <utility>

namespace aio {
class Protocol;
}

/// Sends a request to the game server. False when there is no connection, or only one to the next server while the
/// world of the last one is still up, or when the request fails a check (logged).
///
///     item::CUseItem use;
///     use.itemkey = key;
///     Send(use);
bool Send(const aio::Protocol& request);

/// A request that has only this one field.
template <class Request, class Field>
Request requestWith(Field Request::*field, std::type_identity_t<Field> value)
{
    Request request;
    request.*field = std::move(value);
    return request;
}

/// Sends one: `sendWith(&team::CExpelMember::roleid, id)`.
template <class Request, class Field>
bool sendWith(Field Request::*field, std::type_identity_t<Field> value)
{
    return Send(requestWith(field, std::move(value)));
}
