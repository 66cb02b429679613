import { stat } from 'node:fs/promises'
import { basename } from 'node:path'
import { imageFormatFor } from '#shared/files'
import { messageOf } from '#shared/lib'
import { registerFileRead, savedContentOf } from '../../content/index.ts'
import { loadImage } from '../../images/index.ts'
import { failed, type ToolAnswer, type ToolContext } from '../../tools/index.ts'

const describeUnseen = async (path: string): Promise<string> => {
  const label = imageFormatFor(path)?.label
  const status = await stat(path).catch(() => null)
  const size = status ? ` (${Math.round(status.size / 1024)} KB)` : ''
  return `"${basename(path)}" is ${label ? `a ${label}` : 'an'} image${size}. The AI model currently selected cannot read images, so its contents are not available. Do NOT guess what it shows. Tell the user that looking at images requires a model that supports image input, and continue with any part of the task that does not depend on seeing it.`
}

/** Shows the model a picture, if it can see. */
export const readImageFile = async (context: ToolContext, path: string): Promise<ToolAnswer> => {
  if (!context.settings.modalities.vision) return describeUnseen(path)
  const name = basename(path)
  try {
    const { block, width, height } = await loadImage(context, path)
    registerFileRead(savedContentOf(context), context, path, `[image: ${name}]`)
    context.notes.images = [block]
    const size = width && height ? `, ${width}×${height}` : ''
    return `Image "${name}"${size}. It is attached below — look at it and answer from what you can actually see.`
  } catch (error) {
    context.signal.throwIfAborted()
    return failed(`Could not read "${name}": ${messageOf(error)}`)
  }
}
