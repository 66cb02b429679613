import { z } from 'zod'
import { createLogger } from '#main/node'
import type { ResearchArticle, WebSearchAnswer } from '#shared/browser'
import { firstCharacters, messageOf } from '#shared/lib'
import { scopeOfSettings } from '#shared/path-scope'
import { SOURCES_HEADER, toolFacts } from '#shared/workflow'
import { contentPreview, savedContentOf } from '../content/index.ts'
import {
  defineTool,
  failed,
  harmless,
  type Tool,
  type ToolContext,
  type ToolFailure,
} from '../tools/index.ts'

const logger = createLogger('[DesktopToolsService]:')

const MOST_PAGES = 5
const USUAL_PAGES = 3
const MOST_DESCRIPTION = 300
/** Characters of an answer that are shown beside its step. */
const MOST_SHOWN = 600

const NO_QUERY = failed('Error: A search query is required.')

const newRedirect = () => ({ webSearchRedirected: false })

/**
 * In a run that is confined to a folder the answer most likely stands there. The first search is turned back
 * while nobody has looked; null when it may be made.
 */
const redirectWebSearchToWorkspace = (toolName: Tool['name'], context: ToolContext): ToolFailure | null => {
  const { workspaceFolderPath: folder, restrictToFolder } = scopeOfSettings(context.settings.folders)
  const redirect = context.forRun(newRedirect)
  const hasLooked = [...context.completedTools].some((name) => toolFacts(name).looksIntoFiles)
  if (!folder || !restrictToFolder || redirect.webSearchRedirected || hasLooked) return null
  redirect.webSearchRedirected = true
  return failed(
    `${toolName} was not run: this task is confined to the workspace folder ${folder}, and nothing in it has been opened yet. The answer is expected to be in those files. Call list_directory first to see what is there, then read or analyze the relevant document. If you look and the files genuinely do not cover it, say so — or call this tool again and it will run.`,
  )
}

const failure = (toolName: Tool['name'], query: string, error: unknown): ToolFailure => {
  const message = messageOf(error)
  logger.error(`${toolName} failed:`, message)
  return failed(`Error searching the web for "${query}": ${message}`)
}

const sourceLines = ({ sources }: WebSearchAnswer): string =>
  sources
    .map(({ title, url, snippet }, index) => {
      const said = snippet.trim()
      return `${index + 1}. ${title} — ${url}${said && `\n   ${said}`}`
    })
    .join('\n')

const webSearch = defineTool({
  name: 'web_search',
  isGathering: true,
  input: z.object({ query: z.string() }),
  touches: () => ['browser'],
  brings: 'found',
  acts: harmless,
  run: async ({ query }, context) => {
    try {
      context.signal.throwIfAborted()
      if (!query.trim()) return NO_QUERY
      const redirected = redirectWebSearchToWorkspace('web_search', context)
      if (redirected) return redirected
      const found = await context.callHost('browser-answer', query)
      if (!found.answer.trim() && found.sources.length === 0) return `No results found for "${query}".`
      context.notes.addresses = found.sources.map(({ url }) => url)
      const title = `Web search: "${query}"`
      const lines = sourceLines(found)
      const sources = lines ? [`${SOURCES_HEADER}\n${lines}`] : []
      const text = [title, found.answer, ...sources].join('\n\n')
      const saved = savedContentOf(context)
      const label = `Web search: ${contentPreview(query, 60)}`
      const item = saved.registerContent(context, { kind: 'observed', label, text })
      saved.setLastGathered([item])
      // People open the sources from there: they mustn't be cut off with a long answer.
      context.notes.resultSummary = [title, firstCharacters(found.answer, MOST_SHOWN), ...sources].join(
        '\n\n',
      )
      return `${text}\n\n(Saved as ${item.id}.) COMPOSE from this with generate_text — it uses ${item.id} by default — then deliver the result with an OUTPUT tool. Do NOT search again for the same query.`
    } catch (error) {
      return failure('web_search', query, error)
    }
  },
})

/** Lists an article for the model to choose from; its text is read by its id. */
const listing = ({ price, url, description = '' }: ResearchArticle, id: string, name: string): string =>
  [
    `${id}. ${name}`,
    ...(price ? [`Price: ${price}`] : []),
    `URL: ${url}`,
    ...(description ? [firstCharacters(description, MOST_DESCRIPTION)] : []),
  ].join('\n   ')

const pageCount = () =>
  z.preprocess((value) => (value === undefined ? value : Number(value)), z.number().optional())

const searchWebContent = defineTool({
  name: 'search_web_content',
  isGathering: true,
  input: z.object({ query: z.string(), count: pageCount().describe('Pages to read, at most 5') }),
  touches: () => ['browser'],
  brings: 'found',
  acts: harmless,
  run: async ({ query, count: wanted = 0 }, context) => {
    try {
      context.signal.throwIfAborted()
      if (!query.trim()) return NO_QUERY
      const redirected = redirectWebSearchToWorkspace('search_web_content', context)
      if (redirected) return redirected
      const pages = wanted > 0 ? Math.min(MOST_PAGES, Math.floor(wanted)) : USUAL_PAGES
      const { articles, diagnostic } = await context.callHost('browser-research', query, pages)
      if (articles.length === 0)
        return `No article content could be gathered for "${query}".${diagnostic ? ` ${diagnostic}` : ''}`
      context.notes.addresses = articles.map(({ url }) => url)
      const saved = savedContentOf(context)
      const sources = articles.map((article) => {
        const { title, url, text } = article
        const name = title || url
        const item = saved.registerContent(context, {
          kind: 'observed',
          label: `Web: ${name}`,
          text: `Source: ${name}\nURL: ${url}\n\n${text}`,
          url,
        })
        return { item, name, lines: listing(article, item.id, name) }
      })
      saved.setLastGathered(sources.map(({ item }) => item))
      context.notes.resultSummary = sources.map(({ item, name }) => `${name}\n${item.url}`).join('\n\n')
      const ids = sources.map(({ item }) => item.id)
      const lines = sources.map((source) => source.lines).join('\n\n')
      return `Found ${ids.length} source(s) for "${query}" (full text saved as ${ids.join(', ')}):\n\n${lines}\n\nUse this data to COMPOSE the answer with generate_text (it uses ALL sources from this search by default; pass contentRef "${ids.join(',')}" to be explicit, or a single id to target one source), then deliver it with an OUTPUT tool. Do NOT search again for the same query.`
    } catch (error) {
      return failure('search_web_content', query, error)
    }
  },
})

export const searchTools = [webSearch, searchWebContent]
