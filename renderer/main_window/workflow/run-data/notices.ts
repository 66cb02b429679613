import type { TFunction } from 'i18next'
import type { LoadNotice } from '#shared/models'
import type { WorkflowBlockStatus } from '#shared/workflow'

const STATUS = 'common:smartTasks.aiWorkflows.status'

/** Why a tool was refused, or held back. */
export const workflowBlockMessage = (
  t: TFunction,
  status: WorkflowBlockStatus,
  params: Readonly<Record<string, unknown>> = {},
): string => {
  if (status !== 'executing-org-block') return t(`${STATUS}.${status}`, { params })
  const sentences = [
    params.appOrDomain ? status : 'orgBlock.anyApp',
    ...(params.rulePrompt ? ['orgBlock.rule'] : []),
    'orgBlock.contactAdmin',
  ]
  return sentences.map((name) => t(`${STATUS}.${name}`, { params })).join(' ')
}

/** What people should know while a model is being loaded, a text for each. */
export const engineLoadNoticeLines = (t: TFunction, notices: readonly LoadNotice[] = []): string[] =>
  notices.map((notice) =>
    notice.kind === 'largeModel'
      ? t(`${STATUS}.loadNotice.largeModel`, { model: notice.modelName, size: notice.modelSizeGb })
      : t(`${STATUS}.loadNotice.${notice.kind}`),
  )
