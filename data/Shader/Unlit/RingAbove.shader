# The same, seen through everything that stands on it.
pass Unlit/Ring
queue 3010
depth off
