import { openAsBlob } from 'node:fs'
import { networkInterfaces } from 'node:os'
import { fileURLToPath } from 'node:url'

const fetchFile = async (url: string): Promise<Response> => {
  const file = await openAsBlob(fileURLToPath(url)).catch(() => undefined)
  if (!file) throw new Error('net::ERR_FILE_NOT_FOUND')
  return new Response(file)
}

/** The network, seen from the main process. */
export const net = {
  fetch: (input: string | Request, init?: RequestInit): Promise<Response> => {
    const url = typeof input === 'string' ? input : input.url
    return url.startsWith('file:') ? fetchFile(url) : fetch(input, init)
  },

  /** Whether there is any network at all; this computer alone counts, as its cloud may run on it. */
  isOnline: (): boolean =>
    Object.values(networkInterfaces()).some((addresses) => (addresses?.length ?? 0) > 0),

  get online(): boolean {
    return net.isOnline()
  },
}
