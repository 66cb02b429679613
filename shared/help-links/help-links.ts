export const HELP_LINK_SCHEME = 'norvanta-help:'

/** What a link can have the application do. */
export const HELP_ACTION_IDS = [
  'start-voice',
  'start-dictation',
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

/** Something to do next: a tour, an article to read, or an action of the application. */
export interface HelpTarget {
  readonly kind: 'tour' | 'article' | 'action'
  readonly id: string
}

export const isHelpActionId = (id: string): boolean => (HELP_ACTION_IDS as readonly string[]).includes(id)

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
