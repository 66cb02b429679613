import { parseFrontMatter, splitFrontMatter } from '#main/extensions/front-matter'
import type { HelpArticle } from '#shared/help-articles'
import { isHelpActionId } from '#shared/help-links'

const LAST_PLACE = 100

const textOf = (value: unknown): string => (value === null || value === undefined ? '' : String(value).trim())

const listOf = (value: unknown): readonly string[] =>
  Array.isArray(value) ? value.map(textOf).filter(Boolean) : []

/** Null when the file isn't written as an article is. */
export const parseArticleFile = (id: string, text: string, locale: string): HelpArticle | null => {
  try {
    const { yaml, body } = splitFrontMatter(text.replace(/^\uFEFF/, ''))
    const facts = parseFrontMatter(yaml)
    const title = textOf(facts.title)
    const order = facts.order === undefined ? LAST_PLACE : Number(facts.order)
    if (!title) return null
    return {
      id,
      title,
      summary: textOf(facts.summary),
      keywords: listOf(facts.keywords),
      tours: listOf(facts.tours),
      actions: listOf(facts.actions).filter(isHelpActionId),
      order: Number.isFinite(order) ? order : LAST_PLACE,
      locale,
      body: body.trim(),
    }
  } catch {
    return null
  }
}

/** The translated article. What it offers to do, and where it stands, the English one decides. */
export const mergeTranslation = (english: HelpArticle, translated: HelpArticle): HelpArticle => ({
  ...translated,
  keywords: translated.keywords.length > 0 ? translated.keywords : english.keywords,
  summary: translated.summary || english.summary,
  tours: english.tours,
  actions: english.actions,
  order: english.order,
})
