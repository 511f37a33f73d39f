-- An exam stops the automatic hunt, which the sample game doesn't have.
return { StopAutoBattle = function() end }
