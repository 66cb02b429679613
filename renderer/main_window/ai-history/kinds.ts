import { CREATE_TASKS, createModes } from '#renderer/modes'
import type { AiHistoryFilter, AiHistorySessionSummary } from '#shared/ai-history'
import { humanizeKey } from '#shared/lib'
import type { Translate } from '#shared/localization'
import type { TextTaskType } from '#shared/text-tasks'
import type { IconName } from '#shared/theme'

export type TypeFilter = 'all' | 'automate' | TextTaskType

const filterKeys: Readonly<Record<TypeFilter, string>> = {
  all: 'common:aiHistory.filter.all',
  automate: 'common:aiHistory.source.automate',
  generate: CREATE_TASKS.generate.historyKey,
  rewrite: CREATE_TASKS.rewrite.historyKey,
  translate: CREATE_TASKS.translate.historyKey,
  summarize: CREATE_TASKS.summarize.historyKey,
}

/** What the list can be limited to, in the order of its choices. */
export const typeFilters = Object.keys(filterKeys) as readonly TypeFilter[]

export const queryOfType = (type: TypeFilter): AiHistoryFilter => {
  if (type === 'all') return {}
  return type === 'automate' ? { source: 'workflow' } : { source: 'inference', taskType: type }
}

export const typeOfQuery = ({ source, taskType }: AiHistoryFilter): TypeFilter =>
  source === 'workflow' ? 'automate' : (typeFilters.find((type) => type === taskType) ?? 'all')

export const labelOfType = (type: TypeFilter, t: Translate): string => t(filterKeys[type])

/** What kind of work a session was, with its picture. */
export const kindOf = (
  { source, taskType }: Pick<AiHistorySessionSummary, 'source' | 'taskType'>,
  t: Translate,
): { title: string; icon: IconName } => {
  if (source === 'workflow') return { title: t('common:aiHistory.source.automate'), icon: 'ai' }
  if (!taskType) return { title: t('common:aiHistory.source.create'), icon: 'sparkles' }
  // A later version may have written it.
  const task = createModes.find((type) => type === taskType)
  if (!task) return { title: humanizeKey(taskType), icon: 'sparkles' }
  return { title: t(CREATE_TASKS[task].historyKey), icon: CREATE_TASKS[task].icon }
}
