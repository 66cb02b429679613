import { createHmac, randomBytes, randomUUID } from 'node:crypto'
import { linkSync, mkdirSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { z } from 'zod'
import { jsonReply, LocalServer, Router } from './http/index.ts'

/** A cloud that is just starting answers when it is ready. */
const START_MS = 10_000
const noteSchema = z.object({ url: z.string(), key: z.string() })
const answerSchema = z.object({ proof: z.string(), cloudUrl: z.string() })

type Note = z.infer<typeof noteSchema>

/**
 * Sees to it that one cloud serves a folder: two would overwrite each other's accounts. Gives the address
 * of the one that does already, or the right to do so, which lasts as long as this process.
 */
export const claimFolder = async (
  folder: string,
): Promise<{ readonly runningUrl: string } | { readonly announce: (cloudUrl: string) => void }> => {
  mkdirSync(folder, { recursive: true, mode: 0o700 })
  const key = randomBytes(32).toString('base64url')
  let announce = (_cloudUrl: string): void => undefined
  const announced = new Promise<string>((resolve) => {
    announce = resolve
  })
  const router = new Router()
  router.on('GET', '/', async ({ query }) =>
    jsonReply(200, { proof: proofOf(key, query.get('question') ?? ''), cloudUrl: await announced }),
  )
  const server = new LocalServer(0, { answer: (request) => router.handle(request) })
  await server.open()

  const draft = join(folder, `running-${randomUUID()}.draft`)
  writeFileSync(draft, JSON.stringify({ url: server.url, key }), { mode: 0o600 })
  try {
    for (;;) {
      const last = lastRun(folder)
      const runningUrl = last > 0 && (await askNote(noteFile(folder, last)))
      if (runningUrl) {
        await server.close()
        return { runningUrl }
      }
      // Notes are numbered and the newest one stays: of all who find it dead, one can write the next.
      if (!isLinked(draft, noteFile(folder, last + 1)) || lastRun(folder) > last + 1) continue
      if (last > 0) rmSync(noteFile(folder, last), { force: true })
      return { announce }
    }
  } finally {
    rmSync(draft)
  }
}

const noteFile = (folder: string, run: number): string => join(folder, `running-${run}.json`)

const lastRun = (folder: string): number =>
  Math.max(0, ...readdirSync(folder).map((name) => Number(/^running-(\d+)\.json$/.exec(name)?.[1] ?? 0)))

const isLinked = (from: string, to: string): boolean => {
  try {
    linkSync(from, to)
    return true
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code === 'EEXIST') return false
    throw error
  }
}

/** Another program may answer at the address of a cloud that was killed; only a cloud knows its key. */
const proofOf = (key: string, question: string): string =>
  createHmac('sha256', key).update(question).digest('base64url')

const askNote = async (file: string): Promise<string | null> => {
  try {
    const { url, key }: Note = noteSchema.parse(JSON.parse(readFileSync(file, 'utf8')))
    const question = randomUUID()
    const answer = await fetch(`${url}/?question=${question}`, { signal: AbortSignal.timeout(START_MS) })
    const { proof, cloudUrl } = answerSchema.parse(await answer.json())
    return proof === proofOf(key, question) ? cloudUrl : null
  } catch {
    // Nobody answers there any more, or somebody else does.
    return null
  }
}
