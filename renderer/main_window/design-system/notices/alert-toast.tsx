import { styled } from 'styled-components'
import { borderRadius, boxShadow, type IconName } from '#shared/theme'
import { MixinAnimationFadeFast } from '../base/mixins.ts'
import { Icon } from '../icons/index.ts'
import { MixinTypographyBodySmall } from '../type/index.ts'

export type Severity = 'error' | 'warning' | 'success' | 'info'

const icons: Record<Severity, IconName> = {
  error: 'cancel2',
  warning: 'warning',
  success: 'checkCircle',
  info: 'alert',
}

const Toast = styled.div<{ $severity: Severity }>`
  display: flex;
  align-items: flex-start;
  gap: 0.75rem;
  padding: 0.75rem 1rem;
  border: 1px solid ${({ theme }) => theme.color.border};
  border-radius: ${borderRadius.frame};
  background: ${({ theme }) => theme.color.card};
  box-shadow: ${boxShadow.overlay};
  color: ${({ theme }) => theme.color.text};
  ${MixinTypographyBodySmall}
  overflow-wrap: anywhere;
  pointer-events: auto;

  svg {
    color: ${({ theme, $severity }) => theme.color[$severity === 'info' ? 'accent' : $severity]};
  }

  @media (prefers-reduced-motion: no-preference) {
    ${MixinAnimationFadeFast}
  }
`

interface AlertToastProps {
  severity: Severity
  message: string | null
}

/** A short outcome, shown for as long as its owner keeps the message. */
export const AlertToast = ({ severity, message }: AlertToastProps) =>
  message && (
    <Toast $severity={severity} role="alert">
      <Icon name={icons[severity]} size={1.25} weight="fill" />
      {message}
    </Toast>
  )
