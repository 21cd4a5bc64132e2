const DENIED_TAGS =
  /<(?:img|script|iframe|object|embed|applet|form|input|textarea|button|select|option|link|meta|style|base|frame|frameset|noframes|noscript|video|audio|source|track|canvas|svg|math|details|summary|dialog)[^>]*>/i
const EVENT_HANDLERS =
  /on(?:click|load|error|mouseover|mouseout|focus|blur|keydown|keyup|keypress|submit|change|input|abort|beforeunload|hashchange|message|offline|online|pagehide|pageshow|popstate|resize|storage|unload|beforeprint|afterprint|contextmenu|copy|cut|paste|select|selectionchange|selectstart|wheel)\s*=/i
const SCRIPT_SCHEMES = /(?:javascript|vbscript|data|mocha|livescript):/i

export function hasXssContent(text: unknown): boolean {
  return typeof text === 'string' && [DENIED_TAGS, EVENT_HANDLERS, SCRIPT_SCHEMES].some((danger) => danger.test(text))
}

/** Harmless markup is reduced to its text; what looks dangerous is never parsed and stays as it is. */
export function toSafeText(text: string): string {
  if (hasXssContent(text)) return text
  // A document of its own: an element of the page would load pictures even while it is detached.
  return new DOMParser().parseFromString(`<body>${text}`, 'text/html').body.textContent
}
