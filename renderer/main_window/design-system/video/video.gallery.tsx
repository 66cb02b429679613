import { styled } from 'styled-components'
import { YouTubeEmbed } from '#renderer/design-system/video'
import { useSampleTexts } from '#renderer/testing'

const Column = styled.div`
  width: 26rem;
`

export const Videos = () => {
  const { title } = useSampleTexts()
  return (
    <Column>
      <YouTubeEmbed videoId="aqz-KE-bpKQ" title={title} />
    </Column>
  )
}

export const Unavailable = () => (
  <>
    <Column>
      <YouTubeEmbed videoId="" verbose />
    </Column>
    <Column>
      <YouTubeEmbed videoId="" />
    </Column>
  </>
)
