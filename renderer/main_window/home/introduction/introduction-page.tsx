import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { styled } from 'styled-components'
import { IconBadge } from '#renderer/design-system/icons'
import { SettingsRow } from '#renderer/design-system/settings'
import { BodyLarge } from '#renderer/design-system/type'
import { pageValues } from '#renderer/messaging'
import { useLocalSettingsStore } from '#renderer/settings'
import { keyOptions, keysOf } from '../settings-dialog/shortcut-picker/index.ts'
import { IntroductionFrame } from './introduction-frame.tsx'

const promises = [
  { id: 'recording', icon: 'microphone', color: '#0092ed' },
  { id: 'data', icon: 'dataSecure', color: '#f3ad08' },
  { id: 'offline', icon: 'ai', color: '#17ad21' },
  { id: 'empower', icon: 'heart', color: '#f249ac' },
] as const

const Promised = styled(SettingsRow)`
  align-items: center;
  gap: 1rem;
  padding: 0.25rem 0;

  /* A promise is to be read as a whole: its sentence is no small print. */
  div > div > * {
    font-size: 1rem;
  }
`

/** Whoever can only speak learns here, before anything is to be pressed, which keys others have to press once. */
const SpeakInstead = () => {
  const { t } = useTranslation()
  const shortcut = useLocalSettingsStore(({ draft }) => draft.globalShortcuts.toggleMicrophone)
  if (!shortcut) return null
  const keys = keysOf(shortcut, keyOptions(pageValues().processOS)).map(({ displayName }) => displayName)
  return (
    <Promised
      title={t('usecases:introduction.voice.title')}
      description={t('usecases:introduction.voice.description', { keys: keys.join('+') })}
      prefixComponent={<IconBadge name="keyboard" iconColor="#7a5cf0" iconSize={24} circle />}
    />
  )
}

/** Norvanta introduces itself to somebody who has just come. */
export const IntroductionPage = () => {
  const { t } = useTranslation()
  const navigate = useNavigate()
  return (
    <IntroductionFrame
      title={t('usecases:introduction.title')}
      nextLabel={t('usecases:introduction.action')}
      onNext={() => void navigate('/my-interests')}
    >
      <BodyLarge>{t('usecases:introduction.description')}</BodyLarge>
      <SpeakInstead />
      {promises.map(({ id, icon, color }) => (
        <Promised
          key={id}
          title={t(`usecases:introduction.${id}.title`)}
          description={t(`usecases:introduction.${id}.description`)}
          prefixComponent={<IconBadge name={icon} iconColor={color} iconSize={24} circle />}
        />
      ))}
    </IntroductionFrame>
  )
}
