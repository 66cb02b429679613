/** What moves: entrances, strips, rings and waves. All of it keeps still for those who ask for that. */
export { AnimatedBorderContainer } from './animated-border-container.tsx'
export { AnimatedContainer } from './animated-container.tsx'
export { MixinGrowIn } from './grow-in.ts'
export { Marquee } from './marquee.tsx'
export { RadialWaveform } from './radial-waveform.tsx'
export { StepDots } from './step-dots.tsx'
export { TypewriterText } from './typewriter-text.tsx'
export { AnimatedWavesBackground } from './waves/animated-waves-background.tsx'
