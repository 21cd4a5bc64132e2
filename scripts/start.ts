console.log('[start] the program has no windows yet')
