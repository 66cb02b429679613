import { type ImageContentBlock, imageBlock } from '#shared/text-tasks'
import type { ToolContext } from '../tools/index.ts'

/** Older ones are forgotten: each of them takes megabytes, in every request. */
const MOST_PICTURES = 20

/**
 * The pictures of one conversation. Its messages only refer to them: they are copied at each step of a run, and
 * the pictures would be copied too.
 */
export class Pictures {
  readonly #urls = new Map<string, string>()
  #lastNumber = 0

  /** What a message holds of a picture. */
  add(url: string, name: string): ImageContentBlock {
    const reference = `picture:${++this.#lastNumber}`
    this.#urls.set(reference, url)
    const [oldest] = this.#urls.keys()
    if (this.#urls.size > MOST_PICTURES && oldest) this.#urls.delete(oldest)
    return imageBlock(reference, name)
  }

  /** The picture as a data URL. */
  urlOf(reference: string): string | undefined {
    return this.#urls.get(reference)
  }
}

const openPictures = () => new Pictures()

export const picturesOf = (context: Pick<ToolContext, 'forConversation'>): Pictures =>
  context.forConversation(openPictures)
