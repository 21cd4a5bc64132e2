/**
 * Node's HTTP client and server. An `import` of 'node:http' reads every name that the module has, and with that loads
 * Node's own `fetch` as well: some 0.1 s of a process's start, and 13 MB.
 */
export const { Agent, createServer, get, request } = process.getBuiltinModule('node:http')
