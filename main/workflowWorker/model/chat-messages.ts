import { createHash, randomBytes } from 'node:crypto'
import type { AIMessage, BaseMessage, ToolMessage } from '@langchain/core/messages'
import {
  type ChatContent,
  contentTextWithoutImages,
  contentToText,
  type ImageContentBlock,
  isImageContentBlock,
  splitDynamicPrompt,
  withoutControlMarks,
} from '#shared/text-tasks'
import { stripThinking } from './strip-thinking.ts'

type Part = { readonly type: 'text'; readonly text: string } | Pick<ImageContentBlock, 'type' | 'image_url'>

/** A message as the model server takes it. */
export interface OpenAIChatMessage {
  readonly role: 'system' | 'user' | 'assistant' | 'tool'
  readonly content: string | readonly Part[]
  readonly tool_calls?: readonly {
    readonly id: string
    readonly type: 'function'
    readonly function: { readonly name: string; readonly arguments: string }
  }[]
  readonly tool_call_id?: string
}

/** What of the chat format matters here. */
interface ChatFormat {
  readonly capabilities: { readonly supportsSplitSystemPrompt: boolean }
}

/** Some models refuse a call whose id isn't nine letters or digits. */
const soundId = /^[a-z\d]{9}$/i

export const newCallId = (): string => randomBytes(5).toString('hex').slice(0, 9)

/** The same for every mention of a call, so that call and result still belong together. */
export const soundCallId = (id: string | undefined): string => {
  if (!id) return newCallId()
  return soundId.test(id) ? id : createHash('sha256').update(id).digest('hex').slice(0, 9)
}

/** Those that are about this request only. The mark lasts as long as the message. */
const dynamicMessages = new WeakSet<OpenAIChatMessage>()
export const isDynamicMessage = (message: OpenAIChatMessage): boolean => dynamicMessages.has(message)

const contentOf = (message: BaseMessage): ChatContent => message.content as ChatContent

/** Messages only refer to the pictures that are shown to the model. */
export interface PictureSource {
  urlOf(reference: string): string | undefined
}

const imagesOf = (content: ChatContent, pictures: PictureSource | undefined): Part[] =>
  typeof content === 'string'
    ? []
    : content.filter(isImageContentBlock).flatMap(({ type, image_url: { url: reference } }) => {
        const url = pictures?.urlOf(reference)
        return url ? [{ type, image_url: { url } }] : []
      })

const systemMessages = (text: string): OpenAIChatMessage[] => {
  const [stable, dynamic] = splitDynamicPrompt(text)
  if (dynamic === null) return [{ role: 'system', content: text }]
  const second: OpenAIChatMessage = { role: 'system', content: dynamic }
  dynamicMessages.add(second)
  return [{ role: 'system', content: stable }, second]
}

const userMessage = (content: ChatContent, images: readonly Part[]): OpenAIChatMessage => {
  const text = withoutControlMarks(
    images.length > 0 ? contentTextWithoutImages(content) : contentToText(content),
  )
  return { role: 'user', content: images.length > 0 ? [{ type: 'text', text }, ...images] : text }
}

const assistantMessage = (message: AIMessage): OpenAIChatMessage => {
  const calls = (message.tool_calls ?? []).map(({ id, name, args }) => ({
    id: soundCallId(id),
    type: 'function' as const,
    function: { name, arguments: JSON.stringify(args ?? {}) },
  }))
  const content = stripThinking(contentToText(contentOf(message)))
  return { role: 'assistant', content, ...(calls.length > 0 && { tool_calls: calls }) }
}

/** Only people can show pictures to a model, and some models want an answer before people speak again. */
const showImages = (images: readonly Part[]): OpenAIChatMessage[] => {
  const text =
    images.length === 1
      ? 'Here is the image that tool result refers to. Look at it and continue the task.'
      : `Here are the ${images.length} images that tool result refers to. Look at them and continue the task.`
  return [
    { role: 'assistant', content: 'I need to see what that result refers to.' },
    { role: 'user', content: [{ type: 'text', text }, ...images] },
  ]
}

/** One system message with the texts of all, for models that take only one. */
export const mergeSystemMessages = (messages: readonly OpenAIChatMessage[]): readonly OpenAIChatMessage[] => {
  const system = messages.filter(({ role }) => role === 'system')
  if (system.length === 0 || (system.length === 1 && messages[0] === system[0])) return messages
  const content = system.map((message) => contentToText(message.content)).join('\n\n')
  return [{ role: 'system', content }, ...messages.filter(({ role }) => role !== 'system')]
}

/** The assistant's conversation as the model server takes it. */
export const toOpenAIChatMessages = (
  messages: readonly BaseMessage[],
  { capabilities }: ChatFormat,
  pictures?: PictureSource,
): readonly OpenAIChatMessage[] => {
  const converted: OpenAIChatMessage[] = []
  /** Of the results of one turn, which have to stand together. */
  let images: Part[] = []
  for (const [index, message] of messages.entries()) {
    const content = contentOf(message)
    const type = message.getType()
    if (type === 'system') converted.push(...systemMessages(contentToText(content)))
    else if (type === 'ai') converted.push(assistantMessage(message as AIMessage))
    else if (type !== 'tool') converted.push(userMessage(content, imagesOf(content, pictures)))
    else {
      const { tool_call_id: id } = message as ToolMessage
      converted.push({
        role: 'tool',
        content: withoutControlMarks(contentToText(content)),
        tool_call_id: id ? soundCallId(id) : '',
      })
      images.push(...imagesOf(content, pictures))
      if (images.length > 0 && messages[index + 1]?.getType() !== 'tool') {
        converted.push(...showImages(images))
        images = []
      }
    }
  }
  return capabilities.supportsSplitSystemPrompt ? converted : mergeSystemMessages(converted)
}
