/** A dialog takes the focus itself when it opens; Enter then presses its main button, also from a box to tick. */
export function confirmByEnter(event: KeyboardEvent): void {
  const { currentTarget: dialog, target } = event
  if (event.key !== 'Enter' || event.repeat) return
  if (!(dialog instanceof Element) || !(target instanceof Element)) return
  if (target !== dialog && !target.matches('[role="checkbox"]')) return
  event.preventDefault()
  dialog.querySelector<HTMLElement>('.el-dialog__footer .strivo-button--primary')?.click()
}
