import type { DomElement } from '../dom.ts'

/** The kind of a block; the numbers stand in stored HTML. */
export const MarkdownBlockType = {
  Paragraph: 0,
  Heading: 1,
  BulletList: 2,
  NumberedList: 3,
  TodoList: 4,
  DoneList: 5,
  FrontMatter: 6,
  Image: 7,
  Horizontal: 8,
  Multimodal: 9,
  Table: 10,
  Code: 11,
  Quote: 12,
  NoteItem: 13,
  FileMdItem: 14,
} as const
export type MarkdownBlockType = (typeof MarkdownBlockType)[keyof typeof MarkdownBlockType]

type Type = typeof MarkdownBlockType

interface Block<T extends MarkdownBlockType> {
  readonly type: T
  /** The inline text, as written; "" for blocks that have none. */
  text: string
  /** Line of the text, from 0, on which the block begins. */
  startLine?: number
  /** In a loose list: by how many blanks the first line is indented. */
  indent?: number
  /** In a loose list: to how many items, one within the other, a block belongs that is none itself. */
  itemDepth?: number
}

export interface ParagraphToken extends Block<Type['Paragraph']> {
  content?: { indentLevel: number }
}

/** Lists are not grouped: each line is a block, nesting is its level. */
export interface ListToken extends Block<
  Type['BulletList'] | Type['NumberedList'] | Type['TodoList'] | Type['DoneList']
> {
  level: number
  /** The number before a numbered item. */
  number?: number
  /** Tasks: 1 done, 0 open. */
  modalType?: number
}

export interface LevelToken extends Block<Type['Heading'] | Type['Horizontal'] | Type['Quote']> {
  level: number
}

export interface CodeToken extends Block<Type['Code']> {
  content: { codeLines: string[]; lang: string }
}

export type CellAlign = 'left' | 'right' | 'center'

export interface TableToken extends Block<Type['Table']> {
  content: { header: string[]; align: CellAlign[]; rows: string[][] }
}

export interface ImageToken extends Block<Type['Image']> {
  /** The picture's record: JSON text, or the record itself when code made the block. */
  content: unknown
}

export interface MultimodalToken extends Block<Type['Multimodal']> {
  modalType: string
  content: unknown
}

/** Keys in the order in which they first appear. */
export type FrontMatter = ReadonlyMap<string, string>

export interface FrontMatterToken extends Block<Type['FrontMatter']> {
  content: FrontMatter
}

export type NoteItemMetadata = Record<string, unknown>

/** A whole note within an answer. */
export interface NoteItemContent {
  metadata: NoteItemMetadata
  /** The metadata as the start line has it. */
  sourceMetadata: NoteItemMetadata
  rawContent: string
  isClosed: boolean
  title: string
  displayTime: string
  isFullRendered?: boolean
  renderedContentHtml?: string
}

export interface NoteItemToken extends Block<Type['NoteItem']> {
  content: NoteItemContent
}

export interface FileMdItemToken extends Block<Type['FileMdItem']> {
  content: { uri: string; fileName: string }
}

export type MarkdownToken =
  | ParagraphToken
  | ListToken
  | LevelToken
  | CodeToken
  | TableToken
  | ImageToken
  | MultimodalToken
  | FrontMatterToken
  | NoteItemToken
  | FileMdItemToken

/** Turns one kind of markup in a text, which may already hold tags of earlier rules, into HTML. */
export interface InlineRule {
  render(token: { readonly text: string }): string
}

export interface ParsedBlock<T extends MarkdownToken = MarkdownToken> {
  readonly token: T
  /** The last line that the block takes. */
  readonly index: number
}

export interface Written {
  readonly text: string
}

/** One construct of the dialect; a rule offers what the construct needs. */
export interface MarkdownBlockRule<T extends MarkdownToken = MarkdownToken> {
  /** The block that opens at the line, if this rule's construct does. */
  parse?(lines: readonly string[], index: number, isFusion?: boolean): ParsedBlock<T> | undefined
  render?(token: T, inlineRules: readonly InlineRule[]): string
  /** The element as text, given that of its children; nothing when it is not this rule's. */
  serialize?(element: DomElement, text: string): Written | undefined
}

export const LIST_BLOCK_TYPES: ReadonlySet<MarkdownBlockType> = new Set([
  MarkdownBlockType.BulletList,
  MarkdownBlockType.NumberedList,
  MarkdownBlockType.TodoList,
  MarkdownBlockType.DoneList,
])
