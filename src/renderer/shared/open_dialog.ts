/** Whether a dialog covers the page, so that keys pressed now are not meant for what lies behind it. */
export const isDialogOpen = (): boolean => openDialogs().length > 0

export const openDialogs = (): Element[] =>
  [...document.querySelectorAll('[aria-modal="true"]')].filter((one) => one.checkVisibility())
