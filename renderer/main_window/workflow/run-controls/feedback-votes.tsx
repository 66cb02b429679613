import { useId } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { create } from 'zustand'
import { Button } from '#renderer/design-system/buttons'
import { Checkbox, StyledTextField } from '#renderer/design-system/fields'
import { TinyIconButton } from '#renderer/design-system/tiny'
import { LabelSmall, MixinTypographyBodySmall, MixinTypographyBodyXSmall } from '#renderer/design-system/type'
import { invokeFromRenderer } from '#renderer/messaging'
import { borderRadius } from '#shared/theme'

const words = 'common:workflow.feedback'
/** What the cloud keeps of a text. */
const MAX_LENGTH = 4000

const Thumbs = styled.div`
  display: flex;
  justify-content: center;
  gap: 0.5rem;
`

const News = styled.p`
  margin: 0;
  color: ${({ theme }) => theme.color.textBody};
  text-align: center;
  ${MixinTypographyBodyXSmall}
`

const Form = styled.form`
  display: grid;
  gap: 0.75rem;
  margin-top: 0.5rem;
  padding: 0.75rem;
  border: 1px solid ${({ theme }) => theme.color.border};
  border-radius: ${borderRadius.card};
  ${MixinTypographyBodySmall}
`

const Actions = styled.div`
  display: flex;
  flex-wrap: wrap;
  justify-content: flex-end;
  gap: 0.5rem;
`

const rate = (isPositive: boolean) => invokeFromRenderer('usage-rate-run', isPositive).catch(() => null)

interface Feedback {
  /** What was said about one run must not seem to be about the next. */
  readonly runId: string
  readonly vote: { readonly isPositive: boolean; readonly id: Promise<string | null> } | null
  readonly state: 'closed' | 'open' | 'sending' | 'failed' | 'done'
  readonly text: string
  readonly includesRun: boolean
}

const nothingSaid = { vote: null, state: 'closed', text: '', includesRun: false } as const

/** Outlives a look at another tab of the panel, after which nobody is to vote or write again. */
const useFeedback = create<Feedback>()(() => ({ runId: '', ...nothingSaid }))

/** The opinion counts at once; what it is about is told only by those who want to. */
export const WorkflowFeedbackVotes = ({ runId }: { runId: string }) => {
  const { t } = useTranslation()
  const questionId = useId()
  const last = useFeedback()
  const { vote, state, text, includesRun } = last.runId === runId ? last : nothingSaid
  const change = (said: Partial<Feedback>) =>
    useFeedback.setState((now) => ({ ...(now.runId === runId ? now : nothingSaid), ...said, runId }))
  if (state === 'done') return <News role="status">{t(`${words}.thanks`)}</News>

  const cast = (isPositive: boolean) => {
    if (vote) return
    change({ vote: { isPositive, id: rate(isPositive) }, state: 'open' })
  }
  const send = async () => {
    if (!vote || state === 'sending') return
    change({ state: 'sending' })
    const id = (await vote.id) ?? (await rate(vote.isPositive))
    const details = { text: text.trim(), includesRun }
    const isSent =
      id !== null && (await invokeFromRenderer('usage-describe-rating', id, details).catch(() => false))
    // Another run may have been voted on meanwhile.
    if (useFeedback.getState().runId !== runId) return
    change({ vote: id ? { ...vote, id: Promise.resolve(id) } : vote, state: isSent ? 'done' : 'failed' })
  }
  const thumb = (isPositive: boolean) => {
    const isChosen = vote?.isPositive === isPositive
    const label = t(`${words}.${isPositive ? 'positive' : 'negative'}`)
    return (
      <TinyIconButton
        icon={isPositive ? 'thumbsUp' : 'thumbsDown'}
        iconWeight={isChosen ? 'fill' : 'bold'}
        label={label}
        tooltip={label}
        aria-pressed={isChosen}
        disabled={vote !== null}
        onClick={() => cast(isPositive)}
      />
    )
  }
  return (
    <div>
      <Thumbs>
        {thumb(true)}
        {thumb(false)}
      </Thumbs>
      {state !== 'closed' && (
        <Form
          aria-labelledby={questionId}
          onSubmit={(event) => {
            event.preventDefault()
            void send()
          }}
        >
          <LabelSmall id={questionId}>{t(`${words}.question`)}</LabelSmall>
          <StyledTextField
            // The thumb that was pressed can't keep the keyboard.
            autoFocus
            multiline
            minRows={3}
            maxRows={8}
            fullWidth
            maxLength={MAX_LENGTH}
            aria-labelledby={questionId}
            placeholder={t(`${words}.placeholder`)}
            value={text}
            onChange={({ target }) => change({ text: target.value })}
          />
          <Checkbox checked={includesRun} onChange={({ target }) => change({ includesRun: target.checked })}>
            {t(`${words}.includeDetails`)}
          </Checkbox>
          {state === 'failed' && <News role="alert">{t(`${words}.failed`)}</News>}
          <Actions>
            <Button type="button" $size="small" $color="simple" onClick={() => change({ state: 'closed' })}>
              {t('common:cancel')}
            </Button>
            <Button type="submit" $size="small" disabled={state === 'sending'}>
              {t(`${words}.send`)}
            </Button>
          </Actions>
        </Form>
      )}
    </div>
  )
}
