import type { McpServerRegistration, McpToolSummary, ResolvedMcpConnection } from '#shared/extensions'
import { MCP_TOOL_NAME_PREFIX } from '#shared/extensions'
import type { ServerTool } from './connect.ts'

const CHARACTERS_OF_TOKEN = 4

/** How much of the model's window a tool takes. */
export const estimateToolTokens = ({
  name,
  description,
  inputSchema,
}: Pick<ServerTool, 'name' | 'description' | 'inputSchema'>): number =>
  Math.ceil((name.length + description.length + JSON.stringify(inputSchema).length) / CHARACTERS_OF_TOKEN)

export const toolSummaries = (tools: readonly ServerTool[]): readonly McpToolSummary[] =>
  tools.map((tool) => ({
    name: tool.name,
    description: tool.description,
    tokenEstimate: estimateToolTokens(tool),
  }))

/** The name by which the model calls a tool of a server. */
export const mcpToolName = (serverKey: string, tool: string): string =>
  `${MCP_TOOL_NAME_PREFIX}__${serverKey}__${tool}`

export const isToolEnabled = (
  { disabledTools = [] }: Pick<McpServerRegistration | ResolvedMcpConnection, 'disabledTools'>,
  tool: string,
): boolean => !disabledTools.includes(tool)
