import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { homedir } from 'node:os'
import { text } from 'node:stream/consumers'
import { expect, test, vi } from 'vitest'
import { crashServiceAt } from './crash-service.ts'
import { reportProblem, sendProblemsTo } from './report-problem.ts'

const publicKey = '0123456789abcdef0123456789abcdef'

test('a problem reaches the service in its own form, without the name of the home folder', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  const server = createServer().listen(0, '127.0.0.1')
  const received = new Promise<{ url?: string; auth: unknown; lines: string[] }>((resolve) => {
    server.once('request', async (request, response) => {
      const { url, headers } = request
      resolve({ url, auth: headers['x-sentry-auth'], lines: (await text(request)).split('\n') })
      response.end('{}')
    })
  })
  await new Promise((resolve) => server.once('listening', resolve))

  reportProblem({ message: 'Only logged' })
  const { port } = server.address() as AddressInfo
  sendProblemsTo(`http://${publicKey}@127.0.0.1:${port}/errors/42`)
  const error = new Error(`No ${homedir()}/notes.txt`)
  error.stack = `Error: No\n    at inner (file://${homedir()}/Norvanta/app.asar/dist/main/index-1.js:2:3)\n    at C:\\Users\\Zoë\\app\\node_modules\\yazl\\index.js:4:5`
  reportProblem({ id: 'notes', message: 'Sent', error, extra: { code: 3, file: `${homedir()}/notes.txt` } })

  const { url, auth, lines } = await received
  expect([url, auth]).toEqual([
    '/errors/api/42/envelope/',
    expect.stringContaining(`sentry_key=${publicKey}`),
  ])
  const [head, item, event] = lines.map((line) => JSON.parse(line))
  expect(item).toEqual({ type: 'event' })
  expect(event).toMatchObject({
    event_id: head.event_id,
    level: 'error',
    fingerprint: ['notes'],
    logentry: { formatted: 'Sent' },
    extra: { code: 3, file: '~/notes.txt' },
    exception: {
      values: [
        {
          type: 'Error',
          value: 'No ~/notes.txt',
          stacktrace: {
            frames: [
              { filename: 'app:///node_modules/yazl/index.js', lineno: 4, in_app: false },
              { function: 'inner', filename: 'app:///dist/main/index-1.js', lineno: 2, in_app: true },
            ],
          },
        },
      ],
    },
  })
  sendProblemsTo(null)
  server.close()
})

test('an address without a project or its key names no service', () => {
  for (const address of ['https://errors.example/42', `https://${publicKey}@errors.example/`])
    expect(crashServiceAt(address)).toBeNull()
})
