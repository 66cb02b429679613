import { execFileSync } from 'node:child_process'
import { createHash, X509Certificate } from 'node:crypto'
import { once } from 'node:events'
import { readFileSync } from 'node:fs'
import { createServer, type IncomingMessage, request } from 'node:http'
import { createServer as createSafeServer } from 'node:https'
import { type AddressInfo, connect, type Socket } from 'node:net'
import { join } from 'node:path'
import { buffer } from 'node:stream/consumers'

/**
 * A company's network: names that nobody else knows, one proxy that leads to them, and certificates that only its
 * own computers trust.
 */
export interface CompanyNetwork {
  /** What a computer of the company has in its environment. */
  readonly env: Readonly<Record<string, string>>
  /** Has the browser trust what stands in its store on such a computer. */
  readonly browserSwitch: string
  /** Whom the proxy was asked for. */
  readonly asked: ReadonlySet<string>
  close(): void
}

/** A host's server on this computer, at which it believes to be asked directly. */
type Hosts = Readonly<Record<string, string>>

const makeCertificate = (folder: string, names: readonly string[]) => {
  const [key, cert] = [join(folder, 'company.key'), join(folder, 'company.pem')]
  const subject = [
    ...['-subj', '/CN=Company', '-addext'],
    `subjectAltName=${names.map((name) => `DNS:${name}`).join()}`,
  ]
  execFileSync(
    'openssl',
    ['req', '-x509', '-newkey', 'rsa:2048', '-nodes', '-keyout', key, '-out', cert, ...subject],
    { stdio: 'ignore' },
  )
  return { file: cert, key: readFileSync(key), cert: readFileSync(cert) }
}

export const startCompanyNetwork = async (folder: string, hosts: Hosts): Promise<CompanyNetwork> => {
  const { file, key, cert } = makeCertificate(folder, Object.keys(hosts))
  const sockets = new Set<Socket>()
  const keep = (socket: Socket) => {
    sockets.add(socket)
    socket.on('error', () => socket.destroy()).once('close', () => sockets.delete(socket))
  }
  const askServer = ({ url, method, headers }: IncomingMessage) => {
    const { origin, host } = new URL(hosts[headers.host ?? ''] ?? 'http://127.0.0.1:9')
    return request(origin + url, { method, headers: { ...headers, host } })
  }
  const servers = createSafeServer({ key, cert }, async (asked, response) => {
    const forwarded = askServer(asked)
    forwarded.on('error', () => response.destroy())
    forwarded.on('response', async (answer) => {
      const { statusCode = 0, headers } = answer
      if (!/json|html/.test(headers['content-type'] ?? '')) {
        response.writeHead(statusCode, headers)
        answer.pipe(response)
        return
      }
      // It names itself as it is asked.
      let text = (await buffer(answer)).toString()
      for (const [host, url] of Object.entries(hosts))
        text = text.replaceAll(new URL(url).origin, `https://${host}`)
      const { 'content-length': _length, 'transfer-encoding': _encoding, ...rest } = headers
      response.writeHead(statusCode, rest).end(text)
    })
    asked.pipe(forwarded)
  })
  servers.on('connection', keep)
  servers.on('upgrade', (asked, socket: Socket, head) => {
    const forwarded = askServer(asked)
    forwarded.on('error', () => socket.destroy())
    forwarded.on('upgrade', ({ headers }, other) => {
      keep(other)
      const lines = Object.entries(headers).map(([name, value]) => `${name}: ${value}`)
      socket.write(`HTTP/1.1 101 Switching Protocols\r\n${lines.join('\r\n')}\r\n\r\n`)
      other.write(head)
      other.pipe(socket).pipe(other)
    })
    forwarded.end()
  })
  servers.listen(0, '127.0.0.1')
  await once(servers, 'listening')

  const asked = new Set<string>()
  const proxy = createServer((message, response) => {
    asked.add(new URL(message.url ?? '').hostname)
    response.writeHead(502).end()
  })
  proxy.on('connection', keep)
  proxy.on('connect', ({ url = '' }, socket: Socket) => {
    const [host = ''] = url.split(':')
    asked.add(host)
    if (!(host in hosts)) {
      socket.end('HTTP/1.1 502 Bad Gateway\r\n\r\n')
      return
    }
    const server = connect((servers.address() as AddressInfo).port, '127.0.0.1', () => {
      socket.write('HTTP/1.1 200 OK\r\n\r\n')
      server.pipe(socket).pipe(server)
    })
    keep(server)
  })
  proxy.listen(0, '127.0.0.1')
  await once(proxy, 'listening')

  const address = `http://127.0.0.1:${(proxy.address() as AddressInfo).port}`
  const publicKey = new X509Certificate(cert).publicKey.export({ type: 'spki', format: 'der' })
  return {
    env: { http_proxy: address, https_proxy: address, SSL_CERT_FILE: file },
    browserSwitch: `--ignore-certificate-errors-spki-list=${createHash('sha256').update(publicKey).digest('base64')}`,
    asked,
    close: () => {
      for (const server of [proxy, servers]) server.close()
      for (const socket of sockets) socket.destroy()
    },
  }
}
