/** Outlives the clipboard event, whose own data is emptied after it. */
export function copyClipboard(clipboard: DataTransfer): DataTransfer {
  const copy = new DataTransfer()
  for (const type of clipboard.types)
    if (type === 'Files') for (const file of clipboard.files) copy.items.add(file)
    else copy.setData(type, clipboard.getData(type))
  return copy
}

/** Pastes as the user does: what nobody takes the browser inserts. */
export function paste(place: Element, clipboardData: DataTransfer): void {
  const event = new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true })
  if (place.dispatchEvent(event))
    place.ownerDocument.execCommand('insertText', false, clipboardData.getData('text/plain'))
}
