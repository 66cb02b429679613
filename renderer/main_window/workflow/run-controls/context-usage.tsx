import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { MixinFocusVisible } from '#renderer/design-system/buttons'
import { Tooltip } from '#renderer/design-system/kit'
import { TinyButton } from '#renderer/design-system/tiny'
import { VisuallyHidden } from '#renderer/design-system/type'
import { useWorkflowStore } from '#renderer/workflow/store'
import type { WorkflowContextUsage } from '#shared/workflow'
import { useFieldStopsRun } from './use-field-stops-run.ts'

const RADIUS = 8
const LENGTH = 2 * Math.PI * RADIUS

const RingButton = styled.button`
  display: grid;
  flex-shrink: 0;
  place-items: center;
  width: 2.5rem;
  height: 2.5rem;
  padding: 0;
  border: 0;
  border-radius: 0.5rem;
  background: none;

  ${MixinFocusVisible}

  circle {
    fill: none;
    stroke: ${({ theme }) => theme.color.border};
    stroke-width: 2.4;
  }
`

type Level = 'accent' | 'warning' | 'error'

const Arc = styled.circle<{ $level: Level }>`
  && {
    stroke: ${({ theme, $level }) => theme.color[$level]};
    stroke-linecap: round;
    transition:
      stroke-dashoffset 0.2s,
      stroke 0.2s;
  }
`

const levelOf = (fraction: number, isTrimmed: boolean): Level => {
  if (isTrimmed || fraction >= 0.9) return 'error'
  return fraction >= 0.75 ? 'warning' : 'accent'
}

/** "1.5k", in the manner of the language. */
const inThousands = (tokens = 0, language: string): string => {
  const format = new Intl.NumberFormat(language, { maximumFractionDigits: 1 })
  return `${format.format(Math.max(0, tokens) / 1000)}k`
}

interface ContextUsageProps {
  usage: WorkflowContextUsage | null
}

/** How much of what the model can hold a run has taken. */
export const ContextUsageRing = ({ usage }: ContextUsageProps) => {
  const { t, i18n } = useTranslation()
  const known = usage && Number.isFinite(usage.fraction) ? usage.fraction : 0
  const fraction = Math.min(1, Math.max(0, known))
  const words = 'common:smartTasks.aiWorkflows.context'
  const text = usage
    ? t(`${words}.indicator`, { percent: Math.round(100 * fraction) })
    : t(`${words}.indicatorPending`)
  const tokens =
    usage &&
    t(`${words}.indicatorTokens`, {
      used: inThousands(usage.usedTokens, i18n.language),
      budget: inThousands(usage.budgetTokens, i18n.language),
    })
  const label = tokens ? `${text} (${tokens})` : text
  return (
    <Tooltip text={label}>
      <RingButton type="button">
        <svg width="20" height="20" viewBox="0 0 20 20" aria-hidden="true">
          <circle cx="10" cy="10" r={RADIUS} />
          <Arc
            cx="10"
            cy="10"
            r={RADIUS}
            strokeDasharray={LENGTH}
            strokeDashoffset={LENGTH * (1 - fraction)}
            transform="rotate(-90 10 10)"
            $level={levelOf(fraction, usage?.trimmed ?? false)}
          />
        </svg>
        <VisuallyHidden>{label}</VisuallyHidden>
      </RingButton>
    </Tooltip>
  )
}

const Row = styled.div`
  display: flex;
  align-items: center;
  justify-content: flex-end;
  width: 90%;
  margin-block: -0.25rem;
`

/** As easy to hit as it is important. */
const StopButton = styled(TinyButton)`
  && {
    min-height: 2.5rem;
    padding-inline: 0.625rem;
    font-size: 0.8125rem;
  }
`

/** The usage beside a button that ends the run, unless the panel's field has that. */
export const ContextUsageStopRow = ({ usage }: ContextUsageProps) => {
  const { t } = useTranslation()
  const stopActiveRun = useWorkflowStore((state) => state.stopActiveRun)
  const isInField = useFieldStopsRun()
  return (
    <Row>
      <ContextUsageRing usage={usage} />
      {!isInField && (
        <StopButton icon="stop" title={t('common:stop')} variant="diminished" onClick={stopActiveRun} />
      )}
    </Row>
  )
}
