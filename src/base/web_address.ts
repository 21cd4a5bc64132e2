/** Whether the address is a page on the web. Anything else that comes from outside, such as a script or a file, is not shown or opened. */
export const isWebAddress = (address: unknown): address is string =>
  typeof address === 'string' && /^https?:$/.test(URL.parse(address.trim())?.protocol ?? '')
