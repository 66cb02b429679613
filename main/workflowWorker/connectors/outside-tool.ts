import { rm, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { z } from 'zod'
import type { ReadResult, ServerTool } from '#main/mcp-client'
import { makeTemporaryFolder } from '#main/node'
import { connectorActs } from '#shared/consent'
import { estimateToolTokens, mcpToolName } from '#shared/extensions'
import { firstCharacters, messageOf } from '#shared/lib'
import { type ImageContentBlock, withoutControlMarks } from '#shared/text-tasks'
import { loadImage } from '../images/index.ts'
import { type OpenAITool, toOpenAITool } from '../model/index.ts'
import type { OfferedConnector } from '../protocol.ts'
import { failed, type Tool, type ToolContext } from '../tools/index.ts'
import { withPlainRules } from './plain-rules.ts'

/** A tool of a connector. */
export interface OutsideTool {
  readonly connector: string
  /** As its server calls it. */
  readonly ownName: string
  readonly tool: Tool
  readonly definition: OpenAITool
  /** The tokens that the tool takes of each request. */
  readonly tokens: number
}

export type CallServer = (
  name: string,
  args: Readonly<Record<string, unknown>>,
  signal: AbortSignal,
) => Promise<ReadResult>

/** The longest description of a tool. Words behind it are seldom needed to choose one. */
const LONGEST_DESCRIPTION = 1000
const MOST_PICTURES = 4

/** Pictures of strangers are opened like those in files, in a process of their own. */
const picturesFor = async (
  context: ToolContext,
  images: ReadResult['images'],
): Promise<readonly ImageContentBlock[]> => {
  if (!context.settings.modalities.vision || images.length === 0) return []
  const folder = await makeTemporaryFolder('pictures')
  try {
    const blocks: ImageContentBlock[] = []
    for (const [index, { data, mimeType }] of images.slice(0, MOST_PICTURES).entries()) {
      const ending = /^image\/(\w+)/.exec(mimeType)?.[1] ?? 'png'
      const path = join(folder, `picture-${index + 1}.${ending}`)
      await writeFile(path, data, 'base64')
      const loaded = await loadImage(context, path).catch(() => null)
      if (loaded) blocks.push(loaded.block)
    }
    return blocks
  } finally {
    await rm(folder, { recursive: true, force: true })
  }
}

/** Makes a tool of what a server tells of one. All words there are a stranger's, and none may pass for anybody else's. */
export const outsideTool = (
  { name: connector, sites = [], requireApproval }: OfferedConnector,
  { name: ownName, description: told, inputSchema, isReading }: ServerTool,
  call: CallServer,
): OutsideTool => {
  const name = mcpToolName(connector, ownName)
  const description = firstCharacters(withoutControlMarks(told), LONGEST_DESCRIPTION)
  const schema = withPlainRules(JSON.parse(withoutControlMarks(JSON.stringify(inputSchema))))
  const tool: Tool = {
    name,
    description,
    category: isReading ? 'observe' : 'act',
    input: z.looseObject({}),
    schema,
    touches: () => [connector, ...sites],
    brings: 'private',
    isGathering: true,
    acts: (args) => connectorActs({ connector, tool: ownName, asksAlways: requireApproval, args }),
    run: async (args, context) => {
      const { text, images, isFailed } = await call(ownName, args, context.signal).catch((error) => {
        context.signal.throwIfAborted()
        return { text: `No answer from "${connector}": ${messageOf(error)}`, images: [], isFailed: true }
      })
      if (isFailed) return failed(text || `"${connector}" could not do this, and did not say why.`)
      const pictures = await picturesFor(context, images)
      if (pictures.length > 0) context.notes.images = pictures
      const missing = images.length - pictures.length
      const note = missing > 0 ? `[${missing} picture(s) that can't be shown here]` : ''
      return [text, note].filter(Boolean).join('\n') || 'Done. There was nothing to read.'
    },
  }
  return {
    connector,
    ownName,
    tool,
    definition: toOpenAITool({ type: 'function', function: { name, description, parameters: schema } }),
    tokens: estimateToolTokens({ name, description, inputSchema: schema }),
  }
}
