import type { SVGProps } from 'react'

/** The rules reach the whole page, whichever drawing brings them: no other style uses these two names. */
const motion = `
@media (prefers-reduced-motion: no-preference) {
  .bt-dot { transform-box: fill-box; transform-origin: center; animation: bt-bounce 1.2s ease-in-out infinite; }
  .bt-dot:nth-of-type(2) { animation-delay: 0.15s; }
  .bt-dot:nth-of-type(3) { animation-delay: 0.3s; }
}
@keyframes bt-bounce {
  0%, 60%, 100% { transform: none; }
  30% { transform: translateY(-14px); }
}
`

/** Three dots that bounce one after the other: something is being thought or typed. */
export const TypingDotsIcon = (props: SVGProps<SVGSVGElement>) => (
  <svg width="32" height="32" viewBox="0 0 256 256" fill="currentColor" aria-hidden="true" {...props}>
    <style>{motion}</style>
    <circle className="bt-dot" cx="48" cy="128" r="28" />
    <circle className="bt-dot" cx="128" cy="128" r="28" />
    <circle className="bt-dot" cx="208" cy="128" r="28" />
  </svg>
)
