import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { invokeFromRenderer } from '#renderer/messaging'
import type { HelpArticle, HelpArticleSummary, HelpSearchResult } from '#shared/help-articles'

/** People type on while they search. */
const PAUSE_MS = 150

/** The language in which the window speaks. */
export const useKnowledgeLocale = (): string => {
  const { i18n } = useTranslation()
  return i18n.resolvedLanguage ?? i18n.language
}

/**
 * Hands over an answer unless the screen has gone, or asks for something else by then. What fails is missing, and
 * where nothing is asked there is no answer.
 */
const useAnswer = <Answer>(ask: () => Promise<Answer> | null, missing: Answer, key: string, delay = 0) => {
  const [answer, setAnswer] = useState<{ readonly key: string; readonly value: Answer } | null>(null)
  // biome-ignore lint/correctness/useExhaustiveDependencies: the key tells when something else is asked
  useEffect(() => {
    let isCurrent = true
    const take = (value: Answer) => {
      if (isCurrent) setAnswer({ key, value })
    }
    const begin = () => {
      const asked = ask()
      if (asked) asked.then(take, () => take(missing))
      else setAnswer(null)
    }
    const timer = setTimeout(begin, delay)
    return () => {
      isCurrent = false
      clearTimeout(timer)
    }
  }, [key])
  return answer
}

/** Every article without its text; null until they are there. */
export const useKnowledgeArticles = (): readonly HelpArticleSummary[] | null => {
  const locale = useKnowledgeLocale()
  const answer = useAnswer(() => invokeFromRenderer('knowledge-list', { locale }), [], locale)
  return answer?.value ?? null
}

interface KnowledgeSearch {
  readonly query: string
  readonly results: readonly HelpSearchResult[]
}

/** Null without a query. The results of the last one stay until those of the next are there. */
export const useKnowledgeSearch = (text: string): KnowledgeSearch | null => {
  const locale = useKnowledgeLocale()
  const query = text.trim()
  const search = async () => ({
    query,
    results: await invokeFromRenderer('knowledge-search', { query, locale }),
  })
  const answer = useAnswer<KnowledgeSearch>(
    () => (query ? search() : null),
    { query, results: [] },
    `${locale} ${query}`,
    PAUSE_MS,
  )
  return query ? (answer?.value ?? null) : null
}

interface KnowledgeArticle {
  readonly article: HelpArticle | null
  readonly loading: boolean
}

/** The whole article. The last one stays until the next is there. */
export const useKnowledgeArticle = (id: string | undefined): KnowledgeArticle => {
  const locale = useKnowledgeLocale()
  const key = `${locale} ${id}`
  const ask = () => (id ? invokeFromRenderer('knowledge-get', { id, locale }) : null)
  const answer = useAnswer(ask, null, key)
  if (!id) return { article: null, loading: false }
  return { article: answer?.value ?? null, loading: answer?.key !== key }
}
