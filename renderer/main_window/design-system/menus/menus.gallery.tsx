import { useState } from 'react'
import { styled } from 'styled-components'
import { Icon } from '#renderer/design-system/icons'
import {
  MENU_ICON_SIZE,
  MenuActiveBar,
  MenuLabelText,
  MixinMenuItemLabel,
  MixinMenuItemRow,
  MixinMenuSubItemLabel,
  MixinMenuSubItemRow,
  MixinPopoverSurface,
} from '#renderer/design-system/menus'
import { useSampleTexts } from '#renderer/testing'

const Surface = styled.div`
  ${MixinPopoverSurface}
  width: 16rem;
`

const Row = styled.button`
  ${MixinMenuItemRow}
  gap: 0.5rem;
`
const Label = styled(MenuLabelText)`
  ${MixinMenuItemLabel}
`

const SubRow = styled.button`
  ${MixinMenuSubItemRow}
  gap: 2rem;
`
const SubLabel = styled(MenuLabelText)`
  ${MixinMenuSubItemLabel}
`

export const InAPopover = () => {
  const { topics, name, longAction } = useSampleTexts()
  const [current, setCurrent] = useState(0)
  return (
    <Surface>
      {topics.slice(0, 3).map(({ icon, title }, index) => (
        <Row key={title} type="button" onClick={() => setCurrent(index)}>
          <MenuActiveBar $active={index === current} />
          <Icon name={icon} size={MENU_ICON_SIZE} />
          <Label className={index === current ? 'active' : ''}>{title}</Label>
        </Row>
      ))}
      {[name, longAction].map((text, index) => (
        <SubRow key={text} type="button" onClick={() => setCurrent(index + 3)}>
          <MenuActiveBar $active={index + 3 === current} />
          <SubLabel className={index + 3 === current ? 'active' : ''}>{text}</SubLabel>
        </SubRow>
      ))}
    </Surface>
  )
}
