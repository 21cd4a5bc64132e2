export function testMobileRules(text: unknown): text is string {
  return typeof text === 'string' && /^1[3-9]\d{9}$/.test(text)
}

/** 6 to 16 characters on one line. */
export function testPasswordRules(text: string): boolean {
  return /^.{6,16}$/.test(text)
}
