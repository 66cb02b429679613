import type { SnapshotNode } from '#shared/accessibility'

const interactive = /Button|Edit|link|Item|CheckBox|ComboBox|Slider/

/**
 * A snapshot from lines such as `  Button "Save" off value=3`, nested by two blanks. Words behind the name:
 * off (the screen), focused, disabled, password, selected, interactive, h1 to h6, value=…, id=…, at=x,y.
 */
export const screenOf = (text: string, appName = 'Editor'): readonly SnapshotNode[] =>
  text
    .split('\n')
    .filter((line) => line.trim() !== '')
    .map((line, at): SnapshotNode => {
      const [, indent = '', controlType = '', name = '', rest = ''] =
        /^( *)(\w+)(?: "([^"]*)")?(.*)$/.exec(line) ?? []
      const words = rest.split(' ')
      const wordAfter = (key: string) =>
        words.find((word) => word.startsWith(`${key}=`))?.slice(key.length + 1)
      const [x, y] = wordAfter('at')?.split(',').map(Number) ?? []
      return {
        name,
        controlType,
        appName,
        processId: 1,
        runtimeIds: [1, at],
        depth: indent.length / 2,
        state: ['selected', 'expanded', 'collapsed'].filter((word) => words.includes(word)).join(', '),
        value: wordAfter('value'),
        automationId: wordAfter('id'),
        isEnabled: !words.includes('disabled'),
        isFocused: words.includes('focused'),
        isPassword: words.includes('password'),
        isOffScreen: words.includes('off'),
        isInteractive: interactive.test(controlType) || words.includes('interactive'),
        headingLevel: Number(/ h(\d)/.exec(rest)?.[1] ?? 0),
        ...(x !== undefined && y !== undefined && { clickablePoint: { x, y } }),
      }
    })
