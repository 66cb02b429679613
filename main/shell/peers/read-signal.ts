import { z } from 'zod'

const MAX_LENGTH = 100_000

const description = z.object({
  sdp: z.object({ type: z.enum(['offer', 'answer']), sdp: z.string().min(1) }),
})

const candidate = z.object({
  candidate: z.object({
    candidate: z.string(),
    sdpMid: z.string().nullish(),
    sdpMLineIndex: z.number().nullish(),
    usernameFragment: z.string().nullish(),
  }),
})

export type Description = z.infer<typeof description>['sdp']
export type Candidate = z.infer<typeof candidate>['candidate']

const read = <Signal>(schema: z.ZodType<Signal>, text: string): Signal | null => {
  if (text.length > MAX_LENGTH) return null
  try {
    return schema.safeParse(JSON.parse(text)).data ?? null
  } catch {
    return null
  }
}

export const readDescription = (text: string, type: Description['type']): Description | null => {
  const { sdp } = read(description, text) ?? {}
  return sdp?.type === type ? sdp : null
}

export const readCandidate = (text: string): Candidate | null => read(candidate, text)?.candidate ?? null

const lineOf = ({ sdp }: Description, start: string) =>
  sdp.split(/\r?\n/).find((line) => line.startsWith(start))

/**
 * Returns true if an offer belongs to the connection that an earlier offer began: it then names the same session,
 * or at least the same credentials.
 */
export const isContinuation = (offer: Description, earlier: Description): boolean =>
  ['o=', 'a=ice-ufrag:'].some((start) => {
    // Of an origin only the session counts, not its version.
    const [name, session] = lineOf(offer, start)?.split(' ') ?? []
    const [earlierName, earlierSession] = lineOf(earlier, start)?.split(' ') ?? []
    return name !== undefined && name === earlierName && session === earlierSession
  })
