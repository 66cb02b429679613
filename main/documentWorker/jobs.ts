import type { DocumentJob, DocumentJobs } from './protocol.ts'

type Jobs = {
  readonly [Name in keyof DocumentJobs]: (
    ...args: Parameters<DocumentJobs[Name]>
  ) => Promise<ReturnType<DocumentJobs[Name]>>
}

/** A room is loaded with the first job for it. */
const jobs: Jobs = {
  'read-document': async (path, format) => {
    const { documentToMarkdown } = await import('./documents/index.ts')
    return documentToMarkdown(path, format)
  },
  'answer-about-table': async (...question) => {
    const { answerAboutTable } = await import('./tables/index.ts')
    return answerAboutTable(...question)
  },
  'load-picture': async (path) => {
    const { loadPicture } = await import('./pictures/index.ts')
    return loadPicture(path)
  },
}

export const carryOut = ({ name, args }: DocumentJob): Promise<unknown> =>
  (jobs[name] as (...given: typeof args) => Promise<unknown>)(...args)
