import type { AgentMode, ToolPolicy } from './tool-policy.ts'

/** A tool that whoever asked for the run carries out. */
export interface ClientToolDefinition {
  readonly name: string
  readonly description: string
  /** The JSON schema of its arguments. */
  readonly parameters?: Readonly<Record<string, unknown>>
}

export interface ClientToolCall {
  readonly id: string
  readonly name: string
  readonly arguments: Readonly<Record<string, unknown>>
}

export interface ClientToolResult {
  /** The id of its call. */
  readonly id: string
  readonly result?: unknown
  readonly error?: string
}

/** One turn of a conversation that somebody else leads. */
export interface CallerMessage {
  readonly role: 'user' | 'assistant' | 'tool'
  readonly content: string
  readonly toolCalls?: readonly ClientToolCall[]
  /** For a tool's result: the id of the call, and the tool's name. */
  readonly toolCallId?: string
  readonly name?: string
}

/** How the model picks its words, where somebody wants that otherwise. */
export interface SamplingOverrides {
  readonly temperature?: number
  readonly topP?: number
  readonly maxTokens?: number
}

/** How a connector is reached that comes with the request. */
export type InlineTransport =
  | {
      readonly transport: 'stdio'
      readonly command: string
      readonly args?: readonly string[]
      readonly env?: Readonly<Record<string, string>>
    }
  | {
      readonly transport: 'http' | 'sse'
      readonly url: string
      readonly headers?: Readonly<Record<string, string>>
    }

/** A connector that comes with the request, and is gone with its run. */
export type InlineMcpServer = InlineTransport & {
  readonly name: string
  readonly description: string
  readonly requireApproval: boolean
  readonly disabledTools?: readonly string[]
}

export type ResponseFormat =
  | { readonly type: 'text' }
  | { readonly type: 'json_object' }
  | {
      readonly type: 'json_schema'
      readonly schema: Readonly<Record<string, unknown>>
      readonly name?: string
    }

/** What another program asks of the assistant, once it is checked. */
export interface AutomateRunRequest {
  readonly prompt: string
  readonly mode: AgentMode
  readonly additionalWorkflowPrompt?: string
  /** What the answer must look like. */
  readonly answerContract?: string
  readonly responseFormat?: ResponseFormat
  readonly continuation?: boolean
  readonly timeoutMs?: number
  readonly stream?: boolean
  readonly include?: { readonly steps?: boolean; readonly trace?: boolean; readonly events?: boolean }
  readonly thinkingLevel?: string
  readonly selectedSkillIds?: readonly string[]
  readonly selectedMcpServerIds?: readonly string[]
  readonly mcpServers?: readonly InlineMcpServer[]
  readonly clientTools?: readonly ClientToolDefinition[]
  readonly builtInTools?: ToolPolicy
  /** Names of controls that the assistant must not touch. */
  readonly blockedControls?: readonly string[]
  readonly sampling?: SamplingOverrides
  readonly restrictToWorkspace?: boolean
  /** Answers to the assistant's questions, by the ids of their fields. */
  readonly hitlAnswers?: Readonly<Record<string, string | readonly string[]>>
  /** Comes back with the result as it is. */
  readonly taskId?: unknown
  /** For the mode "model". */
  readonly conversation?: readonly CallerMessage[]
  readonly modelSystemPrompt?: string
}
