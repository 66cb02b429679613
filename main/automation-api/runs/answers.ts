import type { AutomateRunRequest } from '#shared/automation'
import type {
  WorkflowAnswers,
  WorkflowQuestion,
  WorkflowQuestionAnswer,
  WorkflowToolApproval,
  WorkflowToolDecisions,
} from '#shared/workflow'

/** Answers with what the program has given along; null when it lacks something that the assistant needs. */
export const answerQuestion = (
  { requestId, fields }: WorkflowQuestion,
  { hitlAnswers = {} }: AutomateRunRequest,
): WorkflowQuestionAnswer | null => {
  const answers: Record<string, WorkflowAnswers[string]> = {}
  for (const { id, required } of fields) {
    const answer = Object.hasOwn(hitlAnswers, id) ? hitlAnswers[id] : undefined
    if (answer !== undefined) answers[id] = answer
    else if (required !== false) return null
  }
  // A program has written them, and nobody knows from what.
  return { requestId, answers, pastedTexts: Object.values(answers).flat() }
}

/**
 * Agrees to tools that the program has allowed by their names. All others are left to the person, unless they
 * aren't shown the run.
 */
export const answerApproval = (
  { requestId, actionRequests }: WorkflowToolApproval,
  { builtInTools, mode }: AutomateRunRequest,
): WorkflowToolDecisions | null => {
  const isNamed = ({ name }: { readonly name: string }) => builtInTools?.allow?.includes(name) ?? false
  if (mode !== 'model' && !actionRequests.every(isNamed)) return null
  const decisions = actionRequests.map(
    (action) => ({ type: isNamed(action) ? 'approve' : 'reject' }) as const,
  )
  return { requestId, decisions }
}
