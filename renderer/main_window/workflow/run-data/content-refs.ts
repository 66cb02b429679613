import type { TFunction } from 'i18next'
import { type ContentLedgerItem, contentLedgerById } from '#shared/workflow'
import type { ShownStep, StepContentRef } from './records.ts'

const refOf = (item: ContentLedgerItem, role: StepContentRef['role']): StepContentRef => {
  const { id, kind, label, text, truncated = false, fullLength } = item
  return { id, role, kind, label, text, truncated, fullLength }
}

/** The saved texts that a step has written and used; its own comes first. */
const resolveStepContentRefs = (
  step: ShownStep,
  items: ReadonlyMap<string, ContentLedgerItem>,
): readonly StepContentRef[] => {
  const { producedContentId = '', consumedContentIds = [] } = step
  const produced = items.get(producedContentId)
  const consumed = [...new Set(consumedContentIds)].flatMap((id) => items.get(id) ?? [])
  return [
    ...(produced ? [refOf(produced, 'produced')] : []),
    ...consumed.map((item) => refOf(item, 'consumed')),
  ]
}

/** Gives each step the saved texts that belong to it. */
export const attachContentRefsToSteps = (
  steps: readonly ShownStep[],
  items: readonly ContentLedgerItem[],
): readonly ShownStep[] => {
  const byId = contentLedgerById(items)
  if (byId.size === 0) return steps
  return steps.map((step) => {
    const contentRefs = resolveStepContentRefs(step, byId)
    return contentRefs.length > 0 ? { ...step, contentRefs } : step
  })
}

const unnamed = (t: TFunction, { role, kind }: StepContentRef): string => {
  if (role === 'produced') return t('common:smartTasks.aiWorkflows.steps.output')
  return kind === 'observed'
    ? t('common:smartTasks.aiWorkflows.steps.contentSource')
    : t('common:smartTasks.aiWorkflows.steps.contentUsed')
}

/** What stands above such a text. */
export const contentRefLabel = (t: TFunction, ref: StepContentRef): string => {
  const { id, label = '', text, truncated, fullLength } = ref
  const name = [label.trim() || unnamed(t, ref), id && `(${id})`].filter(Boolean).join(' ')
  if (!truncated || !fullLength) return name
  const counts = { shown: text.length, total: fullLength }
  return `${name} — ${t('common:smartTasks.aiWorkflows.steps.contentTruncated', counts)}`
}
