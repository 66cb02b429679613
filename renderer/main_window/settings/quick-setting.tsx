import type { ReactNode } from 'react'
import { styled } from 'styled-components'
import { LabelSmall, LightSmall } from '#renderer/design-system/type'

/** Settings that people change while they do something else. They stand in popovers and in the panel. */
export const QuickSettings = styled.div`
  display: flex;
  flex-direction: column;
  gap: 0.5rem;
  container-type: inline-size;
`

const Row = styled.div<{ $isShort: boolean }>`
  display: grid;
  grid-template-columns: ${({ $isShort }) => ($isShort ? 'minmax(0, 1fr) auto' : 'minmax(0, 1fr)')};
  align-items: center;
  gap: 0.25rem 1rem;
  min-height: 2.5rem;

  @container (min-width: 22rem) {
    grid-template-columns: minmax(0, 1fr) ${({ $isShort }) => ($isShort ? 'auto' : '14rem')};
  }
`

const Label = styled.div`
  display: flex;
  flex-wrap: wrap;
  align-items: baseline;
  justify-content: space-between;
  gap: 0 0.5rem;
  overflow-wrap: anywhere;
`

interface QuickSettingProps {
  label: string
  /** The id that the control names as its label. */
  labelId: string
  /** What is chosen, for controls that don't say it themselves. */
  value?: string
  /** For a control that fits beside its label however little room there is. */
  isShort?: boolean
  /** The control. */
  children: ReactNode
}

/** One of them: beside its control where there is room, else above it. */
export const QuickSetting = ({ label, labelId, value, isShort = false, children }: QuickSettingProps) => (
  <Row $isShort={isShort}>
    <Label>
      <LabelSmall as="span" id={labelId}>
        {label}
      </LabelSmall>
      {value && <LightSmall as="output">{value}</LightSmall>}
    </Label>
    {children}
  </Row>
)
