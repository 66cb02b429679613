import { networkInterfaces } from 'node:os'

/** The network, seen from the main process. */
export const net = {
  fetch: (input: string | Request, init?: RequestInit): Promise<Response> => fetch(input, init),

  /** Whether there is any network at all; this computer alone counts, as its cloud may run on it. */
  isOnline: (): boolean =>
    Object.values(networkInterfaces()).some((addresses) => (addresses?.length ?? 0) > 0),

  get online(): boolean {
    return net.isOnline()
  },
}
