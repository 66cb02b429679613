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

/** Names the connection that a description comes from: it stays the same while that one lives. */
export const originOf = ({ sdp }: Description): string => /^o=(\S+ \S+)/m.exec(sdp)?.[1] ?? sdp
