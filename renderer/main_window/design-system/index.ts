/**
 * What the windows are framed in: theme, title bar and the screens that any of them may fall into. The
 * components stand in the rooms below, each with names of its own: `#renderer/design-system/buttons`.
 *
 * Pages are made of `Section`, `Note`, `OptionCards`, `OptionStrip`, `EasyButton`, `RemoveButton` and `ToolButton`.
 * `npm run gallery` shows these and all others, in all their states.
 */

export { AppBase } from './base/app-base.ts'
export { TitleBar, TitleBarGround } from './kit/title-bar.tsx'
export { RouteErrorBoundary } from './screens/route-error-boundary.tsx'
export { InTone, /** @public */ type Tone } from './theme/in-tone.tsx'
export { ThemeContext, type ThemeContextValue } from './theme/theme-context.ts'
export { ThemeContextLoader } from './theme/theme-context-loader.tsx'
export { SplashScreen } from './waiting/index.ts'
