import type { IconName } from '#shared/theme'
import type { CreateMode } from './panel-modes.ts'

interface CreateTask {
  readonly type: CreateMode
  readonly icon: IconName
  readonly titleKey: string
  readonly descriptionKey: string
}

/** What the panel can write, in the order in which it is offered. */
export const CREATE_TASKS: readonly CreateTask[] = [
  {
    type: 'generate',
    icon: 'createOrder',
    titleKey: 'common:smartTasks.generateText.title',
    descriptionKey: 'common:smartTasks.generateText.description',
  },
  {
    type: 'summarize',
    icon: 'summarize',
    titleKey: 'common:smartTasks.summarizeText.title',
    descriptionKey: 'common:smartTasks.summarizeText.description',
  },
  {
    type: 'rewrite',
    icon: 'edit',
    titleKey: 'common:smartTasks.rewriteText.title',
    descriptionKey: 'common:smartTasks.rewriteText.description',
  },
  {
    type: 'translate',
    icon: 'globe',
    titleKey: 'common:smartTasks.translateText.title',
    descriptionKey: 'common:smartTasks.translateText.description',
  },
]
