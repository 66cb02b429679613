import { createServer, type IncomingMessage, type ServerResponse } from 'node:http'
import { asSentence, type Listener } from './listener.ts'

const HEADER_BYTES = 44

const formOf = async (request: IncomingMessage): Promise<FormData> => {
  const chunks: Buffer[] = []
  for await (const chunk of request) chunks.push(chunk as Buffer)
  const { 'content-type': type = '' } = request.headers
  const body = { method: 'POST', headers: { 'content-type': type }, body: Buffer.concat(chunks) }
  return new Request('http://localhost', body).formData()
}

/** Null for what is no sound. */
const samplesIn = async (file: unknown): Promise<Int16Array | null> => {
  if (!(file instanceof File)) return null
  const wav = await file.arrayBuffer()
  if (Buffer.from(wav, 0, Math.min(4, wav.byteLength)).toString() !== 'RIFF') return null
  return new Int16Array(wav.slice(HEADER_BYTES))
}

/** The requests of the real server that Norvanta makes. Without a listener it fails at every recording. */
export const serve = (
  { host, port }: { readonly host: string; readonly port: number },
  listener: Listener | null,
): void => {
  const answer = async (request: IncomingMessage): Promise<readonly [status: number, body: object]> => {
    const path = `${request.method} ${request.url}`
    if (path === 'GET /health') return [200, { status: 'ok' }]
    if (path !== 'POST /inference') return [404, { error: 'File Not Found' }]
    const form = await formOf(request)
    const samples = await samplesIn(form.get('file'))
    if (!samples) return [400, { error: 'failed to read audio data' }]
    if (!listener) return [200, { error: 'failed to process audio' }]
    const segments = asSentence(await listener.listen(samples))
    const text = segments.map((segment) => `${segment.text}\n`).join('')
    if (form.get('response_format') !== 'verbose_json') return [200, { text }]
    return [200, { task: 'transcribe', language: 'english', text, segments }]
  }

  const reply = (response: ServerResponse, status: number, body: object) => {
    response.writeHead(status, { 'content-type': 'application/json' }).end(JSON.stringify(body))
  }
  createServer((request, response) => {
    answer(request).then(
      ([status, body]) => reply(response, status, body),
      (error: Error) => reply(response, 500, { error: error.message }),
    )
  })
    .on('error', () => {
      process.stderr.write(`\ncouldn't bind to server socket: hostname=${host} port=${port}\n\n`)
      process.exit(1)
    })
    .listen(port, host, () =>
      process.stdout.write(`\nwhisper server listening at http://${host}:${port}\n\n`),
    )
}
