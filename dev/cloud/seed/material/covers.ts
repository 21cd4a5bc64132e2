/** Covers of sample books, 136 by 184. */
const COVERS: Readonly<Record<string, string>> = {
  hill_bridges:
    '<path fill="#e6e9e2" d="M0 0h136v184H0z"/><path fill="#b9c6bb" d="M0 110c24-30 40-30 62-10s44-34 74-22v106H0z"/><path fill="#738d7e" d="M0 140c36-24 60 10 136-16v60H0z"/><g transform="translate(10 102) scale(.6)"><g fill="none" stroke="#26332c" stroke-width="1.8" stroke-linecap="round" stroke-linejoin="round"><path d="M8 104c26-34 56-44 88-44s62 10 88 44M22 104c22-26 46-35 74-35s52 9 74 35M14 66h164M16 60h160M28 60V42M44 60V42M60 60V42M76 60V42M96 60V42M116 60V42M132 60V42M148 60V42M164 60V42M18 43h156M18 43c6 0 10-2 14-8h128c4 6 8 8 14 8M32 35l8-8h112l8 8M74 27c4-1 6-3 8-7h28c2 4 4 6 8 7M86 20l10-7 10 7M2 112c12-3 20 3 32 0s20 3 32 0 20 3 32 0 20 3 32 0 20 3 32 0 14 2 24 0M26 120c12-3 20 3 32 0s20 3 32 0 20 3 32 0"/></g></g><text x="16" y="40" font-size="21" font-weight="600" fill="#26332c">山里的桥</text><text x="17" y="58" font-size="9" font-weight="400" fill="#26332c">沈砚秋 著</text>',
  crafts:
    '<path fill="#3b4658" d="M0 0h136v184H0z"/><path stroke="#e9e4d6" stroke-opacity=".6" d="M122 0v184M122 22h14M122 68h14M122 116h14M122 162h14"/><path fill="#efe9d8" d="M14 14h30v79H14z"/><text x="29" y="26" font-size="16" font-weight="600" fill="#26241f" writing-mode="vertical-rl" letter-spacing="3">考工记</text>',
  works:
    '<path fill="#7a6a4c" d="M0 0h136v184H0z"/><path stroke="#e9e4d6" stroke-opacity=".6" d="M122 0v184M122 22h14M122 68h14M122 116h14M122 162h14"/><path fill="#efe9d8" d="M14 14h30v98H14z"/><text x="29" y="26" font-size="16" font-weight="600" fill="#26241f" writing-mode="vertical-rl" letter-spacing="3">天工开物</text>',
  travels:
    '<path fill="#cfd9dc" d="M0 0h136v184H0z"/><path fill="#8ea5ac" d="M0 150l30-70 20 36 22-56 34 80 30-26v70H0z"/><path fill="#4e6a74" d="M0 184l24-40 22 20 30-44 60 64z"/><text x="116" y="14" font-size="16" font-weight="600" fill="#22333a" writing-mode="vertical-rl" letter-spacing="3">徐霞客游记</text>',
  idle: '<path fill="#e8d9c5" d="M0 0h136v184H0z"/><circle cx="44" cy="134" r="26" fill="#b9704a"/><path fill="none" stroke="#4a3a2c" stroke-width="1.3" stroke-linecap="round" d="M0 96c24 4 40 12 46 14s20-4 30-12M46 110v-8"/><text x="108" y="20" font-size="19" font-weight="600" fill="#3d2f22" writing-mode="vertical-rl" letter-spacing="3">闲情偶寄</text>',
}

/**
 * Turns each entry into a file name and a function that draws it, so 'idle' becomes
 * cover_idle.jpg. DRAWINGS takes the whole map over, and writeEpub looks for a cover by this same
 * pattern, so a key must equal the short name of its book. The shapes are written in units of 136
 * by 184 and come out three times as large, 408 by 552: a label that starts at 14 begins at pixel
 * 42. The font family stands on the outer svg, and the texts inside inherit it.
 */
export const COVER_DRAWINGS = Object.fromEntries(
  Object.entries(COVERS).map(([name, shapes]) => [
    `cover_${name}.jpg`,
    () =>
      `<svg xmlns="http://www.w3.org/2000/svg" width="408" height="552" viewBox="0 0 136 184" font-family="Noto Serif CJK SC">${shapes}</svg>`,
  ]),
)
