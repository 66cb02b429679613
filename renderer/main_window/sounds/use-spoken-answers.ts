import { useEffect } from 'react'
import { onRendererEvent } from '#renderer/messaging'
import { readAloud } from './read-aloud.ts'

/** Reads out what the main process has to say. */
export const useSpokenAnswers = (): void => useEffect(() => onRendererEvent('output-speak', readAloud), [])
