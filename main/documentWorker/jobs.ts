import type { DocumentJob, DocumentJobs } from './protocol.ts'

type Jobs = {
  readonly [Name in keyof DocumentJobs]: (
    ...args: Parameters<DocumentJobs[Name]>
  ) => Promise<ReturnType<DocumentJobs[Name]>>
}

const documents = () => import('./documents/index.ts')

/** A room is loaded with the first job for it. */
const jobs: Jobs = {
  'read-document': async (...document) => (await documents()).documentToMarkdown(...document),
  'write-document': async (...document) => (await documents()).markdownToDocument(...document),
  'write-page': async (...page) => (await documents()).markdownToPage(...page),
  'finish-pdf': async (...pdf) => (await documents()).finishPdf(...pdf),
  'edit-document': async (...change) => (await documents()).editDocument(...change),
  'append-to-document': async (...addition) => (await documents()).appendToDocument(...addition),
  'answer-about-table': async (...question) => {
    const { answerAboutTable } = await import('./tables/index.ts')
    return answerAboutTable(...question)
  },
  'csv-to-markdown': async (...rows) => {
    const { csvToMarkdown } = await import('./tables/index.ts')
    return csvToMarkdown(...rows)
  },
  'load-picture': async (path) => {
    const { loadPicture } = await import('./pictures/index.ts')
    return loadPicture(path)
  },
}

export const carryOut = ({ name, args }: DocumentJob): Promise<unknown> =>
  (jobs[name] as (...given: typeof args) => Promise<unknown>)(...args)
