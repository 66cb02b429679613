import { EventEmitter } from 'node:events'

/** The system's own settings, as far as a Windows application asks for them. */
export class SystemPreferences extends EventEmitter {
  getMediaAccessStatus(_mediaType: 'microphone' | 'camera' | 'screen'): 'granted' {
    return 'granted'
  }

  getAccentColor(): string {
    return '0078d4ff'
  }

  getAnimationSettings() {
    return {
      shouldRenderRichAnimation: true,
      scrollAnimationsEnabledBySystem: true,
      prefersReducedMotion: false,
    }
  }
}

export const systemPreferences = new SystemPreferences()
