export { YouTubeEmbed } from './youtube-embed.tsx'
