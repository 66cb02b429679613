/// <reference types="vite/types/importMeta.d.ts" />
import { type SoundCue, soundCueCategories } from '#shared/sounds'

const files = import.meta.glob<string>('./clips/*.wav', { eager: true, query: '?url', import: 'default' })

export type Clip = Pick<HTMLAudioElement, 'play' | 'pause' | 'currentTime' | 'onended' | 'onerror'>

/** One clip for each cue, loaded ahead so that it starts without delay. */
export const loadClips = (): ReadonlyMap<string, Clip> =>
  new Map(
    (Object.keys(soundCueCategories) as SoundCue[]).map((cue) => [
      cue,
      new Audio(files[`./clips/${cue}.wav`]),
    ]),
  )
