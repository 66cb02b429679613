import { MCP_TOOL_NAME_PREFIX, type McpServerRegistration, type McpToolSummary } from './connectors.ts'

const CHARACTERS_OF_TOKEN = 4

/** A tool as its server describes it. */
interface DescribedTool {
  readonly name: string
  readonly description: string
  /** The JSON schema of its arguments. */
  readonly inputSchema: Readonly<Record<string, unknown>>
}

/** How much of the model's window a tool takes. */
export const estimateToolTokens = ({ name, description, inputSchema }: DescribedTool): number =>
  Math.ceil((name.length + description.length + JSON.stringify(inputSchema).length) / CHARACTERS_OF_TOKEN)

export const toolSummaries = (tools: readonly DescribedTool[]): readonly McpToolSummary[] =>
  tools.map((tool) => ({
    name: tool.name,
    description: tool.description,
    tokenEstimate: estimateToolTokens(tool),
  }))

/** The name by which the model calls a tool of a server. */
export const mcpToolName = (server: string, tool: string) =>
  `${MCP_TOOL_NAME_PREFIX}__${server}__${tool}` as const

/** Whether the assistant may use a tool, by its own name. */
export const isToolEnabled = (
  { disabledTools = [] }: Pick<McpServerRegistration, 'disabledTools'>,
  tool: string,
): boolean => !disabledTools.includes(tool)
