import { useState } from 'react'
import { styled } from 'styled-components'
import { FooterButton } from '#renderer/design-system/actions'
import { Button } from '#renderer/design-system/buttons'
import { Icon } from '#renderer/design-system/icons'
import {
  AnswerButton,
  AttentionButtons,
  AttentionCard,
  ConsentButton,
  DownloadProgressCard,
  TextStatus,
} from '#renderer/design-system/progress'
import { BodySmall, TitleXSmall } from '#renderer/design-system/type'
import { useSampleTexts } from '#renderer/testing'

/** As wide as the panel. */
const Column = styled.div`
  display: flex;
  flex-direction: column;
  gap: 0.75rem;
  width: 25.5rem;
  max-width: 100%;
`

export const Approvals = () => {
  const { title, name, action, longAction, paragraph } = useSampleTexts()
  return (['calm', 'caution', 'danger'] as const).map((weight) => (
    <Column key={weight}>
      <AttentionCard title={title} weight={weight}>
        <TitleXSmall as="h3">{longAction}</TitleXSmall>
        <BodySmall>{paragraph}</BodySmall>
        <AttentionButtons>
          <Button $color="secondary">{name}</Button>
          <ConsentButton $weight={weight}>{action}</ConsentButton>
        </AttentionButtons>
      </AttentionCard>
    </Column>
  ))
}

export const Question = () => {
  const { title, sentence, topics, action } = useSampleTexts()
  const [answer, setAnswer] = useState<string>(topics[1].title)
  return (
    <Column>
      <AttentionCard title={title}>
        <BodySmall>{sentence}</BodySmall>
        {topics.slice(0, 3).map(({ title }) => (
          <AnswerButton key={title} isChosen={title === answer} onClick={() => setAnswer(title)}>
            {title}
          </AnswerButton>
        ))}
        <AttentionButtons>
          <Button>{action}</Button>
        </AttentionButtons>
      </AttentionCard>
    </Column>
  )
}

export const OfAText = () => {
  const { sentence, title, action, longAction } = useSampleTexts()
  return (
    <Column>
      <TextStatus
        state="running"
        action={
          <FooterButton $borderless aria-label={action}>
            <Icon name="stop" size={1.25} weight="fill" />
          </FooterButton>
        }
      >
        {longAction}
      </TextStatus>
      <TextStatus state="done" action={<Button>{action}</Button>}>
        {sentence}
      </TextStatus>
      <TextStatus state="failed" title={title}>
        {sentence}
      </TextStatus>
    </Column>
  )
}

export const Downloads = () => {
  const { title, sentence } = useSampleTexts()
  return (
    <>
      <Column>
        <DownloadProgressCard
          icon="download"
          title={title}
          downloadProgress={42.6}
          downloadTotalSize="4.2 GB"
          downloadSpeed="12 MB/s"
          downloadTimeRemaining="3 min"
          downloadMessage={sentence}
          onCancel={() => {}}
        />
      </Column>
      <Column>
        <DownloadProgressCard icon="folderOpen" title={title} />
      </Column>
    </>
  )
}
