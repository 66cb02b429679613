import type { ComponentProps, ReactNode } from 'react'
import { styled } from 'styled-components'
import { borderRadius, type IconName } from '#shared/theme'
import { Icon } from '../icons/index.ts'
import { BodySmall, BodyXSmall, LightXSmall, TitleSmall, TitleXXSmall } from '../type/index.ts'
import { CardBorder, CardSmall, IconWrap, StatusChip, WrapCardText } from './card-styles.ts'

export interface Texts {
  title: ReactNode
  /** Level of the title. */
  heading?: 'h2' | 'h3' | undefined
  description?: ReactNode
  children?: ReactNode
}

/** Nearer to its title than to what follows. */
const Description = styled(BodySmall)`
  margin-top: -0.25rem;
  color: ${({ theme }) => theme.color.textBody};
`

export const CardTexts = ({ title, heading = 'h3', description, children }: Texts) => (
  <>
    <TitleSmall as={heading}>{title}</TitleSmall>
    {description && <Description>{description}</Description>}
    {children}
  </>
)

/** A card whose state shows as a chip on its top edge. */
export const StatusCard = ({ statusText, ...texts }: Texts & { statusText?: ReactNode }) => (
  <CardSmall>
    {statusText && <StatusChip>{statusText}</StatusChip>}
    <CardTexts {...texts} />
  </CardSmall>
)

export const AccentIcon = styled(Icon)`
  color: ${({ theme }) => theme.color.accent};
`

type IconCardProps = Texts & Omit<ComponentProps<'div'>, 'title'> & { name: IconName; size?: number }

/** Its children are what can be done: they stand at the bottom in a `ButtonWrap`. */
export const IconCard = ({
  title,
  heading,
  description,
  name,
  size = 32,
  children,
  ...rest
}: IconCardProps) => (
  <CardSmall {...rest}>
    <AccentIcon name={name} size={size} />
    <CardTexts title={title} heading={heading} description={description}>
      {children}
    </CardTexts>
  </CardSmall>
)

type OwnIconProps = Omit<ComponentProps<typeof Icon>, 'title'>

/** A large icon above the texts. */
export const IconTileCard = ({ title, description, size = 100, children, ...icon }: Texts & OwnIconProps) => (
  <CardSmall>
    <IconWrap>
      <AccentIcon {...icon} size={size} />
    </IconWrap>
    <WrapCardText>
      <CardTexts title={title} description={description}>
        {children}
      </CardTexts>
    </WrapCardText>
  </CardSmall>
)

const PictureCard = styled(CardSmall)`
  gap: 0;
  padding: 0;
  overflow: hidden;

  img {
    width: 100%;
    height: 10rem;
    border-radius: ${borderRadius.md} ${borderRadius.md} 0 0;
    object-fit: cover;
  }
`

const PictureTexts = styled(WrapCardText)`
  padding: 1rem;
`

/** The ground of a drawing, whose parts stand beside one another on one line. */
const Drawing = styled.div`
  display: flex;
  align-items: flex-end;
  justify-content: center;
  gap: 0.5rem;
  height: 6.5rem;
  padding-bottom: 0.75rem;
  background: ${({ theme }) => theme.color.accentCard};
  color: ${({ theme }) => theme.color.accent};
`

type ImageCardProps = Texts & ({ src: string; alt?: string } | { drawing: ReactNode })

/** With a picture on top: a file, or a drawing of our own. */
export const ImageCard = ({ title, description, children, ...picture }: ImageCardProps) => (
  <PictureCard>
    {'drawing' in picture ? (
      <Drawing>{picture.drawing}</Drawing>
    ) : (
      <img src={picture.src} alt={picture.alt ?? ''} />
    )}
    <PictureTexts>
      <CardTexts title={title} description={description}>
        {children}
      </CardTexts>
    </PictureTexts>
  </PictureCard>
)

const Row = styled(CardBorder)`
  display: flex;
  align-items: center;
  gap: 0.75rem;
  width: 100%;
  padding: 0.75rem 1rem;
  background: ${({ theme }) => theme.color.card};
`

export const HeaderTextWrap = styled.div`
  display: flex;
  flex: 1;
  flex-direction: column;
  gap: 0.125rem;
  min-width: 0;
`

interface PrefixedTitleCardProps extends Omit<Texts, 'children'> {
  prefixComponent?: ReactNode
  statusText?: ReactNode
}

/** A row with something in front of its title: a picture, a number, a switch. */
export const PrefixedTitleCard = ({
  prefixComponent,
  title,
  description,
  statusText,
}: PrefixedTitleCardProps) => (
  <Row>
    {prefixComponent}
    <HeaderTextWrap>
      <TitleXXSmall as="h3">{title}</TitleXXSmall>
      {description && <BodyXSmall>{description}</BodyXSmall>}
      {statusText && <LightXSmall>{statusText}</LightXSmall>}
    </HeaderTextWrap>
  </Row>
)
