import { ImageBrokenIcon } from '@phosphor-icons/react/dist/csr/ImageBroken'
import { type ReactNode, useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { styled, useTheme } from 'styled-components'
import { publish, subscribe } from '#shared/events'
import { Tag } from '../content/index.ts'
import { useOnlineStatus } from '../hooks/index.ts'
import { Icon } from '../icons/index.ts'
import { offlineColor } from '../theme/decorations.ts'
import { BodySmall, TitleXSmall } from '../type/index.ts'
import { BlankFrame } from './frames.ts'
import { Thumbnail } from './thumbnail.tsx'
import { useInView } from './use-in-view.ts'
import { VideoPlayer } from './video-player.tsx'

/** Holds the focus when the button that was pressed makes room: the next Tab leads into what came. */
const Place = styled.div.attrs({ tabIndex: -1 })`
  outline: none;
`

interface YouTubeEmbedProps {
  /** Empty means that there is no video. */
  videoId: string
  title?: string
  className?: string
  /** Also says in words why there is nothing to see. */
  verbose?: boolean
  nocookieTimeoutMs?: number
  giveUpTimeoutMs?: number
}

const Embed = ({
  videoId,
  title = 'YouTube Video',
  className,
  verbose = false,
  nocookieTimeoutMs = 1500,
  giveUpTimeoutMs = 8000,
}: YouTubeEmbedProps) => {
  const { t } = useTranslation()
  const { mode, color } = useTheme()
  const quiet = color.textBodyLight
  const { isOnline, isOnlineRef } = useOnlineStatus()
  const { ref, isInView } = useInView(isOnline)
  const [isPlaying, setIsPlaying] = useState(false)

  // One video plays at a time.
  useEffect(
    () =>
      subscribe('nowPlaying', (playing) => {
        if (playing.videoId !== videoId) setIsPlaying(false)
      }),
    [videoId],
  )
  const change = (plays: boolean) => {
    setIsPlaying(plays)
    ref.current?.focus({ preventScroll: true })
  }
  const play = () => {
    if (!isOnlineRef.current) return
    publish('nowPlaying', { videoId })
    change(true)
  }

  const reason = (kind: 'unavailable' | 'offline') =>
    verbose && (
      <>
        <TitleXSmall>{t(`common:youtube.${kind}.title`)}</TitleXSmall>
        <BodySmall>{t(`common:youtube.${kind}.description`)}</BodySmall>
      </>
    )
  const content = (): ReactNode => {
    if (!videoId)
      return (
        <BlankFrame>
          <ImageBrokenIcon width="3rem" height="3rem" weight="thin" color={quiet} aria-hidden="true" />
          {reason('unavailable')}
        </BlankFrame>
      )
    if (!isOnline)
      return (
        <BlankFrame>
          <Icon name="connectionOffline" size={48} color={quiet} />
          {reason('offline')}
          <Tag
            label={t('common:youtube.offline.tag')}
            tooltip={t('common:youtube.offline.description')}
            color={offlineColor[mode]}
            size="small"
            pill
          />
        </BlankFrame>
      )
    if (isPlaying)
      return (
        <VideoPlayer
          videoId={videoId}
          title={title}
          nocookieTimeoutMs={nocookieTimeoutMs}
          giveUpTimeoutMs={giveUpTimeoutMs}
          onLeave={() => change(false)}
        />
      )
    if (isInView) return <Thumbnail videoId={videoId} title={title} onPlay={play} />
    return (
      <BlankFrame>
        <Icon name="circularProgress" size={32} color={quiet} />
      </BlankFrame>
    )
  }
  return (
    <Place ref={ref} className={className}>
      {content()}
    </Place>
  )
}

/** A video of the site, which is asked for nothing until the frame is in sight, and plays when pressed. */
export const YouTubeEmbed = (props: YouTubeEmbedProps) => <Embed key={props.videoId} {...props} />
