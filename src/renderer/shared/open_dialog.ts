/** Whether a dialog covers the page, so that keys pressed now are not meant for what lies behind it. */
export const isDialogOpen = (): boolean =>
  [...document.querySelectorAll('[aria-modal="true"]')].some((one) => one.checkVisibility())
