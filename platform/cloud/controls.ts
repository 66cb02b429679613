import { z } from 'zod'
import { endpoint } from '#shared/cloud'
import { jsonReply, LocalServer, Router } from './http/index.ts'
import type { Cloud } from './start.ts'

const orders = z.object({
  isReachable: z.boolean().optional(),
  isHubReachable: z.boolean().optional(),
  delayMs: z.number().min(0).optional(),
})

/**
 * Lets tests in another process steer the cloud: at a port of its own, which still answers while the
 * cloud is away. GET gives the request counts; POST takes `isReachable`,
 * `isHubReachable` (the real-time hub alone) and `delayMs`.
 */
export const startControls = async (cloud: Cloud): Promise<LocalServer> => {
  const router = new Router()
  router.on('GET', '/', () => jsonReply(200, cloud.requestCounts))
  router.answer(endpoint<z.infer<typeof orders>, object>('POST', '/'), orders, async (order) => {
    if (order.delayMs !== undefined) cloud.delayAnswers(order.delayMs)
    if (order.isHubReachable !== undefined) cloud.setHubReachable(order.isHubReachable)
    if (order.isReachable !== undefined) await cloud.setReachable(order.isReachable)
    return {}
  })
  const server = new LocalServer(0, { answer: (request) => router.handle(request) })
  await server.open()
  return server
}
