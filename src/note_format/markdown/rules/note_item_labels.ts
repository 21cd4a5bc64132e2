const LANGUAGES = ['zh-CN', 'en', 'zh-TW', 'ja-JP', 'ko-KR', 'es', 'de', 'ar', 'ru', 'fr'] as const
type NoteLanguage = (typeof LANGUAGES)[number]

interface Labels {
  readonly untitled: string
  readonly generating: string
  readonly createdAtPrefix: string
}

const noteItemLabels: Readonly<Record<NoteLanguage, Labels>> = {
  'zh-CN': { untitled: '未命名笔记', generating: '生成中', createdAtPrefix: '' },
  en: { untitled: 'Untitled note', generating: 'Generating', createdAtPrefix: '' },
  'zh-TW': { untitled: '未命名筆記', generating: '生成中', createdAtPrefix: '' },
  'ja-JP': { untitled: '無題のノート', generating: '生成中', createdAtPrefix: '' },
  'ko-KR': { untitled: '제목 없는 노트', generating: '생성 중', createdAtPrefix: '' },
  es: { untitled: 'Nota sin título', generating: 'Generando', createdAtPrefix: '' },
  de: { untitled: 'Unbenannte Notiz', generating: 'Wird generiert', createdAtPrefix: '' },
  ar: { untitled: 'ملاحظة بلا عنوان', generating: 'جارٍ الإنشاء', createdAtPrefix: '' },
  ru: { untitled: 'Безымянная заметка', generating: 'Создание', createdAtPrefix: '' },
  fr: { untitled: 'Note sans titre', generating: 'Génération', createdAtPrefix: '' },
}

export function readLanguage(language: unknown): NoteLanguage {
  return LANGUAGES.find((known) => known === language) ?? 'zh-CN'
}

export function labelsOf(language: unknown): Labels {
  return noteItemLabels[readLanguage(language)]
}
