import { test } from 'vitest'
import { installSignedIn, ScreenReader } from '../harness/index.ts'

test.runIf(ScreenReader.readsNotifications)(
  'Whoever can’t see the screen hears which page has opened',
  async () => {
    const { norvanta } = await installSignedIn()
    let reader: ScreenReader | null = null
    try {
      await norvanta.start()
      const page = await norvanta.window()
      const places = page.getByRole('menubar').getByRole('menuitem')
      await places.first().waitFor()
      reader = await ScreenReader.start(norvanta)
      const press = () => norvanta.onScreen('xdotool', 'key', 'Return')
      for (const name of ['Projects', 'Support']) {
        await places.filter({ hasText: name }).focus()
        // What has the focus would be read, too.
        await reader?.finish()
        await reader?.hear(name, press)
      }
      await places.filter({ hasText: 'Scheduled Tasks' }).click()
      // The button is gone with its page.
      await page.getByRole('button', { name: 'New scheduled task' }).first().focus()
      await reader?.finish()
      await reader?.hear('New scheduled task', press)
      await page.getByRole('heading', { name: 'New scheduled task' }).and(page.locator(':focus')).waitFor()
    } finally {
      reader?.stop()
      await norvanta.uninstall()
    }
  },
)
