import type { TextTaskType } from '#shared/text-tasks'
import type { IconName } from '#shared/theme'

interface CreateTask {
  readonly icon: IconName
  /** It works on a text that is there already. */
  readonly needsText: boolean
  readonly titleKey: string
  readonly descriptionKey: string
  /** What the composer calls it, and asks for. */
  readonly labelKey: string
  readonly placeholderKey: string
  /** While it isn't typed, and while a long text goes to the model in pieces. */
  readonly inBackgroundKey: string
  readonly progressKey: string
  /** What the AI history calls it. */
  readonly historyKey: string
}

/** What the panel can write, in the order in which it is offered. Its prompt stands in `panel/text-tasks`. */
export const CREATE_TASKS: Readonly<Record<TextTaskType, CreateTask>> = {
  generate: {
    icon: 'createOrder',
    needsText: false,
    titleKey: 'common:smartTasks.generateText.title',
    descriptionKey: 'common:smartTasks.generateText.description',
    labelKey: 'common:panel.modes.generate.label',
    placeholderKey: 'common:panel.modes.generate.placeholder',
    inBackgroundKey: 'common:smartTasks.runningInBackground.generate',
    progressKey: 'common:smartTasks.aiWorkflows.status.tools.generate_text.executing-progress',
    historyKey: 'common:aiHistory.task.types.generate',
  },
  summarize: {
    icon: 'summarize',
    needsText: true,
    titleKey: 'common:smartTasks.summarizeText.title',
    descriptionKey: 'common:smartTasks.summarizeText.description',
    labelKey: 'common:panel.modes.summarize.label',
    placeholderKey: 'common:panel.modes.summarize.placeholder',
    inBackgroundKey: 'common:smartTasks.runningInBackground.summarize',
    progressKey: 'common:smartTasks.aiWorkflows.status.tools.summarize_text.executing-progress',
    historyKey: 'common:aiHistory.task.types.summarize',
  },
  rewrite: {
    icon: 'edit',
    needsText: true,
    titleKey: 'common:smartTasks.rewriteText.title',
    descriptionKey: 'common:smartTasks.rewriteText.description',
    labelKey: 'common:panel.modes.rewrite.label',
    placeholderKey: 'common:panel.modes.rewrite.placeholder',
    inBackgroundKey: 'common:smartTasks.runningInBackground.rewrite',
    progressKey: 'common:smartTasks.aiWorkflows.status.tools.rewrite_text.executing-progress',
    historyKey: 'common:aiHistory.task.types.rewrite',
  },
  translate: {
    icon: 'globe',
    needsText: true,
    titleKey: 'common:smartTasks.translateText.title',
    descriptionKey: 'common:smartTasks.translateText.description',
    labelKey: 'common:panel.modes.translate.label',
    placeholderKey: 'common:panel.modes.translate.placeholder',
    inBackgroundKey: 'common:smartTasks.runningInBackground.translate',
    progressKey: 'common:smartTasks.aiWorkflows.status.tools.translate_text.executing-progress',
    historyKey: 'common:aiHistory.task.types.translate',
  },
}

/** Modes that write a text. */
export const createModes = Object.keys(CREATE_TASKS) as readonly TextTaskType[]
