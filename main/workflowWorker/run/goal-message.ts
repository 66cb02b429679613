import { basename } from 'node:path'
import { HumanMessage } from '@langchain/core/messages'
import { isImageFilePath } from '#shared/files'
import { textBlock } from '#shared/text-tasks'
import { loadImage } from '../images/index.ts'
import type { WorkflowRunParams } from '../protocol.ts'

/** What the person asks for, with the pictures that they attached. A model that can't see them is told so. */
export const buildGoalMessage = async (
  { goal, attachments = [] }: Pick<WorkflowRunParams, 'goal' | 'attachments'>,
  canSeeImages: boolean,
): Promise<HumanMessage> => {
  const paths = attachments.flatMap(({ kind, path }) =>
    kind === 'file' && isImageFilePath(path) ? [path] : [],
  )
  if (paths.length === 0) return new HumanMessage(goal)
  if (!canSeeImages) {
    const what = paths.length === 1 ? 'an image' : 'images'
    const names = paths.map((path) => basename(path)).join(', ')
    return new HumanMessage(
      `${goal}\n\nNote: the user attached ${what} (${names}), but the AI model currently selected cannot read images. Do not guess at their contents. Tell the user that reading images needs a model that supports image input, and carry on with any part of the request that does not depend on seeing them.`,
    )
  }
  const loaded = await Promise.allSettled(paths.map(loadImage))
  const images = loaded.flatMap((image) => (image.status === 'fulfilled' ? [image.value] : []))
  const problems = loaded.flatMap((image) =>
    image.status === 'rejected' ? [`Could not read the attached image: ${image.reason.message}`] : [],
  )
  const text = [goal, ...(problems.length > 0 ? [problems.join('\n')] : [])].join('\n\n')
  return new HumanMessage(
    images.length > 0
      ? { content: [{ ...textBlock(text) }, ...images.map((image) => ({ ...image }))] }
      : text,
  )
}
