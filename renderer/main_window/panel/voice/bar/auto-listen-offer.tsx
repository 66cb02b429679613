import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { useCurrentDeviceStore } from '#renderer/controls'
import { Button } from '#renderer/design-system/buttons'
import { BannerCard } from '#renderer/design-system/notices'
import { useVoiceCommandsStore } from '#renderer/speech'
import { AUTO_LISTEN_CHOICE } from '#shared/session'
import { changeDevice } from '../../device/index.ts'
import { focusField, WAITS_FOR_ANSWER } from '../../focus/index.ts'

const Answers = styled.div`
  display: flex;
  flex-wrap: wrap;
  gap: 0.5rem;
`

/** Offers once that voice starts by itself: nobody can switch it on by voice. */
export const AutoListenOffer = () => {
  const { t } = useTranslation()
  const [isAnswered, setIsAnswered] = useState(() => localStorage.getItem(AUTO_LISTEN_CHOICE) !== null)
  const deviceId = useCurrentDeviceStore((state) => state.id)
  const isOn = useCurrentDeviceStore((state) => state.device?.isAutoListen ?? false)
  const isListening = useVoiceCommandsStore((state) => state.isListening)
  if (isAnswered || isOn || !deviceId || !isListening) return null
  const answer = (choice: 'accepted' | 'dismissed') => {
    localStorage.setItem(AUTO_LISTEN_CHOICE, choice)
    setIsAnswered(true)
    if (choice === 'accepted') changeDevice({ deviceId, update: { isAutoListen: true } })
    // The buttons go away, and the keyboard must not go with them.
    focusField()
  }
  return (
    <BannerCard
      {...WAITS_FOR_ANSWER}
      icon="microphone"
      title={t('common:microphone.autoListen.title')}
      subtitle={t('common:microphone.autoListen.description')}
    >
      <Answers>
        <Button $size="small" onClick={() => answer('accepted')}>
          {t('common:microphone.autoListen.accept')}
        </Button>
        <Button $size="small" $color="secondary" onClick={() => answer('dismissed')}>
          {t('common:microphone.autoListen.dismiss')}
        </Button>
      </Answers>
    </BannerCard>
  )
}
