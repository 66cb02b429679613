import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { Button } from '../buttons/index.ts'
import { BodySmall } from '../type/index.ts'
import { DarkFrame } from './frames.ts'
import { playerAddress, watchAddress } from './video-addresses.ts'

const Column = styled.div`
  display: flex;
  flex-direction: column;
  align-items: flex-start;
  gap: 0.5rem;
`

const Frame = styled.iframe`
  width: 100%;
  height: 100%;
  border: 0;
`

interface VideoPlayerProps {
  videoId: string
  title: string
  nocookieTimeoutMs: number
  giveUpTimeoutMs: number
  /** The user goes on at the site itself. */
  onLeave(): void
}

/** Plays at once on the host that sets no cookies. If that doesn't load, the standard one waits for a press. */
export const VideoPlayer = ({
  videoId,
  title,
  nocookieTimeoutMs,
  giveUpTimeoutMs,
  onLeave,
}: VideoPlayerProps) => {
  const { t } = useTranslation()
  const [isLoaded, setIsLoaded] = useState(false)
  const [isFallback, setIsFallback] = useState(false)
  const [isAbandoned, setIsAbandoned] = useState(false)

  useEffect(() => {
    if (isLoaded) return
    const timers = [
      setTimeout(() => setIsFallback(true), nocookieTimeoutMs),
      setTimeout(() => setIsAbandoned(true), giveUpTimeoutMs),
    ]
    return () => timers.forEach(clearTimeout)
  }, [isLoaded, nocookieTimeoutMs, giveUpTimeoutMs])

  const watch = () => {
    onLeave()
    window.open(watchAddress(videoId), '_blank', 'noopener,noreferrer')
  }
  return (
    <Column>
      <DarkFrame>
        <Frame
          key={String(isFallback)}
          src={playerAddress(videoId, {
            host: isFallback ? 'standard' : 'noCookie',
            autoplay: !isFallback,
          })}
          title={title}
          allow="accelerometer; autoplay; clipboard-write; encrypted-media; gyroscope; picture-in-picture; web-share; storage-access-by-user-activation"
          sandbox="allow-same-origin allow-scripts allow-forms allow-popups allow-popups-to-escape-sandbox allow-presentation"
          referrerPolicy="strict-origin-when-cross-origin"
          allowFullScreen
          onLoad={() => setIsLoaded(true)}
        />
      </DarkFrame>
      {isAbandoned && !isLoaded && (
        <BodySmall role="status">{t('common:youtube.unavailable.description')}</BodySmall>
      )}
      <Button $color="quick" $size="small" endIcon="externalLink" iconSize={1} onClick={watch}>
        {t('common:youtube.watch.button')}
      </Button>
    </Column>
  )
}
