import { initializeQueue, type SerialQueue } from '#shared/lib'
import type { ToolContext } from '../tools/index.ts'

const newQueues = () => new Map<string, SerialQueue>()

/** Calls of one turn run side by side: two that change the same file would lose the first one's work. */
export const oneAtATime = <Result>(
  context: Pick<ToolContext, 'forRun'>,
  path: string,
  work: () => Promise<Result>,
): Promise<Result> => {
  const queues = context.forRun(newQueues)
  const queue = queues.get(path) ?? initializeQueue()
  queues.set(path, queue)
  return queue.run(work)
}
