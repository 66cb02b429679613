import { z } from 'zod'
import { endpoint } from '#shared/cloud'
import { jsonReply, LocalServer, Router } from './http/index.ts'
import type { Cloud } from './start.ts'

const orders = z.object({
  isReachable: z.boolean().optional(),
  isHubReachable: z.boolean().optional(),
  delayMs: z.number().min(0).optional(),
  downloads: z
    .object({
      bytesPerSecond: z.number().positive(),
      breaksAfter: z.number().min(0),
      stallsAfter: z.number().min(0),
      status: z.number().min(400).max(599),
      ignoresRanges: z.boolean(),
    })
    .partial()
    .optional(),
})

/**
 * Lets tests in another process steer the cloud: at a port of its own, which still answers while the
 * cloud is away. GET gives the request counts; POST takes `isReachable`,
 * `isHubReachable` (the real-time hub alone), `delayMs` and `downloads` (how those fare).
 */
export const startControls = async (cloud: Cloud): Promise<LocalServer> => {
  const router = new Router()
  router.on('GET', '/', () => jsonReply(200, cloud.requestCounts))
  router.answer(endpoint<z.infer<typeof orders>, object>('POST', '/'), orders, async (order) => {
    if (order.delayMs !== undefined) cloud.delayAnswers(order.delayMs)
    if (order.downloads) cloud.setDownloads(order.downloads)
    if (order.isHubReachable !== undefined) cloud.setHubReachable(order.isHubReachable)
    if (order.isReachable !== undefined) await cloud.setReachable(order.isReachable)
    return {}
  })
  const server = new LocalServer(0, { answer: (request) => router.handle(request) })
  await server.open()
  return server
}
