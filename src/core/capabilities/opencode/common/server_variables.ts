/** The variables of the agent server that hold its password and the keys of all APIs. */
export const SECRET_SERVER_VARIABLES: readonly string[] = [
  'OPENCODE_CONFIG_CONTENT',
  'OPENCODE_BUILTIN_KEY',
  'OPENCODE_SERVER_PASSWORD',
  'OPENCODE_TOOLS_KEY',
]
