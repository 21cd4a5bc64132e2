/** Whether the typed text, with blanks around it or not, is the address of a web page that can be collected. */
export function isCollectable(typed: string): boolean {
  const link = typed.trim()
  return !/\p{Cc}/u.test(link) && /^https?:\/\//i.test(link) && URL.canParse(link)
}
