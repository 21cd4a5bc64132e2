/** A `Host`, with or without its port, that can only be this computer. */
export const LOOPBACK_HOST = /^(localhost|127\.0\.0\.1|\[::1\])(:\d+)?$/i

/** Whether a request to the address would end on this computer, however that is written. */
export const isThisComputer = ({ hostname }: URL): boolean =>
  /^(?:(?:.+\.)?localhost\.?|(?:127|0)\..*|\[::.*\])$/.test(hostname)

/** The API for outside tools changes the user's data at a mere GET, so no address that somebody else has written leads there. */
export const isLocalApi = (url: URL): boolean => isThisComputer(url) && /^\/+open-model/i.test(url.pathname)
