-- The sample game has no VIPs' shop to send the player to.
VipDialog = VipDialog or { getInstanceAndShow = function() end }
