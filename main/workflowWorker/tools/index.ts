/** What every tool of the assistant is made of. */
export { count, flag } from './arguments.ts'
export type { CallHost, CallNotes, ToolContext, ToolSettings } from './context.ts'
export { defineTool, type Tool, type ToolAnswer, type ToolRefusal } from './tool.ts'
export { type ToolCall, ToolRunner } from './tool-runner.ts'
