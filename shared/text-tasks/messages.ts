export interface TextContentBlock {
  readonly type: 'text'
  readonly text: string
}

export interface ImageContentBlock {
  readonly type: 'image_url'
  /** Most often a data URL. */
  readonly image_url: { readonly url: string }
  /** What people call the picture. Models never get it. */
  readonly norvantaImageName?: string
}

/** What a message says: a text, or pieces of text and pictures. Other pieces count as nothing. */
export type ChatContent = string | readonly (string | TextContentBlock | ImageContentBlock | object)[]

export interface ChatMessage {
  readonly role: 'system' | 'user' | 'assistant'
  readonly content: ChatContent
}

/** Stands in a text for a picture without a name. */
export const IMAGE_PLACEHOLDER = '[image]'
/** How much of a model's input a picture is counted as. */
export const IMAGE_INPUT_TOKEN_COST = 256

export const isImageContentBlock = (value: unknown): value is ImageContentBlock => {
  if (typeof value !== 'object' || value === null) return false
  const { type, image_url: image } = value as { type?: unknown; image_url?: { url?: unknown } | null }
  return type === 'image_url' && typeof image?.url === 'string'
}

export const textBlock = (text: string): TextContentBlock => ({ type: 'text', text })

export const imageBlock = (url: string, name?: string): ImageContentBlock => ({
  type: 'image_url',
  image_url: { url },
  ...(name && { norvantaImageName: name }),
})

const partToText = (part: unknown): string => {
  if (typeof part === 'string') return part
  if (isImageContentBlock(part))
    return part.norvantaImageName ? `[image: ${part.norvantaImageName}]` : IMAGE_PLACEHOLDER
  if (typeof part !== 'object' || part === null) return ''
  const { type, text } = part as Partial<TextContentBlock>
  return type === 'text' && typeof text === 'string' ? text : ''
}

/** All of it as one text, in which pictures have left their names. */
export const contentToText = (content: ChatContent | null | undefined): string => {
  if (typeof content === 'string') return content
  return Array.isArray(content) ? content.map(partToText).filter(Boolean).join('\n') : ''
}

export const contentTextWithoutImages = (content: ChatContent | null | undefined): string =>
  contentToText(Array.isArray(content) ? content.filter((part) => !isImageContentBlock(part)) : content)

export const countImageBlocks = (content: ChatContent | null | undefined): number =>
  Array.isArray(content) ? content.filter(isImageContentBlock).length : 0

/** The message as it is kept: a copy without the pictures, or itself when it has none. */
export const withoutImageData = <Message extends { readonly content: ChatContent }>(
  message: Message,
): Message =>
  countImageBlocks(message.content) === 0
    ? message
    : Object.assign(Object.create(Object.getPrototypeOf(message)), message, {
        content: contentToText(message.content),
      })
