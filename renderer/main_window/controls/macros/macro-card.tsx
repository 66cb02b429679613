import type { ComponentProps, ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { type EditedMacro, macroNameOf } from '#renderer/controls/profile-editor'
import { CardFrame } from '#renderer/design-system/cards'
import { InputChip } from '#renderer/design-system/content'
import { Icon } from '#renderer/design-system/icons'
import { LabelSmall, TitleSmall } from '#renderer/design-system/type'
import { getCommandDisplayName } from '#shared/commands'
import { MacroEventDescription } from './macro-event-description.tsx'
import { StepMark } from './macro-event-icon.tsx'
import { InputIcon } from './macro-input-icons.tsx'

const Frame = styled(CardFrame)`
  display: flex;
  flex-direction: column;
  gap: 1.5rem;
  width: 100%;
  padding: 1.25rem;
  border: 1px solid ${({ theme }) => theme.color.border};
  background: ${({ theme }) => theme.color.card};
  color: ${({ theme }) => theme.color.text};
`

const Half = styled.section`
  display: flex;
  flex-direction: column;
  gap: 0.5rem;
`

const HalfTitle = styled(LabelSmall).attrs({ as: 'h3' })`
  margin: 0;
  color: ${({ theme }) => theme.color.textBodyLight};
`

/** Lists of which every line has its mark at the beginning. */
const Lines = styled.ul`
  display: flex;
  flex-direction: column;
  gap: 0.5rem;
  margin: 0;
  padding: 0;
  list-style: none;

  li {
    display: flex;
    align-items: center;
    gap: 0.875rem;
    min-height: 2rem;
  }
`

const Phrase = styled(InputChip)`
  white-space: pre-wrap;
`

const Run = styled.div`
  display: flex;
  align-items: center;
  justify-content: space-between;
  gap: 0.875rem;
  padding-bottom: 0.5rem;
  border-bottom: 1px solid ${({ theme }) => theme.color.border};
  font-weight: 500;
  overflow-wrap: anywhere;
`

const Arrow = styled(Icon)`
  margin-inline-start: auto;
  color: ${({ theme }) => theme.color.textBodyLight};
  opacity: 0.6;
`

interface MacroCardProps extends Omit<ComponentProps<typeof Frame>, 'children'> {
  macro: EditedMacro
  showTitle?: boolean
  children?: ReactNode
}

/** A macro in two halves that read as one sentence: what somebody does, and what follows. */
export const MacroCard = ({ macro, showTitle = true, children, ...rest }: MacroCardProps) => {
  const { t } = useTranslation()
  const name = macroNameOf(macro, t)
  return (
    <Frame {...rest}>
      {showTitle && <TitleSmall as="h2">{name}</TitleSmall>}
      <Half>
        <HalfTitle>{t('common:macros.when')}</HalfTitle>
        <Lines>
          {macro.commands.map(({ command, commandType }, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: two inputs may be the same
            <li key={index}>
              <InputIcon type={commandType} />
              <Phrase $onSheet>{getCommandDisplayName(command, t)}</Phrase>
            </li>
          ))}
        </Lines>
      </Half>
      <Half>
        <HalfTitle>{t('common:macros.willRun')}</HalfTitle>
        <Run>
          {name}
          <Icon name="logo" size={24} />
        </Run>
        <Lines as="ol">
          {macro.events.map((event, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: a step is its place
            <li key={index}>
              <StepMark event={event} />
              <MacroEventDescription event={event} />
              <Arrow name="downLeftArrow" size={16} />
            </li>
          ))}
        </Lines>
      </Half>
      {children}
    </Frame>
  )
}

/** The same within another card. */
export const AttachedMacroCard = styled(MacroCard)`
  padding: 0;
  border: 0;
  border-radius: 0;
  background: none;
`
