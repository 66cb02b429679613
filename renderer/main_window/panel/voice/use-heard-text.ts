import { useEffect, useState } from 'react'
import { subscribe } from '#shared/events'

/** What was said last, or so far. */
export const useHeardText = (): string => {
  const [text, setText] = useState('')
  useEffect(() => {
    const ends = [
      subscribe('voiceCommandPartial', (heard) => setText(heard.text)),
      subscribe('voiceCommandDictation', (heard) => setText(heard.text)),
      subscribe('voiceCommandFinal', (heard) => {
        if (heard.isVoice !== false) setText(heard.text)
      }),
    ]
    return () => {
      for (const end of ends) end()
    }
  }, [])
  return text
}
