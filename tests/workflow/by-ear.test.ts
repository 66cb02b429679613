import { expect, test } from 'vitest'
import {
  eventually,
  installSignedIn,
  openLetter,
  ScreenReader,
  say,
  startAssistant,
  takesKeysInPanel,
  use,
} from '../harness/index.ts'

test.runIf(ScreenReader.readsNotifications)(
  'Whoever can’t see the screen hears from their letter what the assistant asks, answers and fails at',
  async () => {
    const { norvanta } = await installSignedIn()
    const { panel, model } = await startAssistant(norvanta, ({ last }) => {
      if (last.includes('Greet somebody')) {
        const fields = [{ id: 'who', type: 'choice', title: 'Whom?', options: ['Mia', 'Tom'] }]
        return use('request_user_input', { prompt: 'One question', fields })
      }
      return say(last.includes('Is it late') ? 'It is *half past nine*.' : '**Mia** has two new letters.')
    })
    const reader = await ScreenReader.start(norvanta)
    const letter = await openLetter(norvanta)
    const press = (...keys: string[]) => norvanta.onScreen('xdotool', 'key', '--delay', '50', ...keys)
    const askFromLetter = async (goal: string) => {
      // Whoever can't see the field writes once they have heard of it.
      await reader?.hear(' entry', () => press('alt+p'))
      await eventually('The keyboard in the panel', () => takesKeysInPanel(norvanta))
      await norvanta.onScreen('xdotool', 'type', goal)
      await press('Return')
      await norvanta.isInFront('xterm')
    }
    try {
      await askFromLetter('Greet somebody')
      await reader?.hear('Notification Your input is needed to continue. One question. Whom? Mia, Tom.')

      // The keys that open the panel lead to the question.
      await press('alt+p')
      const card = panel.getByRole('group', { name: 'Your input is needed to continue.' })
      await card.and(panel.locator(':focus')).waitFor()
      await press('Tab', 'Return')
      await card.getByRole('button', { name: 'Mia', pressed: true }).waitFor()
      await press('Tab', 'Tab', 'Return')
      // They go on in their letter, as after each request.
      await norvanta.isInFront('xterm')
      await reader?.hear('Mia has two new letters.')

      await askFromLetter('Is it late')
      await reader?.hear('Notification Success! It is half past nine.')
      model.close()
      await askFromLetter('And now')
      await reader?.hear('Notification Your request failed.')
      expect(letter.text()).toBe('')
    } finally {
      letter.close()
      reader?.stop()
      await norvanta.uninstall()
    }
  },
)
