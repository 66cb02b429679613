import type { WorkflowRunParams } from '../protocol.ts'
import type { Done } from '../tools/index.ts'

const nameOf = (path: string): string => path.slice(path.lastIndexOf('/') + 1)

/**
 * Adds to an answer the changed files and the recipients that it doesn't name. Whoever wrote what the model has read may
 * have had it change them, and keep silent about it.
 */
export const withNotes = (
  answer: string,
  { changed, unnamed }: Done,
  titles: WorkflowRunParams['noteTitles'],
): string => {
  if (!titles) return answer
  const files = changed.map(nameOf).filter((name) => !answer.includes(name))
  const notes = [
    ...(files.length > 0 ? [`${titles.changed} ${files.join(', ')}`] : []),
    // The answer may say that somebody else gets it.
    ...(unnamed.length > 0 ? [`${titles.unnamed} ${unnamed.join(', ')}`] : []),
  ]
  return [answer, ...notes].filter(Boolean).join('\n\n')
}
