import { type ReactNode, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { Button, EasyButton } from '#renderer/design-system/buttons'
import { AnimatedContainer, AnimatedWavesBackground, TypewriterText } from '#renderer/design-system/motion'
import { DisplayLarge } from '#renderer/design-system/type'
import { idOfRepeated } from '#shared/accessibility'

/** What leads on. */
const NEXT = 'introduction-next'

const Page = styled.div`
  position: relative;
  z-index: 0;
  display: flex;
  flex-direction: column;
  flex-shrink: 0;
  min-height: 100%;
  background: ${({ theme }) => theme.color.background};
`

/** Always there: nobody has to wait for the rest to come in, or to scroll. */
const Bar = styled.nav`
  position: sticky;
  z-index: 2;
  top: 0;
  display: flex;
  justify-content: space-between;
  gap: 0.5rem;
  padding: 0.5rem 0.75rem;
  background: ${({ theme }) => theme.color.background};

  & > * {
    min-height: 2.75rem;
  }

  & > :last-child {
    margin-inline-start: auto;
    text-align: end;
  }
`

/** In the middle of what the waves at the bottom leave free. */
const Column = styled.div<{ $isWide: boolean }>`
  display: flex;
  flex-direction: column;
  gap: 1.25rem;
  width: 100%;
  max-width: ${({ $isWide }) => ($isWide ? 62.5 : 50)}rem;
  margin: auto;
  padding: 1.5rem 2rem 10rem;

  @media (max-width: 600px) {
    padding-inline: 1rem;
  }
`

const Title = styled.h1`
  display: flex;
  margin: 0;
`

const Word = styled(DisplayLarge)`
  font-size: 2.5rem;
  line-height: 1.15;
`

const End = styled.div`
  display: flex;
  margin-top: 1.25rem;
`

const Last = styled(Button)`
  min-height: 3rem;
  padding-inline: 1.5rem;
`

interface IntroductionFrameProps {
  title: string
  /** Where the page before is. */
  back?: { readonly to: string; readonly label: string }
  /** What leads on, at the top as well as at the end. */
  nextLabel: string
  onNext(): void
  isWide?: boolean
  children: ReactNode
}

/** A page of the introduction: its title comes in word by word, and the rest after it. */
export const IntroductionFrame = ({
  title,
  back,
  nextLabel,
  onNext,
  isWide = false,
  children,
}: IntroductionFrameProps) => {
  const { i18n } = useTranslation()
  const [isTitleShown, setIsTitleShown] = useState(false)
  const [isStill, setIsStill] = useState(false)
  return (
    <Page lang={i18n.language}>
      <AnimatedWavesBackground paused={isStill} />
      <Bar>
        {back && (
          <EasyButton $color="simple" startIcon="back" to={back.to}>
            {back.label}
          </EasyButton>
        )}
        <EasyButton $color="simple" endIcon="forward" id={NEXT} onClick={onNext}>
          {nextLabel}
        </EasyButton>
      </Bar>
      <Column $isWide={isWide}>
        <Title>
          <TypewriterText text={title} wordComponent={Word} onComplete={() => setIsTitleShown(true)} />
        </Title>
        <AnimatedContainer trigger={isTitleShown} onComplete={() => setIsStill(true)}>
          {children}
          <End>
            <Last endIcon="forward" id={idOfRepeated(NEXT)} onClick={onNext}>
              {nextLabel}
            </Last>
          </End>
        </AnimatedContainer>
      </Column>
    </Page>
  )
}
