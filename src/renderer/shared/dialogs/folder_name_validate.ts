import { DoneMessage } from '../reset_message.ts'

export const FORBIDDEN_NAME_MESSAGE = '文件名不能包含下列任何字符:  / : * ? # " <> |'

const FORBIDDEN = /[\\/:*?"#<>|]/

export function hasForbiddenCharacter(name: string): boolean {
  return FORBIDDEN.test(name)
}

/** Goes on only for a name that every system takes as a file name; otherwise it warns and never settles. */
export async function folderNameValidate(name: string): Promise<void> {
  if (!hasForbiddenCharacter(name)) return
  DoneMessage.warning(FORBIDDEN_NAME_MESSAGE)
  await new Promise<never>(() => {})
}
