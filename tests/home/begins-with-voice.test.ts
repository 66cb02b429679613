import { test } from 'vitest'
import { Microphone, Norvanta, Speaker, signUp } from '../harness/index.ts'

test('Somebody who has just signed up begins with voice in one press, and what the page tells to say works', async () => {
  const microphone = await Microphone.plugIn()
  const norvanta = await Norvanta.install({ env: microphone.env })
  try {
    await norvanta.start()
    await signUp(norvanta)
    const page = await norvanta.window()
    const speaker = await Speaker.before(await norvanta.window('/panel'), microphone)
    const voice = page.getByRole('button', { name: 'Voice controls' })
    await voice.getByText('Then say “tap Settings”.').waitFor()
    await voice.click()
    await speaker.say('tap settings', () => page.getByRole('dialog', { name: 'Settings' }).isVisible())
  } finally {
    await norvanta.uninstall()
    microphone.unplug()
  }
})
