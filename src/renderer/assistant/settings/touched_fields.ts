/** What was changed in a form since it was opened: another computer may have saved the rest anew. */
export const touchedFields = <T extends object>(opened: T, form: T): Partial<T> =>
  Object.fromEntries(
    Object.entries(form).filter(([name, value]) => JSON.stringify(value) !== JSON.stringify(opened[name as keyof T])),
  ) as Partial<T>
