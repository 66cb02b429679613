import { z } from 'zod'
import { jsonReply, LocalServer, Refusal, Router } from './http/index.ts'
import type { Cloud } from './start.ts'

const orders = z.object({ isReachable: z.boolean().optional(), delayMs: z.number().min(0).optional() })

/**
 * Lets tests in another process steer the cloud: at a port of its own, which still answers while the
 * cloud is away. GET gives the request counts; POST takes `isReachable` and `delayMs`.
 */
export const startControls = async (cloud: Cloud): Promise<LocalServer> => {
  const router = new Router()
  router.on('GET', '/', () => jsonReply(200, cloud.requestCounts))
  router.on('POST', '/', async ({ body }) => {
    const { data } = orders.safeParse(JSON.parse(body.toString('utf8')))
    if (!data) throw new Refusal('These orders are not understood.')
    if (data.delayMs !== undefined) cloud.delayAnswers(data.delayMs)
    if (data.isReachable !== undefined) await cloud.setReachable(data.isReachable)
    return jsonReply(200, {})
  })
  const server = new LocalServer(0, (request) => router.handle(request))
  await server.open()
  return server
}
