-- What the trials in Ardour share.

function expect(condition, text)
   if not condition then error("FAILED: " .. text) end
end

-- Its number in the list, and the one that its automation has.
function findParameter(plugin, name)
   local instance = plugin:to_insert():plugin(0)
   for number = 0, instance:parameter_count() - 1 do
      local port = instance:nth_parameter(number, false)
      if instance:parameter_label(port) == name then return number, port end
   end
   expect(false, "the parameter " .. name)
end
