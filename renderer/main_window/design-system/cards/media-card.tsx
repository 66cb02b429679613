import type { ComponentProps, ReactNode } from 'react'
import { styled } from 'styled-components'
import { borderRadius, type IconName } from '#shared/theme'
import { PictureFrame, PictureOrIcon } from '../icons/index.ts'
import { BodyXXSmall, MixinLines, TextSize70, TitleXXSmall } from '../type/index.ts'
import { CardSmall } from './card-styles.ts'

const Article = styled(CardSmall)`
  background: ${({ theme }) => theme.color.card};
`

const Top = styled.div`
  display: flex;
  align-items: flex-start;
  justify-content: space-between;
  gap: 0.5rem;
`

const Description = styled(BodyXXSmall)<{ $lines: number }>`
  ${({ $lines }) => MixinLines($lines)}
  color: ${({ theme }) => theme.color.textBody};
`

const Prefix = styled.span`
  margin-inline-end: 0.375rem;
  padding: 0.125rem 0.5rem;
  border-radius: ${borderRadius.pill};
  background: ${({ theme }) => theme.color.cardHover};
  ${TextSize70}
  white-space: nowrap;

  /* A card that is pointed at gets the same colour. */
  ${Article}:hover & {
    background: ${({ theme }) => theme.color.card};
  }
`

const Footer = styled.div`
  margin-top: auto;
  padding-top: 0.25rem;
`

export interface MediaCardProps extends Omit<ComponentProps<'div'>, 'title'> {
  title: string
  description?: string
  /** A picture, in the place of the icon. */
  src?: string
  /** An icon. */
  name?: IconName
  /** Of the icon, in the units of `Icon`. */
  size?: number
  /** Beside the picture. */
  tagRow?: ReactNode
  descriptionPrefix?: ReactNode
  /** What is longer is cut, and shown to those who point at it. */
  descriptionLines?: number
  /** At the bottom of the card. */
  children?: ReactNode
}

/** One entry of a catalogue. */
export const MediaCard = ({
  title,
  description,
  src,
  name,
  size = 35,
  tagRow,
  descriptionPrefix,
  descriptionLines = 3,
  children,
  ...rest
}: MediaCardProps) => (
  <Article role="article" {...rest}>
    <Top>
      <PictureFrame>
        <PictureOrIcon src={src} alt={title} name={name} size={size} />
      </PictureFrame>
      {tagRow}
    </Top>
    <TitleXXSmall as="h3">{title}</TitleXXSmall>
    {(description || descriptionPrefix) && (
      <Description $lines={descriptionLines} title={description}>
        {descriptionPrefix && <Prefix>{descriptionPrefix}</Prefix>}
        {description}
      </Description>
    )}
    {children && <Footer>{children}</Footer>}
  </Article>
)
