import { isMcpToolName, isWorkflowTool, WorkflowTools } from '#shared/workflow'
import type { Tool } from './tool.ts'

/** Tools that models know from elsewhere, with the one here that does the same. */
const aliases: Readonly<Record<string, string>> = {
  write_file: 'write_user_file',
  create_file: 'write_user_file',
  edit_file: 'edit_user_file',
  read_file: 'read_user_file',
  ls: 'list_directory',
  glob: 'search_files',
  grep: 'search_in_files',
  bash: 'run_command',
  execute: 'run_command',
  ask_user: 'request_user_input',
  // Only people who speak of Gmail have the other one.
  draft_gmail: 'draft_email',
}

/** Shorter names stand in too many others to mean one of them. */
const LEAST_MATCHED = 4

/** Makes names equal that differ only in how they are written. */
const normalizedToolMatchKey = (name: string): string => name.toLowerCase().replace(/[^\p{L}\p{N}]/gu, '')

/**
 * The tool that a model means, out of those that there are; null when it can't be told. One of a connector that is
 * gone must not turn into something else, so its name counts only as it is.
 */
export const resolveAgentToolName = (name: string, valid: readonly string[]): string | null => {
  if (valid.includes(name)) return name
  if (isMcpToolName(name)) return null
  const key = normalizedToolMatchKey(name)
  if (!key) return null
  const isSame = (other: string) => normalizedToolMatchKey(other) === key
  const alias = Object.keys(aliases).find((other) => isSame(other) && valid.includes(aliases[other] ?? ''))
  if (alias) return aliases[alias] ?? null
  const titled = valid.find((other) => isWorkflowTool(other) && isSame(WorkflowTools[other]))
  if (titled) return titled
  const same = valid.find(isSame)
  if (same || key.length < LEAST_MATCHED) return same ?? null
  return (
    valid.find((other) => {
      const otherKey = normalizedToolMatchKey(other)
      return otherKey.includes(key) || key.includes(otherKey)
    }) ?? null
  )
}

/** How the outline of a screen names a control, as in "[e4]". */
const isScreenRef = (value: unknown): boolean =>
  typeof value === 'string' && /^\[?e\d+\]?$/i.test(value.trim())

/**
 * Moves arguments whose names are written a little differently to where the tool looks for them. A control is
 * known by its value, whatever the name: a text without its field would go to wherever the cursor is. Null stands
 * for an argument that was left out.
 */
export const normalizeToolCallArgs = (
  args: Readonly<Record<string, unknown>>,
  keys: readonly string[],
): Readonly<Record<string, unknown>> => {
  const moved = Object.fromEntries(Object.entries(args).filter(([, value]) => value !== null))
  for (const key of keys) {
    if (Object.hasOwn(moved, key)) continue
    const given = Object.keys(moved).find(
      (name) =>
        !keys.includes(name) &&
        (normalizedToolMatchKey(name) === normalizedToolMatchKey(key) ||
          (key === 'ref' && isScreenRef(moved[name]))),
    )
    if (given === undefined) continue
    moved[key] = moved[given]
    delete moved[given]
  }
  return moved
}

/** The arguments as the tool looks for them. What a connector takes, only its own server knows. */
export const repairArguments = (
  { input, schema }: Pick<Tool, 'input' | 'schema'>,
  args: Readonly<Record<string, unknown>>,
): Readonly<Record<string, unknown>> =>
  schema ? args : normalizeToolCallArgs(args, Object.keys(input.shape))
