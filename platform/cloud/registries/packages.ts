import { createHash } from 'node:crypto'
import { access, mkdir, readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { unzipSync } from 'fflate'
import { parse } from 'yaml'
import { writeFileAtomic } from '#main/node'
import { MAX_SKILL_FILE_SIZE, validateSkillDescription, validateSkillName } from '#shared/extensions'
import { isRecord } from '#shared/lib'
import type { Downloads } from '../downloads/index.ts'
import { Refusal, type Router } from '../http/index.ts'
import type { Signer } from '../session/index.ts'
import type { RefusalReason } from './refusals.ts'

const PATH = '/registry/packages'
const ADDRESS_LIFETIME_MS = 10 * 60_000
/** A skill has a few files; an archive with far more was made to fill a disk. */
const MAX_FILES = 1000
const MAX_UNPACKED_BYTES = 100 * 1024 * 1024
const LONGEST_SKILL_MD = 1024 * 1024
const LONGEST_SHOWN = 100_000

export interface SkillPackageFacts {
  /** As the skill calls itself. */
  readonly name: string
  readonly checksum: string
  readonly size: number
}

/** A file of a package, for people to look at. */
export interface PackedFile {
  readonly path: string
  readonly size: number
  /** Null when it is no text, or too long to be read. */
  readonly text: string | null
}

interface PackagesParts {
  readonly folder: string
  readonly signer: Signer
  readonly clock: () => number
  readonly origin: () => string
}

/** The archives of all skills, each under its checksum: what was published once never changes. */
export class SkillPackages {
  readonly #parts: PackagesParts

  constructor(parts: PackagesParts) {
    this.#parts = parts
  }

  /** Keeps an archive, or tells what is wrong with it. */
  async keep(archive: Buffer): Promise<SkillPackageFacts | RefusalReason> {
    const skill = checked(archive)
    if (typeof skill === 'string') return skill
    const checksum = createHash('sha256').update(archive).digest('hex')
    const file = this.#fileOf(checksum)
    await mkdir(this.#parts.folder, { recursive: true, mode: 0o700 })
    await access(file).catch(() => writeFileAtomic(file, archive))
    return { name: skill.name, checksum, size: archive.length }
  }

  async filesOf(checksum: string): Promise<PackedFile[]> {
    const archive = await readFile(this.#fileOf(checksum))
    const sizes = new Map<string, number>()
    const contents = unzipSync(archive, {
      filter: ({ name, originalSize }) => {
        if (!name.endsWith('/')) sizes.set(name, originalSize)
        return originalSize <= LONGEST_SHOWN
      },
    })
    return [...sizes].map(([path, size]) => ({ path, size, text: textOf(contents[path]) }))
  }

  /** An address that works for some minutes, for whoever has it. */
  addressOf(checksum: string): string {
    const { signer, clock, origin } = this.#parts
    const until = String(clock() + ADDRESS_LIFETIME_MS)
    const query = new URLSearchParams({
      until,
      signature: signer.sign('skill-package', `${checksum} ${until}`),
    })
    return `${origin()}${PATH}/${checksum}.zip?${query}`
  }

  addRoutes(router: Router, downloads: Downloads): void {
    const { signer, clock } = this.#parts
    router.add({ method: 'GET', path: `${PATH}/:checksum.zip` }, ({ params: { checksum = '' }, request }) => {
      const until = request.query.get('until') ?? ''
      const signature = request.query.get('signature') ?? ''
      if (!signer.isSigned('skill-package', `${checksum} ${until}`, signature) || Number(until) <= clock())
        throw new Refusal('This address has expired. Ask for a new one.', 403)
      return downloads.reply(request, this.#fileOf(checksum))
    })
  }

  #fileOf(checksum: string): string {
    return join(this.#parts.folder, `${checksum}.zip`)
  }
}

const textOf = (bytes: Uint8Array | undefined): string | null => {
  try {
    const text = bytes ? new TextDecoder('utf-8', { fatal: true }).decode(bytes) : null
    return text?.includes('\0') ? null : text
  } catch {
    return null
  }
}

const checked = (archive: Buffer): { readonly name: string } | RefusalReason => {
  if (archive.length > MAX_SKILL_FILE_SIZE) return 'packageTooLarge'
  let files = 0
  let bytes = 0
  let isUnsafe = false
  try {
    const texts = unzipSync(archive, {
      filter: ({ name, originalSize }) => {
        files += 1
        bytes += originalSize
        isUnsafe ||= name.includes('\\') || name.startsWith('/') || name.split('/').includes('..')
        return name === 'SKILL.md' && originalSize <= LONGEST_SKILL_MD
      },
    })
    if (files > MAX_FILES || bytes > MAX_UNPACKED_BYTES) return 'packageTooLarge'
    const text = new TextDecoder().decode(texts['SKILL.md'])
    const [, yaml = ''] = /^---\r?\n([\s\S]{1,65536}?)\r?\n---/.exec(text) ?? []
    const front: unknown = parse(yaml, { maxAliasCount: 100, logLevel: 'error' })
    const { name, description } = isRecord(front) ? front : {}
    const isSound =
      !isUnsafe &&
      typeof name === 'string' &&
      typeof description === 'string' &&
      validateSkillName(name).valid &&
      validateSkillDescription(description).valid
    return isSound ? { name } : 'package'
  } catch {
    return 'package'
  }
}
