import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { test } from 'vitest'
import {
  eventually,
  installSignedIn,
  openLetter,
  sendFromPanel,
  startAssistant,
  takesKeysInPanel,
} from '../harness/index.ts'

/** Tells more than anybody can take in, and never ends by itself. */
const flood = `<script>
  let count = 0
  setInterval(() => { for (let i = 0; i < 50; i++) document.title = count++ + 'x'.repeat(2000) }, 1)
</script>`

test('While a page does all to hold Norvanta up, people type, command and stop the assistant', async () => {
  let visits = 0
  const site = createServer((request, response) => {
    response.setHeader('content-type', 'text/html')
    if (request.url === '/') visits++
    response.end(visits === 1 ? flood : '<title>Good tea</title><h1>Good tea</h1>')
  })
  await new Promise<void>((resolve) => site.listen(0, '127.0.0.1', resolve))
  const url = `http://127.0.0.1:${(site.address() as AddressInfo).port}/`
  const { norvanta } = await installSignedIn()
  let isThinking = false
  const { panel } = await startAssistant(norvanta, () => {
    isThinking = true
    return new Promise(() => {})
  })
  const letter = await openLetter(norvanta)
  try {
    await sendFromPanel(panel, 'write a poem about tea')
    await eventually('A poem begun', () => isThinking)
    await panel.evaluate(
      (address) => window.norvanta?.invoke('browser-automation-open', { url: address }),
      url,
    )
    await eventually('The page', () => visits === 1)

    await norvanta.onScreen('xdotool', 'key', 'alt+p')
    await eventually('The keyboard for the panel', () => takesKeysInPanel(norvanta))
    await panel.getByRole('button', { name: 'Stop', exact: true }).first().press('Enter')
    await panel.getByText('Stopped.').first().waitFor()
    await sendFromPanel(panel, 'say hello')
    await eventually('A greeting', () => letter.text().startsWith('Hello!'))

    await panel.evaluate(() => window.norvanta?.invoke('browser-open', {}))
    const strip = await norvanta.window('/browser-window')
    await strip.getByRole('heading', { name: 'Norvanta stopped this page' }).waitFor()
    await strip.getByRole('button', { name: 'Load again' }).click()
    await strip.getByRole('tab', { name: 'Good tea', selected: true }).waitFor()
    await strip.getByRole('heading').waitFor({ state: 'detached' })
  } finally {
    letter.close()
    await norvanta.uninstall()
    site.closeAllConnections()
    site.close()
  }
})
