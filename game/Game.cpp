// The rules of the game live in the folders beside this file.
