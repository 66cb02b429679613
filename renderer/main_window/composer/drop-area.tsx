import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { useFileDrop } from '#renderer/files'
import type { ChosenPath } from '#shared/ipc'
import { borderRadius } from '#shared/theme'

const Area = styled.div`
  position: relative;
  display: flex;
  flex-direction: column;
  gap: 0.75rem;
  min-width: 0;
`

const Overlay = styled.div`
  position: absolute;
  z-index: 1;
  inset: 0;
  display: grid;
  place-items: center;
  padding: 0.5rem 1rem;
  border: 2px dashed ${({ theme }) => theme.color.accent};
  border-radius: ${borderRadius.choice};
  background: ${({ theme }) => theme.color.card};
  color: ${({ theme }) => theme.color.accent};
  font-size: 0.875rem;
  font-weight: 500;
  text-align: center;
  text-wrap: balance;
  pointer-events: none;
`

interface DropAreaProps {
  /** Missing where no files are taken. */
  onDrop: ((paths: readonly ChosenPath[]) => void) | undefined
  children: ReactNode
}

/** Says what happens to files that somebody holds above it, and takes them. */
export const DropArea = ({ onDrop, children }: DropAreaProps) => {
  const { t } = useTranslation()
  const { isOver, dropTarget } = useFileDrop((paths) => onDrop?.(paths))
  return (
    <Area {...(onDrop && dropTarget)}>
      {children}
      {onDrop && isOver && <Overlay>{t('common:microphone.context.dropToAttach')}</Overlay>}
    </Area>
  )
}
