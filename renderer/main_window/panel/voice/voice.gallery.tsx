import { useEffect, useState } from 'react'
import { useCurrentDeviceStore } from '#renderer/controls'
import { Button } from '#renderer/design-system/buttons'
import { useVoiceCommandsStore } from '#renderer/speech'
import { sampleDevice, sampleProfile, useSampleTexts } from '#renderer/testing'
import { publish } from '#shared/events'
import { useDesktopPanelStore } from '../store/index.ts'
import { VoiceStatusBar, VoiceToggleButton } from './index.ts'

const listening = {
  isListening: true,
  isPaused: false,
  isDictationMode: false,
  checkAudioPermissions: 'approved',
} as const

/** The panel's line while somebody speaks, as wide as it is at a side of the screen. */
export const Voice = () => {
  const { sentence, action, longAction } = useSampleTexts()
  const [isFast, setIsFast] = useState(false)
  useEffect(() => {
    const macros = [action, longAction].map((name) => ({ name, commands: [name.toLowerCase()], events: [] }))
    useDesktopPanelStore.setState({ isVoiceRunning: true })
    useVoiceCommandsStore.setState(listening)
    useCurrentDeviceStore.setState({
      id: 'computer',
      device: sampleDevice('computer', { isOptimisticVoiceModel: isFast }),
      currentProfile: sampleProfile(action, { configuration: { macros } }),
    })
  }, [action, longAction, isFast])
  const change = (state: Partial<Record<keyof typeof listening, boolean>>) =>
    useVoiceCommandsStore.setState({ ...listening, ...state, checkAudioPermissions: 'approved' })
  const say = (text: string) => publish('voiceCommandFinal', { text })
  const act = () => {
    say(action.toLowerCase())
    publish('voiceCommandHandled', { text: action.toLowerCase() })
  }
  const states: readonly (readonly [string, () => void])[] = [
    ['Unknown', () => say(sentence)],
    ['Understood', act],
    ['Commands', () => change({})],
    ['Dictation', () => change({ isDictationMode: true })],
    ['Paused', () => change({ isPaused: true })],
    ['Starts', () => change({ isListening: false })],
    ['Fast mode', () => setIsFast(!isFast)],
  ]
  return (
    <>
      {states.map(([name, show]) => (
        <Button key={name} $size="small" $color="secondary" onClick={show}>
          {name}
        </Button>
      ))}
      <div style={{ width: 406 }}>
        <VoiceToggleButton />
        <VoiceStatusBar />
      </div>
    </>
  )
}
