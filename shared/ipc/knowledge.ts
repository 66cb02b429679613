import type { HelpArticle, HelpArticleSummary, HelpSearchResult } from '#shared/help-articles'

/** The language in which the articles are wanted. Those that it lacks come in English. */
interface InLanguage {
  readonly locale: string
}

interface KnowledgeRequests {
  'knowledge-list': (wish: InLanguage) => readonly HelpArticleSummary[]
  'knowledge-get': (wish: InLanguage & { readonly id: string }) => HelpArticle | null
  /** The best first; 8 of them where no limit is named. */
  'knowledge-search': (
    wish: InLanguage & { readonly query: string; readonly limit?: number },
  ) => readonly HelpSearchResult[]
  /**
   * The article that answers a question about Norvanta; null for any other text. Of what a microphone has caught only
   * "What can I say?" counts, and what names Norvanta.
   */
  'knowledge-match': (
    wish: InLanguage & { readonly text: string; readonly isSpoken?: boolean },
  ) => HelpSearchResult | null
}

export interface KnowledgeChannels {
  requests: KnowledgeRequests
}
