-- The part of the game that updates replace. This is the version that ships.
return {name = 'as shipped', tiles = {}}
