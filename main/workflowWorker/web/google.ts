import { z } from 'zod'
import { createLogger } from '#main/node'
import { reachesOut } from '#shared/consent'
import { messageOf, systemClock, wait } from '#shared/lib'
import { savedContentOf, unknownContent } from '../content/index.ts'
import {
  defineTool,
  failed,
  type Intent,
  type OfferedFor,
  type Tool,
  type ToolAnswer,
  type ToolContext,
} from '../tools/index.ts'
import { detectGoogleSignInRequired, openGooglePage } from './google-pages.ts'
import { readOpenPage } from './pages.ts'

const logger = createLogger('[DesktopToolsService]:')

const DOCS_HOST = 'docs.google.com'
const DRIVE_HOST = 'drive.google.com'
const TITLE_FIELD = 'input.docs-title-input'
/** The editor comes after the page. */
const EDITOR_MS = 2500

const namesGoogle = ({ words }: OfferedFor): boolean => /google/i.test(words)

interface NewFile {
  readonly title?: string
  readonly content?: string
  readonly contentRef?: string
}

const createGoogleFile = async (
  context: ToolContext,
  address: string,
  kind: string,
  { title = '', content, contentRef }: NewFile,
): Promise<ToolAnswer> => {
  const { callHost, signal } = context
  signal.throwIfAborted()
  const text = savedContentOf(context).resolveStoredContent(context, content, contentRef).content
  if (!text && contentRef?.trim()) return unknownContent(contentRef)
  const page = await openGooglePage(context, address, `Google ${kind}`)
  const { tabId } = page
  const signIn = await detectGoogleSignInRequired(context, page, [DOCS_HOST], `Google ${kind}`)
  if (signIn) return signIn
  await wait(systemClock, EDITOR_MS, signal)
  const name = title.trim()
  if (name)
    await callHost('browser-type', TITLE_FIELD, name, { tabId, submit: true }).catch((error: Error) => {
      signal.throwIfAborted()
      logger.warn(`Could not set title on new ${kind}:`, error.message)
    })
  const file = `Google ${kind}${name && ` titled "${name}"`}${page.url && ` at ${page.url}`}`
  try {
    if (text.trim()) await callHost('browser-insert-text', text, tabId)
  } catch (error) {
    signal.throwIfAborted()
    logger.warn(`Could not type into new ${kind}:`, messageOf(error))
    return failed(`Error: There is a new ${file}, but it is empty: the text could not be written into it.`)
  }
  return `Created a new ${file}. Do not open it unless the user asks.`
}

/** In a table a formula may fetch something, and tell there what stands in other cells. */
const actsOfTable = (context: ToolContext, { content, contentRef }: NewFile): Intent => {
  const text = savedContentOf(context).resolveStoredContent(context, content, contentRef).content
  return reachesOut(text) ? [{ does: 'run', target: DOCS_HOST, shown: { content: text } }] : []
}

const fileTool = (name: Tool['name'], kind: string, path: string): Tool =>
  defineTool({
    name,
    category: 'output',
    description: `Create a Google ${kind} with a text, in the Norvanta browser.`,
    isOffered: namesGoogle,
    input: z.object({
      title: z.string().optional(),
      content: z.string().optional(),
      contentRef: z.string().optional().describe('Id of a saved text, such as g1'),
    }),
    touches: () => ['browser', DOCS_HOST],
    brings: 'nothing',
    acts: (input, context) => (kind === 'Sheet' ? actsOfTable(context, input) : []),
    run: (input, context) => createGoogleFile(context, `https://${DOCS_HOST}/${path}/create`, kind, input),
  })

const searchGoogleDrive = defineTool({
  name: 'search_google_drive',
  category: 'observe',
  description: "Search the user's Google Drive in the Norvanta browser.",
  isOffered: namesGoogle,
  input: z.object({ query: z.string() }),
  touches: () => ['browser', DRIVE_HOST],
  brings: 'private',
  acts: () => [{ does: 'read', target: DRIVE_HOST }],
  run: async ({ query }, context) => {
    if (!query.trim()) return failed('Error: A search query is required.')
    const address = `https://${DRIVE_HOST}/drive/search?q=${encodeURIComponent(query.trim())}`
    const page = await openGooglePage(context, address, 'Google Drive')
    const signIn = await detectGoogleSignInRequired(context, page, [DRIVE_HOST], 'Google Drive')
    if (signIn) return signIn
    await wait(systemClock, EDITOR_MS, context.signal)
    return `Google Drive shows for "${query.trim()}" (${page.url}):\n${await readOpenPage(context, page.tabId)}`
  },
})

export const googleTools = [
  fileTool('create_google_doc', 'Doc', 'document'),
  fileTool('create_google_sheet', 'Sheet', 'spreadsheets'),
  fileTool('create_google_slides', 'Slides', 'presentation'),
  searchGoogleDrive,
]
