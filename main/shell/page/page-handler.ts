import { readFile } from 'node:fs/promises'
import { extname, resolve, sep } from 'node:path'
import { ENTRY_URL } from './address.ts'

const contentTypes: Readonly<Record<string, string>> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.webp': 'image/webp',
  '.ico': 'image/x-icon',
  '.woff2': 'font/woff2',
  '.wasm': 'application/wasm',
  '.mp3': 'audio/mpeg',
  '.wav': 'audio/wav',
}

/** The file below the folder that an address names, or null when it names anything else. */
const fileOf = (folder: string, address: string): string | null => {
  const url = new URL(address)
  if (!address.startsWith(ENTRY_URL)) return null
  try {
    const path = decodeURIComponent(url.pathname)
    const file = resolve(folder, `.${path === '/' ? '/index.html' : path}`)
    return file.startsWith(folder + sep) && !file.includes('\0') ? file : null
  } catch {
    return null
  }
}

interface Policies {
  readonly page: string
  /** Of the programs that workers run. */
  readonly engines: string
}

/** Answers requests for the interface's page from its folder, and only from there. */
export const createPageHandler = (folder: string, policies: Policies) => {
  const root = resolve(folder)
  const common = {
    'x-content-type-options': 'nosniff',
    // A newer version of the application has other files behind the same addresses.
    'cache-control': 'no-cache',
  }
  return async ({ method, url }: Pick<Request, 'method' | 'url'>): Promise<Response> => {
    const isEngine = new URL(url).pathname.startsWith('/engines/')
    const headers = { ...common, 'content-security-policy': isEngine ? policies.engines : policies.page }
    if (method !== 'GET' && method !== 'HEAD') return new Response(null, { status: 405, headers })
    const file = fileOf(root, url)
    const content = file && (await readFile(file).catch(() => null))
    if (!file || !content) return new Response(null, { status: 404, headers })
    const contentType = contentTypes[extname(file).toLowerCase()] ?? 'application/octet-stream'
    return new Response(method === 'HEAD' ? null : new Uint8Array(content), {
      headers: { ...headers, 'content-type': contentType },
    })
  }
}
