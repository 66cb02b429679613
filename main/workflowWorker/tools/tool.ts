import type { z } from 'zod'
import {
  AUTOMATE_BUILT_IN_TOOLS,
  type AutomateBuiltInTool,
  type BuiltInToolName,
  type ToolCategory,
} from '#shared/automation'
import type { Act, Brought } from '#shared/consent'
import type { McpToolName, WorkflowBlockStatus, WorkflowToolId } from '#shared/workflow'
import type { RunContext, ToolContext } from './context.ts'

/** A call that was refused for the person's sake. They see the step as blocked, and the call isn't made again. */
export interface ToolRefusal {
  /** For the model. */
  readonly text: string
  readonly status: WorkflowBlockStatus
  /** Facts that people are told beside the text. */
  readonly details?: Readonly<Record<string, unknown>>
}

export interface ToolOutcome {
  readonly text: string
  readonly isFailed: boolean
  /** A window or a control that is missing may still come by itself: looking again in a moment is worth it. */
  readonly isPending?: true
}

/** Nothing was done, and the model reads why, so that it can try something else. */
export interface ToolFailure extends ToolOutcome {
  readonly isFailed: true
}

export const failed = (text: string): ToolFailure => ({ text, isFailed: true })

/** Marks an answer that may be another one in a moment. */
export const pending = (answer: string | ToolFailure): ToolOutcome => ({
  ...(typeof answer === 'string' ? { text: answer, isFailed: false } : answer),
  isPending: true,
})

/** What the model reads. A plain text always tells of a success, whatever its words are. */
export type ToolAnswer = string | ToolOutcome | ToolRefusal

/** What a call would do to somebody; or its answer, for one that isn't made anyway: nobody is asked about that. */
export type Intent = readonly Act[] | ToolAnswer

/** For tools that do nothing to anybody. */
export const harmless = (): Intent => []

/** Programs or domains by their names, also in a command line; or whatever the person works in, or writes in. */
export type Touched =
  | readonly (string | undefined)[]
  | { readonly names: readonly string[]; readonly command: string }
  | 'program in front'
  | 'field in front'

export const isInFront = (touched: Touched): touched is 'program in front' | 'field in front' =>
  touched === 'program in front' || touched === 'field in front'

/** For tools that reach neither a program nor a site, or only through other tools. */
export const nothing = (): Touched => []

/** What decides which tools a run takes along: each takes room in every request. */
export interface OfferedFor {
  /** The person's, and those of the skills that they have given it. */
  readonly words: string
  readonly skills: RunContext['skills']
}

/** A tool of whoever asked for the run. They name it as they like. */
export type ClientToolName = string & { readonly of: 'client' }

/** Something that the assistant can do. */
export interface Tool {
  readonly name: Exclude<WorkflowToolId, 'unknown'> | McpToolName | ClientToolName
  readonly category: ToolCategory
  readonly description: string
  readonly input: z.ZodObject
  /** In its place for the model and for people, where a connector describes the arguments. It checks them itself. */
  readonly schema?: Readonly<Record<string, unknown>>
  /** Without this every run has it. */
  isOffered?(run: OfferedFor): boolean
  /** The programs or sites with which the tool works. The call isn't made where an organization forbids them. */
  touches(input: Readonly<Record<string, unknown>>): Touched
  /** Says what the very call would do, as things are right before it. By that people are asked, or not. */
  acts(input: Readonly<Record<string, unknown>>, context: ToolContext): Intent | Promise<Intent>
  /** Whose words its answers hold. What comes after them is judged by that. */
  readonly brings: Brought
  /** A call is refused once the same was done in this run: doing it twice would do harm. */
  readonly isDoneOnce?: boolean
  /** The tool is called again and again for other things, and what it read is kept. */
  readonly isGathering?: boolean
  /** Its calls wait for no others, although they may do more than read. */
  readonly runsAside?: boolean
  /** Gets only arguments that fit `input`. */
  run(input: Readonly<Record<string, unknown>>, context: ToolContext): Promise<ToolAnswer>
}

interface ToolDefinition<Input extends z.ZodObject>
  extends Pick<Tool, 'isOffered' | 'brings' | 'isDoneOnce' | 'isGathering'> {
  readonly input: Input
  touches(input: z.infer<Input>): Touched
  acts(input: z.infer<Input>, context: ToolContext): Intent | Promise<Intent>
  run(input: z.infer<Input>, context: ToolContext): Promise<ToolAnswer>
}

/** What a tool is called, and how the model and people are told of it. */
type Introduction =
  | {
      readonly name: BuiltInToolName
      /** In the place of the catalogue's, which is written for people and their programs. */
      readonly description?: string
    }
  // One that isn't in the catalogue.
  | Pick<Tool, 'name' | 'category' | 'description'>

const catalogue = new Map<string, AutomateBuiltInTool>(
  AUTOMATE_BUILT_IN_TOOLS.map((tool) => [tool.name, tool]),
)

/** The category comes from the catalogue of tools, and so does the description where there is no other. */
export const defineTool = <Input extends z.ZodObject>(
  definition: ToolDefinition<Input> & Introduction,
): Tool => ({ ...catalogue.get(definition.name), ...definition }) as Tool
