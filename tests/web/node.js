// For tests that node runs, in the checkout: they see the variables of their surroundings and the game's files.
Module['preRun'] = () => Object.assign(ENV, {ZELVARIN_ASSETS: 'assets'}, process.env);
