import { useEffect } from 'react'
import { onRendererEvent, sendFromRenderer } from '#renderer/messaging'
import { together } from '#shared/lib'
import { loadClips } from './clips.ts'
import { SoundCuePlayer } from './sound-cue-player.ts'

/** Lets this window play the application's sounds. There is nothing to see. */
export const SoundPlayerHost = () => {
  useEffect(() => {
    const player = new SoundCuePlayer(loadClips())
    const end = together(
      onRendererEvent('sound-cue', (event) => player.enqueue(event)),
      onRendererEvent('sound-stop', () => player.stop()),
      onRendererEvent('sound-preferences', (preferences) => player.updatePreferences(preferences)),
    )
    sendFromRenderer('sound-player-ready')
    return () => {
      sendFromRenderer('sound-player-stopped')
      end()
      player.stop()
    }
  }, [])
  return null
}
