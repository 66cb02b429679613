import { execFileSync } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync, readFileSync } from 'node:fs'
import { createServer, type Server } from 'node:https'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { removeFolder } from '#shared/lib/testing'
import { DownloadService } from './download-service.ts'
import { HttpClient } from './http-client.ts'
import { usualPatience } from './patience.ts'
import type { DownloadMessage } from './protocol.ts'

let folder: string
let certificate: string
let server: Server
let location: string | undefined

/** A server whose certificate only its owner's computers know, as behind a company's proxy. */
beforeEach(async () => {
  folder = mkdtempSync(join(tmpdir(), 'norvanta-certificates-'))
  const [key, cert] = [join(folder, 'key'), join(folder, 'cert')]
  const subject = ['-subj', '/CN=localhost', '-addext', 'subjectAltName=DNS:localhost']
  execFileSync(
    'openssl',
    ['req', '-x509', '-newkey', 'rsa:2048', '-nodes', '-keyout', key, '-out', cert, ...subject],
    { stdio: 'ignore' },
  )
  certificate = readFileSync(cert, 'utf8')
  location = undefined
  server = createServer({ key: readFileSync(key), cert: certificate }, (_request, response) =>
    location ? response.writeHead(302, { Location: location }).end() : response.end('a model'),
  )
  server.listen(0)
  await once(server, 'listening')
})
afterEach(() => {
  server.closeAllConnections()
  server.close()
  removeFolder(folder)
})

const download = async (known: readonly string[]): Promise<DownloadMessage[]> => {
  const told: DownloadMessage[] = []
  const client = new HttpClient(() => known)
  const service = new DownloadService((message) => told.push(message), {
    client,
    newPatience: () => usualPatience(1),
  })
  const url = `https://localhost:${(server.address() as AddressInfo).port}/owl.gguf`
  await service.receive({ type: 'download-file', requestId: 'owl', url, folder })
  return told
}

test('a server that the operating system trusts is trusted at once, and no other', async () => {
  const told = await download([certificate])
  expect(told.at(-1)).toEqual({ type: 'done', requestId: 'owl' })
  expect(
    told.filter((message) => message.type === 'progress' && message.progress.status === 'retrying'),
  ).toEqual([])
  expect(readFileSync(join(folder, 'owl.gguf'), 'utf8')).toBe('a model')

  expect((await download([])).at(-1)).toMatchObject({
    message: expect.stringMatching(/5 attempts: self.signed certificate/),
  })
})

test('a safe address never leads to one that isn’t', async () => {
  location = 'http://localhost/owl.gguf'
  expect((await download([certificate])).at(-1)).toMatchObject({
    message: expect.stringContaining('isn’t safe'),
  })
})
