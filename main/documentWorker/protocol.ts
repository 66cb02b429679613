import type { DocumentFormat, TabularFormat } from '#shared/files'

export interface DocumentReadResult {
  readonly markdown: string
  /** It holds something that would be lost if it were changed. */
  readonly tooComplex: boolean
  /** What that is, as a short noun phrase for the model. */
  readonly reason?: string
  /** It consists of pictures and has no text that could be read. */
  readonly imageOnly?: boolean
}

/** What somebody wants to know of a table. */
export interface TableQuestion {
  /** "schema", "distinct", "count", "sum", "avg", "min", "max", "group_by", "top_n" or "rows". */
  readonly operation: string
  readonly column?: string
  /** With "group_by": what is added up for each group. */
  readonly valueColumn?: string
  readonly filter?: TableFilter
  readonly limit?: number
  /** The names of the columns to show, with commas between them. */
  readonly columns?: string
  readonly offset?: number
  /** How long the listing of rows may be. */
  readonly maxResultChars: number
  /** Of a workbook; the first one unless it is named. */
  readonly sheet?: string
}

export interface TableFilter {
  /** As the model wrote it. */
  readonly column: string
  /** "eq", "ne", "contains", "not_contains", "gt", "gte", "lt", "lte", "empty" or "not_empty"; others select all. */
  readonly operator: string
  readonly value?: string
}

export interface TableAnswer {
  readonly text: string
  /** The question can't be answered as it was asked; the text tells why. */
  readonly isError: boolean
  /** Not every row that was asked for is listed. */
  readonly isPartial: boolean
  /** Of the whole table. */
  readonly rows: number
  readonly columns: number
  /** All rows that a listing is about. Null when they are too many to be handed on. */
  readonly matching?: {
    readonly count: number
    readonly csv: string | null
    /** The rows and columns that were asked for, where those aren't all. */
    readonly chosenCsv?: string
  }
}

export interface LoadedPicture {
  /** As a data URL. */
  readonly url: string
  /** In pixels, where they are known. */
  readonly width?: number
  readonly height?: number
}

export interface DocumentWriteOptions {
  readonly title?: string
  /** A file of the person whose look the document takes on. */
  readonly template?: { readonly userFilePath?: string }
}

export interface TextReplacement {
  readonly find: string
  readonly replace: string
  /** Otherwise the text has to be there only once. */
  readonly isEvery: boolean
}

/** The file as it would be with a change. Nothing is written: the caller puts it in its place. */
export type DocumentChange =
  | {
      readonly outcome: 'changed'
      /** Missing for a PDF, which has to be printed from its new text. */
      readonly bytes?: Uint8Array
      /** The whole new text. */
      readonly markdown: string
      readonly title?: string
      readonly count: number
    }
  /** How often the text is there that was to be replaced once: never, or more than once. */
  | { readonly outcome: 'not-found'; readonly count: number }
  | ({ readonly outcome: 'refused' } & Pick<DocumentReadResult, 'reason' | 'imageOnly'>)

/**
 * What is read and made in the documents' process, by name. Each room adds its own jobs here and carries them
 * out in `jobs.ts`. Arguments and results are copied from process to process: plain records and `Uint8Array`.
 */
export interface DocumentJobs {
  'read-document': (path: string, format: DocumentFormat) => DocumentReadResult
  'answer-about-table': (path: string, format: TabularFormat, question: TableQuestion) => TableAnswer
  /** Rows that were found in a table, as a document of that format shows them. */
  'csv-to-markdown': (csv: string, format: DocumentFormat) => string
  'load-picture': (path: string) => LoadedPicture
  'write-document': (
    markdown: string,
    format: Exclude<DocumentFormat, 'pdf'>,
    options: DocumentWriteOptions,
  ) => Uint8Array
  /** The page that is printed for a PDF. */
  'write-page': (markdown: string, title?: string) => string
  /** Keeps the text with a printed PDF, so that it can be changed later. */
  'finish-pdf': (
    printed: Uint8Array,
    text: { readonly markdown: string; readonly title?: string },
  ) => Uint8Array
  'edit-document': (path: string, format: DocumentFormat, change: TextReplacement) => DocumentChange
  'append-to-document': (path: string, format: DocumentFormat, markdown: string) => DocumentChange
}

export type DocumentJob = {
  readonly [Name in keyof DocumentJobs]: {
    readonly name: Name
    readonly args: Parameters<DocumentJobs[Name]>
  }
}[keyof DocumentJobs]

/** One at a time: the owner waits until the last one has ended. */
export type DocumentWorkerRequest = DocumentJob

export type DocumentWorkerMessage =
  /** Once, before anything else. */
  | { readonly type: 'ready' }
  | { readonly type: 'done'; readonly result: unknown }
  | { readonly type: 'failed'; readonly message: string }
