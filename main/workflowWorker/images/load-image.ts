import { basename } from 'node:path'
import type { ImageContentBlock } from '#shared/text-tasks'
import { runDocumentJob } from '../documents/index.ts'
import type { ToolContext } from '../tools/index.ts'
import { picturesOf } from './pictures.ts'

interface Image {
  readonly block: ImageContentBlock
  /** In pixels, where they are known. */
  readonly width?: number
  readonly height?: number
}

/** A picture as a message to the model refers to it. Fails with a text for people. */
export const loadImage = async (
  context: Pick<ToolContext, 'callHost' | 'forConversation'>,
  path: string,
): Promise<Image> => {
  const { url, ...size } = await runDocumentJob(context, 'load-picture', path)
  return { ...size, block: picturesOf(context).add(url, basename(path)) }
}
