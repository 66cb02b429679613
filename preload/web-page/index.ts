/** What Norvanta does inside web pages of its browser. The build makes one script of it, which needs nothing else. */
import type { PageTools } from '#shared/browser'
import { click, type } from './act.ts'
import { readArticle } from './article.ts'
import { readElements } from './elements.ts'
import { readResultLinks, readResults } from './results.ts'
import { describe, readMarkup, readSelection, readText } from './text.ts'

export const pageTools: PageTools = {
  readText,
  readSelection,
  readMarkup,
  readArticle,
  readElements,
  click,
  type,
  readResults,
  readResultLinks,
  describe,
}
