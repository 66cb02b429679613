import { AUTOMATE_BUILT_IN_TOOLS, type AutomateBuiltInTool, type BuiltInToolName } from './built-in-tools.ts'

/**
 * "assistant" does something on the desktop. "model" only answers in a conversation that somebody else leads, who
 * has tools of their own.
 */
export type AgentMode = 'assistant' | 'model'

/** Which tools a run may use, by their names and those of groups. Without `allow` there is a default. */
export interface ToolPolicy {
  readonly allow?: readonly string[]
  /** Wins over `allow`. */
  readonly deny?: readonly string[]
}

/** It gives the answer, so no policy takes it away. */
const ALWAYS_ALLOWED = 'respond_to_user'

const namesOf = (isMember: (tool: AutomateBuiltInTool) => boolean): readonly BuiltInToolName[] =>
  AUTOMATE_BUILT_IN_TOOLS.filter(isMember).map(({ name }) => name)

export const AUTOMATE_TOOL_GROUPS = {
  '*': namesOf(() => true),
  '@content': namesOf(({ content }) => content === true),
  '@destructive': namesOf(({ destructive }) => destructive === true),
  '@observe': namesOf(({ category }) => category === 'observe'),
  '@act': namesOf(({ category }) => category === 'act'),
  '@transform': namesOf(({ category }) => category === 'transform'),
  '@output': namesOf(({ category }) => category === 'output'),
  '@interact': namesOf(({ category }) => category === 'interact'),
} as const

/** Tools of a run that asks for none by name. */
export const DEFAULT_TOOLS_BY_MODE: Readonly<Record<AgentMode, readonly BuiltInToolName[]>> = {
  assistant: AUTOMATE_TOOL_GROUPS['*'],
  model: [...AUTOMATE_TOOL_GROUPS['@content'], ALWAYS_ALLOWED],
}

const isGroup = (name: string): name is keyof typeof AUTOMATE_TOOL_GROUPS =>
  Object.hasOwn(AUTOMATE_TOOL_GROUPS, name)

/** Puts the tools of each group in its place. */
export const expandToolNames = (names: readonly string[]): ReadonlySet<string> =>
  new Set<string>(names.flatMap((name) => (isGroup(name) ? AUTOMATE_TOOL_GROUPS[name] : name)))

const allowedBy = ({ allow, deny = [] }: ToolPolicy, usual: readonly string[]): ReadonlySet<string> => {
  const allowed = expandToolNames(allow ?? usual)
  const denied = expandToolNames(deny)
  return new Set([...allowed].filter((name) => !denied.has(name))).add(ALWAYS_ALLOWED)
}

/** The tools that a run may use by its own policy and by the server's. Null when that is every one. */
export const resolveRunToolAllowList = (
  mode: AgentMode,
  runPolicy: ToolPolicy = {},
  serverPolicy: ToolPolicy = {},
): readonly BuiltInToolName[] | null => {
  const ofRun = allowedBy(runPolicy, DEFAULT_TOOLS_BY_MODE[mode])
  const ofServer = allowedBy(serverPolicy, AUTOMATE_TOOL_GROUPS['*'])
  const allowed = AUTOMATE_TOOL_GROUPS['*'].filter((name) => ofRun.has(name) && ofServer.has(name))
  return allowed.length === AUTOMATE_BUILT_IN_TOOLS.length ? null : allowed
}
