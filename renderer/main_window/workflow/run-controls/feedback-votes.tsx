import { useId, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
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

/** The opinion counts at once; what it is about is told only by those who want to. */
export const WorkflowFeedbackVotes = () => {
  const { t } = useTranslation()
  const questionId = useId()
  const [vote, setVote] = useState<{ isPositive: boolean; id: Promise<string | null> } | null>(null)
  const [state, setState] = useState<'closed' | 'open' | 'sending' | 'failed' | 'done'>('closed')
  const [text, setText] = useState('')
  const [includesRun, setIncludesRun] = useState(false)
  if (state === 'done') return <News role="status">{t(`${words}.thanks`)}</News>

  const cast = (isPositive: boolean) => {
    if (vote) return
    setVote({ isPositive, id: rate(isPositive) })
    setState('open')
  }
  const send = async () => {
    if (!vote || state === 'sending') return
    setState('sending')
    const id = (await vote.id) ?? (await rate(vote.isPositive))
    const details = { text: text.trim(), includesRun }
    const isSent =
      id !== null && (await invokeFromRenderer('usage-describe-rating', id, details).catch(() => false))
    if (id) setVote({ ...vote, id: Promise.resolve(id) })
    setState(isSent ? 'done' : 'failed')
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
            onChange={({ target }) => setText(target.value)}
          />
          <Checkbox checked={includesRun} onChange={({ target }) => setIncludesRun(target.checked)}>
            {t(`${words}.includeDetails`)}
          </Checkbox>
          {state === 'failed' && <News role="alert">{t(`${words}.failed`)}</News>}
          <Actions>
            <Button type="button" $size="small" $color="simple" onClick={() => setState('closed')}>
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
