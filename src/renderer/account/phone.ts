/** A mobile number of the mainland. */
export const isMobilePhone = (text: string | undefined): boolean => /^1[3-9]\d{9}$/.test(text ?? '')
