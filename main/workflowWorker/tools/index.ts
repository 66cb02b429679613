/**
 * The parts of which every tool of the assistant is made.
 *
 * For others:
 * - `defineTool`: a tool with its arguments, what it does to somebody (`acts`) and whose words it brings
 *   (`brings`)
 * - `failed`: the answer of a call that did nothing
 * - `pending`: an answer that may be another one in a moment
 */

export { count, flag, texts } from './arguments.ts'
export type { ActiveSkill, CallHost, CallNotes, RunContext, ToolContext, ToolSettings } from './context.ts'
export { DesktopToolsService } from './desktop-tools-service.ts'
export { isAppOrDomainBlocked } from './organization-rules.ts'
export { type Done, RunMemory } from './run-memory.ts'
export {
  type ClientToolName,
  defineTool,
  failed,
  harmless,
  type Intent,
  nothing,
  type OfferedFor,
  pending,
  type Tool,
  type ToolAnswer,
  type ToolFailure,
  type ToolOutcome,
  type ToolRefusal,
  type Touched,
} from './tool.ts'
export { normalizeToolCallArgs } from './tool-names.ts'
