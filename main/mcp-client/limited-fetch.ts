import type { FetchLike } from '@modelcontextprotocol/client'
import { fetchOutside } from '#main/node'

/** No answer is so long; one that never ends must not fill the memory. */
const MOST_BYTES = 50_000_000

const bodyOf = (response: Response): ReadableStream<Uint8Array> | null => {
  let bytes = 0
  const limit = new TransformStream<Uint8Array, Uint8Array>({
    transform: (chunk, stream) => {
      bytes += chunk.byteLength
      if (bytes > MOST_BYTES) stream.error(new Error('The server’s answer has no end.'))
      else stream.enqueue(chunk)
    },
  })
  return response.body?.pipeThrough(limit) ?? null
}

export const limitedFetch: FetchLike = async (address, init) => {
  const response = await fetchOutside(address, init)
  const { status, statusText, headers } = response
  return new Response(bodyOf(response), { status, statusText, headers })
}
