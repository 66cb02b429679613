import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { type EditedMacro, useEditProfileStore } from '#renderer/controls/profile-editor'
import { KeyCap } from '#renderer/design-system/content'
import { Icon } from '#renderer/design-system/icons'
import type { MacroEvent, MacroEventType } from '#shared/devices'
import type { IconName } from '#shared/theme'
import { keysOf } from './step-sentence.ts'

/** The names of their texts and their icons; what presses keys shows these. */
const kinds: Readonly<Record<MacroEventType, readonly [text: string, icon: IconName]>> = {
  KeyPress: ['keyPress', 'keySpace'],
  KeyRelease: ['keyRelease', 'keySpace'],
  KeyToggle: ['keyToggle', 'keySpace'],
  MouseMove: ['mouseMove', 'computerMouse'],
  JoysticksMove: ['joystickMove', 'joystick'],
  PlayAudio: ['playAudio', 'speaker'],
  Type: ['type', 'keyboard'],
  Pause: ['pause', 'timer'],
  StopOutputs: ['stopOutputs', 'stop'],
  DeviceTypeCustomAction: ['custom', 'hub'],
}

const Keys = styled.span`
  display: inline-flex;
  flex-shrink: 0;
  align-items: center;
  gap: 0.25rem;
`

const SHOWN_KEYS = 2

interface MacroEventIconProps {
  event: MacroEvent
  iconSize?: number
  /** Tells of further keys. */
  showsMore?: boolean
}

/** What a step is about at a glance: its first two keys, or a picture of its kind. */
export const MacroEventIcon = ({ event, iconSize = 28, showsMore = true }: MacroEventIconProps) => {
  const { t } = useTranslation()
  const locale = useEditProfileStore((state) => state.defaultLocale)
  const kind = kinds[event.eventType]
  if (!kind) return null
  const [text, icon] = kind
  const title = t(`common:event.${text}.short`)
  const keys = keysOf(event, locale)
  if (keys.length === 0 || icon !== 'keySpace')
    return <Icon name={icon} size={iconSize} title={title} ariaLabel={title} />
  return (
    <Keys title={`${title} ${keys.join(' · ')}`}>
      {keys.slice(0, SHOWN_KEYS).map((key) => (
        <KeyCap key={key}>{key}</KeyCap>
      ))}
      {showsMore && keys.length > SHOWN_KEYS && <MoreSteps iconSize={iconSize} />}
    </Keys>
  )
}

const MoreSteps = ({ iconSize }: { iconSize: number }) => {
  const { t } = useTranslation()
  return <Icon name="layers" size={iconSize * 0.8} title={t('common:macros.more')} />
}

const Mark = styled.span`
  display: inline-flex;
  flex-shrink: 0;
  justify-content: center;
  width: 2rem;
  color: ${({ theme }) => theme.color.textBody};
`

const PlainCap = styled(KeyCap)`
  min-width: 1.5rem;
  height: 1.5rem;
  padding: 0;
`

/** The kind of a step beside its words, which name the keys already. */
export const StepMark = ({ event }: { event: MacroEvent }) => {
  const icon = kinds[event.eventType]?.[1]
  return (
    <Mark aria-hidden>
      {icon === 'keySpace' ? (
        <PlainCap as="span">
          <Icon name={icon} size={14} />
        </PlainCap>
      ) : (
        icon && <Icon name={icon} size={24} />
      )}
    </Mark>
  )
}

const SHOWN_STEPS = 2

/** The first two steps of a macro, and whether there is more to see. */
export const MacroEventPreview = ({ macro }: { macro: Pick<EditedMacro, 'events'> }) => {
  const hasMore = macro.events.length > SHOWN_STEPS
  return (
    <>
      {macro.events.slice(0, SHOWN_STEPS).map((event, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a step is its place
        <MacroEventIcon key={index} event={event} showsMore={!hasMore} />
      ))}
      {hasMore && <MoreSteps iconSize={28} />}
    </>
  )
}
