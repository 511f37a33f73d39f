-- Where the sample game is played: the host says so, because it starts the sample server on a free port.
-- local host, port = require "serveraddress"()
return function()
    local known, address = JavaBridge.callStaticMethod("com/qelmar/ovra/vireon/JniProxy", "getServerAddress", {},
                                                       "()Ljava/lang/String;")
    return string.match(known and address or "127.0.0.1:20000", "^(.*):(.*)$")
end
