import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { useReducedMotion } from '../hooks/index.ts'

const Link = styled.button`
  position: absolute;
  z-index: 100;
  top: 0;
  left: 0;
  padding: 0.5rem 1rem;
  border: 0;
  background: ${({ theme }) => theme.color.text};
  color: ${({ theme }) => theme.color.background};
  font: inherit;
  font-weight: 700;
  cursor: pointer;
  /* It lies over the bar that the window is moved by. */
  app-region: no-drag;

  &:not(:focus) {
    opacity: 0;
    pointer-events: none;
    transform: translateY(-2.5rem);
  }

  @media (prefers-reduced-motion: no-preference) {
    transition:
      transform 0.3s,
      opacity 0.3s;
  }
`

/** The first stop of the Tab key: past header and navigation, to the page itself. */
export const SkipToMainLink = ({ scrollToId }: { scrollToId: string }) => {
  const { t } = useTranslation()
  const isReduced = useReducedMotion()
  const skip = () => {
    const target = document.getElementById(scrollToId)
    target?.focus({ preventScroll: true })
    target?.scrollIntoView({ behavior: isReduced ? 'instant' : 'smooth' })
  }
  return (
    <Link type="button" onClick={skip}>
      {t('common:skipToMain')}
    </Link>
  )
}
