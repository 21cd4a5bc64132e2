/** Outlives the clipboard event, whose own data is emptied after it. */
export function copyClipboard(clipboard: DataTransfer): DataTransfer {
  const copy = new DataTransfer()
  for (const type of clipboard.types)
    if (type === 'Files') for (const file of clipboard.files) copy.items.add(file)
    else copy.setData(type, clipboard.getData(type))
  return copy
}
