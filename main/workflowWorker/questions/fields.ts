import { z } from 'zod'
import { normalizeFileExtensions } from '#shared/files'
import type { WorkflowQuestionField } from '#shared/workflow'
import { flag } from '../tools/index.ts'

const texts = z.array(z.string()).optional()

/** Loose, so that one field without a type doesn't cost the others. */
const givenField = z.object({
  id: z.string().optional(),
  type: z.string().optional().describe('text, choice or file'),
  title: z.string().optional(),
  placeholder: z.string().optional(),
  options: texts.describe('For choice'),
  allowOther: flag(),
  required: flag(),
  multiSelect: flag(),
  extensions: texts.describe('For file'),
})

const parsed = (value: unknown): unknown => {
  try {
    return typeof value === 'string' ? JSON.parse(value) : value
  } catch {
    return value
  }
}

/** Some models write a list as a text. */
export const givenFields = z.preprocess(parsed, z.array(givenField))

const ofChoice = ({ options = [], allowOther = false, multiSelect = false }: z.infer<typeof givenField>) => ({
  options,
  allowOther,
  multiSelect,
})

const ofFile = ({ extensions: given, multiSelect = true }: z.infer<typeof givenField>) => {
  const extensions = normalizeFileExtensions(given)
  return { multiSelect, ...(extensions && { extensions }) }
}

/** The fields as the person gets them; one without an id or a type is left out. */
export const fieldsOf = (given: z.infer<typeof givenFields>): WorkflowQuestionField[] =>
  given.flatMap((field) => {
    const { id, title, placeholder, required = false } = field
    if (!id || !field.type) return []
    const common = { id, title: title || id, ...(placeholder && { placeholder }), required }
    // Nobody could answer a choice without anything to choose.
    const isChoice = field.type === 'choice' && (field.options?.length || field.allowOther)
    if (isChoice) return { ...common, type: 'choice', ...ofChoice(field) }
    return field.type === 'file' ? { ...common, type: 'file', ...ofFile(field) } : { ...common, type: 'text' }
  })
