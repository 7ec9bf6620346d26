# Programs that make the content which the game reads, and what they make.
