-- The quick login dialog runs this for a player who wants another account.
CLoginDialog:GetSingletonDialogAndShowIt()
