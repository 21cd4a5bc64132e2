/** A `Host`, with or without its port, that can only be this computer. */
export const LOOPBACK_HOST = /^(localhost|127\.0\.0\.1|\[::1\])(:\d+)?$/i

/** The API for outside tools changes the user's data at a mere GET, so no address that somebody else has written leads there. */
export const isLocalApi = ({ host, pathname }: URL): boolean =>
  LOOPBACK_HOST.test(host) && /^\/+open-model/i.test(pathname)
