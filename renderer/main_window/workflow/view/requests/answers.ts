import type { WorkflowAnswers, WorkflowQuestion, WorkflowQuestionField } from '#shared/workflow'
import type { QuestionDraft } from '../../store/index.ts'

/** Chosen when none of the given answers fits. The text for it is written beside. */
export const OTHER = '__other__'

const answerOf = (
  { id, type, multiSelect = false }: WorkflowQuestionField,
  { selections, textValues, otherValues, fileValues }: QuestionDraft,
): string | readonly string[] => {
  if (type === 'text') return textValues[id]?.trim() ?? ''
  const chosen =
    type === 'file'
      ? (fileValues[id] ?? []).map(({ path }) => path)
      : (selections[id] ?? []).map((value) => (value === OTHER ? (otherValues[id] ?? '').trim() : value))
  const given = chosen.filter(Boolean)
  return multiSelect ? given : (given[0] ?? '')
}

/** What the person has answered so far, by the ids of the fields. */
export const answersOf = ({ fields }: WorkflowQuestion, draft: QuestionDraft): WorkflowAnswers =>
  Object.fromEntries(fields.map((field) => [field.id, answerOf(field, draft)]))

/** Whether all that is needed was answered. */
export const isComplete = ({ fields }: WorkflowQuestion, answers: WorkflowAnswers): boolean =>
  fields.every(({ id, required }) => !required || (answers[id]?.length ?? 0) > 0)
