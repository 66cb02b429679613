import { getFromServer } from '#main/model-client'
import { createLogger } from '#main/node'
import { LLAMA_SLOT, type LlamaEndpoint } from '#shared/models'

const logger = createLogger('[LlamaServerChatProvider]')

const LOOK_MS = 30_000
/** A slow processor may read for minutes before its server has time for a question. */
const MOST_MISSED_LOOKS = 12

interface SlotState {
  readonly id?: number
  readonly is_processing?: boolean
  readonly next_token?: { readonly n_decoded?: number } | readonly { readonly n_decoded?: number }[]
}

const describe = (slots: readonly SlotState[]): string => {
  const slot = slots.find(({ id }) => id === LLAMA_SLOT)
  if (!slot) return ''
  const decoded = [slot.next_token].flat()[0]?.n_decoded ?? '?'
  return ` — slot ${slot.is_processing ? 'busy' : 'idle'}, ${decoded} tokens decoded`
}

/**
 * Looks after the server while it works on a request, which may take very long. One that no longer answers at all
 * is given up. Looks are counted, not minutes: the computer may sleep. Gives the function that ends it.
 */
export const watchServer = (
  endpoint: LlamaEndpoint,
  signal: AbortSignal,
  giveUp: (error: Error) => void,
  lookMs = LOOK_MS,
): (() => void) => {
  let looks = 0
  let missed = 0
  let isAsking = false
  const look = async (): Promise<void> => {
    looks++
    if (isAsking) {
      missed++
      if (missed >= MOST_MISSED_LOOKS) giveUp(new Error('fetch failed: the model server no longer answers'))
      return
    }
    isAsking = true
    // The request itself tells when the server can't be reached.
    const state = await getFromServer(endpoint, '/slots', signal)
      .then(async (response) => describe((await response.json()) as readonly SlotState[]))
      .catch(() => '')
    isAsking = false
    missed = 0
    if (!signal.aborted) logger.info(`still waiting after ${Math.round((looks * lookMs) / 1000)}s${state}`)
  }
  const timer = setInterval(() => void look(), lookMs)
  return () => clearInterval(timer)
}
