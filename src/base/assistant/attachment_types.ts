/** The media types of the files that a question to the assistant can carry, by extension. */

export const IMAGE_MIME_BY_EXTENSION: Readonly<Record<string, string>> = {
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.jpeg': 'image/jpeg',
  '.gif': 'image/gif',
  '.webp': 'image/webp',
  '.bmp': 'image/bmp',
  '.svg': 'image/svg+xml',
  '.avif': 'image/avif',
  '.ico': 'image/x-icon',
}

export const IMAGE_EXTENSION_BY_MIME: Readonly<Record<string, string>> = {
  ...Object.fromEntries(Object.entries(IMAGE_MIME_BY_EXTENSION).map(([extension, type]) => [type, extension])),
  'image/jpeg': '.jpg',
  'image/jpg': '.jpg',
  'image/vnd.microsoft.icon': '.ico',
}

const OPEN_XML = 'application/vnd.openxmlformats-officedocument'
export const OFFICE_MIME_TYPES: Readonly<Record<string, string>> = {
  '.doc': 'application/msword',
  '.docx': `${OPEN_XML}.wordprocessingml.document`,
  '.xls': 'application/vnd.ms-excel',
  '.xlsx': `${OPEN_XML}.spreadsheetml.sheet`,
  '.ppt': 'application/vnd.ms-powerpoint',
  '.pptx': `${OPEN_XML}.presentationml.presentation`,
}
