import type { ServerTool } from '#main/mcp-client'
import { createLogger } from '#main/node'
import { isToolEnabled } from '#shared/extensions'
import { type GoalTerms, goalTerms } from '#shared/relevance'
import type { WorkflowToolServer } from '#shared/workflow'
import { type OpenAITool, toOpenAITool } from '../model/index.ts'
import type { OfferedConnector } from '../protocol.ts'
import type { Tool } from '../tools/index.ts'
import { findWithheldTools, selectToolsForGoal } from './choose-tools.ts'
import { createFindTools } from './find-tools.ts'
import { type OutsideTool, outsideTool } from './outside-tool.ts'
import { type LinkParts, ServerLink } from './server-link.ts'

const logger = createLogger('[McpToolSelection]')

/** The part of the model's window for the tools of connectors, in tokens, unless it is a small one. */
const WANTED_TOKENS = 1200
/** The conversation needs most of what instructions and our own tools leave free. */
const WANTED_SHARE = 0.1
const LARGEST_SHARE = 0.25
/** Other names don't come through every model, and could hold more than a name. */
const usableName = /^[\w.-]{1,128}$/

/**
 * The tools of a connector as they were stored when it was last tested. What they take the model sees in its earlier calls.
 */
const storedTools = ({ cachedTools }: OfferedConnector): readonly ServerTool[] =>
  cachedTools.map(({ name, description }) => ({
    name,
    description,
    inputSchema: { type: 'object' },
    isReading: false,
  }))

export interface Wanted {
  /** Connectors that the run may need. */
  readonly connectors: readonly OfferedConnector[]
  /** Connectors of an earlier goal. They are only reached when the model calls one of their tools. */
  readonly atHand: readonly OfferedConnector[]
  /** The tools of connectors that were reached in the conversation, by the connectors' ids. */
  readonly known: Map<string, readonly ServerTool[]>
  /** The person's own words of the goal. */
  readonly words: string
  /** Names of tools that the goal before it took. */
  readonly lastTools: ReadonlySet<string>
  /** Only the tools that fit are offered; the model looks for the others. */
  readonly choosesTools: boolean
  /** The part of the model's window that instructions, our own tools and an answer leave free, in tokens. */
  readonly freeTokens: number
}

/** The connectors that one run may use, from its beginning to its end. */
export class RunConnectors {
  readonly #wanted: Wanted
  readonly #goal: GoalTerms
  readonly #links: ServerLink[] = []
  #found: readonly OutsideTool[] = []
  /** In the order in which the model got them: it reads again only what comes after a change. */
  #offered: readonly OutsideTool[] = []
  #findTools: Tool | null = null

  constructor(wanted: Wanted) {
    this.#wanted = wanted
    this.#goal = goalTerms(wanted.words)
  }

  /** All that can be called. The model may know a tool from an earlier run that it isn't offered now. */
  get tools(): readonly Tool[] {
    const tools = this.#found.map(({ tool }) => tool)
    return this.#findTools ? [this.#findTools, ...tools] : tools
  }

  /** Tools as the model is told of them. */
  get definitions(): readonly OpenAITool[] {
    const found = this.#offered.map(({ definition }) => definition)
    if (!this.#findTools) return found
    const { name, description, input: schema } = this.#findTools
    return [toOpenAITool({ name, description, schema }), ...found]
  }

  /** For the person: which connectors take part, and with how many tools. */
  get active(): readonly WorkflowToolServer[] {
    const { connectors, atHand } = this.#wanted
    return [...connectors, ...atHand].flatMap(({ id: serverId, name: serverName }) => {
      const toolCount = this.#offered.filter(({ connector }) => connector === serverName).length
      return toolCount > 0 ? [{ serverId, serverName, toolCount }] : []
    })
  }

  /** Reaches the connectors, and gives the names of those that can't be reached. */
  async connect(parts: LinkParts): Promise<readonly string[]> {
    const { connectors, atHand, known, lastTools, choosesTools, freeTokens } = this.#wanted
    const all = [...connectors, ...atHand]
    if (all.length === 0) return []
    const missing: string[] = []
    const found = await Promise.all(
      all.map(async (connector) => {
        const link = new ServerLink(connector.id, parts)
        this.#links.push(link)
        try {
          if (atHand.includes(connector))
            return this.#toolsOf(connector, link, known.get(connector.id) ?? storedTools(connector))
          const tools = await link.listTools()
          known.set(connector.id, tools)
          return this.#toolsOf(connector, link, tools)
        } catch {
          parts.over.throwIfAborted()
          logger.warn(`"${connector.name}" can't be reached`)
          missing.push(connector.name)
          return []
        }
      }),
    )
    this.#found = found.flat()
    const most = freeTokens * LARGEST_SHARE
    const wanted = choosesTools ? Math.min(WANTED_TOKENS, freeTokens * WANTED_SHARE) : most
    const offered = selectToolsForGoal(this.#goal, this.#found, { wanted, most }, lastTools)
    this.#offered = this.#found.filter((tool) => offered.has(tool))
    if (offered.size < this.#found.length)
      this.#findTools = createFindTools((capability) => this.#find(capability))
    logger.info(`${offered.size} of ${this.#found.length} tools of ${all.length} connectors are offered`)
    return missing
  }

  /** Ends what was started for the run. */
  async close(): Promise<void> {
    await Promise.all(this.#links.map((link) => link.close()))
  }

  #toolsOf(
    connector: OfferedConnector,
    link: ServerLink,
    tools: readonly ServerTool[],
  ): readonly OutsideTool[] {
    return tools
      .filter(({ name }) => usableName.test(name) && isToolEnabled(connector, name))
      .map((tool) => outsideTool(connector, tool, (...call) => link.call(...call)))
  }

  /** Finds tools for a capability. Those that were found last are needed most: others make room for them. */
  #find(capability: string): readonly string[] {
    const withheld = this.#found.filter((tool) => !this.#offered.includes(tool))
    const most = this.#wanted.freeTokens * LARGEST_SHARE
    let room = most
    const found = findWithheldTools(goalTerms(capability), withheld).filter(({ tokens }) => {
      const fits = tokens <= room
      if (fits) room -= tokens
      return fits
    })
    const kept = this.#offered.filter(({ tokens }) => {
      room -= tokens
      return room >= 0
    })
    this.#offered = [...kept, ...found]
    return found.map(({ tool }) => tool.name)
  }
}
