#pragma once

#include "app/session/send.h"

#include <type_traits>

/// Sends a request that has only this one field: `sendWith(&team::CExpelMember::roleid, id)`.
template <class Request, class Field>
void sendWith(Field Request::*field, std::type_identity_t<Field> value)
{
    Request request;
    request.*field = value;
    Send(request);
}
