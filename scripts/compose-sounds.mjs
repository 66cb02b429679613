/**
 * Composes the sounds of the application and writes them where its windows find them. All are in one key,
 * so that two in a row agree: what begins rises, what ends falls, and each subject has its instrument.
 */
import { mkdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { root } from './lib/paths.mjs'
import { level, play, toWav } from './lib/synthesis.mjs'

/** @typedef {import('./lib/synthesis.mjs').Instrument} Instrument */

/** Voice control: a small glass bell. @type {Instrument} */
const glass = {
  attackMs: 10,
  partials: [
    [1, 1, 130],
    [2, 0.22, 80],
    [3, 0.07, 50],
  ],
}

/** Commands: a wooden bar. @type {Instrument} */
const wood = {
  attackMs: 6,
  partials: [
    [1, 1, 55],
    [4, 0.2, 18],
  ],
}

/** Dictation and text: a felt hammer on a string. @type {Instrument} */
const felt = {
  attackMs: 22,
  partials: [
    [1, 1, 95],
    [2, 0.45, 70],
    [3, 0.12, 45],
  ],
}

/** Workflows: a slow and full voice, with a second one beside it. @type {Instrument} */
const choir = {
  attackMs: 16,
  partials: [
    [1, 1, 150],
    [1.006, 0.6, 150],
    [2, 0.3, 100],
    [3, 0.12, 60],
  ],
}

/** What went wrong: low and round; the overtones let small speakers carry it. @type {Instrument} */
const horn = {
  attackMs: 30,
  partials: [
    [1, 1, 140],
    [2, 0.55, 110],
    [3, 0.2, 80],
  ],
}

/** @type {Record<string, readonly [instrument: Instrument, melody: string, lengthMs: number]>} */
const sounds = {
  'voice-on': [glass, 'E5:0 B5:90', 420],
  'voice-off': [glass, 'B5:0 E5:90', 420],
  // Two strokes, like the sign on every player.
  'voice-paused': [glass, 'B5:0 B5:130', 400],
  'mode-command': [wood, 'A4:0 A5:70', 260],
  'mode-dictation': [felt, 'B4:0 D5:80 E5:160', 420],
  'text-captured': [felt, 'E5:0 B4:80', 320],
  'command-complete': [wood, 'D6:0', 160],
  'workflow-start': [choir, 'A4:0 D5:75 F#5:150', 480],
  'workflow-resumed': [choir, 'D5:0 F#5:90', 400],
  'workflow-complete': [choir, 'D5:0 F#5:0 A5:120 D6:120', 490],
  'workflow-canceled': [choir, 'F#5:0 D5:75 A4:150', 480],
  // Rises and stays open, as a question does, and asks twice.
  'input-needed': [glass, 'A5:0 C#6:70 A5:210 C#6:280', 490],
  // Alone in minor.
  'action-failed': [horn, 'F4:0 D4:130', 460],
}

/** Well below speech, which the microphone may be listening to. */
const LOUDNESS = -21

const folder = join(root, 'renderer/main_window/sounds/clips')
mkdirSync(folder, { recursive: true })
for (const [name, [instrument, melody, lengthMs]] of Object.entries(sounds))
  writeFileSync(join(folder, `${name}.wav`), toWav(level(play(instrument, melody, lengthMs), LOUDNESS)))
