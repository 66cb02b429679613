import type { Locator } from 'playwright-core'
import { eventually } from './norvanta.ts'

/**
 * Goes to an item of an open list or menu by its first letters. They count as one word only when they follow
 * one another within a second; whoever was slower begins again.
 */
export const goToItem = async (item: Locator, letters: string): Promise<void> => {
  await item.waitFor()
  await eventually(`The item "${letters}"`, async () => {
    await item.page().keyboard.type(letters)
    const reached = item.and(item.page().locator(':focus')).waitFor({ timeout: 2000 })
    return reached.then(
      () => true,
      () => false,
    )
  })
}
