/**
 * Leaves out what a test expects of Linux and macOS alone, and names it: `test.skipIf(windowsLacks('links'))` for a whole
 * test, a plain condition for one line.
 */
export const windowsLacks = (_what: 'links' | 'permissions' | 'pipe files' | 'python3' | 'signals'): boolean =>
  process.platform === 'win32'
