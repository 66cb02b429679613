import { createLogger } from '#main/node'
import { handleIpcInvoke } from '#main/shell/ipc'
import type { KnowledgeBaseService } from './knowledge-base-service.ts'

const logger = createLogger('[KnowledgeChannel]')

/** Help that can't be read is missing, and holds up nothing else. */
const orElse = <Answer, Otherwise>(answer: () => Answer, otherwise: Otherwise): Answer | Otherwise => {
  try {
    return answer()
  } catch (error) {
    logger.error('The help articles could not be read:', error)
    return otherwise
  }
}

/** Has windows list, read and search the help articles. */
export class KnowledgeChannel {
  readonly #knowledge: KnowledgeBaseService

  constructor(knowledge: KnowledgeBaseService) {
    this.#knowledge = knowledge
  }

  initializeListeners(): void {
    const knowledge = this.#knowledge
    handleIpcInvoke('knowledge-list', (_event, { locale }) => orElse(() => knowledge.list(locale), []))
    handleIpcInvoke('knowledge-get', (_event, { id, locale }) =>
      orElse(() => knowledge.getArticle(id, locale), null),
    )
    handleIpcInvoke('knowledge-search', (_event, { query, locale, limit }) =>
      orElse(() => knowledge.search(query, locale, limit), []),
    )
    handleIpcInvoke('knowledge-match', (_event, { text, locale, isSpoken }) =>
      orElse(() => knowledge.matchHelpQuestion(text, locale, isSpoken), null),
    )
  }
}
