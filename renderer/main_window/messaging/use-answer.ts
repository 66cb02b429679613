import { useEffect, useState } from 'react'
import type { Channel, IpcMessagesToWindow } from '#shared/ipc'
import { onRendererEvent } from './wrappers.ts'

/**
 * Asks the main process at once, and again with each message that something has changed. Undefined before the first
 * answer; a question with another key is another one. When it fails, what is known stays.
 */
export const useAnswer = <Answer>(
  changed: Channel<IpcMessagesToWindow>,
  ask: () => Promise<Answer>,
  key: string | number = '',
): Answer | undefined => {
  const [known, setKnown] = useState<{ readonly key: string | number; readonly answer: Answer }>()
  // biome-ignore lint/correctness/useExhaustiveDependencies: the question is the same as long as its key is
  useEffect(() => {
    let newest = 0
    const load = () => {
      const mine = ++newest
      ask().then(
        // An older answer may come later.
        (answer) => mine === newest && setKnown({ key, answer }),
        (error: unknown) => console.error(`What "${changed}" told of is not known:`, error),
      )
    }
    load()
    const end = onRendererEvent(changed, load)
    return () => {
      newest = -1
      end()
    }
  }, [changed, key])
  return known?.key === key ? known.answer : undefined
}
