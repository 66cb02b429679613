import type { DocumentFormat } from '#shared/files'

export interface DocumentReadResult {
  readonly markdown: string
  /** It holds something that would be lost if it were changed. */
  readonly tooComplex: boolean
  /** What that is, as a short noun phrase for the model. */
  readonly reason?: string
  /** It consists of pictures and has no text that could be read. */
  readonly imageOnly?: boolean
}

/**
 * What is read and made in the documents' process, by name. Each room adds its own jobs here and carries them
 * out in `jobs.ts`. Arguments and results are copied from process to process: plain records and `Uint8Array`.
 */
export interface DocumentJobs {
  'read-document': (path: string, format: DocumentFormat) => DocumentReadResult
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
