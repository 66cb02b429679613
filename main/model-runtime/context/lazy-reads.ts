import { createLogger } from '#main/node'
import { LLAMA_LAZY_READ_TENSORS, readGgufTensorSizes } from '../memory/index.ts'

const logger = createLogger('[SlotContext]')

const known = new Map<string, Promise<number>>()

const readSize = async (modelPath: string): Promise<number> => {
  try {
    const sizes = await readGgufTensorSizes(modelPath, LLAMA_LAZY_READ_TENSORS)
    return [...sizes.values()].reduce((sum, bytes) => sum + bytes, 0) / 1024 ** 2
  } catch (error) {
    logger.warn(`Could not read the lazily loaded tensor sizes from ${modelPath}`, error)
    return 0
  }
}

/** How much of the model the server can leave in its file, in MiB. Each file is read once. */
export const lazyReadTensorMb = (modelPath: string): Promise<number> => {
  const size = known.get(modelPath) ?? readSize(modelPath)
  known.set(modelPath, size)
  return size
}
