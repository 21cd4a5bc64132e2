/**
 * Runs in an outside page that a window shows. Its frame may open no windows, so a link or a script that wants one
 * would do nothing; here it becomes an ordinary navigation, about which the main process is asked.
 */
export function keepLinksInView(browserSchemes: readonly string[]): void {
  window.open = (url) => {
    const address = url ? URL.parse(url, document.baseURI) : null
    if (address && (/^https?:$/.test(address.protocol) || !browserSchemes.includes(address.protocol)))
      location.assign(address)
    return null
  }
  addEventListener(
    'click',
    (event) => {
      const link = event.composedPath().find((one) => one instanceof HTMLAnchorElement && one.href)
      if (link instanceof HTMLAnchorElement && link.target) link.target = '_self'
    },
    true,
  )
}
