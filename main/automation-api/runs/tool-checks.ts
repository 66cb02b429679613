import {
  AUTOMATE_TOOL_GROUPS,
  type ClientToolDefinition,
  type InlineMcpServer,
  type InlineTransport,
  type ToolPolicy,
} from '#shared/automation'
import {
  type ValidationResult,
  validateMcpDescription,
  validateMcpName,
  validateTransportConfig,
} from '#shared/extensions'
import { given } from '#shared/lib'
import { asList, asObject, asTextRecord, asTexts, isMissing, trimmed } from './checks.ts'

const MOST_SERVERS = 8
const MOST_CLIENT_TOOLS = 32
const LONGEST_NAME = 64
const LONGEST_DESCRIPTION = 1024

const knownNames = new Set<string>([...AUTOMATE_TOOL_GROUPS['*'], ...Object.keys(AUTOMATE_TOOL_GROUPS)])

const checkNames = (value: unknown, field: string): readonly string[] | undefined => {
  const names = asTexts(value, field, 'tool names or groups')
    ?.map((name) => name.trim())
    .filter(Boolean)
  const unknown = names?.filter((name) => !knownNames.has(name)) ?? []
  if (unknown.length > 0)
    throw new Error(
      `${field} names unknown tools: ${unknown.join(', ')}. Groups: ${Object.keys(AUTOMATE_TOOL_GROUPS).join(', ')}. GET /v1/automate/tools lists every tool.`,
    )
  return names
}

export const validateToolPolicy = (value: unknown, field = 'builtInTools'): ToolPolicy | undefined => {
  if (isMissing(value)) return undefined
  const { allow, deny, ...others } = asObject(value, field)
  const [unknown] = Object.keys(others)
  if (unknown !== undefined) throw new Error(`${field}.${unknown} is not a policy field (allow, deny)`)
  return given({ allow: checkNames(allow, `${field}.allow`), deny: checkNames(deny, `${field}.deny`) })
}

const requireValid = (result: ValidationResult, label: string): void => {
  if (!result.valid) throw new Error(`${label}: ${result.error}`)
}

/** How a server is reached. Fields of the other kind are never looked at. */
const checkTransport = (server: Readonly<Record<string, unknown>>, entry: string): InlineTransport => {
  const { transport } = server
  if (transport !== 'stdio' && transport !== 'http' && transport !== 'sse')
    throw new Error(`${entry}.transport must be "stdio", "http" or "sse"`)
  const [command, url] = [trimmed(server.command), trimmed(server.url)]
  requireValid(validateTransportConfig({ transport, command, url }), entry)
  if (transport !== 'stdio')
    return { transport, url, ...given({ headers: asTextRecord(server.headers, `${entry}.headers`) }) }
  const args = asTexts(server.args, `${entry}.args`)
  return { transport, command, ...given({ args, env: asTextRecord(server.env, `${entry}.env`) }) }
}

/** Connectors of the person, by their names, keep theirs. */
export const validateInlineMcpServers = (
  value: unknown,
  registeredNames: readonly string[],
): readonly InlineMcpServer[] => {
  if (isMissing(value)) return []
  const names = new Set<string>()
  return asList(value, 'mcpServers', MOST_SERVERS, 'servers').map((one, index) => {
    const entry = `mcpServers[${index}]`
    const server = asObject(one, entry)
    const [name, description] = [trimmed(server.name), trimmed(server.description)]
    requireValid(validateMcpName(name), `${entry}.name`)
    requireValid(validateMcpDescription(description), `${entry}.description`)
    if (names.has(name)) throw new Error(`${entry}.name is duplicated in this request: ${name}`)
    if (registeredNames.includes(name))
      throw new Error(
        `${entry}.name collides with an MCP server already configured in Norvanta: ${name}. Rename the inline server, or select the configured one with selectedMcpServerIds instead.`,
      )
    names.add(name)
    return {
      name,
      description,
      requireApproval: server.requireApproval === true,
      ...checkTransport(server, entry),
      ...given({ disabledTools: asTexts(server.disabledTools, `${entry}.disabledTools`) }),
    }
  })
}

const nameProblemOf = (name: string): string | null => {
  if (!name) return 'is required'
  if (name.length > LONGEST_NAME) return `must be ${LONGEST_NAME} characters or fewer`
  if (!/^[\w-]+$/.test(name)) return 'must contain only letters, numbers, underscores and hyphens'
  return name.startsWith('mcp__') ? 'must not start with "mcp__", which is reserved for MCP tools' : null
}

/** `part` is where a program describes the tool within its entry. */
export const validateClientToolDefinitions = (
  value: unknown,
  label = 'clientTools',
  part = '',
): readonly ClientToolDefinition[] => {
  if (isMissing(value)) return []
  const names = new Set<string>()
  return asList(value, label, MOST_CLIENT_TOOLS, 'tools').map((one, index) => {
    const entry = `${label}[${index}]${part}`
    const tool = asObject(one, entry)
    const [name, description] = [trimmed(tool.name), trimmed(tool.description)]
    const problem = nameProblemOf(name)
    if (problem) throw new Error(`${entry}.name ${problem}`)
    if (names.has(name)) throw new Error(`${entry}.name is duplicated in this request: ${name}`)
    names.add(name)
    if (!description)
      throw new Error(`${entry}.description is required so the assistant knows when to call the tool`)
    if (description.length > LONGEST_DESCRIPTION)
      throw new Error(`${entry}.description must be ${LONGEST_DESCRIPTION} characters or fewer`)
    if (tool.parameters === undefined) return { name, description }
    return {
      name,
      description,
      parameters: asObject(tool.parameters, `${entry}.parameters`, 'a JSON Schema object'),
    }
  })
}
