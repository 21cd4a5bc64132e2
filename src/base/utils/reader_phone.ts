/** `phoneString`, the form in which the reading service takes a phone number; it reads it back with `decode`. */
export const encodeReaderPhone = (text: string): string => btoa(text)
export const decodeReaderPhone = (phoneString: string): string => atob(phoneString)
