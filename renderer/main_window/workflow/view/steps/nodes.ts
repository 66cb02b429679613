import { REPLY_TOOL } from '#shared/workflow'
import type { ShownStep } from '../../run-data/index.ts'

/** An entry in a list of what the assistant did: a step, or what it thought. */
export type StepNode =
  | { readonly kind: 'step'; readonly key: string; readonly step: ShownStep }
  | { readonly kind: 'thought'; readonly key: string; readonly text: string }

/** While a run goes on people follow what is done; later some want to know why. Several calls can share a thought. */
const thoughtBefore = (step: ShownStep, previous: ShownStep | undefined): StepNode[] =>
  step.restored && step.thinking && step.thinking !== previous?.thinking
    ? [{ kind: 'thought', key: `${step.id} thought`, text: step.thinking }]
    : []

/** How a run's steps went. */
export interface StepCounts {
  /** Those that the assistant began, also when they failed. */
  readonly made: number
  readonly failed: number
  /** Those that the person didn't allow. */
  readonly declined: number
  /** Failed when none of them worked, and declined when the person allowed none. */
  readonly outcome: 'done' | 'failed' | 'declined'
}

export const countSteps = (nodes: readonly StepNode[]): StepCounts => {
  const statuses = nodes.flatMap((node) => (node.kind === 'step' ? node.step.status : []))
  const countOf = (wanted: ShownStep['status']) => statuses.filter((status) => status === wanted).length
  const [failed, declined] = [countOf('failed'), countOf('declined')]
  const made = statuses.length - declined
  const outcome = made === 0 && declined > 0 ? 'declined' : made > 0 && failed === made ? 'failed' : 'done'
  return { made, failed, declined, outcome }
}

/** The entries of a run's list, and its answer, which is shown as a message. */
export const splitStepsForDisplay = (
  steps: readonly ShownStep[],
): { readonly nodes: readonly StepNode[]; readonly replyText?: string } => {
  const reply = steps.findLast(({ toolName }) => toolName === REPLY_TOOL)
  const texts = [reply?.title, reply?.producedContent].flatMap((text) => text?.trim() || [])
  return {
    nodes: steps
      .filter(({ toolName }) => toolName !== REPLY_TOOL)
      .flatMap((step, index, shown): StepNode[] => [
        ...thoughtBefore(step, shown[index - 1]),
        { kind: 'step', key: step.id, step },
      ]),
    ...(texts.length > 0 && { replyText: texts.join('\n\n') }),
  }
}
