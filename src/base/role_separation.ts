/** The languages of a transcript, one bit each; 0 is found automatically. */
export const LanguageEnum = {
  Auto: 0,
  Chinese: 1,
  English: 2,
  Japanese: 4,
  Korean: 8,
  Russian: 16,
  French: 32,
  Vietnamese: 128,
  Cncantonese: 512,
  Cnxinanese: 256,
  Cnhenanese: 1024,
  Cnuyghur: 2048,
  Cntibetan: 4096,
  German: 16_384,
  Spanish: 32_768,
  Arabic: 65_536,
  Italian: 131_072,
  Hungary: 262_144,
  Hindi: 524_288,
  Thai: 1_048_576,
  Malaysia: 4_194_304,
  Indonesian: 8_388_608,
} as const

const LANGUAGES = Object.values(LanguageEnum)

/** Reads the `type` of a transcript's segment: its languages, and what kind of segment it is. */
class RoleSeparation {
  readonly CHINESE_TYPE = 1
  readonly ENGLISH_TYPE = 2
  readonly FLAG_TYPE = 8192
  readonly ROLE_TYPE = 1_073_741_824
  readonly ROLE_NAME_TYPE = 536_870_912
  readonly TRANSLATE_TYPE = 268_435_456

  /** The transcript tells its speakers apart. */
  isRoleSeparation = (type: number): boolean => (type & this.ROLE_TYPE) !== 0

  /** A speaker's name, which stands before what was said. */
  isRoleName = (type: number): boolean => this.isRoleSeparation(type) && (type & this.ROLE_NAME_TYPE) !== 0

  /** The segment has been translated. */
  isTranslateModel = (type: number): boolean =>
    (type & this.TRANSLATE_TYPE) !== 0 || LANGUAGES.filter((language) => (type & language) !== 0).length === 2
}

export const roleSeparation = new RoleSeparation()
