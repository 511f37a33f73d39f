-- The line that the player types in while the soft keyboard is open; the client fills it and reads it.
ChatInSimpleShow = require "ui.dialog".define("chatinsimpleshow.layout", "chatinsimpleshow")

return ChatInSimpleShow
