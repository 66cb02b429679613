import type { HelpSearchResult } from '#shared/help-articles'
import { HELP_ACTION_LABEL_KEYS, helpLinkHref, isHelpActionId, primaryHelpTargets } from '#shared/help-links'
import { firstCharacters } from '#shared/lib'
import { i18n } from '#shared/localization'
import type { KnowledgeBaseService } from './knowledge-base-service.ts'

const LONGEST_SECTION = 1600

/** What a run gets whose goal is a question about Norvanta. */
export interface RunHelp {
  readonly articleId: string
  /** For the model. */
  readonly prompt: string
  /** For the person: one line of links in Markdown, or nothing. */
  readonly links: string
}

const INSTRUCTION =
  'The user may be asking how to use Norvanta, the app you are running in. If so, answer from the help article below and nothing else: do not call other tools, search the web, or read files to answer it. Reply in a few short sentences or numbered steps, then call respond_to_user. Do not write links — buttons for the related tours and actions are shown under your reply automatically. If the request is about anything other than Norvanta — another app or website, something on screen, or a task to carry out — ignore this section.'

const buildHelpPrompt = ({ article, section: { heading, text } }: HelpSearchResult): string => {
  const isLong = text.length > LONGEST_SECTION
  const lines = [
    `### ${article.title}`,
    article.summary,
    heading && `#### ${heading}`,
    isLong ? `${firstCharacters(text, LONGEST_SECTION).trimEnd()}…` : text,
  ]
  return [INSTRUCTION, '', ...lines.filter(Boolean)].join('\n')
}

const buildHelpLinks = ({ article }: HelpSearchResult): string =>
  primaryHelpTargets(article)
    .map((target) => {
      const key = isHelpActionId(target.id)
        ? HELP_ACTION_LABEL_KEYS[target.id]
        : 'common:knowledge.tours.start'
      return `[${i18n.t(key)}](${helpLinkHref(target)})`
    })
    .join(' ')

/** Null for a goal that is something else than a question about Norvanta. */
export const resolveRunHelp = (
  knowledge: Pick<KnowledgeBaseService, 'matchHelpQuestion'>,
  goal: string,
): RunHelp | null => {
  const match = knowledge.matchHelpQuestion(goal, i18n.language)
  return (
    match && { articleId: match.article.id, prompt: buildHelpPrompt(match), links: buildHelpLinks(match) }
  )
}
