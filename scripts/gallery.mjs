/** Serves the page that shows every component of the interface, and follows changes to them. */
import { createServer } from 'vite'
import { pageConfig } from './build.mjs'
import { runScript, setUp } from './lib/set-up.mjs'

await runScript(async () => {
  await setUp()
  const server = await createServer({ ...(await pageConfig()), logLevel: 'warn' })
  await server.listen()
  console.log(`${server.resolvedUrls?.local[0]}gallery/`)
})
