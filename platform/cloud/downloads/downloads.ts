import { stat } from 'node:fs/promises'
import { jsonReply, type Reply, type Request } from '../http/index.ts'
import { type DownloadConditions, piecesOf } from './conditions.ts'

/** For what runs in a page of the application and fetches its model from there. */
export const forPages = { 'Access-Control-Allow-Origin': '*' }

/** Serves files of any size. Downloads that broke off go on where they did, as long as the file is the same. */
export class Downloads {
  /** Hold for every download that begins from now on. */
  conditions: DownloadConditions = {}

  async reply({ headers }: Request, path: string): Promise<Reply> {
    const { conditions } = this
    if (conditions.status) return jsonReply(conditions.status, ['The file is not to be had now.'])
    const file = await stat(path).catch(() => null)
    if (!file?.isFile()) return jsonReply(404, ['There is no such file.'])
    const { size, mtimeMs } = file
    const tag = `"${size.toString(36)}-${Math.round(mtimeMs).toString(36)}"`
    const common = {
      ETag: tag,
      'Last-Modified': file.mtime.toUTCString(),
      'Accept-Ranges': 'bytes',
      'Content-Type': 'application/octet-stream',
      // The connection ends with the answer, and not every answer is whole.
      ...(conditions.breaksAfter !== undefined && { Connection: 'close' }),
    }
    if (headers['if-none-match'] === tag) return { status: 304, headers: common }

    const isSame = headers['if-range'] === undefined || headers['if-range'] === tag
    const range = isSame && !conditions.ignoresRanges ? rangeIn(headers.range, size) : null
    if (range === 'outside')
      return { status: 416, headers: { ...common, 'Content-Range': `bytes */${size}` } }
    const [first, last] = range ?? [0, size - 1]
    return {
      status: range ? 206 : 200,
      headers: {
        ...common,
        'Content-Length': String(last - first + 1),
        ...(range && { 'Content-Range': `bytes ${first}-${last}/${size}` }),
      },
      body: piecesOf(path, [first, last], conditions),
    }
  }
}

/** The part of the file that is asked for; null for all of it, also when several parts are. */
const rangeIn = (wanted: string | undefined, size: number): readonly [number, number] | 'outside' | null => {
  const [, from, to] = /^bytes=(\d*)-(\d*)$/.exec(wanted ?? '') ?? []
  if (!from && !to) return null
  const first = from ? Number(from) : Math.max(0, size - Number(to))
  const last = from && to ? Math.min(Number(to), size - 1) : size - 1
  return first > last ? 'outside' : [first, last]
}
