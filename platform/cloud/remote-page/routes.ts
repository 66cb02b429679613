import { existsSync } from 'node:fs'
import { readFile } from 'node:fs/promises'
import { extname, join } from 'node:path'
import { jsonReply, type Reply, type Router } from '../http/index.ts'

const types: Readonly<Record<string, string>> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.woff2': 'font/woff2',
  '.svg': 'image/svg+xml',
}

/** Where the build puts the page, seen from the built cloud or from its sources. */
export const findPageFolder = (from: string): string | undefined =>
  [join(from, '../cloud-page'), join(from, '../../dist/platform/cloud-page')].find(existsSync)

/** The pages on which people control their computers as from another device, and try a device that is controlled. */
export const addRemotePage = (router: Router, folder: string | undefined): void => {
  const page = async (name: string): Promise<Reply> => {
    const body = folder && (await readFile(join(folder, name)).catch(() => null))
    if (!body) return jsonReply(404, ['This page has not been built.'])
    const isPage = name.endsWith('.html')
    return {
      status: 200,
      headers: {
        'Content-Type': types[extname(name)] ?? 'application/octet-stream',
        // Names of the other files change with their content.
        'Cache-Control': isPage ? 'no-store' : 'max-age=31536000, immutable',
        ...(isPage && { 'Content-Security-Policy': policy, 'Referrer-Policy': 'no-referrer' }),
      },
      body,
    }
  }
  router.on('GET', '/remote', () => page('index.html'))
  router.on('GET', '/game', () => page('index.html'))
  router.on('GET', '/authcallback', () => page('index.html'))
  router.add({ method: 'GET', path: '/assets/:file' }, ({ params: { file = '' } }) =>
    /^[\w-]+(\.[\w-]+)+$/.test(file)
      ? page(join('assets', file))
      : jsonReply(404, ['There is no such file.']),
  )
}

const policy = [
  "default-src 'none'",
  "script-src 'self'",
  "style-src 'self' 'unsafe-inline'",
  "font-src 'self' data:",
  "img-src 'self' data:",
  "connect-src 'self'",
  "form-action 'self'",
  "base-uri 'none'",
  "frame-ancestors 'none'",
].join('; ')
