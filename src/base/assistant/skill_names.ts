/** The skills of a question travel as one text, their names separated by commas. */
export const splitSkillNames = (names: string): string[] => [
  ...new Set(names.split(/[\n,，、]/).flatMap((name) => name.trim().slice(0, 120) || [])),
]
