import { describe, expect, it } from 'vitest'
import type { CustomControl, UserDeviceProfile } from '#shared/devices'
import type { DetectedIntents, IntentOptions } from './intents.ts'
import { RecordingController } from './testing/index.ts'

const profile: UserDeviceProfile = {
  name: 'Test',
  configuration: { macros: [{ name: 'Jump', commands: ['jump'], events: [{ eventType: 'StopOutputs' }] }] },
}
const controls: CustomControl[] = [
  { id: 'norvanta-open-app', name: 'Open', commands: ['open'], isPrefixVoiceCommand: true },
  { id: 'norvanta-open-panel', name: '', commands: ['show panel'] },
]

const guess = async (
  text: string,
  intent: string,
  { score = 0.9, entity = {}, ...options }: Partial<IntentOptions> & { score?: number; entity?: object } = {},
) => {
  const intents: DetectedIntents = {
    classifications: [{ intent, score }],
    entities: [{ entity: 'applications', ...entity }],
  }
  const controller = new RecordingController({ nluService: { detectIntent: async () => intents } })
  controller.setCustomControls(controls)
  const hasRun = await controller.tryNluCommand(text, profile, {
    isEnabled: true,
    isVoiceMouse: false,
    ...options,
  })
  return [hasRun, controller.taken().find(([name]) => name !== 'stop')]
}
const nothing = [false, undefined]

describe('what a phrase probably means', () => {
  it('runs when its words bear the guess out', async () => {
    const jumped = [true, ['report', 'now jumpp', 'Jump']]
    expect(await guess('now jumpp', 'macro.0.Jump', { score: 0.76 })).toEqual(jumped)
    expect(await guess('now jumpp', 'macro.0.Jump', { score: 0.75 })).toEqual(nothing)
    expect(await guess('now hop', 'macro.0.Jump')).toEqual(nothing)
    expect(await guess('now jump', 'macro.7.Gone')).toEqual(nothing)
    expect(await guess('now jump', 'macro.0.Jump', { accepts: () => false })).toEqual(nothing)
    expect(await guess('now jump', 'macro.0.Jump', { isEnabled: false })).toEqual(nothing)
    expect(await guess('now jump', 'entity.applications')).toEqual(nothing)
  })

  it('fires a control with the value that was said', async () => {
    const panel = [true, ['control', 'norvanta-open-panel', 'Control', false, '']]
    expect(await guess('please show the panel', 'control.norvanta-open-panel')).toEqual(panel)
    const open = 'control.norvanta-open-app'
    const opened = [true, ['control', 'norvanta-open-app', 'Open', false, 'Notes']]
    expect(await guess('open notes', open, { entity: { option: 'Notes' } })).toEqual(opened)
    expect(await guess('open', open)).toEqual(nothing)
    expect(await guess('notes open', open, { entity: { option: 'Notes' } })).toEqual(nothing)
    expect(await guess('open sesame', 'control.unknown')).toEqual(nothing)
  })

  it('is left to a caller that takes it', async () => {
    expect(await guess('do', 'control.unknown', { handleControl: () => true })).toEqual([true, undefined])
  })

  it('is nothing when the guessing fails', async () => {
    const broken = { detectIntent: () => Promise.reject(new Error('no model')) }
    const controller = new RecordingController({ nluService: broken })
    const options = { isEnabled: true, isVoiceMouse: false }
    expect(await controller.tryNluCommand('jump', profile, options)).toBe(false)
  })
})
