import { mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { practiceModel } from '../../platform/llama-server/practice-model.ts'
import { eventually, installSignedIn, openLetter, Phone, signOut } from '../harness/index.ts'

const isAlive = (pid: number): boolean => {
  try {
    return process.kill(pid, 0)
  } catch {
    return false
  }
}

test('Another device has a text written here, and a sign-out leaves no model behind', async () => {
  const { norvanta, person } = await installSignedIn()
  try {
    const models = join(norvanta.folder, 'cloud/models')
    mkdirSync(models, { recursive: true })
    const rules = [{ says: 'As you said: {request}', wordDelayMs: 5 }]
    writeFileSync(join(models, 'Practice.gguf'), practiceModel({ name: 'Practice', rules }))
    await norvanta.start()
    const panel = await norvanta.window('/panel')
    await panel.getByRole('button', { name: 'Expand' }).waitFor()
    await panel.evaluate(() => window.norvanta?.send('accessibility-initialize'))
    const phone = await Phone.connect(person)

    const written = await openLetter(norvanta)
    await eventually('The letter in front', async () => {
      await norvanta.onScreen('wmctrl', '-a', 'Letter').catch(() => undefined)
      const app = await panel.evaluate(() => window.norvanta?.invoke('accessibility-current-app'))
      return app && (app as { appName: string }).appName === 'XTerm'
    })
    await phone.control('norvanta-generate-text', 'a greeting for Grace')
    await eventually('The text', () => written.text().endsWith('a greeting for Grace'))
    expect(written.text()).toBe('As you said: a greeting for Grace')
    await phone.switchOff()

    const note = join(norvanta.userData, 'storage/llama/running-server.json')
    const { pid } = JSON.parse(readFileSync(note, 'utf8'))
    expect(isAlive(pid)).toBe(true)
    await signOut(norvanta)
    await eventually('The end of the model server', () => !isAlive(pid))
  } finally {
    await norvanta.uninstall()
  }
})
