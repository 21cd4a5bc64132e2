/** What the core has drawn by the main process and its hidden pages, and what they answer. */
import type { MissingParts } from './export_messages.ts'

/** Readers open no sheets that are longer than 200 inches. */
export const LONGEST_SHEET_PX = 200 * 96

/** Messages of the core to the main process. */
export interface PrintOrders {
  /** answered on the same channel */
  print_to_pdf: PdfPrint
  /** answered with "print_to_jpg" or "print_to_md" */
  print_to_image: ImagePrint
  image_canvas: CanvasJob
  /** answered on the same channel */
  draw_pages: PagesDrawing
}

/** Messages of the main process and its pages to the core. */
export interface PrintAnswers {
  print_to_pdf: PrintAnswer
  print_to_jpg: PrintAnswer
  print_to_md: PrintAnswer
  canvas2image: CanvasAnswer
  draw_pages: PagesDrawn
  /** Markdown of a map, for the file that the job named */
  mind2md: { event: 'success'; data: string; eventId: string; outImage?: string }
}

export interface PageSize {
  readonly width: number
  readonly height: number
}

interface PrintTarget {
  readonly noteId: string
  /** The file to write. */
  readonly filepath: string
  /** What the core has not found; the answer repeats it. */
  readonly missingTexts?: number
}

/** The folder of the page's pictures has the page's name and this ending. */
export const PRINTED_PICTURES = '.pictures'

/** Ends the address of the picture that stands for one which is nowhere to be had. */
export const MISSING_PICTURE = '#missing'

/** A page that the core has written for this one print. Whoever prints it deletes it, with its pictures. */
export interface PagePrint extends PrintTarget {
  /** The name of the note, for the file's properties. */
  readonly title: string
  readonly htmlPath: string
  readonly loadsWebPictures: boolean
  /** A paper name, or pixels; A4 when absent. */
  readonly pageSize?: string | PageSize
  /** "2" when the label of a recording's AI content belongs into the file. */
  readonly noteType?: '2'
  readonly aigcMetadata?: object
}

type MixtureModule = 'page' | 'audio'

/** Pages of a mixture note, drawn by the page renderer, and its transcript. */
export interface MixturePrint extends PrintTarget {
  readonly noteType: '20'
  readonly title: string
  /** The `index` of each page, joined by ",". */
  readonly pagesNumbers: string
  /** The ids of the pages, in the same order: others may come or go before these are drawn. */
  readonly pageIds?: readonly number[]
  /** The tiles of each page, in the same order. */
  readonly hwCount: readonly number[]
  readonly sourceWidth?: unknown
  readonly editWidth?: unknown
  readonly moduleOrder: readonly MixtureModule[]
  readonly extraHtmls: readonly { readonly module: 'audio'; readonly htmlPath: string; readonly pageSize: PageSize }[]
}

export type PdfPrint = PagePrint | MixturePrint

/** Pages of a mixture note as pictures, each with all that is written and typed on it. */
export interface PagesDrawing {
  readonly orderId: string
  readonly noteId: string
  readonly pages: readonly { readonly id: number; readonly index: number; readonly tiles: number }[]
}

/** One PNG for each page, in their order. Whoever asked deletes them. */
export type PagesDrawn =
  | {
      readonly event: 'success'
      readonly orderId: string
      readonly files: readonly string[]
      readonly missingPictures: number
    }
  | { readonly event: 'error'; readonly orderId: string; readonly msg: string }

/** A long picture of a page that the core has written, or a mind map as picture or Markdown. */
export type ImagePrint =
  | (PrintTarget & { readonly htmlPath: string; readonly loadsWebPictures: boolean; readonly extraCss?: string })
  | (PrintTarget & { readonly jsonPath: string; readonly type: 'mind2png' | 'mind2md' })

export interface PrintAnswer extends PrintTarget, MissingParts {
  readonly event: 'success' | 'error'
  readonly msg?: string
}

/** Work on pictures for which the core has no canvas. */
export interface CanvasJob {
  readonly eventId: string
  readonly what: string
  readonly data: Readonly<Record<string, unknown>>
}

type CanvasAnswer =
  | { readonly event: 'success'; readonly data: string; readonly eventId: string; readonly outImage?: string }
  | { readonly event: 'error'; readonly eventId: string }
