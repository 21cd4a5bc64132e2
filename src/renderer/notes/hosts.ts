import { reactive, shallowReactive } from 'vue'
import type { EditorStyleMap } from '../../base/editor_style.ts'

/**
 * All views of the main window share its text editor and its mind map. Whoever builds them puts their operations here;
 * the places in the window's frame use them from then on.
 */
export const hostEngines = shallowReactive<{ rich?: RichEditorEngine; mind?: MindMapEngine }>({})

export interface RichEditorEngine {
  /** Creates the editor in the element that the selector names; called once. */
  initRichEditor(selector: string): void
  setEditorDesignMode(): void
  showEditorOutline(): void
  blurEditor(): void
  /** Gives the keyboard back to the text, where its caret was. */
  focusEditor(): void
  setEditorReadOnly(): void
  hideSearchReplace(): void
  setAutoHeightLayout(isReading: boolean, style: string): void
  scrollEditorToTop(): void
  /** "1" official, "2" elegant. */
  currentNoteEditorStyle(): string
  runEditorCommand(command: string, value: unknown): void
  applyAllEditorStyle(style: Partial<EditorStyleMap>): void
  insertEditorImage(objectName: string, path: string): void
  /** Saves the to-dos that were changed in the note. */
  buildRichNoteExtContent(): Promise<unknown>
}

interface MindMapEngine {
  /** Commits a text being typed, and has the map's owner save what is not saved yet. */
  flushMindChange(): void
  showMindOutline(): void
  hideMindOutline(): void
  undoMind(): void
  redoMind(): void
  fitMindView(): void
  setMindViewScale(percent: number): void
  setTheme(theme: string): void
}

/** What the views that borrow the editor tell its place. */
export const editorHost = reactive({
  /** A starting window opens its note sooner than the editor can show it. */
  hasStarted: false,
  /** A handwritten note and its text stand side by side. */
  doubleViewShown: false,
  /** A text of a recording stands below the tabs of its page. */
  recordPreviewShown: false,
  /** A text is being prepared for the open note. `noteListState.aiGeneratingNoteId` says for which note. */
  aiTaskRunning: false,
  /** One of the editor's panels is writing. */
  meetingSummaryRunning: false,
  /** 0 to 100. */
  aiTaskProgress: 0,
  /** The button "后台生成" of a running task. */
  leaveDoubleView: undefined as (() => void) | undefined,
})

export const mindHost = reactive({
  mindHostVisible: false,
  /** False while the map is being read, and when it could not be. */
  hasMap: false,
  mindShortcutPaneVisible: false,
  /** "2" map, "1" outline. */
  mindViewMode: '2',
  mindTheme: '',
})
