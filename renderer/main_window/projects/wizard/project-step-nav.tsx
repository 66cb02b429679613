import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { Icon } from '#renderer/design-system/icons'
import { borderRadius } from '#shared/theme'

const Steps = styled.ol`
  display: flex;
  flex-wrap: wrap;
  gap: 0.25rem;
  margin: 0.25rem 0 1rem;
  padding: 0;
  list-style: none;
`

const StepButton = styled.button`
  display: inline-flex;
  align-items: center;
  gap: 0.5rem;
  min-height: 2.5rem;
  padding: 0 0.75rem 0 0.375rem;
  border: 0;
  border-radius: ${borderRadius.pill};
  background: none;
  color: ${({ theme }) => theme.color.textBody};
  font: inherit;
  font-size: 0.875rem;
  text-align: start;
  cursor: pointer;

  /* The icon in it is a span as well. */
  & > span {
    display: grid;
    place-items: center;
    width: 1.75rem;
    height: 1.75rem;
    border: 1.5px solid currentcolor;
    border-radius: ${borderRadius.round};
    font-size: 0.8125rem;
    font-weight: 600;
  }

  /* No text: the list counts its steps for screen readers, and nobody says the number with the name. */
  span[data-place]::before {
    content: attr(data-place);
  }

  &[data-done] > span {
    border-color: ${({ theme }) => theme.color.accent};
    color: ${({ theme }) => theme.color.accent};
  }

  &[aria-current] {
    background: ${({ theme }) => theme.color.accentCard};
    color: ${({ theme }) => theme.color.text};
    font-weight: 600;
  }

  &[aria-current] > span {
    border-color: ${({ theme }) => theme.button.accent.background};
    background: ${({ theme }) => theme.button.accent.background};
    color: ${({ theme }) => theme.button.accent.text};
  }

  &:disabled {
    color: ${({ theme }) => theme.color.textBodyLight};
    cursor: not-allowed;
  }
`

interface ProjectStepNavProps {
  labels: readonly string[]
  current: number
  /** The last step that can be chosen. */
  reachable: number
  /** Steps before the current one count as done. */
  showProgress: boolean
  onSelect(index: number): void
}

/** The row of steps, of which those can be chosen that were reached. */
export const ProjectStepNav = ({
  labels,
  current,
  reachable,
  showProgress,
  onSelect,
}: ProjectStepNavProps) => {
  const { t } = useTranslation()
  return (
    <nav aria-label={t('common:projects.wizard.stepsLabel')}>
      <Steps>
        {labels.map((label, index) => {
          const isDone = showProgress && index < current
          return (
            <li key={label}>
              <StepButton
                type="button"
                disabled={index > reachable}
                data-done={isDone || undefined}
                aria-current={index === current ? 'step' : undefined}
                onClick={() => onSelect(index)}
              >
                <span aria-hidden data-place={isDone ? undefined : index + 1}>
                  {isDone && <Icon name="check" size={0.875} weight="bold" />}
                </span>
                <bdi>{label}</bdi>
              </StepButton>
            </li>
          )
        })}
      </Steps>
    </nav>
  )
}
