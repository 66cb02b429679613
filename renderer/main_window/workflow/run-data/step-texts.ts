import { fileNameFromPath } from '#shared/files'
import { firstCharacters } from '#shared/lib'
import { recordedDetails } from '#shared/recorder'
import { REPLY_TOOL, toolFacts } from '#shared/workflow'
import { pageLabel } from './addresses.ts'
import { parseJsonContent } from './json-texts.ts'
import type { ShownStep } from './records.ts'

interface StepDisplayContent {
  readonly markdownOutput: string
  readonly resultText: string
  readonly resultVariant: 'markdown' | 'raw'
}

/** How the text that a step wrote and the result that it told of are shown. */
export const getWorkflowStepDisplayContent = (
  toolName = '',
  output = '',
  result = '',
): StepDisplayContent => {
  const [markdownOutput, resultText] = [output.trim(), result.trim()]
  const kind = toolFacts(toolName).result
  if (kind === 'text')
    return { markdownOutput: markdownOutput || resultText, resultText: '', resultVariant: 'markdown' }
  const isMarkdown = kind === 'markdown' || parseJsonContent(resultText) !== undefined
  return { markdownOutput, resultText, resultVariant: isMarkdown ? 'markdown' : 'raw' }
}

/** Whether a text is the id of a saved one: "s1" was read, "g2" was written. */
const isContentId = (text: string): boolean => /^[sg]\d+$/i.test(text)

const refWithId = ({ contentRefs = [] }: ShownStep, id: string) =>
  contentRefs.find((ref) => ref.id?.toLowerCase() === id.toLowerCase())

/** Lists a step's arguments, without texts that it shows anyway. */
export const getVisibleStepArgEntries = (step: ShownStep): [name: string, value: unknown][] =>
  Object.entries(recordedDetails(step) ?? step.toolArgs ?? {}).filter(([, value]) => {
    if (value === undefined || value === null) return false
    const id = typeof value === 'string' ? value.trim() : ''
    return !(isContentId(id) && refWithId(step, id))
  })

/** Which argument says best what a step is about, and how it is put into a few words. */
const tellingArguments: readonly [name: string, shorten?: (value: string) => string][] = [
  ['filePath', fileNameFromPath],
  ['dirPath', fileNameFromPath],
  ['source', fileNameFromPath],
  ['path', fileNameFromPath],
  ['directory', fileNameFromPath],
  ['url', pageLabel],
  ['query'],
  ['searchText'],
  ['command'],
  ['appName'],
  ['elementName'],
  ['actionName'],
  ['subject'],
  ['targetLanguage'],
  ['title'],
  ['prompt'],
  ['instruction'],
  ['text'],
  ['contentRef'],
]

const LONGEST_SUBTITLE = 80

const firstLine = (text: string): string => {
  const [line = ''] = text
    .trimStart()
    .slice(0, 4 * LONGEST_SUBTITLE)
    .split(/\r?\n/)
  const whole = line.trim()
  const shown = firstCharacters(whole, LONGEST_SUBTITLE)
  return shown === whole ? whole : `${shown.trimEnd()}…`
}

/** Names the thing with which a step worked, in a few words: "Prices.xlsx"; empty when nothing tells. */
export const stepSubtitle = (step: ShownStep): string => {
  const { toolName, toolArgs = {} } = step
  // The title of a recorded step names it already.
  if (toolName === REPLY_TOOL || recordedDetails(step)) return ''
  for (const [name, shorten = (text: string) => text] of tellingArguments) {
    const value = toolArgs[name]
    if (typeof value !== 'string' || !value.trim()) continue
    const ref = isContentId(value.trim()) ? refWithId(step, value.trim()) : undefined
    return firstLine(ref ? ref.text || (ref.label ?? '') : shorten(value.trim()))
  }
  return ''
}
