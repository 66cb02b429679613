import type { WorkflowAnswers, WorkflowQuestionField } from '#shared/workflow'
import { statSafe, type UserFiles } from '../files/index.ts'

/** Each with what the assistant can do with it. */
const formatFileAnswer = async (
  files: UserFiles,
  title: string,
  paths: readonly string[],
): Promise<string> => {
  const lines = paths.map(async (path) => {
    try {
      await files.assertAllowed(files.paths.resolvePath(path, files.scope), 'read')
    } catch {
      const folder = files.scope.restrictToFolder ? files.scope.workspaceFolderPath : null
      return folder
        ? `  - ${path} (outside your allowed workspace folder — you cannot open it; tell the user to move it into ${folder} or turn off "restrict to folder")`
        : `  - ${path} (private — you cannot open it; tell the user)`
    }
    const isFolder = (await statSafe(path))?.isDirectory()
    return `  - ${path}${isFolder ? ' (folder — list it to find the files inside)' : ''}`
  })
  const kind = paths.length === 1 ? 'file' : 'files'
  return [
    `- ${title} (${kind} chosen by the user; use these full paths with your file tools):`,
    ...(await Promise.all(lines)),
  ].join('\n')
}

const valuesOf = (answers: WorkflowAnswers, id: string): readonly string[] =>
  [answers[id] ?? ''].flat().filter(Boolean)

/** Collects the words that the person has written or chosen. Answers to choose from were the model's. */
export const ownWordsIn = (
  fields: readonly WorkflowQuestionField[],
  answers: WorkflowAnswers,
  { paths }: UserFiles,
): { readonly words: string; readonly places: readonly string[] } => {
  const written = fields.filter(({ type }) => type !== 'file')
  const chosen = fields.filter(({ type }) => type === 'file')
  return {
    words: written
      .flatMap(({ id, options = [] }) => valuesOf(answers, id).filter((value) => !options.includes(value)))
      .join('\n'),
    places: chosen.flatMap(({ id }) => valuesOf(answers, id).map((path) => paths.describePath(path))),
  }
}

/** The person's answers as the model reads them, in the order of the questions. */
export const formatUserInputResult = async (
  fields: readonly WorkflowQuestionField[],
  answers: WorkflowAnswers,
  files: UserFiles,
): Promise<string> => {
  const lines = fields.map(({ id, type, title }) => {
    const values = valuesOf(answers, id)
    if (values.length === 0) return `- ${title}: (no answer)`
    return type === 'file' ? formatFileAnswer(files, title, values) : `- ${title}: ${values.join(', ')}`
  })
  return ['The user responded:', ...(await Promise.all(lines))].join('\n')
}
