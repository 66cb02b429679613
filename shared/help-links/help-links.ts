export const HELP_LINK_SCHEME = 'norvanta-help:'

/** What a link can have the application do. */
export const HELP_ACTION_IDS = [
  'start-voice',
  'start-dictation',
  'record-task',
  'open-panel',
  'open-workspace',
  'open-settings',
  'open-extensions',
  'open-skills',
  'open-projects',
  'open-scheduled-tasks',
  'open-ai-history',
  'open-use-cases',
] as const

export type HelpActionId = (typeof HELP_ACTION_IDS)[number]

/** Keys of what stands on the button of each. */
export const HELP_ACTION_LABEL_KEYS: Readonly<Record<HelpActionId, string>> = {
  'start-voice': 'common:knowledge.actions.startVoice',
  'start-dictation': 'common:knowledge.actions.startDictation',
  'record-task': 'common:extensions.workflowRecording.startAction',
  'open-panel': 'common:knowledge.actions.openPanel',
  'open-workspace': 'common:knowledge.actions.openWorkspace',
  'open-settings': 'common:knowledge.actions.openSettings',
  'open-extensions': 'common:knowledge.actions.openExtensions',
  'open-skills': 'common:knowledge.actions.openSkills',
  'open-projects': 'common:knowledge.actions.openProjects',
  'open-scheduled-tasks': 'common:knowledge.actions.openScheduledTasks',
  'open-ai-history': 'common:knowledge.actions.openAiHistory',
  'open-use-cases': 'common:knowledge.actions.openUseCases',
}

/** Something to do next: a tour, an article to read, or an action of the application. */
export interface HelpTarget {
  readonly kind: 'tour' | 'article' | 'action'
  readonly id: string
}

export const isHelpActionId = (id: string): id is HelpActionId =>
  (HELP_ACTION_IDS as readonly string[]).includes(id)

/** The address by which a text leads there. */
export const helpLinkHref = ({ kind, id }: HelpTarget): string => `${HELP_LINK_SCHEME}${kind}/${id}`

interface WithTargets {
  readonly tours: readonly string[]
  readonly actions: readonly string[]
}

const targetsOf = (kind: HelpTarget['kind'], ids: readonly string[]): readonly HelpTarget[] =>
  ids.map((id) => ({ kind, id }))

/** Everything that an article offers to do: its tours come first. */
export const allHelpTargets = ({ tours, actions }: WithTargets): readonly HelpTarget[] => [
  ...targetsOf('tour', tours),
  ...targetsOf('action', actions),
]

/** What stands below an answer: a second tour would only make the choice harder. */
export const primaryHelpTargets = ({ tours, actions }: WithTargets): readonly HelpTarget[] =>
  allHelpTargets({ tours: tours.slice(0, 1), actions })

/** Nothing when it is no such link, or one to something that isn't there. */
export const parseHelpLink = (link: unknown): HelpTarget | undefined => {
  if (typeof link !== 'string' || !link.startsWith(HELP_LINK_SCHEME)) return undefined
  const [kind, id] = link.slice(HELP_LINK_SCHEME.length).split('/')
  if (!id) return undefined
  if (kind === 'tour' || kind === 'article') return { kind, id }
  return kind === 'action' && isHelpActionId(id) ? { kind, id } : undefined
}

/** A line that holds nothing else. */
const LINE_OF_LINKS = /^[ \t]*(?:\[[^\]\r\n]*\]\(norvanta-help:[^)\s]*\)[ \t]*)+$/gm

/** A text for somewhere else, where its links would lead nowhere. Those within a sentence stay. */
export const stripHelpLinks = (text: string): string => text.replace(LINE_OF_LINKS, '').trim()
