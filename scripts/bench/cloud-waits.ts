import { type IncomingMessage, Server } from 'node:http'
import { installSignedIn } from '../../tests/harness/index.ts'
import type { Measurement } from './measurement.ts'

/** Whoever hasn't asked by then waits for an answer first, also on a busy machine. */
const ROUND_MS = 600

/**
 * Answers in rounds: everything that is asked for waits until nothing more comes, and is answered together. So a
 * round is one wait for a cloud that is far away, however fast the machine is. Gives the rounds, and what ends it.
 */
const answerInRounds = () => {
  const { emit } = Server.prototype
  const rounds: string[][] = []
  let waiting: { readonly path: string; answer(): void }[] = []
  let timer: NodeJS.Timeout | undefined
  const answer = () => {
    rounds.push(waiting.map(({ path }) => path))
    for (const request of waiting.splice(0)) request.answer()
  }
  Server.prototype.emit = function (this: Server, ...all: Parameters<Server['emit']>) {
    const [event, request]: readonly unknown[] = all
    if (event !== 'request' && event !== 'upgrade') return emit.apply(this, all)
    const { method, url } = request as IncomingMessage
    const path = `${method} ${url?.split('?')[0]}`
    waiting.push({ path, answer: () => emit.apply(this, all) })
    clearTimeout(timer)
    timer = setTimeout(answer, ROUND_MS)
    return true
  } as typeof emit
  return {
    rounds,
    stop: () => {
      Server.prototype.emit = emit
      clearTimeout(timer)
      for (const request of waiting.splice(0)) request.answer()
      waiting = []
    },
  }
}

export const cloudWaits: Measurement = {
  name: 'cloud-waits',
  about: 'How often the start waits for the cloud, one time after the other, until the home page can be used',
  unit: 'waits',
  goal: 10,
  async run() {
    const { norvanta } = await installSignedIn()
    const { rounds, stop } = answerInRounds()
    try {
      await norvanta.start()
      const page = await norvanta.window()
      await page.locator('[id^="workspace-"]').first().waitFor()
      const value = rounds.length
      return { value, baseline: `${rounds.flat().length} requests` }
    } finally {
      stop()
      await norvanta.uninstall()
    }
  },
}
