/** The tool's own version, shown in its banner and sent with its logs. */
export const STRIVO_CLI_VERSION = '1.0.2'
