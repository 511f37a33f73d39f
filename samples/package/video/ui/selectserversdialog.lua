-- The list of servers, each with its load.
require "ui.loginwaitingdialog"

SelectServersDialog = require "ui.dialog".define("selectservers.layout", "SelectServers")

-- The one sample server plays them all.
local SERVERS = {
    { id = 1, name = "Moonlit Pass", area = "Northern Peaks" },
    { id = 2, name = "Misty Ferry", area = "River Lands" },
    { id = 3, name = "Pine Temple", area = "Western Hills" },
}

local function describe(load)
    if load < 0 then return "[colour='FF8A8A8A']Closed" end
    if load < 50 then return "[colour='FF8FD19E']Quiet" end
    if load < 80 then return "[colour='FFE3C07B']Busy" end
    return "[colour='FFE5786A']Full"
end

-- An account that the player has typed stays his after a logout too, until he types another or the platform names one.
local platformAccount, typed

local function noteTyped()
    local login = GetLoginManager()
    typed = login:GetAccount() ~= platformAccount and { login:GetAccount(), login:GetPassword() } or nil
end

-- The client calls it once a server has let the player in.
SendClientVersion = noteTyped

local function chooseAccount(login)
    if CLoginDialog:GetSingleton() then return noteTyped() end
    if login:GetAccount() ~= platformAccount then platformAccount, typed = login:GetAccount(), nil end
    if not typed then return end
    login:SetAccountInfo(typed[1])
    login:SetPassword(typed[2])
end

function SelectServersDialog:onCreate()
    local login = GetLoginManager()
    self.host, self.port = require "serveraddress"()
    chooseAccount(login)
    self:setText("player", ("You play as %s."):format(login:GetAccount()))

    local lastVisited = 1
    for index, server in ipairs(SERVERS) do
        if server.name == login:GetSelectServer() then lastVisited = index end
    end
    self:offer("server", #SERVERS, SERVERS, lastVisited, function(card, server)
        self:setText(card .. "/name", server.name)
        self:setText(card .. "/area", server.area)
        self:setText(card .. "/load", "…")
        login:CheckLoad(self.host, self.port, server.id)
    end, function(server) self.chosen = server end)

    self:onClick("enter", self.connect)
    self:onClick("account", self.askForAccount)
    self:onClick("back", function() GetGameApplication():ExitGame(eExitToLoginTypeLogout) end)
end

function SelectServersDialog.SetServerLoad(id, load)
    local dialog = SelectServersDialog.instance
    if not dialog then return end
    dialog.isAnswered = true
    dialog:child("server" .. id .. "/load"):setText(describe(load))
end

-- A probe has ended; its load, if it has one, is told next. The client itself gives a silent server up after a minute.
function SelectServersDialog.noteProbe()
    local dialog = SelectServersDialog.instance
    if not dialog or dialog.isAnswered then return end
    dialog.probes = (dialog.probes or 0) + 1
    if dialog.probes < #SERVERS then return end
    for _, server in ipairs(SERVERS) do SelectServersDialog.SetServerLoad(server.id, -1) end
end

function SelectServersDialog:settle()
    local login, server = GetLoginManager(), self.chosen
    login:ClearConnections()
    login:SetSelectServerInfo(server.area, server.name, self.host, self.port, 0)
    return login, server
end

-- The client's own dialogs go on with this account, or ask for another.
function SelectServersDialog:askForAccount()
    self:settle()
    SelectServersDialog.DestroyDialog()
    CLoginQuickDialog:GetSingletonDialogAndShowIt()
end

function SelectServersDialog:connect()
    local login, server = self:settle()
    GetGameApplication():CreateConnection(login:GetAccount(), login:GetPassword(), self.host, self.port, true,
                                          server.name, server.area, authc.Login.AT_AUANY)
    SelectServersDialog.DestroyDialog()
    LoginWaitingDialog.getInstanceAndShow()
end

return SelectServersDialog
