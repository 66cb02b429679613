import { type ComponentProps, type ReactNode, useEffect, useEffectEvent, useRef } from 'react'
import { styled } from 'styled-components'
import { borderRadius, boxShadow } from '#shared/theme'
import { LightXSmall } from '../type/index.ts'

export interface SliderMark {
  value: number
  label?: ReactNode
}

type SliderSize = 'small' | 'medium'

/** The thumb's width in rem. It stays inside the track's ends, so positions are measured from its middle. */
const thumbs: Record<SliderSize, number> = { small: 1, medium: 1.25 }
const at = (share: number, size: SliderSize) =>
  `calc(${thumbs[size] / 2}rem + ${share} * (100% - ${thumbs[size]}rem))`

/** More marks than this would run into one another. */
const MOST_MARKS = 30

const Root = styled.span<{ $hasLabels: boolean }>`
  position: relative;
  display: inline-flex;
  align-items: center;
  width: 100%;
  height: 1.5rem;
  vertical-align: top;
  ${({ $hasLabels }) => $hasLabels && 'margin-bottom: 1.25rem;'}
`

const Rail = styled.span`
  position: absolute;
  inset-inline: 0;
  height: 0.25rem;
  border-radius: ${borderRadius.pill};
  background: linear-gradient(
      to right,
      ${({ theme }) => theme.color.link} var(--position),
      ${({ theme }) => theme.color.border} var(--position)
    );

  :has(> :disabled) > & {
    opacity: 0.5;
  }

  /* Contrast themes leave out what is painted with a gradient. */
  @media (forced-colors: active) {
    background: linear-gradient(to right, Highlight var(--position), ButtonText var(--position));
    forced-color-adjust: none;
  }
`

const MarkLine = styled.span<{ $isPassed: boolean }>`
  position: absolute;
  width: 2px;
  height: 8px;
  margin-inline-start: -1px;
  border-radius: 1px;
  background: ${({ theme, $isPassed }) => ($isPassed ? theme.color.link : theme.input.border)};

  @media (forced-colors: active) {
    background: ButtonText;
  }
`

const MarkLabel = styled(LightXSmall)`
  position: absolute;
  top: 100%;
  white-space: nowrap;
`

const Range = styled.input<{ $size: SliderSize }>`
  position: relative;
  flex-shrink: 0;
  width: 100%;
  height: 2.5rem;
  margin: 0;
  outline: none;
  background: none;
  cursor: pointer;
  appearance: none;

  &::-webkit-slider-thumb {
    width: ${({ $size }) => thumbs[$size]}rem;
    height: ${({ $size }) => thumbs[$size]}rem;
    border: 2px solid ${({ theme }) => theme.color.link};
    border-radius: ${borderRadius.round};
    background: ${({ theme }) => theme.color.card};
    appearance: none;
  }

  &:hover:not(:disabled)::-webkit-slider-thumb {
    box-shadow: ${boxShadow.hover};
  }

  &:focus-visible::-webkit-slider-thumb {
    outline: 3px solid ${({ theme }) => theme.color.accent};
    outline-offset: 2px;
  }

  &:active:not(:disabled)::-webkit-slider-thumb {
    background: ${({ theme }) => theme.color.link};
  }

  &:disabled {
    cursor: not-allowed;
  }

  &:disabled::-webkit-slider-thumb {
    border-color: ${({ theme }) => theme.button.disabled.icon};
  }
`

interface SliderProps
  extends Omit<
    ComponentProps<'input'>,
    'type' | 'size' | 'value' | 'min' | 'max' | 'step' | 'onChange' | 'ref'
  > {
  value: number
  min?: number
  max?: number
  step?: number
  /** With every movement. */
  onChange?(value: number): void
  /** When the thumb is let go, or moved by a key. */
  onChangeCommitted?(value: number): void
  /** True marks every step, as far as there is room. */
  marks?: boolean | readonly SliderMark[]
  size?: SliderSize
}

export const Slider = ({
  value,
  min = 0,
  max = 100,
  step = 1,
  onChange,
  onChangeCommitted,
  marks = false,
  size = 'medium',
  className,
  ...rest
}: SliderProps) => {
  const range = useRef<HTMLInputElement>(null)
  // React's own change event tells of every movement; only the browser's tells of the last.
  const commit = useEffectEvent(() => onChangeCommitted?.(Number(range.current?.value)))
  useEffect(() => {
    const element = range.current
    const listener = () => commit()
    element?.addEventListener('change', listener)
    return () => element?.removeEventListener('change', listener)
  }, [])

  const shareOf = (position: number) => Math.min(1, Math.max(0, (position - min) / (max - min || 1)))
  const steps = Math.floor((max - min) / step)
  const everyStep = () =>
    steps <= MOST_MARKS
      ? Array.from({ length: steps + 1 }, (_, index) => ({ value: min + index * step }))
      : []
  const lines: readonly SliderMark[] = marks === true ? everyStep() : marks || []
  return (
    <Root className={className} $hasLabels={lines.some(({ label }) => label)}>
      <Rail style={{ '--position': at(shareOf(value), size) }} />
      {lines.map((mark) => (
        <MarkLine
          key={mark.value}
          $isPassed={mark.value <= value}
          style={{ insetInlineStart: at(shareOf(mark.value), size) }}
        />
      ))}
      {lines.map(({ value, label }) => {
        const percent = shareOf(value) * 100
        return (
          label && (
            // Centred in the middle, and flush with the track at its ends.
            <MarkLabel
              key={value}
              as="span"
              style={{ left: `${percent}%`, transform: `translateX(-${percent}%)` }}
            >
              {label}
            </MarkLabel>
          )
        )
      })}
      <Range
        {...rest}
        ref={range}
        type="range"
        min={min}
        max={max}
        step={step}
        value={value}
        $size={size}
        onChange={({ target }) => onChange?.(target.valueAsNumber)}
      />
    </Root>
  )
}

export const SensitivitySlider = styled(Slider)`
  margin-bottom: 2rem;
`
