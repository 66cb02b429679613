import type { z } from 'zod'
import { AUTOMATE_BUILT_IN_TOOLS, type AutomateBuiltInTool, type ToolCategory } from '#shared/automation'
import type { WorkflowBlockStatus, WorkflowToolId } from '#shared/workflow'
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

/** Why the person is asked before one call of a tool that needs no consent for most. */
export interface NeededConsent {
  readonly question: string
  /** It holds for this program. The call fails when another one has come to the front. */
  readonly appName: string
  /** What belongs to it beside the arguments. It can't be changed any more, so that nothing can be edited then. */
  readonly shown?: Readonly<Record<string, string>>
}

/** Programs or domains by their names, or whatever the person works in. */
type Touched = readonly (string | undefined)[] | 'program in front'

/** Something that the assistant can do. */
export interface Tool {
  readonly name: Exclude<WorkflowToolId, 'unknown'>
  readonly category: ToolCategory
  readonly description: string
  readonly input: z.ZodObject
  /** Whether the person's words ask for it. Without this every run has it, which takes room in each request. */
  isOffered?(words: string): boolean
  /** What it works with. The call isn't made where an organization forbids that. */
  touches?(input: Readonly<Record<string, unknown>>): Touched
  /** What the person is asked before each call; without it nobody is asked. */
  readonly approval?: string
  /** Whether the person has to be asked before this very call, as things are right before it; null when not. */
  needsConsent?(input: Readonly<Record<string, unknown>>, context: ToolContext): Promise<NeededConsent | null>
  /** The same call is refused once it was done in this run: doing it twice would do harm. */
  readonly isDoneOnce?: boolean
  /** It is called again and again for other things, and what it read is kept. */
  readonly isGathering?: boolean
  /** Gets only arguments that fit `input`. */
  run(input: Readonly<Record<string, unknown>>, context: ToolContext): Promise<ToolAnswer>
}

interface ToolDefinition<Input extends z.ZodObject>
  extends Pick<Tool, 'name' | 'isOffered' | 'approval' | 'isDoneOnce' | 'isGathering'> {
  /** For a tool that isn't in the catalogue. */
  readonly category?: ToolCategory
  /** In the place of the catalogue's, which is written for people and their programs. */
  readonly description?: string
  readonly input: Input
  touches?(input: z.infer<Input>): Touched
  needsConsent?(input: z.infer<Input>, context: ToolContext): Promise<NeededConsent | null>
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
