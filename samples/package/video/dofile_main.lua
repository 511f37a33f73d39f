-- The first script to run. The tables and the GUI are not there yet: modules only define their functions.

-- false reads the tables from their XML files, which is handy while editing them.
SetReadXmlFromBinary(true)

require "log"
require "ui.luaerrordialog"
require "settings"
require "voicecenter"
require "ui.chatinsimpleshow"
require "ui.selectserversdialog"
require "ui.absent"

local attempt = require "attempt"
for _, feature in ipairs(require "features") do
    attempt(function() require(feature .. ".init") end)
end
