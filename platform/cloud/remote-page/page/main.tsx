import '@fontsource-variable/archivo'
import { createRoot } from 'react-dom/client'
import { App } from './app.tsx'
import './style.css'
import { locale, texts } from './texts.ts'
import { applyTheme } from './theme.ts'

applyTheme()
document.documentElement.lang = locale
document.title = `${texts.title} – Norvanta`
const root = document.querySelector('#root')
if (root) createRoot(root).render(<App />)
