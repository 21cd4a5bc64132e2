import { getTranslationLanguages } from './transcript_item.ts'

const LANGUAGES = ['zh_CN', 'en_US', 'zh_TW', 'ja_JP', 'ko_KR', 'de', 'es', 'ar', 'ru']

/** One text for each of `LANGUAGES`. */
// prettier-ignore
const TEXTS = {
  search: ['查找', 'Find', '尋找', '検索', '찾기', 'Suchen', 'Buscar', 'بحث', 'Найти'],
  replace: ['替换', 'Replace', '取代', '置換', '바꾸기', 'Ersetzen', 'Reemplazar', 'استبدال', 'Заменить'],
  find_label: ['查找', 'Find', '尋找', '検索', '찾기', 'Suchen', 'Buscar', 'بحث', 'Найти'],
  find_placeholder: ['在笔记内查找', 'Search in notes', '在筆記內尋找', 'ノート内を検索', '노트에서 찾기', 'In der Notiz suchen', 'Buscar en la nota', 'البحث في الملاحظة', 'Поиск в заметке'],
  option_case_sensitive: ['区分大小写', 'Match Case', '區分大小寫', '大文字と小文字を区別', '대소문자 구분', 'Groß-/Kleinschreibung', 'Distinguir mayúsculas', 'مطابقة حالة الأحرف', 'С учётом регистра'],
  option_whole_word: ['全单词匹配', 'Whole Words Only', '全字拼寫相符', '単語単位', '단어 단위로', 'Nur ganze Wörter', 'Solo palabras completas', 'الكلمات الكاملة فقط', 'Только слово целиком'],
  replace_with: ['替换为', 'Replace with', '取代為', '置換後', '바꿀 내용', 'Ersetzen durch', 'Reemplazar por', 'استبدال بـ', 'Заменить на'],
  replace_placeholder: ['请输入文字', 'Enter text', '請輸入文字', 'テキストを入力', '텍스트 입력', 'Text eingeben', 'Escribe un texto', 'أدخل النص', 'Введите текст'],
  scope_content: ['正文', 'Content', '內文', '本文', '본문', 'Text', 'Contenido', 'المحتوى', 'Текст'],
  scope_speaker: ['说话人', 'Speaker', '說話人', '話者', '화자', 'Sprecher', 'Hablante', 'المتحدث', 'Говорящий'],
  replace_all: ['全部替换', 'Replace all', '全部取代', 'すべて置換', '모두 바꾸기', 'Alle ersetzen', 'Reemplazar todo', 'استبدال الكل', 'Заменить все'],
  replace_btn: ['替换', 'Replace', '取代', '置換', '바꾸기', 'Ersetzen', 'Reemplazar', 'استبدال', 'Заменить'],
  prev: ['上一处', 'Previous', '上一處', '前へ', '이전', 'Zurück', 'Anterior', 'السابق', 'Назад'],
  next: ['下一处', 'Next', '下一處', '次へ', '다음', 'Weiter', 'Siguiente', 'التالي', 'Далее'],
  role_edit_hint: ['右键或双击编辑', 'Right-click or double-click to edit', '按右鍵或按兩下編輯', '右クリックまたはダブルクリックで編集', '우클릭 또는 더블 클릭으로 편집', 'Zum Bearbeiten rechts- oder doppelklicken', 'Clic derecho o doble clic para editar', 'انقر بالزر الأيمن أو مرتين للتحرير', 'Правый или двойной щелчок для изменения'],
} as const

/** The Chinese name, the English name, and the code by which the browser names it in the other languages. */
const LANGUAGE_NAMES: Readonly<Record<string, readonly [string, string, string?]>> = {
  Chinese: ['中文', 'Chinese', 'zh'],
  English: ['英文', 'English', 'en'],
  Japanese: ['日文', 'Japanese', 'ja'],
  Korean: ['韩文', 'Korean', 'ko'],
  Russian: ['俄文', 'Russian', 'ru'],
  French: ['法文', 'French', 'fr'],
  Vietnamese: ['越南文', 'Vietnamese', 'vi'],
  Cnxinanese: ['西南官话', 'Southwestern Mandarin'],
  Cncantonese: ['粤语', 'Cantonese', 'yue'],
  Cnhenanese: ['河南话', 'Henan Dialect'],
  Cnuyghur: ['维吾尔语', 'Uyghur', 'ug'],
  Cntibetan: ['藏语', 'Tibetan', 'bo'],
  German: ['德文', 'German', 'de'],
  Spanish: ['西班牙文', 'Spanish', 'es'],
  Arabic: ['阿拉伯文', 'Arabic', 'ar'],
  Italian: ['意大利文', 'Italian', 'it'],
  Hungary: ['匈牙利文', 'Hungarian', 'hu'],
  Hindi: ['印地文', 'Hindi', 'hi'],
  Thai: ['泰文', 'Thai', 'th'],
  Malaysia: ['马来文', 'Malay', 'ms'],
  Indonesian: ['印尼文', 'Indonesian', 'id'],
}

export type TextKey = keyof typeof TEXTS

/** The editor's texts, in the language of the editor that was made last. */
export class TranscriptI18n {
  private static instance?: TranscriptI18n

  static getInstance(): TranscriptI18n {
    return (this.instance ??= new TranscriptI18n())
  }

  private lang = 'zh_CN'

  getLanguage(): string {
    return this.lang
  }

  setLanguage(language: string): void {
    this.lang = language
  }

  text(key: TextKey): string {
    return TEXTS[key][LANGUAGES.indexOf(this.lang)] ?? TEXTS[key][0]
  }
}

export function getTranslationLabel(type: number, language = 'zh_CN'): string {
  const pair = getTranslationLanguages(type)
  return pair ? `${languageName(pair.sourceLanguage, language)}-${languageName(pair.targetLanguage, language)}` : ''
}

function languageName(name: string, language: string): string {
  const [chinese = name, english = name, code] = LANGUAGE_NAMES[name] ?? []
  if (language === 'zh_CN' || !LANGUAGES.includes(language)) return chinese
  if (language === 'en_US' || !code) return language === 'zh_TW' ? chinese : english
  return new Intl.DisplayNames(language.replace('_', '-'), { type: 'language' }).of(code) ?? english
}
