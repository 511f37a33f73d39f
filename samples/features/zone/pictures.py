"""The buttons of the zone's tiers."""

from art import plaque

plaque("MainControl31/rolebacknormal", " ", 200, 82, "39404f", "232834")
plaque("MainControl31/rolebackselect", " ", 200, 82)
