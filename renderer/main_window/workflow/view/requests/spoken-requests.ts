import type { TFunction } from 'i18next'
import type { WorkflowQuestion, WorkflowToolApproval } from '#shared/workflow'
import { toolName } from '../steps/tool-texts.ts'
import { describeCall } from './approval-texts.ts'
import { displayValue, withoutDisguise } from './approval-values.ts'

const inSentences = (texts: readonly string[]): string =>
  texts
    .map((text) => text.trim())
    .filter((text) => text !== '')
    .map((text) => (/[\p{L}\p{N}]$/u.test(text) ? `${text}.` : text))
    .join(' ')

/** What the card of an approval says, for people who hear it. */
export const spokenApproval = (t: TFunction, { actionRequests }: WorkflowToolApproval): string =>
  inSentences(
    actionRequests.flatMap((call) => [
      toolName(t, call.name),
      ...describeCall(t, call),
      ...Object.values(call.args).map((value) => withoutDisguise(displayValue(value))),
    ]),
  )

/** What the assistant asks, with the answers to choose from, for people who hear it. */
export const spokenQuestion = ({ prompt = '', fields }: WorkflowQuestion): string =>
  inSentences([prompt, ...fields.flatMap(({ title, options = [] }) => [title, options.join(', ')])])
