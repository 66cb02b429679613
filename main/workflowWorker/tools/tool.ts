import type { z } from 'zod'
import {
  AUTOMATE_BUILT_IN_TOOLS,
  type AutomateBuiltInTool,
  type BuiltInToolName,
  type ToolCategory,
} from '#shared/automation'
import type { WorkflowBlockStatus } from '#shared/workflow'
import type { ToolContext } from './context.ts'

/** A call that was refused for the person's sake. They see the step as blocked, and the call isn't made again. */
export interface ToolRefusal {
  /** For the model. */
  readonly text: string
  readonly status: WorkflowBlockStatus
  /** What people are told beside it. */
  readonly details?: Readonly<Record<string, unknown>>
}

/** What the model reads. A failure is a text too, so that it can try something else. */
export type ToolAnswer = string | ToolRefusal

/** Something that the assistant can do. */
export interface Tool {
  readonly name: BuiltInToolName
  readonly category: ToolCategory
  readonly description: string
  readonly input: z.ZodObject
  /** What the person is asked before each call; without it nobody is asked. */
  readonly approval?: string
  /** The same call is refused once it was done in this run: doing it twice would do harm. */
  readonly isDoneOnce?: boolean
  /** It is called again and again for other things, and what it read is kept. */
  readonly isGathering?: boolean
  /** Gets only arguments that fit `input`. */
  run(input: Readonly<Record<string, unknown>>, context: ToolContext): Promise<ToolAnswer>
}

interface ToolDefinition<Input extends z.ZodObject>
  extends Pick<Tool, 'name' | 'approval' | 'isDoneOnce' | 'isGathering'> {
  /** In the place of the catalogue's, which is written for people and their programs. */
  readonly description?: string
  readonly input: Input
  run(input: z.infer<Input>, context: ToolContext): Promise<ToolAnswer>
}

const catalogue = new Map<string, AutomateBuiltInTool>(
  AUTOMATE_BUILT_IN_TOOLS.map((tool) => [tool.name, tool]),
)

/** The category comes from the catalogue of tools, and so does the description where there is no other. */
export const defineTool = <Input extends z.ZodObject>(definition: ToolDefinition<Input>): Tool => {
  const { category = 'interact', description = '' } = catalogue.get(definition.name) ?? {}
  return { category, description, ...definition } as Tool
}
