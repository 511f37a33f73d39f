-- Calls what a feature has handed over, and answers whether it came to its end. Its mistake is told like any other, and
-- costs no other feature anything.
return function(action)
    return (xpcall(action, function(mistake) ShowScriptError(debug.traceback(tostring(mistake), 2)) end))
end
