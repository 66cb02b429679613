import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { homedir } from 'node:os'
import { json } from 'node:stream/consumers'
import { expect, test, vi } from 'vitest'
import { reportProblem, sendProblemsTo } from './report-problem.ts'

test('a problem reaches the endpoint without the name of the home folder', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  const server = createServer().listen(0, '127.0.0.1')
  const received = new Promise((resolve) => {
    server.once('request', async (request, response) => {
      resolve(await json(request))
      response.end()
    })
  })
  await new Promise((resolve) => server.once('listening', resolve))

  reportProblem({ message: 'Only logged' })
  sendProblemsTo(`http://127.0.0.1:${(server.address() as AddressInfo).port}/`)
  reportProblem({
    message: 'Sent',
    error: new Error(`No ${homedir()}/notes.txt`),
    extra: { code: 3, file: `${homedir()}/notes.txt` },
  })

  expect(await received).toMatchObject({
    message: 'Sent',
    level: 'error',
    error: { name: 'Error', message: 'No ~/notes.txt' },
    extra: { code: 3, file: '~/notes.txt' },
  })
  sendProblemsTo(null)
  server.close()
})
