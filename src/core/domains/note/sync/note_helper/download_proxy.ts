/** The user's proxy on its way to a download's own process; its password belongs in no command line. */
export const DOWNLOAD_PROXY = 'CORE_DOWNLOAD_PROXY'
