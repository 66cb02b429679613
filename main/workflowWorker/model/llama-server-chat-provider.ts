import {
  BaseChatModel,
  type BaseChatModelCallOptions,
  type BindToolsInput,
} from '@langchain/core/language_models/chat_models'
import { AIMessage, type BaseMessage } from '@langchain/core/messages'
import type { ChatResult } from '@langchain/core/outputs'
import { estimateContentTokens } from '#main/model-client'
import { createLogger } from '#main/node'
import type { ChatContent } from '#shared/text-tasks'
import type { ModelProfile } from '../prompts/index.ts'
import { newCallId, type PictureSource, toOpenAIChatMessages } from './chat-messages.ts'
import { type ChatAnswer, type ChatServer, type ChatTurn, LONG_ANSWER_TOKENS } from './chat-server.ts'
import { recoverLeakedToolCall } from './leaked-calls.ts'
import { prefixOf } from './prompt-cache.ts'
import { stripThinking } from './strip-thinking.ts'
import { parseNativeToolCalls, type ToolArgParseError } from './tool-calls.ts'
import { type OpenAITool, toOpenAITool } from './tool-definitions.ts'

const logger = createLogger('[LlamaServerChatProvider]')

/** Tokens for an answer beside the thoughts, when a model is asked for a call once more. */
const FORCED_ANSWER_TOKENS = 1024
const NO_ANSWER = 'Task completed.'

interface ChatProviderConfig {
  readonly server: ChatServer
  readonly profile: ModelProfile
  readonly thinkingBudgetTokens: number
  readonly verbose: boolean
  /** The model needn't begin with a call. */
  readonly mayAnswerAtOnce?: boolean
  /** Somebody has said how long an answer may be, and what doesn't fit is lost. */
  readonly hasFixedLength?: boolean
  /** Answers are JSON that fits this schema. */
  readonly answerSchema?: ChatTurn['answerSchema']
  /** Pictures to which messages refer. */
  readonly pictures?: PictureSource
}

/** Parts of the model's message beside its text. */
export interface AnswerExtras {
  readonly reasoning?: string
  readonly argParseErrors?: readonly ToolArgParseError[]
  /** The model wanted to write more than it may. */
  readonly isCut?: boolean
  /** The model had nothing to say. */
  readonly isSilent?: boolean
}

/** The model through which the assistant thinks and calls its tools. */
export class LlamaServerChatProvider extends BaseChatModel {
  readonly #config: ChatProviderConfig
  readonly #tools: readonly OpenAITool[]

  constructor(config: ChatProviderConfig, tools: readonly OpenAITool[] = []) {
    super({})
    this.#config = config
    this.#tools = tools
  }

  /** The tokens that one turn may write, with the thoughts before it. */
  get outputTokens(): number {
    return this.#config.thinkingBudgetTokens + this.#config.profile.generationConfig.maxNewTokens
  }

  _llmType(): string {
    return 'llama-server-chat'
  }

  /** The same model with these tools. */
  override bindTools(tools: BindToolsInput[]): LlamaServerChatProvider {
    return new LlamaServerChatProvider(
      this.#config,
      tools.map((tool) => toOpenAITool(tool, this.#config.verbose)),
    )
  }

  override async getNumTokens(content: BaseMessage['content']): Promise<number> {
    return estimateContentTokens(content as ChatContent)
  }

  /** Has the server read these instructions and the tools before anybody asks for anything. */
  warmUp(system: BaseMessage): void {
    const { server, profile } = this.#config
    server.cache.warm(prefixOf(toOpenAIChatMessages([system], profile), this.#tools) ?? undefined)
  }

  override async _generate(messages: BaseMessage[], options: BaseChatModelCallOptions): Promise<ChatResult> {
    const { server, profile, thinkingBudgetTokens, pictures, mayAnswerAtOnce, hasFixedLength, answerSchema } =
      this.#config
    const { temperature, topK, topP, repetitionPenalty } = profile.generationConfig
    const turn: ChatTurn = {
      messages: toOpenAIChatMessages(messages, profile, pictures),
      tools: this.#tools,
      sampling: {
        maxTokens: this.outputTokens,
        temperature,
        topK,
        topP,
        repeatPenalty: repetitionPenalty,
      },
      thinkingBudgetTokens,
      answerSchema,
      // A model that begins with a plan in words often leaves it at that.
      isToolForced:
        !mayAnswerAtOnce && this.#tools.length > 0 && !messages.some((message) => message.getType() === 'ai'),
      signal: options.signal,
    }
    let answer = await server.ask(turn)
    // Half a call can't be made. A text or a file that the model writes may well be longer than most answers.
    if (answer.isCut && !hasFixedLength && (answer.toolCalls.length > 0 || stripThinking(answer.content)))
      answer = await server.ask({ ...turn, sampling: { ...turn.sampling, maxTokens: LONG_ANSWER_TOKENS } })
    if (answer.toolCalls.length === 0 && (turn.isToolForced || !stripThinking(answer.content))) {
      if (this.#config.verbose) logger.debug('No tool call and no final answer — single force-tool retry')
      const { sampling } = turn
      const maxTokens = Math.max(sampling.maxTokens, thinkingBudgetTokens + FORCED_ANSWER_TOKENS)
      const second = await server.ask({ ...turn, isToolForced: true, sampling: { ...sampling, maxTokens } })
      // What it has said already isn't lost when it has nothing to add.
      if (second.toolCalls.length > 0 || stripThinking(second.content)) answer = second
    }
    const message = this.#read(answer)
    return { generations: [{ text: message.text, message }] }
  }

  #read({ content, reasoning, toolCalls: nativeCalls, isCut }: ChatAnswer): AIMessage {
    const extras: AnswerExtras = { ...(reasoning && { reasoning }), ...(isCut && { isCut }) }
    const { toolCalls, argParseErrors } = parseNativeToolCalls(nativeCalls)
    if (toolCalls.length > 0)
      return new AIMessage({
        content,
        tool_calls: [...toolCalls],
        additional_kwargs: { ...extras, ...(argParseErrors.length > 0 && { argParseErrors }) },
      })
    const leaked = recoverLeakedToolCall(content, new Set(this.#tools.map((tool) => tool.function.name)))
    if (leaked) {
      logger.info(`Recovered leaked native tool call "${leaked.name}" from unparsed content`)
      const tool_calls = [{ ...leaked, id: newCallId() }]
      return new AIMessage({ content: '', tool_calls, additional_kwargs: { ...extras } })
    }
    const text = stripThinking(content)
    return new AIMessage({
      content: text || NO_ANSWER,
      additional_kwargs: { ...extras, ...(!text && { isSilent: true }) },
    })
  }
}
