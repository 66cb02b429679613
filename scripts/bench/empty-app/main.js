/** The smallest application with a React page: what the first window is measured against. */
import { readFile } from 'node:fs/promises'
import { extname, join } from 'node:path'
import { app, BrowserWindow, protocol } from 'electron'

const scheme = 'empty-app'
const folder = join(import.meta.dirname, '../../../dist/bench-page')
/** @type {Record<string, string>} */
const types = { '.html': 'text/html', '.js': 'text/javascript' }

protocol.registerSchemesAsPrivileged([{ scheme, privileges: { standard: true, secure: true } }])

/** @param {{url: string}} request */
const serve = async ({ url }) => {
  const { pathname } = new URL(url)
  const file = join(folder, pathname === '/' ? 'index.html' : pathname)
  const content = await readFile(file).catch(() => null)
  return new Response(content, {
    status: content ? 200 : 404,
    headers: { 'content-type': types[extname(file)] ?? 'application/octet-stream' },
  })
}

app.whenReady().then(() => {
  protocol.handle(scheme, serve)
  return new BrowserWindow({ width: 900, height: 1080 }).loadURL(`${scheme}://app/`)
})
