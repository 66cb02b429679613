import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { QuickButton } from '../buttons/index.ts'
import { DarkFrame } from './frames.ts'
import { videoPictures } from './video-addresses.ts'

const Picture = styled.img`
  width: 100%;
  height: 100%;
  object-fit: cover;
`

const Overlay = styled.div`
  position: absolute;
  inset: 0;
  display: flex;
  align-items: center;
  justify-content: center;
  background: rgba(0, 0, 0, 0.3);

  @media (prefers-reduced-motion: no-preference) {
    transition: background-color 0.2s;
  }
`

const Card = styled(DarkFrame)`
  cursor: pointer;

  &:hover > ${Overlay} {
    background: rgba(0, 0, 0, 0.2);
  }
`

interface ThumbnailProps {
  videoId: string
  title: string
  onPlay(): void
}

/** Its whole area starts the video; keys and screen readers find the button in it. */
export const Thumbnail = ({ videoId, title, onPlay }: ThumbnailProps) => {
  const { t } = useTranslation()
  const [failures, setFailures] = useState(0)
  const picture = videoPictures(videoId)[failures]
  return (
    <Card onClick={onPlay}>
      {picture && (
        <Picture
          src={picture}
          alt={title}
          loading="lazy"
          referrerPolicy="no-referrer-when-downgrade"
          onError={() => setFailures(failures + 1)}
        />
      )}
      <Overlay>
        <QuickButton label={t('common:play')} startIcon="play" circle />
      </Overlay>
    </Card>
  )
}
